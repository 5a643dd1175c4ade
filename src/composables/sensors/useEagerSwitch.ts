import { computed, reactive, ref, type MaybeRefOrGetter } from 'vue'
import { useLatest } from '@/composables/useLatest'
import { useDeviceReports } from '@/composables/useLiveFrames'
import { useTimers } from '@/composables/useTimers'
import type { Equipment, EquipmentAct } from '@/types/records'
import { FRAME_TIMEOUT } from '@/utils/liveFrames'

interface SwitchedFunction {
  fn: () => EquipmentAct | undefined
  isOn: () => boolean
  /** Returns whether the command was accepted. */
  send: (on: boolean) => Promise<boolean>
}

/**
 * An optimistic switch, which moves at once. It shows the device's own state again when its command fails,
 * when the device reports, and when a tap has brought no report for a while, answered or not.
 */
export function useEagerSwitch(device: MaybeRefOrGetter<Equipment>, { fn, isOn, send }: SwitchedFunction) {
  const pending = ref<boolean>()
  const timers = useTimers()
  const begin = useLatest()
  const forget = () => (pending.value = undefined)
  const shownOn = computed(() => pending.value ?? isOn())

  async function toggle() {
    const isCurrent = begin()
    timers.cancelAll()
    pending.value = !shownOn.value
    timers.after(FRAME_TIMEOUT, forget)
    if (!(await send(pending.value)) && isCurrent()) forget()
  }

  useDeviceReports(device, (reported) => reported === fn() && forget())
  return reactive({ isOn: shownOn, toggle })
}
