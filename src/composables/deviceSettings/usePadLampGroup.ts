/*
 * Edits a lamp group, or makes one from a lamp, out of devices that the host already holds. An
 * edit starts at once from the host's record and asks for the stored group in the meantime. `save`
 * waits for that answer, so that the ticks and `device` rest on the same list of members, and then
 * hands the ids to `useLampGroupSaving`.
 */
import { computed, ref } from 'vue'
import { askConfirm } from '@/composables/askConfirm'
import { toast } from '@/platform/feedback'
import type { Equipment, Room } from '@/types/records'
import { askDevice } from '@/utils/ask'
import { spreadOver } from '@/utils/byRoom'
import { cloudApi } from '@/utils/cloudApi'
import { idsOf } from '@/utils/deviceRecord'
import {
  hostedDevices,
  isGroup,
  membersOutside,
  padLampGroupCandidates,
  type HostDevices,
} from '@/utils/deviceSettings/groupMembers'
import { sayDone } from '@/utils/sayDone'
import { sameValue } from '@/utils/values'
import { useLampGroupSaving } from './useLampGroupSaving'
import { useMemberChoice } from './useMemberChoice'

/** The pad's lamp group editor. It chooses from its host's devices, and an edit keeps name and room. */
export function usePadLampGroup(device: Equipment, rooms: readonly Room[], lists: HostDevices) {
  // Decided once, so that what is later written into `device` can't switch the mode between the
  // question, the request and the message.
  const isEditing = isGroup(device)
  const devices = hostedDevices(lists)
  const candidates = computed(() => padLampGroupCandidates(devices, device))
  const saving = useLampGroupSaving(device)

  const name = ref('')
  const roomId = ref(device.room_id)
  const room = computed(() => rooms.find((each) => sameValue(each.room_id, roomId.value)))
  const choice = useMemberChoice(candidates, () => spreadOver(rooms, candidates.value))
  // These are the members that `catchUp` later compares as `before`. Run after `takeChanges`, this
  // would wipe the merged ticks.
  choice.startWith(device.equipment_groups)

  /** Another phone may have changed the group since the host read it. */
  async function catchUp() {
    const { equipment_id, equipment_groups: before } = device
    const group = await askDevice(cloudApi.getDeviceDetail, { equipment_id })
    if (!group || !isGroup(group)) return
    const { equipment_name, room_id, room_name, equipment_groups: now } = group
    choice.takeChanges(before, now)
    // The saving compares with `device.equipment_groups` as the list that the editor has read, so
    // it has to match the ticks just merged.
    Object.assign(device, { equipment_name, room_id, room_name, equipment_groups: now })
  }
  const isCurrent = isEditing ? catchUp() : undefined

  /** True when the group was stored. */
  async function save() {
    await isCurrent
    // With 4, 7 and 9 stored, 4 and 7 in the host's lists and just 4 ticked, this gives 4 and 9: a
    // member that the host doesn't list can't be unticked here and is kept.
    const memberIds = [...idsOf(choice.chosen), ...membersOutside(devices, device.equipment_groups)]
    if (memberIds.length === 0) {
      toast('请先选择设备!')
      return false
    }
    if (isEditing && !(await askConfirm('是否确定修改更新此群组?'))) return false
    // Without a name and room the saving sends the present ones, so an edit can't undo a renaming
    // or move made elsewhere.
    const isSaved = await (isEditing ? saving.run(memberIds) : saving.run(memberIds, name.value, room.value))
    if (!isSaved) return false
    sayDone(isEditing ? '更新成功!' : '创建成功!', 2000)
    return true
  }

  return { isEditing, name, roomId, room, choice, save }
}
