/*
 * Hands `testBadDay` the day that swaps each `value_range` for odd text.
 */
import { testBadDay } from './walkTests'

testBadDay('brokenRanges')
