/*
 * Hands `testBadDay` the day that empties arrays and sets `value_range` to '[]'.
 */
import { testBadDay } from './walkTests'

testBadDay('emptyLists')
