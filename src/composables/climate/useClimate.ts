import type { MaybeRefOrGetter } from 'vue'
import type { Equipment } from '@/types/records'
import { AIR_MODES, FRESH_MODES } from '@/utils/climate/modes'
import { asReceived, withinBounds } from '@/utils/climate/temperature'
import { useClimateFunctions, type ChoiceRules, type FunctionRules } from './useClimateFunctions'

interface ClimateOptions extends FunctionRules {
  /** While the device is off, only its switch sends. */
  restsWhileOff?: boolean
  /** Shows the set temperature as the device reports it, also with a fraction or outside the bounds. */
  showsAsReceived?: boolean
  /** A switch value that is neither on nor off counts as off, rather than changing nothing. */
  unknownIsOff?: boolean
  modes?: ChoiceRules
  speeds?: ChoiceRules
}

/** What the three pop-ups of the pad have in common. */
export const PAD_CLIMATE: ClimateOptions = { controlsOnly: true, restsWhileOff: true, showsAsReceived: true }

/** An air conditioner, a floor heating or a fresh-air unit. Each has some of these functions. */
export function useClimate(
  device: MaybeRefOrGetter<Equipment>,
  kind: '空调' | '地暖' | '新风',
  options: ClimateOptions = {},
) {
  const functions = useClimateFunctions(device, options)
  const power = functions.power('开关', { tag: `[${kind}开关控制]`, keepsLast: !options.unknownIsOff })
  const mayAct = () => !(options.restsWhileOff && power.isOff)

  return {
    power,
    temperature: functions.temperature('温度', {
      tag: `[${kind}温度控制]`,
      rule: options.showsAsReceived ? asReceived : withinBounds,
      mayAct,
    }),
    mode: functions.choice('模式', {
      tag: `[${kind}模式控制]`,
      known: Object.keys(kind === '新风' ? FRESH_MODES : AIR_MODES),
      mayAct,
      ...options.modes,
    }),
    speed: functions.choice('风速', { tag: `[${kind}风速控制]`, mayAct, ...options.speeds }),
    circulation: functions.choice('循环', { tag: `[${kind}循环控制]`, known: ['内循环', '外循环'], mayAct }),
    roomTemperature: functions.plain('室温'),
    humidity: functions.plain('湿度'),
    valve: functions.plain('阀门'),
  }
}
