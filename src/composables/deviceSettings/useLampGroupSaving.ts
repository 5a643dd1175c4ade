import { toValue, type MaybeRefOrGetter } from 'vue'
import { useSingleFlight } from '@/composables/useSingleFlight'
import type { Equipment, Id, Room } from '@/types/records'
import { ask } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { isGroup } from '@/utils/deviceSettings/groupMembers'

type Place = Pick<Room, 'room_id' | 'room_name'>

/** Makes a lamp a group, or changes the group that it is. It succeeds once: after that the editor is leaving. */
export function useLampGroupSaving(source: MaybeRefOrGetter<Equipment>) {
  let isSaved = false

  return useSingleFlight(
    async (equipment_name: string, { room_id, room_name }: Place, memberIds: readonly Id[]) => {
      if (isSaved) return false
      const device = toValue(source)
      const operation = isGroup(device) ? cloudApi.editorDeviceGroups : cloudApi.creatDeviceGroups
      const fields = {
        equipment_name,
        equipment_id: device.equipment_id,
        equipment_groups: memberIds.join(','),
        room_id,
      }
      const asking = { tag: '[新建群组]', loading: 'loading...' }
      isSaved = (await ask(operation, fields, asking)) !== undefined
      // Not every host reads its devices again, and the next edit starts from this record.
      if (isSaved)
        Object.assign(device, { equipment_name, room_id, room_name, equipment_groups: [...memberIds] })
      return isSaved
    },
  )
}
