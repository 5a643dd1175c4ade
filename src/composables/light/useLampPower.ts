/*
 * Reads and switches a lamp's '开关' function. The state comes from the function's record, and
 * `toggle` asks for the opposite of it, so nothing here remembers a press by itself.
 */
import { computed, reactive, toValue, type MaybeRefOrGetter } from 'vue'
import { useFunction, type Lookup } from '@/composables/useFunction'
import type { Equipment } from '@/types/records'
import { switchState } from '@/utils/cardState'
import { isHidden } from '@/utils/deviceFunctions'
import { LAMP_COMMAND } from './useLampFunction'

export interface PowerOptions extends Lookup {
  /** Switches a lamp of the model "androidlight" by `androidControl`. */
  knowsAndroidLamps?: boolean
}

export function useLampPower(
  device: MaybeRefOrGetter<Equipment>,
  { knowsAndroidLamps, takes }: PowerOptions,
) {
  const power = useFunction(device, '开关', { ...LAMP_COMMAND, takes })
  const isOn = computed(() => switchState(power.record))

  function toggle() {
    // Looked up at each press, because `device` may be a ref or getter whose record has changed
    // since setup.
    const isAndroid = knowsAndroidLamps && toValue(device).model === 'androidlight'
    // A lamp that is on gets '关'. The other operation is named for this one command only, and the
    // empty object names none.
    return power.choose(isOn.value ? '关' : '开', isAndroid ? { operation: 'androidControl' } : {})
  }

  return reactive({
    exists: computed(() => power.exists),
    isShown: computed(() => power.exists && !isHidden(power.record)),
    isOn,
    /** A lamp without a switch is neither on nor off. */
    isOff: computed(() => power.exists && !isOn.value),
    toggle,
  })
}
