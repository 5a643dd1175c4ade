/*
 * Splits an action's stored delay into padded texts for four wheels, and joins picked wheels into
 * a count again. Both directions must keep to the same unit, or a delay would change by being
 * edited. Labels pair with wheels by index.
 */
import { countedColumn, minuteColumn } from '@/utils/clock'
import { twoDigits } from '@/utils/dateFormat'
import { asWholeNumber } from '@/utils/values'

// An action's `timer` counts 100 ms units, on the wire and in every editor alike.
export const msPerUnit = 100

/** A delay as its wheels show it. */
export interface DelayTexts {
  hour: string
  minutes: string
  second: string
  milliseconds?: string
}

const tenthColumn = Array.from({ length: 10 }, (_, tenth) => `${tenth}00`)

export const delayColumns = [countedColumn(0, 5), minuteColumn, minuteColumn, tenthColumn]

export const delayLabels = ['时', '分', '秒', '毫秒']

/**
 * A missing or negative count becomes 0, no delay.
 */
export const delayUnitsOf = (timer: unknown) => Math.max(asWholeNumber(timer) ?? 0, 0)

/**
 * 37234 gives 01, 02, 03 and 400. Hours don't wrap, however large the count.
 */
export function delayToTime(timer: unknown): Required<DelayTexts> {
  const units = delayUnitsOf(timer)
  return {
    hour: twoDigits(Math.floor(units / 36_000)),
    minutes: twoDigits(Math.floor(units / 600) % 60),
    second: twoDigits(Math.floor(units / 10) % 60),
    milliseconds: `${units % 10}00`,
  }
}

/**
 * Pauses from `appendPause` have no milliseconds, hence the defaults.
 */
export const delayWheels = (delay: Partial<DelayTexts>) => [
  delay.hour ?? '00',
  delay.minutes ?? '00',
  delay.second ?? '00',
  delay.milliseconds ?? '000',
]

export function wheelsToUnits(wheels: string[]) {
  const [hours = 0, minutes = 0, seconds = 0, ms = 0] = wheels.map((text) => asWholeNumber(text) ?? 0)
  // 01, 02, 03 and 400 give 3723 * 10 + 4 = 37234.
  return ((hours * 60 + minutes) * 60 + seconds) * 10 + Math.floor(ms / msPerUnit)
}

export const delayText = (timer: unknown) =>
  delayWheels(delayToTime(timer))
    .map((text, index) => text + delayLabels[index])
    .join('')
