import { computed, reactive, toValue, type MaybeRefOrGetter } from 'vue'
import type { Equipment, EquipmentAct } from '@/types/records'
import { chooseOption, deviceCommand, type CommandOptions } from '@/utils/deviceCommand'
import {
  boundsOf,
  currentOption,
  findFunction,
  isSwitchedOn,
  lastFunction,
  optionsOf,
} from '@/utils/deviceFunctions'
import { asWholeNumber } from '@/utils/values'

export interface Lookup {
  /** Which function counts where a name occurs twice; the first unless given. */
  takes?: 'first' | 'last'
}

export interface FunctionOptions extends CommandOptions, Lookup {
  /** Looks only among the controls (`CONTROL`) or the settings (`SETTING`). */
  among?: number
}

/**
 * One function of a device, found by its `act_name`: what it holds and how to set it.
 * `send` and `choose` return whether the command was accepted, and do nothing when there is no such function.
 */
export function useFunction(
  device: MaybeRefOrGetter<Equipment>,
  name: MaybeRefOrGetter<string>,
  { among, takes, ...usual }: FunctionOptions = {},
) {
  const find = takes === 'last' ? lastFunction : findFunction
  return useFoundFunction(device, () => find(toValue(device), toValue(name), among), usual)
}

/** Like `useFunction`, for a screen that has its own way of finding the record. */
export function useFoundFunction(
  device: MaybeRefOrGetter<Equipment>,
  find: () => EquipmentAct | undefined,
  usual: MaybeRefOrGetter<CommandOptions> = {},
) {
  const record = computed(find)

  return reactive({
    record,
    exists: computed(() => record.value !== undefined),
    value: computed(() => record.value?.value ?? ''),
    number: computed(() => asWholeNumber(record.value?.value)),
    bounds: computed(() => boundsOf(record.value)),
    options: computed(() => optionsOf(record.value)),
    option: computed(() => currentOption(record.value)),
    isOn: computed(() => isSwitchedOn(record.value)),

    send: (value: string | number | undefined, options?: CommandOptions) =>
      deviceCommand(toValue(device), record.value, value, { ...toValue(usual), ...options }),
    choose: (option: string, options?: CommandOptions) =>
      chooseOption(toValue(device), record.value, option, { ...toValue(usual), ...options }),
  })
}

export type DeviceFunction = ReturnType<typeof useFunction>
