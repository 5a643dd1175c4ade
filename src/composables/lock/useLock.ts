/*
 * Builds the state behind a door lock's screen by joining smaller composables that all work on one
 * computed `device`, so they follow the source when it changes. The members are created before the
 * unlock IDs, which read and refresh whichever member is open there. `openEntry` picks the list on
 * screen and starts reading it, and `closeEntry` puts it away again. What differs between phone
 * and pad lies in two rule sets, handed down to the parts that need them.
 */
import { computed, reactive, ref, toValue, type MaybeRefOrGetter } from 'vue'
import { useAlarmPush } from '@/composables/useAlarmPush'
import type { HistoryOptions } from '@/composables/useHistory'
import type { Equipment } from '@/types/records'
import { ALARM_PUSH, lastFunction } from '@/utils/deviceFunctions'
import { asNumber } from '@/utils/values'
import { useDynamicPassword } from './useDynamicPassword'
import { useLockMembers, type MemberRules } from './useLockMembers'
import { useLockRecords } from './useLockRecords'
import { useRemoteOpen } from './useRemoteOpen'
import { useUnlockIds, type UnlockIdRules } from './useUnlockIds'

/**
 * The keys are what `openEntry` tells apart; its last branch takes whatever is neither alarms nor
 * openings as the members.
 */
export const LOCK_ENTRIES = {
  alarms: { label: '报警消息', src: '/static/smartDoorLockImgs/alarm-img.png' },
  members: { label: '成员管理', src: '/static/smartDoorLockImgs/members-img.png' },
  openings: { label: '开门记录', src: '/static/smartDoorLockImgs/record-img.png' },
}

export type LockEntry = keyof typeof LOCK_ENTRIES

interface LockRules extends MemberRules, UnlockIdRules {
  openedText: string
  /** The wait for a lock's dynamic password times out. */
  givesUp: boolean
  /** The members are read once, with the screen, rather than at each visit. */
  holdsMembers: boolean
  /**
   * Spread into the options of the alarm and opening histories alike, beneath the ones each sets
   * for itself.
   */
  histories: HistoryOptions
}

export const PHONE_LOCK: LockRules = {
  openedText: '开锁成功!',
  givesUp: false,
  holdsMembers: false,
  histories: {},
  deleteQuestion: '是否确定删除?',
  opensNewMember: true,
  saysSwipeCard: false,
  cleansNumber: true,
  editNamesLock: true,
  tellsFailure: true,
}

export const PAD_LOCK: LockRules = {
  openedText: '开门成功!',
  givesUp: true,
  holdsMembers: true,
  histories: { unpaged: true, loading: 'loading...', masksUntilReply: true },
  deleteQuestion: '是否确定删除成员?',
  opensNewMember: false,
  saysSwipeCard: true,
  cleansNumber: false,
  editNamesLock: false,
  tellsFailure: false,
}

/** A door lock with all that its screen leads to. */
export function useLock(source: MaybeRefOrGetter<Equipment>, rules: LockRules) {
  const device = computed(() => toValue(source))
  const records = useLockRecords(device, rules.histories)
  const members = useLockMembers(device, rules)
  /** The list on screen. */
  const entry = ref<LockEntry>()

  function openEntry(chosen: LockEntry) {
    entry.value = chosen
    // Alarms and openings are started again at each visit. Members held since the start are read
    // again only if that reading failed; without `holdsMembers`, every visit reads them.
    if (chosen === 'alarms') records.showAlarms()
    else if (chosen === 'openings') void records.showOpenings()
    else if (!rules.holdsMembers || members.hasFailed) void members.load()
  }

  // Closing the member also outdates a detail request still on its way, so a late reply can't
  // bring the member back.
  function closeEntry() {
    entry.value = undefined
    members.close()
  }

  if (rules.holdsMembers) void members.load()

  return reactive({
    /** In percent; nothing until the lock has reported it. */
    battery: computed(() => asNumber(lastFunction(device.value, '电量')?.value)),
    alarmPush: useAlarmPush(device, (lock) => lastFunction(lock, ALARM_PUSH)),
    door: useRemoteOpen(device, rules.openedText),
    password: useDynamicPassword(device, rules.givesUp),
    records,
    members,
    unlockIds: useUnlockIds(device, members, rules),
    entry,
    openEntry,
    closeEntry,
  })
}

export type Lock = ReturnType<typeof useLock>
