import { computed, reactive, shallowRef, toValue, watch, type MaybeRefOrGetter } from 'vue'
import type { Equipment } from '@/types/records'
import type { DeviceFunction } from './useFunction'
import { useDeviceReports } from './useLiveFrames'

/**
 * A device function that is set by dragging. Its value is the one being dragged, else the pending one, else
 * the record's. A refused value stays where the user left it until something else is known of the device.
 */
export function useDraggedValue(device: MaybeRefOrGetter<Equipment>, fn: DeviceFunction) {
  const underFinger = shallowRef<string>()
  const sent = shallowRef<{ value: string; isRefused?: boolean }>()

  useDeviceReports(device, (reported) => {
    if (reported === fn.record || sent.value?.isRefused) sent.value = undefined
  })
  const everyValue = () => toValue(device).equipment_act.map(({ value }) => value)
  watch([() => fn.record, () => everyValue().join()], () => {
    if (sent.value?.isRefused) sent.value = undefined
  })

  async function send(value: string | number) {
    const pending = { value: String(value) }
    underFinger.value = undefined
    sent.value = pending
    const isAccepted = await fn.send(value)
    if (sent.value === pending) sent.value = isAccepted ? undefined : { ...pending, isRefused: true }
    return isAccepted
  }

  /** What was typed may be anything, so it shows only once the device has accepted it. */
  async function sendTyped(text: string) {
    const isAccepted = await fn.send(text)
    if (isAccepted) sent.value = undefined
    return isAccepted
  }

  return reactive({
    /** False while `value` is being dragged, pending or refused, and so is not the record's. */
    isSettled: computed(() => underFinger.value === undefined && sent.value === undefined),
    value: computed(() => underFinger.value ?? sent.value?.value ?? fn.value),
    hold: (value: string | number) => void (underFinger.value = String(value)),
    letGo: () => void (underFinger.value = undefined),
    /** Keeps a value on screen without sending it, like a refused one. */
    leave(value: string | number) {
      underFinger.value = undefined
      sent.value = { value: String(value), isRefused: true }
    },
    send,
    sendTyped,
  })
}
