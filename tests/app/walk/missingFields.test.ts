/*
 * Walks the phone and the pad through the day 'missingFields'.
 */
import { testBadDay } from './walkTests'

testBadDay('missingFields')
