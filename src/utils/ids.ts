// An id is a name, not a quantity: a server may give it as a number or as any text, and gets it back so.
// A number too long for JavaScript is held as its digits (`platform/json.ts`).
// One id can arrive in both forms, so compare with `sameValue` and key a map by `asText`.
import type { Id } from '@/types/records'
import { asNumber, isScalar, sameValue } from './values'

/** The id as it came, or nothing where the field holds none. */
export const asId = (value: unknown): Id | undefined =>
  isScalar(value) && String(value).trim() !== '' ? value : undefined

/** Whether a field names a record. 0 stands for none, for a new one, or for all rooms. */
export const namesRecord = (value: unknown): value is Id => asId(value) !== undefined && !sameValue(value, 0)

/** For the few fields that want an id as a number. An id that no number can hold stays as it is. */
export function idAsNumber(id: unknown) {
  const number = asNumber(id)
  return Number.isSafeInteger(number) && String(number) === id ? number : asId(id)
}

export const includesId = (ids: readonly Id[], id: unknown) => ids.some((each) => sameValue(each, id))

export const without = (ids: readonly Id[], others: readonly Id[]) =>
  ids.filter((id) => !includesId(others, id))

/**
 * For an edited list: gives `mine` with what another phone has added to the list and taken out of it since it was
 * `before`. What was changed here once is never taken for the other phone's work: it may have been stored though no
 * reply came.
 */
export function createMerge() {
  let own: Id[] = []
  return function merge(mine: readonly Id[], before: readonly Id[], now: readonly Id[]) {
    own = [...own, ...without(mine, before), ...without(before, mine)]
    const takenOut = without(before, [...now, ...own])
    return [...without(mine, takenOut), ...without(now, [...mine, ...before, ...own])]
  }
}
