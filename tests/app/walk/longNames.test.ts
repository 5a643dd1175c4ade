/*
 * Walks the phone and the pad through the day 'longNames'.
 */
import { testBadDay } from './walkTests'

testBadDay('longNames')
