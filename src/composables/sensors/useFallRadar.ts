/*
 * Gathers a fall-down radar's texts, alarm line, two detection switches and alarm push into one
 * reactive object. All of it is looked up from the device on access, so it follows a changed
 * record; switch commands go out through `useFunction`.
 */
import { computed, reactive } from 'vue'
import { useAlarmPush } from '@/composables/useAlarmPush'
import { useFunction } from '@/composables/useFunction'
import type { Equipment } from '@/types/records'
import { CONTROL, findFunction } from '@/utils/deviceFunctions'
import { alarmLine, movementOf, stateText } from '@/utils/sensors/fallRadar'
import { useEagerSwitch } from './useEagerSwitch'

/** A fall-down radar's states and switches. With `eager`, a detection switch moves before the device reports. */
export function useFallRadar(device: () => Equipment, { eager }: { eager: boolean }) {
  const control = (name: string) => findFunction(device(), name, CONTROL)

  // Both ways return the same shape, `isOn` and `toggle`, so a caller needn't know which one is in
  // use.
  function useDetection(name: string) {
    // Only the radar's own report says that it is watching.
    const detection = useFunction(device, name, { among: CONTROL, operation: 'controlDevice', keep: false })
    const send = (on: boolean) => detection.choose(on ? '开' : '关')
    // `eager` is read once, at setup. The record is passed as a function because the eager switch
    // compares it with each reported one.
    if (eager) return useEagerSwitch(device, { fn: () => detection.record, isOn: () => detection.isOn, send })
    return reactive({ isOn: computed(() => detection.isOn), toggle: () => send(!detection.isOn) })
  }

  return reactive({
    presenceText: computed(() => stateText(control('人体存在状态'))),
    movementText: computed(() => stateText(control('人体移动状态'))),
    movement: computed(() => movementOf(control('人体移动状态'))),
    alarm: computed(() => alarmLine(control('跌倒告警'), control('驻留告警'))),
    stay: useDetection('驻留开关'),
    fall: useDetection('跌倒开关'),
    push: useAlarmPush(device),
  })
}

export type FallRadar = ReturnType<typeof useFallRadar>
