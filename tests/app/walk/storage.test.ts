/*
 * Damages one stored key at a time and walks a trail on which that key is read. Each key gets
 * three tries: a restart with its raw text, perhaps cut short, a walk with parts of the value
 * replaced, and a walk with the whole value replaced. The sound values come from `setUpOf` and
 * `signIn`. One walker serves all keys, and `finish` follows the last.
 */
import type { Control } from '../../../simulator'
import { test } from '../../kit'
import { signIn } from '../../kit/signIn'
import { withJunk } from './junk'
import { randomOf } from './random'
import { setUpOf } from './setUp'
import { page, trail, type Trail, type Twin } from './trail'
import { walkerOf } from './walker'
import { LONG } from './walkTests'

/** Each stored key, with a trail on which it is read. */
function readersOf(control: Control, twin: Twin): Record<string, Trail> {
  const { home } = control.home()
  const main = (way = '') => trail(page(twin === 'phone' ? 'index/index' : 'index/pad_index'), way)
  const device = (name: string, way = '') => trail({ name, start: { device: control.record(name) } }, way)
  // The two keys that use this keep `urlType` as 'local' beside their damaged value, as
  // `storedWith` spreads the trail's own storage first.
  const offline = { ...main(), storage: { urlType: 'local' } }
  const shared = {
    loginInfo: main('设备 > 场景 > 我的'),
    [`${home}roomSort`]: main(),
    [`${home}deviceSort`]: main(),
    [`${home}sceneRoomSort`]: main('场景'),
    [`${home}SceneSort`]: main('场景'),
    [`${home}PanelSort`]: trail(page(twin === 'phone' ? 'home/panelManage' : 'home/pad_panelManage')),
    [`video_info${home}`]: trail(
      page(twin === 'phone' ? 'home/videoMonitoring' : 'home/pad_videoMonitoring'),
    ),
    sceneImgs: main('场景'),
    deviceImgSource: main(),
  }
  // The pad ends here with two keys of its own; those below are tried on the phone alone.
  if (twin === 'pad') return { ...shared, mainTheme: main(), controlSceneID: main('场景') }
  return {
    ...shared,
    ...Object.fromEntries(
      ['request-token', 'urlType', 'isOnline', 'userclientid', 'push-client-id', 'equipment_online']
        .concat('phoneTheme', 'mainStyle', 'currentFloor', 'currentRoom', 'positionLocal')
        .map((key) => [key, main()]),
    ),
    localUrl: offline,
    localUrlCon: offline,
    sceneFloor: main('场景'),
    sceneRoom: main('场景'),
    sceneStyle: main('场景'),
    autoStyle: main('场景 > 自动化'),
    [`${home}AutoSort`]: main('场景 > 自动化'),
    [`${home}aggregaSort`]: main('设备'),
    device_aggregation13800000001: trail(page('home/deviceAggregation')),
    AlarmPush: device('入户门磁'),
    localFavoriteColor: device('星空氛围灯'),
    logicStatus: trail(page('home/deviceSetting', { device: control.record('玄关面板') })),
    WiFiInfo: trail(page('user/userDetail', { page: 1 })),
  }
}

test.for(['phone', 'pad'] as const)(
  '%s: the app starts with each stored key damaged',
  LONG,
  async (size, { start, control }) => {
    const app = await start({ size, entry: 'blank' })
    const walker = await walkerOf(app, control)
    const sound: Record<string, unknown> = { ...setUpOf(control), ...signIn(control, { home: 'wifi' }) }

    for (const [key, reader] of Object.entries(readersOf(control, size))) {
      // Seeded by the key, so its damage stays the same when other keys are added or reordered.
      const random = randomOf(key)
      // `withJunk` replaces parts but not the outermost value, so a bare string comes back
      // unchanged; `otherType` covers that case. A key without a sound value starts from { value:
      // [1] }.
      const wrongParts = withJunk(sound[key] ?? { value: [1] }, 0.4, random)
      const otherType = random.oneOf([7, '文字', null, [null, 7]])
      const storedWith = (damaged: unknown) => ({ ...reader.storage, [key]: damaged })

      // Cut off while it was written, or of the wrong type.
      const text = JSON.stringify(wrongParts).slice(0, random.oneOf([-1, undefined]))
      const name = `A start with ${key} = ${text.slice(0, 60)}`
      // With -1 drawn, the text {"value":[1]} has lost its last brace; with undefined it is whole.
      await walker.restart({ ...reader, name, storage: storedWith(undefined) }, key, text)

      for (const damaged of [wrongParts, otherType]) {
        const name = `${key} = ${JSON.stringify(damaged).slice(0, 60)}: ${reader.name}`
        await walker.walk({ ...reader, name, storage: storedWith(damaged) })
      }
    }
    await walker.finish()
  },
)
