import type { Equipment } from '@/types/records'
import { deviceTypeCatalog } from '@/utils/deviceTypeCatalog'
import { sameValue } from '@/utils/values'

const IRREPLACEABLE_TYPES = [5, 6]

/** A device that was set up before its hardware existed. */
export const isPlaceholder = (device: Equipment) => device.ref_num === ''

const isReplaceable = (device: Equipment) => !IRREPLACEABLE_TYPES.includes(Number(device.types))

/** Whether the phone's settings and the add-device screens let this device take another's place. */
export const offersReplacement = (device: Equipment) => isReplaceable(device) && Number(device.types) !== 9

export const padOffersReplacement = (device: Equipment) =>
  isReplaceable(device) && !deviceTypeCatalog.filterInfraredType(device.category_id)

/** The devices whose place this one may take, in the list's order. */
export function replacementCandidates(devices: readonly Equipment[], device: Equipment) {
  return devices.filter(
    (other) =>
      other.category_id === device.category_id &&
      other.classif === device.classif &&
      !sameValue(other.equipment_id, device.equipment_id) &&
      isReplaceable(other),
  )
}

/** The placeholders, the last of them first, and then the others. */
export const placeholdersFirst = (devices: readonly Equipment[]) => [
  ...devices.filter(isPlaceholder).reverse(),
  ...devices.filter((device) => !isPlaceholder(device)),
]
