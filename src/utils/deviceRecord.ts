import { isReactive, reactive } from 'vue'
import type { Equipment } from '@/types/records'
import { asId, namesRecord } from './ids'
import { asNumber, asRecord, asRecords, asText } from './values'

const DEVICE_TEXTS = ['equipment_name', 'category_name', 'ref_num', 'room_name', 'vendor', 'model']
const DEVICE_NUMBERS = ['category_id']
const DEVICE_IDS = ['equipment_id', 'room_id']
const FUNCTION_TEXTS = ['act_name', 'show_name', 'value']
const FUNCTION_NUMBERS = ['is_set', 'value_type']

function wellFormed(record: Record<string, unknown>, texts: string[], numbers: string[]) {
  const copy = { ...record }
  for (const field of texts) copy[field] = asText(copy[field])
  for (const field of numbers) copy[field] = asNumber(copy[field]) ?? 0
  return copy
}

function memberIds(groups: unknown) {
  const ids: unknown[] = Array.isArray(groups) ? groups : (asText(groups).match(/[^\s,"[\]]+/g) ?? [])
  return ids.flatMap((id) => asId(id) ?? [])
}

/**
 * Makes one reactive device record of whatever a server sent. The fields that screens draw and
 * compare get their promised types; ids, and what is only sent back, stay as they came.
 */
export function readDevice(sent: unknown): Equipment {
  const device = wellFormed(asRecord(sent), DEVICE_TEXTS, DEVICE_NUMBERS)
  for (const field of DEVICE_IDS) device[field] = asId(device[field]) ?? 0
  device.equipment_groups = memberIds(device.equipment_groups)
  device.equipment_act = asRecords(device.equipment_act).map((fn) =>
    wellFormed(fn, FUNCTION_TEXTS, FUNCTION_NUMBERS),
  )
  return reactive(device) as unknown as Equipment
}

/** Records without an id are dropped: they would be taken for each other. */
export const readDevices = (sent: unknown) =>
  asRecords(sent)
    .map(readDevice)
    .filter((device) => !isEmptyDevice(device))

/** A page's parameter: the opener's own live record where it is one. */
export const openedDevice = (given: unknown) => (isReactive(given) ? (given as Equipment) : readDevice(given))

/** What a screen holds until its device has arrived. */
export const emptyDevice = () => readDevice({})

export const isEmptyDevice = (device: Equipment) => !namesRecord(device.equipment_id)

/** The device's room and name, without the separator where it has no room. */
export const roomAndName = (device: Equipment, separator: string) =>
  [device.room_name, device.equipment_name].filter(Boolean).join(separator)

export const idsOf = (devices: readonly Pick<Equipment, 'equipment_id'>[]) =>
  devices.map((device) => device.equipment_id)
