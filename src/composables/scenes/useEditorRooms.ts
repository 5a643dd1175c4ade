import { computed, shallowRef } from 'vue'
import { useRooms, type RoomsOptions } from '@/composables/useRooms'
import type { Floor, Room } from '@/types/records'
import { autoSceneStore } from '@/utils/scenes/autoSceneStore'
import { sameValue } from '@/utils/values'
import type { EditedRecord } from './useEditedRecord'

export interface EditorRoomsOptions extends Pick<RoomsOptions, 'floors' | 'withoutUser'> {
  /** A record without a listed room, and a floor just chosen, get their first room. */
  takesFirstRoom?: boolean
}

/** The floor and the room under which the edited record is listed. */
export function useEditorRooms(
  { isHeld, unanswered }: EditedRecord,
  { takesFirstRoom, ...loading }: EditorRoomsOptions,
) {
  const asking = { tag: '[房间列表]', failureTag: '[AreaManageError]', unanswered }
  const { floors, hasFloors, allRooms, roomsState, load } = useRooms({ ...loading, order: false, asking })
  const floor = shallowRef<Floor>()
  const room = computed(() => allRooms.value.find((room) => sameValue(room.room_id, autoSceneStore.room_id)))
  const rooms = computed(() =>
    allRooms.value.filter((room) => !hasFloors.value || sameValue(room.floor_id, floor.value?.floor_id)),
  )

  function chooseRoom(chosen: Room | undefined) {
    if (!chosen) return
    autoSceneStore.room_id = chosen.room_id
    autoSceneStore.room_name = chosen.room_name
  }

  function chooseFloor(chosen: Floor | undefined) {
    if (!chosen) return
    floor.value = chosen
    if (takesFirstRoom) chooseRoom(rooms.value[0])
  }

  const floorOf = (room: Room | undefined) =>
    floors.value.find((floor) => sameValue(floor.floor_id, room?.floor_id))

  /** Goes back to the floor of the record's room. */
  const showOwnFloor = () => (floor.value = floorOf(room.value) ?? floor.value)

  /** May run again after a failure: a new record can't be saved without a room. */
  async function loadRooms() {
    await load()
    if (!isHeld()) return
    if (takesFirstRoom) floor.value = floorOf(room.value ?? allRooms.value[0]) ?? floors.value[0]
    else showOwnFloor()
    chooseRoom(room.value ?? (takesFirstRoom ? rooms.value[0] : undefined))
  }

  void loadRooms()
  return {
    floors,
    hasFloors,
    floor,
    rooms,
    room,
    roomsState,
    loadRooms,
    chooseFloor,
    chooseRoom,
    showOwnFloor,
  }
}

export type EditorRooms = ReturnType<typeof useEditorRooms>
