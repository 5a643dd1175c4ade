// Replies, frames and stored values may hold anything. These readers never throw.
import { readJson } from '@/platform/json'

export function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}

export const asRecord = (value: unknown) => (isRecord(value) ? value : {})

export const asList = (value: unknown): unknown[] => (Array.isArray(value) ? value : [])

export const asRecords = (value: unknown) => asList(value).filter(isRecord)

export function isScalar(value: unknown): value is string | number {
  return typeof value === 'string' || (typeof value === 'number' && Number.isFinite(value))
}

export const asText = (value: unknown) => (isScalar(value) ? String(value) : '')

/** The number that a value reads as in full: "12abc" and "" are no number. */
export function asNumber(value: unknown) {
  const text = asText(value).trim()
  return text !== '' && Number.isFinite(Number(text)) ? Number(text) : undefined
}

/** The whole number that a value begins with: "26.5" is 26. */
export function asWholeNumber(value: unknown) {
  const number = parseInt(asText(value), 10)
  return Number.isFinite(number) ? number : undefined
}

/** Servers send ids and values as numbers or as their text; a missing value equals nothing. */
export function sameValue(one: unknown, other: unknown) {
  if (!isScalar(one) || !isScalar(other)) return false
  return typeof one === typeof other ? one === other : asNumber(one) === asNumber(other)
}

export function parseJson(text: unknown): unknown {
  if (typeof text !== 'string') return undefined
  try {
    return readJson(text)
  } catch {
    return undefined
  }
}

export const clamp = (value: number, min: number, max: number) => Math.min(Math.max(value, min), max)
