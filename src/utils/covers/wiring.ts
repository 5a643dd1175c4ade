// Which functions work a cover's motor, and how they are found in its record.
import type { Equipment } from '@/types/records'
import { findFunction, lastFunction } from '@/utils/deviceFunctions'

export type CoverAction = 'open' | 'pause' | 'close'

export interface Wiring {
  /** Prefix of the three names on a cover of several layers: "布帘". */
  layer?: string
  /** In place of "开关", where layers share all but their switches. */
  switchName?: string
  /** Which of several records with one name counts. */
  takes: 'first' | 'last'
  /** Looks only among the functions with this `is_set`. */
  among?: number
  /** Pauses with the first entry of the list, whatever its name. */
  pausesByFirstEntry?: boolean
  tags: { switch: string; pause: string; position: string }
}

export const CURTAIN_TAGS = { switch: '[窗帘控制]', pause: '[窗帘暂停]', position: '[窗帘位置控制]' }

export function wiredFunction(device: Equipment, name: string, { takes, among }: Wiring) {
  return (takes === 'first' ? findFunction : lastFunction)(device, name, among)
}
