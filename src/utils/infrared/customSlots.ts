import { decimalToHexadecimal } from './infraredCodes'

/** The 64 places in which a controller keeps learned buttons, shared by all its appliances. */
const SLOTS = ['00', '0C'].flatMap((range) =>
  Array.from({ length: 32 }, (_, index) => range + decimalToHexadecimal(index, 2)),
)

/** The first free slot, or nothing when all are in use. */
export function freeSlot(used: string[]) {
  const taken = new Set(used.map((slot) => slot.toLowerCase()))
  return SLOTS.find((slot) => !taken.has(slot.toLowerCase()))
}
