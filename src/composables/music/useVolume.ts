import { computed, reactive, ref, type Ref } from 'vue'
import { useDraggedValue } from '@/composables/useDraggedValue'
import type { DeviceFunction } from '@/composables/useFunction'
import { useLatest } from '@/composables/useLatest'
import { useTimers } from '@/composables/useTimers'
import type { Equipment } from '@/types/records'
import { asWholeNumber, clamp } from '@/utils/values'

const NOTICE_MS = 1500

/** A player's volume from 0 to 100. A player with `steps` goes up and down by itself and reports the level. */
export function useVolume(device: Ref<Equipment>, fn: DeviceFunction, steps: DeviceFunction) {
  const dragged = useDraggedValue(device, fn)
  const level = computed(() => clamp(asWholeNumber(dragged.value) ?? 0, 0, 100))
  /** From the user's first change until a moment after the last one was answered. */
  const isChanging = ref(false)
  const timers = useTimers()
  const begin = useLatest()

  function beginChange() {
    timers.cancelAll()
    isChanging.value = true
    return begin()
  }

  function hold(next: number) {
    beginChange()
    dragged.hold(next)
  }

  function letGo() {
    dragged.letGo()
    isChanging.value = false
  }

  async function set(next: number) {
    const isCurrent = beginChange()
    await dragged.send(next)
    if (isCurrent()) timers.after(NOTICE_MS, () => (isChanging.value = false))
  }

  function step(by: 1 | -1) {
    if (steps.exists) return void steps.choose(by > 0 ? '音量+' : '音量-')
    const next = clamp(level.value + by, 0, 100)
    if (fn.exists && next !== level.value) void set(next)
  }

  return reactive({ exists: computed(() => fn.exists), level, isChanging, hold, letGo, set, step })
}

export type Volume = ReturnType<typeof useVolume>
