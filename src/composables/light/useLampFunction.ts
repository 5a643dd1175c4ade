/*
 * Joins a lamp's function, found by its name, with the value that a finger is dragging, and holds
 * the command settings that the lamp controls share.
 */
import { computed, reactive, toRefs, type MaybeRefOrGetter } from 'vue'
import { useDraggedValue } from '@/composables/useDraggedValue'
import { useFunction, type FunctionOptions } from '@/composables/useFunction'
import type { Equipment } from '@/types/records'
import type { CommandOptions } from '@/utils/deviceCommand'
import { CONTROL, isHidden } from '@/utils/deviceFunctions'

export const LAMP_COMMAND: CommandOptions = {
  operation: 'controlDevice',
  isSet: CONTROL,
  withTypes: true,
  tag: '[灯光控制]',
}

/** A function of a lamp that a finger drags. */
export function useLampFunction(
  device: MaybeRefOrGetter<Equipment>,
  name: string,
  options?: FunctionOptions,
) {
  // The caller's options come last and win, so a `tag` given there replaces the common one.
  const fn = useFunction(device, name, { ...LAMP_COMMAND, ...options })
  // `toRefs` keeps the dragged fields live; spreading the reactive object itself would copy their
  // values once.
  return reactive({
    ...toRefs(useDraggedValue(device, fn)),
    record: computed(() => fn.record),
    isShown: computed(() => fn.exists && !isHidden(fn.record)),
  })
}
