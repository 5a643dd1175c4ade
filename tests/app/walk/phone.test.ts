/*
 * Walks every place of the phone, with three small viewports besides.
 */
import { testGoodDay } from './walkTests'

testGoodDay('phone')
