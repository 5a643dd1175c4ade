import { computed, reactive, ref, toValue, watch, type MaybeRefOrGetter } from 'vue'
import { useDeviceRefresh } from '@/composables/useMissedValues'
import { useTimers } from '@/composables/useTimers'
import type { Equipment } from '@/types/records'
import { wholeOrLowest } from '@/utils/climate/temperature'
import { hasMasterSwitch, PARTS, partsOf, temperatureNames, type Part } from '@/utils/controllerParts'
import { withDecimals } from '@/utils/readings'
import { useClimateFunctions } from './useClimateFunctions'

/** How long a panel needs to report a part that was just enabled or disabled. */
const PANEL_DELAY_MS = 300

interface Options {
  masterTag: string
  /** Shows every part as off while the master switch is. */
  masterHidesParts?: boolean
}

/** The three-in-one temperature controller: its parts, of which one is chosen, under an optional master switch. */
export function useTempController(device: MaybeRefOrGetter<Equipment>, options: Options) {
  const functions = useClimateFunctions(device, { controlsOnly: true })
  const isMastered = computed(() => hasMasterSwitch(toValue(device)))
  const master = functions.power('总开关', { tag: options.masterTag })
  const isHeldOff = computed(() => isMastered.value && master.isOff)

  function usePart(name: Part) {
    const power = functions.power(`${name}开关`, { tag: '[开关控制]', mayAct: () => !isHeldOff.value })
    const mayAct = () => !isMastered.value || !(master.isOff || power.isOff)
    return reactive({
      name,
      power,
      isOn: computed(() => power.isOn && !(options.masterHidesParts && isHeldOff.value)),
      isAllowed: computed(mayAct),
      temperature: functions.temperature(() => temperatureNames(toValue(device), name), {
        tag: '[空调温度控制]',
        rule: wholeOrLowest,
        mayAct,
      }),
      mode: name === '地暖' ? undefined : functions.choice(`${name}模式`, { tag: '[模式控制]', mayAct }),
      speed: name === '地暖' ? undefined : functions.choice(`${name}风速`, { wholeValues: true, mayAct }),
    })
  }

  const everyPart = PARTS.map(usePart)
  const parts = computed(() => everyPart.filter(({ name }) => partsOf(toValue(device)).includes(name)))
  /** By name: when the part before it is dropped, its position would lead to another. */
  const chosen = ref<Part>()
  const part = computed(() => parts.value.find(({ name }) => name === chosen.value) ?? parts.value[0])
  // What is on screen stays there, whether it was tapped or not: a tap on plus must not reach another part.
  watch(part, (shown) => (chosen.value = shown?.name ?? chosen.value), { immediate: true, flush: 'sync' })

  function useReading(name: string) {
    const fn = functions.plain(name)
    return computed(() => (fn.exists ? withDecimals(fn.value, 1) : undefined))
  }

  const readAgain = useDeviceRefresh(device)
  const timers = useTimers()

  return {
    isMastered,
    master,
    isHeldOff,
    parts,
    part,
    choosePart: (index: number) => void (chosen.value = parts.value[index]?.name),
    roomTemperature: useReading('室温'),
    humidity: useReading('湿度'),
    /** For `v-on` of the settings. */
    settingsListeners: { valueSet: readAgain, partToggled: () => timers.after(PANEL_DELAY_MS, readAgain) },
  }
}

export type ControllerPart = ReturnType<typeof useTempController>['parts']['value'][number]
