// A measured value as text. One that can't be read never shows as a number.
import { asNumber, asWholeNumber } from './values'

export const NO_READING = '--'

export const withDecimals = (value: unknown, decimals: number) =>
  asNumber(value)?.toFixed(decimals) ?? NO_READING

export const wholePart = (value: unknown) => String(asWholeNumber(value) ?? NO_READING)
