/*
 * Keeps three histories of a lock, two for alarms and one for openings, and the owners of its
 * unlock IDs. Only one alarm history is on view, chosen by `alarmKind`, and the title follows that
 * choice. The openings and the owners come from separate requests, and `whoOpened` joins them when
 * a row is shown.
 */
import { computed, reactive, ref, shallowRef, type Ref } from 'vue'
import { useHistory, type HistoryOptions } from '@/composables/useHistory'
import { useLatest } from '@/composables/useLatest'
import type { LockIdOwner } from '@/types/deviceRecords'
import type { Equipment } from '@/types/records'
import { askList } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { dateFormat } from '@/utils/dateFormat'
import { currentOption, lastFunction, optionLabel } from '@/utils/deviceFunctions'
import { isKeyedModel } from '@/utils/lock/lockModel'
import { whoOpened } from '@/utils/lock/unlockTypes'

export type AlarmKind = 'trial' | 'bell'

/** A lock's alarms, of failed attempts or of its doorbell, and the record of who opened it. */
export function useLockRecords(device: Ref<Equipment>, asking: HistoryOptions) {
  // Gives a getter rather than a record, so the function is looked up in the current `device` at
  // each call.
  const named = (name: string) => () => lastFunction(device.value, name)
  const trialAlarm = named('试错报警')
  const alarmAsking = { ...asking, tag: '[报警历史记录]' }
  const alarmLists = {
    trial: useHistory(device, trialAlarm, alarmAsking),
    bell: useHistory(device, named('门铃报警'), { ...alarmAsking, numAsText: true }),
  }
  const openings = useHistory(device, named('开门记录'), {
    ...asking,
    tag: '[开门记录]',
    heading: dateFormat.datePoint,
  })
  const alarmKind = ref<AlarmKind>('trial')
  const owners = shallowRef<LockIdOwner[]>([])
  const begin = useLatest()

  const alarmTitle = computed(() => {
    if (alarmKind.value === 'bell') return '门铃'
    return (isKeyedModel(device.value) && optionLabel(currentOption(trialAlarm()))) || '开锁验证连续错误'
  })

  // Without an argument the last kind stays. The list being left must be cleared before
  // `alarmKind` changes, since afterwards that index points to the new one.
  function showAlarms(kind = alarmKind.value) {
    alarmLists[alarmKind.value].clear()
    alarmKind.value = kind
    void alarmLists[kind].start()
  }

  async function showOpenings() {
    const isCurrent = begin()
    const { equipment_id } = device.value
    owners.value = []
    // Not awaited yet, so that the openings start loading beside it instead of after it.
    const answer = askList(cloudApi.getAllMemberData, { equipment_id }, { tag: '[所有成员数据]' })
    void openings.start()
    const list = await answer
    // A reply overtaken by a newer call is dropped, and after a failure the owners stay empty.
    if (list && isCurrent()) owners.value = list
  }

  return reactive({
    hasBell: computed(() => !isKeyedModel(device.value)),
    alarmKind,
    alarms: computed(() => alarmLists[alarmKind.value]),
    alarmTitle,
    openings,
    whoOpened: (unlockId: string) => whoOpened(owners.value, unlockId),
    showAlarms,
    showOpenings,
  })
}
