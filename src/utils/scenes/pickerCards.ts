/*
 * Lets devices, scenes and automations share one picker by turning each record into a card.
 * isDevice tells the two record types apart, and the functions after it branch on its answer. A
 * device gets a picture that depends on the look, a scene gets a backdrop, and an automation gets
 * neither.
 */
import type { Equipment } from '@/types/records'
import type { GroupsFunc } from '@/types/scenes'
import { deviceTypeCatalog } from '@/utils/deviceTypeCatalog'
import { scenePictures } from '@/utils/scenePictures'
import { asText, sameValue } from '@/utils/values'
import { AUTOMATION } from './autoSceneStore'

export const pickKinds = ['devices', 'scenes', 'automations'] as const

export type PickKind = (typeof pickKinds)[number]
export type Pickable = Equipment | GroupsFunc
export type CardLook = 'phone' | 'pad' | 'option'

export const kindNames = { devices: '设备', scenes: '场景', automations: '自动化' }

/**
 * Only the key's presence counts: a device with an empty equipment_act is still a device, and a
 * record without the key is handled as a scene.
 */
export const isDevice = (record: Pickable): record is Equipment => 'equipment_act' in record

export const isScene = (record: Pickable): record is GroupsFunc => !isDevice(record)

export const idOf = (record: Pickable) =>
  asText(isDevice(record) ? record.equipment_id : record.groups_func_id)

export function devicePictureOf({ category_id, classif }: Equipment, look: CardLook) {
  if (look === 'option') return deviceTypeCatalog.setAddDeviceImg(category_id)
  // Has to precede the general phone picture, which would otherwise be returned for these devices
  // too.
  if (look === 'phone' && sameValue(classif, 1)) return '/static/newDeviceImgs/homeGateway-img.png'
  if (look === 'phone') return deviceTypeCatalog.setDeviceNewImg(category_id)
  return deviceTypeCatalog.padPicture(category_id)
}

/** What a record's card shows. The phone's device cards are under their room's tab and don't repeat it. */
export function cardOf(record: Pickable, look: CardLook) {
  const room = asText(record.room_name)
  if (isDevice(record))
    return {
      name: record.equipment_name,
      room: look === 'pad' ? room : '',
      picture: devicePictureOf(record, look),
    }
  const backdrop = sameValue(record.types, AUTOMATION)
    ? undefined
    : scenePictures(record.groups_func_id, look === 'pad' ? 'pad' : 'phone').img
  return { name: asText(record.groups_func_name), room, backdrop }
}
