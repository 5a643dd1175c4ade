import { computed, reactive, shallowRef, toRefs, type MaybeRefOrGetter } from 'vue'
import type { Lookup } from '@/composables/useFunction'
import { useDeviceReports } from '@/composables/useLiveFrames'
import type { Equipment, EquipmentAct } from '@/types/records'
import { boundOf, boundsOf } from '@/utils/deviceFunctions'
import { asWholeNumber, clamp } from '@/utils/values'
import { useLampFunction } from './useLampFunction'

interface LevelOptions extends Lookup {
  tag?: string
  /** Shows a value beyond the bounds as the nearest bound. */
  clamps?: boolean
  /** Some lamps report their coolest white as 0. */
  reportsMaxAsZero?: boolean
}

/** A number of a lamp between two bounds: brightness, colour temperature or the white channel. */
export function useLampLevel(
  device: MaybeRefOrGetter<Equipment>,
  name: string,
  { tag = '[灯光控制]', clamps, reportsMaxAsZero, takes }: LevelOptions = {},
) {
  const fn = useLampFunction(device, name, { tag, takes })
  const bounds = computed(() => boundsOf(fn.record))

  const reported = shallowRef<EquipmentAct>()
  useDeviceReports(device, (record) => {
    if (record === fn.record) reported.value = record
  })

  const value = computed(() => {
    const number = asWholeNumber(fn.value) ?? boundOf(fn.record, 'min') ?? 0
    if (!bounds.value || !fn.isSettled) return number
    const { min, max } = bounds.value
    if (number === 0 && reportsMaxAsZero && reported.value === fn.record) return max
    return clamps ? clamp(number, min, max) : number
  })

  return reactive({ ...toRefs(fn), bounds, value })
}

export type LampLevel = ReturnType<typeof useLampLevel>
