import { computed, reactive, toValue, type MaybeRefOrGetter } from 'vue'
import { useDraggedValue } from '@/composables/useDraggedValue'
import { useFoundFunction } from '@/composables/useFunction'
import type { Equipment, ValueRangeEntry } from '@/types/records'
import { switchState } from '@/utils/cardState'
import { stepWithin, type TemperatureRule } from '@/utils/climate/temperature'
import { boundOf, CONTROL, lastFunction, optionOrFirst, type Bounds } from '@/utils/deviceFunctions'
import { asWholeNumber, clamp, sameValue } from '@/utils/values'

export interface FunctionRules {
  /** Skips settings that have a control's name. */
  controlsOnly?: boolean
  withTypes?: boolean
}

interface Sending {
  tag?: string
  /** Nothing is sent while this returns false. */
  mayAct?: () => boolean
}

interface OptionRules extends Sending {
  /** A value that is no option leaves the last one current. */
  keepsLast?: boolean
  /** Without a current option, the first one is. */
  elseFirst?: boolean
}

interface PowerRules extends OptionRules {
  names?: { on: string; off: string }
}

export interface ChoiceRules extends OptionRules {
  /** Offers only the options with these names; the current one may still be another. */
  known?: readonly string[]
  emptyIsZero?: boolean
  /** Sends "02" as "2". */
  wholeValues?: boolean
  /** For a wheel or a dial, which shows what the finger chose without waiting for the reply. */
  isDragged?: boolean
}

interface TemperatureRules extends Sending {
  rule: TemperatureRule
  /** For a function without bounds of its own. */
  usualBounds?: Bounds
}

const ON_OFF = { on: '开', off: '关' }
const always = () => true

/** The kinds of function that climate devices are made of: switches, choices and set temperatures. */
export function useClimateFunctions(device: MaybeRefOrGetter<Equipment>, rules: FunctionRules = {}) {
  const { controlsOnly, withTypes } = rules

  function plain(names: MaybeRefOrGetter<string | readonly string[]>, tag?: string) {
    const find = () => lastFunction(toValue(device), toValue(names), controlsOnly ? CONTROL : undefined)
    return useFoundFunction(device, find, { operation: 'controlDevice', isSet: CONTROL, withTypes, tag })
  }

  function power(name: string, { tag, mayAct = always, names = ON_OFF, ...reading }: PowerRules) {
    const fn = plain(name, tag)
    const isOn = computed(() => {
      if (reading.keepsLast) return switchState(fn.record)
      return (reading.elseFirst ? optionOrFirst(fn.record) : fn.option)?.name === names.on
    })
    return reactive({
      exists: computed(() => fn.exists),
      isOn,
      /** A device without a switch is neither on nor off. */
      isOff: computed(() => fn.exists && !isOn.value),
      toggle: () => mayAct() && fn.choose(isOn.value ? names.off : names.on),
    })
  }

  function choice(name: string, { tag, mayAct = always, known, ...reading }: ChoiceRules = {}) {
    const fn = plain(name, tag)
    const dragged = reading.isDragged ? useDraggedValue(device, fn) : undefined
    const value = computed(() => (dragged ?? fn).value || (reading.emptyIsZero ? '0' : ''))
    const every = computed(() =>
      fn.options.map((option) =>
        reading.wholeValues ? { ...option, value: asWholeNumber(option.value) ?? option.value } : option,
      ),
    )
    const options = computed(() => every.value.filter(({ name }) => known?.includes(name) ?? true))
    // A screen that always marks one of its buttons can't follow the device into an option that has none.
    const optionOf = (wanted: unknown) =>
      (reading.elseFirst ? options : every).value.find((option) => sameValue(option.value, wanted))
    const current = computed<ValueRangeEntry | undefined>(
      (last) =>
        optionOf(value.value) ??
        (reading.keepsLast ? optionOf(last?.value) : undefined) ??
        (reading.elseFirst ? options.value[0] : undefined),
    )
    return reactive({
      exists: computed(() => fn.exists),
      options,
      current,
      position: computed(() => (current.value ? options.value.indexOf(current.value) : undefined)),
      hold: (option: ValueRangeEntry | undefined) => option && dragged?.hold(option.value),
      letGo: () => dragged?.letGo(),
      /** Returns whether it was accepted. */
      async choose(option: ValueRangeEntry | undefined) {
        if (option && mayAct()) return (dragged ?? fn).send(option.value)
        if (option) dragged?.leave(option.value)
        return false
      },
    })
  }

  function temperature(
    names: MaybeRefOrGetter<string | readonly string[]>,
    { tag, mayAct = always, rule, usualBounds = { min: 16, max: 32 } }: TemperatureRules,
  ) {
    const fn = plain(names, tag)
    const dragged = useDraggedValue(device, fn)
    const bounds = computed(() => ({
      min: boundOf(fn.record, 'min') ?? usualBounds.min,
      max: boundOf(fn.record, 'max') ?? usualBounds.max,
    }))
    const value = computed(() => (fn.exists ? rule(dragged.value, bounds.value) : undefined))
    /** A dial has a position for each whole degree, from 0 to this one. */
    const lastPosition = computed(() => (fn.exists ? bounds.value.max - bounds.value.min : 0))

    /** Without a temperature, sends the one on screen. */
    function send(degrees = value.value) {
      if (degrees === undefined) return
      if (mayAct()) void dragged.send(degrees)
      else dragged.leave(degrees)
    }

    const after = (step: 1 | -1) =>
      value.value === undefined ? undefined : stepWithin(value.value, value.value + step, bounds.value)
    const degreesAt = (position: number) => bounds.value.min + position

    return reactive({
      exists: computed(() => fn.exists),
      bounds,
      value,
      lastPosition,
      position: computed(() =>
        clamp(Math.round((value.value ?? 0) - bounds.value.min), 0, Math.max(lastPosition.value, 0)),
      ),
      hold: dragged.hold,
      letGo: dragged.letGo,
      send,
      after,
      step(step: 1 | -1) {
        if (mayAct() && after(step) !== undefined) send(after(step))
      },
      /** For `v-on` of a dial that counts in positions. */
      dial: {
        changing: (position: number) => dragged.hold(degreesAt(position)),
        changed: (position?: number) => send(position === undefined ? undefined : degreesAt(position)),
        cancel: dragged.letGo,
      },
    })
  }

  return { plain, power, choice, temperature }
}

type Functions = ReturnType<typeof useClimateFunctions>
export type ClimatePower = ReturnType<Functions['power']>
export type ClimateChoice = ReturnType<Functions['choice']>
export type SetTemperature = ReturnType<Functions['temperature']>
