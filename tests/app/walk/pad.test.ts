/*
 * Walks every place of the pad, without extra viewports.
 */
import { testGoodDay } from './walkTests'

testGoodDay('pad')
