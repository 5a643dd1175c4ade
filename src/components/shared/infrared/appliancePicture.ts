/*
 * Picks an appliance category's picture from the catalog, with separate lookups for pads and
 * phones.
 */
import { system } from '@/platform/system'
import { deviceTypeCatalog } from '@/utils/deviceTypeCatalog'

export function appliancePicture(category: number) {
  if (!system.isPad) return deviceTypeCatalog.setDeviceNewImg(category)
  return deviceTypeCatalog.padPicture(category)
}
