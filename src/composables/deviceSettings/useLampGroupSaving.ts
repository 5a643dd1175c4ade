import { toValue, type MaybeRefOrGetter } from 'vue'
import { useSingleFlight } from '@/composables/useSingleFlight'
import type { Equipment, Id, Room } from '@/types/records'
import { ask, askDevice } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { isEmptyDevice } from '@/utils/deviceRecord'
import { isGroup } from '@/utils/deviceSettings/groupMembers'
import { createMerge } from '@/utils/ids'

type Place = Pick<Room, 'room_id' | 'room_name'>

/**
 * Makes a lamp a group, or changes the group that it is. The device's own list of members is the one that the editor
 * has read. A name or room that wasn't changed here is left out: another phone may have changed it. It succeeds once:
 * after that the editor is leaving.
 */
export function useLampGroupSaving(source: MaybeRefOrGetter<Equipment>) {
  let isSaved = false
  const merge = createMerge()

  return useSingleFlight(async (memberIds: readonly Id[], name?: string, room?: Place) => {
    if (isSaved) return false
    const device = toValue(source)
    const { equipment_id } = device
    const loading = 'loading...'
    const reply = await askDevice(cloudApi.getDeviceDetail, { equipment_id }, { loading })
    if (!reply) return false
    // A reply without the record tells of no change.
    const now = isEmptyDevice(reply) ? device : reply
    const equipment_name = name ?? now.equipment_name
    const { room_id, room_name } = room ?? now
    const equipment_groups = merge(memberIds, device.equipment_groups, now.equipment_groups)
    const operation = isGroup(now) ? cloudApi.editorDeviceGroups : cloudApi.creatDeviceGroups
    const fields = { equipment_name, equipment_id, equipment_groups: equipment_groups.join(','), room_id }
    isSaved = (await ask(operation, fields, { tag: '[新建群组]', loading })) !== undefined
    // Not every host reads its devices again, and the next edit starts from this record.
    if (isSaved) Object.assign(device, { equipment_name, room_id, room_name, equipment_groups })
    return isSaved
  })
}
