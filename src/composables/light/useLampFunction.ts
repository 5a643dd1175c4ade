import { computed, reactive, shallowRef, watch, type MaybeRefOrGetter } from 'vue'
import { useFunction } from '@/composables/useFunction'
import { useDeviceReports } from '@/composables/useLiveFrames'
import type { Equipment } from '@/types/records'
import type { CommandOptions } from '@/utils/deviceCommand'
import { CONTROL, isHidden } from '@/utils/deviceFunctions'

export const LAMP_COMMAND: CommandOptions = {
  operation: 'controlDevice',
  isSet: CONTROL,
  withTypes: true,
  tag: '[灯光控制]',
}

/**
 * A function of a lamp that a finger drags. Its value is the one under the finger, else the one last
 * sent, else the record's. A refused value stays where the user left it until the lamp says anything.
 */
export function useLampFunction(device: MaybeRefOrGetter<Equipment>, name: string, options?: CommandOptions) {
  const fn = useFunction(device, name, { ...LAMP_COMMAND, ...options })
  const underFinger = shallowRef<string>()
  const sent = shallowRef<{ value: string; isRefused?: boolean }>()

  useDeviceReports(device, (reported) => {
    if (reported === fn.record || sent.value?.isRefused) sent.value = undefined
  })
  watch([() => fn.record, () => fn.value], () => {
    if (sent.value?.isRefused) sent.value = undefined
  })

  async function send(value: string | number) {
    const wish = { value: String(value) }
    underFinger.value = undefined
    sent.value = wish
    const isAccepted = await fn.send(value)
    if (sent.value === wish) sent.value = isAccepted ? undefined : { ...wish, isRefused: true }
    return isAccepted
  }

  /** What was typed may be anything, so it shows only once the lamp has taken it. */
  async function sendTyped(text: string) {
    const isAccepted = await fn.send(text)
    if (isAccepted) sent.value = undefined
    return isAccepted
  }

  return reactive({
    record: computed(() => fn.record),
    isShown: computed(() => fn.exists && !isHidden(fn.record)),
    /** False while `value` is the user's wish and not yet the lamp's word. */
    isSettled: computed(() => underFinger.value === undefined && sent.value === undefined),
    value: computed(() => underFinger.value ?? sent.value?.value ?? fn.value),
    hold: (value: string | number) => void (underFinger.value = String(value)),
    letGo: () => void (underFinger.value = undefined),
    send,
    sendTyped,
  })
}
