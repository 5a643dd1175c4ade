// What the row of a list says about its scene or automation.
import type { GroupsFunc } from '@/types/scenes'
import { asWholeNumber } from '@/utils/values'

export type SceneKind = 'scene' | 'automation'

/** A fixed scene is run and pictured, but never edited, copied or deleted. */
export const isFixed = (row: GroupsFunc) => asWholeNumber(row.types) === 3

export const isShown = (row: GroupsFunc) => asWholeNumber(row.is_show) !== 0

export const isEnabled = (row: GroupsFunc) => asWholeNumber(row.value) === 1

export const isOfferedToOthers = (row: GroupsFunc) => !!asWholeNumber(row.other_support)
