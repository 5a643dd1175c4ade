import type { Equipment } from '@/types/records'
import {
  AIR_BOX,
  DOOR_LOCK,
  DOOR_SENSOR,
  GAS_SENSOR,
  HVAC_GATEWAY,
  KNOB_PANEL,
  MOTION_SENSOR,
  PRESENCE_RADAR,
  SMOKE_ALARM,
  THERMOMETER,
  WATER_SENSOR,
} from '@/utils/categories'
import { controlsOf } from '@/utils/deviceFunctions'

/** Sensors, locks, the HVAC gateway and the knob panel: their "开关" shows nobody which one they are. */
const WITHOUT_SWITCH_TEST = [
  MOTION_SENSOR,
  GAS_SENSOR,
  SMOKE_ALARM,
  WATER_SENSOR,
  THERMOMETER,
  DOOR_SENSOR,
  AIR_BOX,
  HVAC_GATEWAY,
  KNOB_PANEL,
  DOOR_LOCK,
  PRESENCE_RADAR,
]
const NUMBERED_MODELS = ['VirtualChild_TS0603_VrvlinkAc', 'VirtualChild_TS0603_MaiSiAc']

/** The functions by which a new device can be switched, to see which one it is. */
export function testSwitches(device: Equipment) {
  if (WITHOUT_SWITCH_TEST.includes(device.category_id)) return []
  return controlsOf(device).filter((fn) => fn.act_name.includes('开关'))
}

/** The address of a central air conditioner's indoor unit, as "10-31"; '' for other devices. */
export function unitNumber({ model, ref_num }: Pick<Equipment, 'model' | 'ref_num'>) {
  const address = NUMBERED_MODELS.includes(model) && /^[^_]*([\da-f]{2})([\da-f]{2})(?:_|$)/i.exec(ref_num)
  return address
    ? address
        .slice(1)
        .map((byte) => parseInt(byte, 16))
        .join('-')
    : ''
}
