// A unit behind an HVAC gateway carries its bus address in its hardware number: "00124B3C4D_1" is at 60-77.
import type { Equipment } from '@/types/records'

type Unit = Pick<Equipment, 'ref_num'>

function addressOf({ ref_num }: Unit) {
  const digits = ref_num.replace(/_.*/s, '').slice(-4)
  return /^[\da-f]+$/i.test(digits) ? parseInt(digits, 16) : undefined
}

export function addressLabel(unit: Unit) {
  const address = addressOf(unit)
  return address === undefined ? '' : `${address >> 8}-${address & 255}`
}

export const byAddress = <Item extends Unit>(units: readonly Item[]) =>
  [...units].sort((one, other) => (addressOf(one) ?? 0) - (addressOf(other) ?? 0))
