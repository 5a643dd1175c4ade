/*
 * Walks the phone and the pad through the day 'refused'.
 */
import { testBadDay } from './walkTests'

testBadDay('refused')
