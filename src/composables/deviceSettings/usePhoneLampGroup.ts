/*
 * Edits a lamp group, or makes one from a lamp, with lists that it reads itself. `load` asks for
 * the rooms and then the devices, brings `device` up to date and derives members, hidden members
 * and candidates from the answer. The sheet works on its own ticks: `beginChoice` copies the
 * members into it and `takeChoice` copies the result back. `save` checks the entries, stores the
 * group and then leaves.
 */
import { computed, ref, shallowRef } from 'vue'
import { useLoadState } from '@/composables/useLoadState'
import { useTimers } from '@/composables/useTimers'
import { toast } from '@/platform/feedback'
import { usePage } from '@/platform/pageStack'
import type { Equipment, Id, Room } from '@/types/records'
import { askDevices } from '@/utils/ask'
import { spreadOver } from '@/utils/byRoom'
import { cloudApi } from '@/utils/cloudApi'
import { idsOf, isEmptyDevice } from '@/utils/deviceRecord'
import {
  isGroup,
  isGroupableLamp,
  isMemberOf,
  lampGroupCandidates,
  membersOutside,
} from '@/utils/deviceSettings/groupMembers'
import { isBlank } from '@/utils/names'
import { sayDone } from '@/utils/sayDone'
import { sameValue } from '@/utils/values'
import { useHomeRooms } from './useHomeRooms'
import { useLampGroupSaving } from './useLampGroupSaving'
import { useMemberChoice } from './useMemberChoice'

const RETURN_DELAY = 1000
/** The editor, the device's settings and the screen that opened those. */
const PAGES_LEFT = 3

/** The phone's lamp group editor: a name, a room, and members that are taken over from a sheet. */
export function usePhoneLampGroup(device: Equipment) {
  // Decided once, because `load` and the saving write into `device`.
  const isEditing = isGroup(device)
  const { rooms, roomsState, haveArrived, loadRooms } = useHomeRooms()
  const saving = useLampGroupSaving(device)
  const page = usePage()
  const timers = useTimers()

  // Stays undefined until a name is entered. That tells an untouched name from a changed one,
  // which `name` alone can't do; `newRoom` does the same for the room.
  const newName = ref<string>()
  const newRoom = shallowRef<Room>()
  const name = computed(() => newName.value ?? (isEditing ? device.equipment_name : ''))
  // A lamp that isn't a group yet gets no room by default, so one has to be picked before saving.
  const ownRoom = () => rooms.value.find((each) => isEditing && sameValue(each.room_id, device.room_id))
  const room = computed(() => newRoom.value ?? ownRoom())
  const members = shallowRef<Equipment[]>([])
  const candidates = shallowRef<Equipment[]>([])
  /** Hidden lamps are not in the home's list, and stay members. */
  let unlistedIds: Id[] = []
  const { state, isLoading, hasFailed, follow } = useLoadState()
  // The first tab holds every candidate, so index 0 is the whole home and the rooms begin at 1.
  const choice = useMemberChoice(candidates, () => [
    { room_id: 0, room_name: '全部', devices: candidates.value },
    ...spreadOver(rooms.value, candidates.value),
  ])

  async function askLamps() {
    if (isEmptyDevice(device)) return []
    if (await loadRooms()) return askDevices(cloudApi.getDeviceList, {}, { tag: '[设备列表]' })
    // A home that is known to have no rooms counts as an empty list; undefined means that the
    // rooms couldn't be read.
    return haveArrived.value && rooms.value.length === 0 ? [] : undefined
  }

  const load = () =>
    follow(askLamps(), (devices) => {
      // Another phone may have changed the group since its record was read.
      const group =
        devices.find((each) => sameValue(each.equipment_id, device.equipment_id) && isGroup(each)) ?? device
      const { equipment_name, room_id, room_name, equipment_groups } = group
      // The saving takes the members in `device` as the list that was read here, so they have to
      // come from the same answer as `members`.
      Object.assign(device, { equipment_name, room_id, room_name, equipment_groups })
      members.value = devices.filter((lamp) => isGroupableLamp(lamp) && isMemberOf(group, lamp))
      // Compared with an empty list every stored member would look hidden: 4 and 9 would both end
      // up in `unlistedIds`. The earlier ids are kept instead.
      if (devices.length > 0) unlistedIds = membersOutside(devices, group.equipment_groups)
      candidates.value = lampGroupCandidates(devices, group)
      // The sheet may be open already.
      choice.mark(idsOf(members.value), true)
    })

  async function save() {
    if (isBlank(name.value)) return toast('群组名称不能为空!')
    if (!room.value) return toast('请先选择区域!')
    // Hidden members count too, so a group with nothing but hidden lamps passes the check below.
    const memberIds = [...idsOf(members.value), ...unlistedIds]
    if (memberIds.length === 0) return toast('请先选择设备!')
    // Passes what was entered, not what is shown: an untouched name or room goes as undefined, and
    // the saving keeps the present one.
    if (!(await saving.run(memberIds, newName.value, newRoom.value))) return
    sayDone(isEditing ? '编辑成功!' : '创建成功!', RETURN_DELAY)
    // The delay equals the toast's time, so the pages close as the message ends.
    timers.after(RETURN_DELAY, () => page.closePages(PAGES_LEFT))
  }

  void load()
  return {
    name,
    newName,
    rooms,
    roomsState,
    room,
    newRoom,
    members,
    choice,
    isLoading,
    hasFailed,
    load,
    save,
    // Starts from the members each time, which drops ticks left over from a sheet that wasn't
    // confirmed.
    beginChoice: () => choice.startWith(idsOf(members.value)),
    // `chosen` is filtered from the candidates. Taken before they have loaded, it would empty the
    // members.
    takeChoice: () => void (state.value === 'loaded' && (members.value = choice.chosen)),
  }
}
