import { system } from '@/platform/system'
import { deviceTypeCatalog } from '@/utils/deviceTypeCatalog'

export function appliancePicture(category: number) {
  if (!system.isPad) return deviceTypeCatalog.setDeviceNewImg(category)
  const prefix = deviceTypeCatalog.setPadDeviceImg(category)
  return prefix && `${prefix}on.png`
}
