import * as v from 'valibot'
import type { Id } from '@/types/records'

/** The body of a request. A field that is not named here is refused. */
export const fields = v.strictObject

export const noFields = fields({})
export const text = v.string()
export const integer = v.pipe(v.number(), v.integer())

/** A value that goes back to the server in the form in which the server gave it. */
export const asReceived = v.union([v.string(), v.number()])

/** The app returns an id in the form that it came in. The simulator gives whole numbers, so it takes no other. */
export const id = v.custom<Id>(Number.isInteger)

/** Ids joined by ",". */
export const joinedIds = v.pipe(v.string(), v.regex(/^(\d+(,\d+)*)?$/, 'Expected ids joined by ","'))

/** 1 for on, 0 for off. */
export const flag = v.pipe(v.number(), v.values([0, 1]))

export const valueRangeEntries = v.array(v.looseObject({ name: text }))
