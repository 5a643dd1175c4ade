/*
 * Walks the pad's places at the size 'upright', without extra viewports.
 */
import { testGoodDay } from './walkTests'

testGoodDay('upright')
