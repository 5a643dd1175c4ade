/*
 * Walks the phone and the pad through the day 'unanswered'.
 */
import { testBadDay } from './walkTests'

testBadDay('unanswered')
