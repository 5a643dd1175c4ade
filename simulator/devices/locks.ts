/*
 * Gives each home one door lock and fills it with members and past events. The two locks differ in
 * their functions and model but share the command handler obeyAsLock; the set-up then treats both
 * alike, except for the doorbell history.
 */
import { KEYED_MODEL, lockMembersOf, obeyAsLock } from '../core/doorLock'
import { choice, defineFamily, device, functionNamed, level, raw, seedHistory, setting, toggle } from '../kit'

const common = [raw('开门记录'), level('电量', 0, 100, 78), toggle('告警推送', true)]

/** Its key is off until somebody switches it on in the device's settings. */
const keyedLock = [
  raw('远程开门'),
  setting(raw('动态密钥', '0'.repeat(36), { value_type: 0 })),
  choice('试错报警', ['密码连续错误', '指纹连续错误', '卡片连续错误']),
  ...common,
]

/**
 * Unlike the keyed lock, this one has 门铃报警, which the set-up relies on when it seeds the history.
 */
const askedLock = [raw('远程开门'), raw('动态密钥'), raw('试错报警', '0'), raw('门铃报警', '0'), ...common]

/** Each member's unlock IDs, as type and number. */
const MEMBERS: Record<string, [types: number, info: string, isDuress?: boolean][]> = {
  爸爸: [
    [1, '1'],
    [1, '2', true],
    [2, '11'],
  ],
  妈妈: [
    [1, '3'],
    [3, '21'],
  ],
  奶奶: [],
}

export default defineFamily({
  wifi: [device('入户门锁', '玄关', 42, keyedLock, { model: KEYED_MODEL, onCommand: obeyAsLock })],
  knx: [device('公寓门锁', '客厅', 42, askedLock, { onCommand: obeyAsLock })],

  setUp(home, world) {
    for (const lock of home.devices.filter(({ category_id }) => category_id === 42)) {
      for (const [user_info, ids] of Object.entries(MEMBERS)) {
        const lock_list = ids.map(([types, info, isDuress]) => ({
          id: world.nextId(),
          types,
          info,
          is_notice: isDuress ? 1 : 0,
        }))
        // A member without unlock IDs, such as 奶奶, still gets an entry, with an empty lock_list.
        lockMembersOf(lock).push({ equipment_user_id: world.nextId(), user_info, lock_list })
      }
      // 1 and 11 are among 爸爸's numbers, 3 and 21 among 妈妈's; 77 belongs to no member.
      seedHistory(functionNamed(lock, '开门记录'), 120, [1, 21, 11, 3, 77])
      seedHistory(functionNamed(lock, '试错报警'), 60, [0])
      if (lock.model !== KEYED_MODEL) seedHistory(functionNamed(lock, '门铃报警'), 7, [1])
    }
  },
})
