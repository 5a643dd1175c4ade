import { computed, ref, shallowRef, type Ref } from 'vue'
import { toast } from '@/platform/feedback'
import { onWheels } from '@/utils/clock'
import { autoSceneStore } from '@/utils/scenes/autoSceneStore'
import { delayColumns, delayWheels, wheelsToUnits, type DelayTexts } from '@/utils/scenes/delays'
import { isItem } from '@/utils/scenes/entries'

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
      // A wheel that is only stopped reports its old value.
      if (values.join() !== wheels.value.join()) turned.value = values
    },
  })

  /** In 100 ms units. Untouched, it is the given delay, also one that the wheels can't show. */
  const units = computed(() => wheelsToUnits(turned.value ? wheels.value : delayWheels(given)))

  return { columns, wheels, units }
}

/** A pause of whole seconds that is appended to the actions. Two never follow each other. */
export function usePauseForm() {
  const wheels = ref(['00', '00', '00'])

  /** The pause as chosen, or nothing when it is refused. */
  function save() {
    const [last] = autoSceneStore.executes.slice(-1)
    if (last && !isItem(last)) return void toast('不能连续添加多个延时指令!', { mask: true })
    const [hour = '00', minutes = '00', second = '00'] = wheels.value
    const pause = { timerType: '延时' as const, hour, minutes, second }
    autoSceneStore.executes.push(pause)
    return pause
  }

  return { columns: delayColumns.slice(0, 3), wheels, save }
}
