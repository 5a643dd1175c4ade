/*
 * Controls one room terminal, gathering quick presses on plus or minus into a single command. Each
 * press shows its temperature at once and restarts a timer; when the timer runs out, or the scope
 * ends first, the last temperature is sent.
 */
import { onScopeDispose, type MaybeRefOrGetter } from 'vue'
import { useTimers } from '@/composables/useTimers'
import type { Equipment } from '@/types/records'
import { withinBounds } from '@/utils/climate/temperature'
import { useClimateFunctions } from './useClimateFunctions'

/** A run of presses on plus or minus sends only its last temperature. */
const RUN_OF_PRESSES_MS = 500

/** A room terminal of the five-constant system. */
export function useTerminal(terminal: MaybeRefOrGetter<Equipment>) {
  const functions = useClimateFunctions(terminal, { withTypes: true })
  const temperature = functions.temperature('设定温度', {
    tag: '[温度控制]',
    rule: withinBounds,
    usualBounds: { min: 16, max: 35 },
  })
  // A value that matches no option is read as the first option, so the switch may show as on
  // without a valid value.
  const running = (name: string, tag: string) =>
    functions.power(name, { tag, names: { on: '开机', off: '关机' }, elseFirst: true })

  const timers = useTimers()
  let pending: number | undefined

  // Dropping the pending press keeps its timer from later sending an older temperature over the
  // one now held.
  function hold(degrees: number) {
    timers.cancelAll()
    pending = undefined
    temperature.hold(degrees)
  }

  function sendPending() {
    if (pending !== undefined) temperature.send(pending)
    // Cleared after sending, so that the call at the end of the scope doesn't send the same
    // temperature twice.
    pending = undefined
  }

  function step(by: 1 | -1) {
    // Counts from the temperature on screen, so presses add up: from 22, presses at 0, 200 and 400
    // ms lead to 25, sent once at 900 ms.
    const degrees = temperature.after(by)
    if (degrees === undefined) return
    hold(degrees)
    // Must come after the hold, which clears the pending value.
    pending = degrees
    timers.after(RUN_OF_PRESSES_MS, sendPending)
  }

  // Closing the card must not lose the last press.
  onScopeDispose(sendPending)

  return {
    roomTemperature: functions.plain('室温'),
    humidity: functions.plain('湿度'),
    temperature,
    hold,
    step,
    mode: functions.choice('运行模式', { tag: '[模式控制]' }),
    speed: functions.choice('风盘风速', { tag: '[风速控制]' }),
    radiations: {
      顶辐射: running('顶辐射开关', '[顶辐射开关控制]'),
      地辐射: running('地辐射开关', '[地辐射开关控制]'),
    },
    fanCoil: running('风盘开关', '[风机开关控制]'),
  }
}
