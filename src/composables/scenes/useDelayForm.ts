import { computed, shallowRef, type Ref } from 'vue'
import { onWheels } from '@/utils/scenes/clock'
import { delayColumns, delayWheels, wheelsToUnits, type DelayTexts } from '@/utils/scenes/delays'

const LAST_HOUR = '05'

/** The wheels of a delay. With `endsAtFiveHours`, the last hour leaves the other wheels only their zero. */
export function useDelayForm(given: Partial<DelayTexts> = {}, { endsAtFiveHours = false } = {}) {
  const turned = shallowRef<string[]>()
  const wanted = computed(() => {
    const [hour = '', ...rest] = turned.value ?? delayWheels(given)
    return [Number(hour) > Number(LAST_HOUR) ? LAST_HOUR : hour, ...rest]
  })
  const columns = computed(() =>
    endsAtFiveHours && wanted.value[0] === LAST_HOUR
      ? delayColumns.map((column, index) => (index === 0 ? column : column.slice(0, 1)))
      : delayColumns,
  )
  const wheels: Ref<string[]> = computed({
    get: () => onWheels(wanted.value, columns.value),
    set(values) {
      // A wheel that is only stopped reports where it stood.
      if (values.join() !== wheels.value.join()) turned.value = values
    },
  })

  /** In 100 ms units. Untouched, it is the given delay, also one that the wheels can't show. */
  const units = computed(() => wheelsToUnits(turned.value ? wheels.value : delayWheels(given)))

  return { columns, wheels, units }
}
