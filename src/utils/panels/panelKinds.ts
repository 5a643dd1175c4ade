import type { Equipment } from '@/types/records'
import {
  ANDROID_PANELS,
  HVAC_GATEWAY,
  INFRARED_CONTROLLER,
  KNOB_PANEL,
  RIPPLE_PANEL,
} from '@/utils/categories'
import { deviceTypeCatalog } from '@/utils/deviceTypeCatalog'
import { UPGRADE_DONE } from '@/utils/firmware/progress'
import { isInEngineerMode } from '@/utils/rights'
import { session } from '@/utils/session'
import { asWholeNumber, sameValue } from '@/utils/values'

const HOME_GATEWAY_CLASS = 1

export const isAndroidPanel = (panel: Equipment) => ANDROID_PANELS.includes(panel.category_id)

/** What fills the left column of the pad's detail. Only sub-devices can be shown without function records. */
export function padSectionOf({ category_id, equipment_act }: Equipment) {
  if (category_id === HVAC_GATEWAY) return 'hvac'
  if (category_id === INFRARED_CONTROLLER) return 'infrared'
  if (equipment_act.length === 0) return 'bare'
  if (category_id === KNOB_PANEL) return 'knob'
  return category_id === RIPPLE_PANEL ? 'ripple' : 'keys'
}

/** Engineer mode as the panel screens have it: never in a KNX home. */
export const isPanelEngineer = () => !session.isKnx && isInEngineerMode()

/** The percentage of a running firmware upgrade; nothing while none is known to run. */
export function upgradeProgress(panel: Equipment) {
  const percent = asWholeNumber(panel.upgrade)
  return percent !== undefined && percent < UPGRADE_DONE ? Math.max(percent, 0) : undefined
}

/** A panel that doesn't say that it is idle may be upgrading. */
export const isAtRest = (panel: Equipment) => asWholeNumber(panel.upgrade) === UPGRADE_DONE

/** A home gateway has the category of a plain wall panel, and a kind without a picture gets that of the list. */
const pictureBy = (pictureOf: (category: number) => string) => (panel: Equipment) =>
  sameValue(panel.classif, HOME_GATEWAY_CLASS)
    ? '/static/newDeviceImgs/homeGateway-img.png'
    : pictureOf(panel.category_id) || deviceTypeCatalog.setPanelImg(panel.category_id)

export const phoneListPicture = pictureBy(deviceTypeCatalog.setPanelImg)
export const phonePicture = pictureBy(deviceTypeCatalog.setAddDeviceImg)
export const padPicture = pictureBy(deviceTypeCatalog.padPicture)
