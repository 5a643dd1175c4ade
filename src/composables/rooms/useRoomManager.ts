import { computed, reactive, ref, shallowRef } from 'vue'
import { askConfirm } from '@/composables/askConfirm'
import { useRooms } from '@/composables/useRooms'
import { useSingleFlight } from '@/composables/useSingleFlight'
import { showLoading, toast } from '@/platform/feedback'
import { failureText } from '@/platform/http'
import type { Id, Room } from '@/types/records'
import { ask, type AskOptions } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { forgetRoom, NO_FLOOR, saveRoomOrder, sortRooms, type RoomOrder } from '@/utils/displayOrders'
import { isBlank } from '@/utils/names'
import { checkAdmin } from '@/utils/rights'
import { sayDone } from '@/utils/sayDone'
import { sameValue } from '@/utils/values'

interface RoomManagerOptions {
  order: RoomOrder
  floorId: Id
  texts: { emptyName: string; added: string; deleteQuestion: string }
  /** How long a success is shown, in milliseconds. */
  doneFor: number
  withoutUser?: boolean
  asking?: AskOptions
  /** Holds a loading mask until the rooms have come for the first time. */
  masksOpening?: boolean
}

const CHANGING: AskOptions = { tag: '[房间管理]', unanswered: failureText }

/** The rooms of one floor. Everybody may sort them; the administrator adds, renames and deletes them. */
export function useRoomManager({
  order,
  floorId,
  texts,
  doneFor,
  masksOpening,
  ...reading
}: RoomManagerOptions) {
  const { allRooms, roomsState, loadRooms } = useRooms({ floors: 'never', order: false, ...reading })
  const rooms = computed(() => {
    const onFloor = allRooms.value.filter((room) => floorId === NO_FLOOR || sameValue(room.floor_id, floorId))
    return sortRooms(order, onFloor, floorId)
  })

  const hideMask = masksOpening ? showLoading('loading...') : undefined
  void loadRooms().then(hideMask)

  const isNaming = ref(false)
  /** None while a new room is being named. */
  const renamed = shallowRef<Room>()

  function askName(room?: Room) {
    if (!checkAdmin()) return
    renamed.value = room
    isNaming.value = true
  }

  function finish(text: string) {
    sayDone(text, doneFor)
    void loadRooms()
  }

  const saving = useSingleFlight(async (room_name: string) => {
    // The dialog can still be tapped while it fades.
    if (!isNaming.value) return
    if (isBlank(room_name)) return toast(texts.emptyName)
    const room = renamed.value
    const isSaved = room
      ? await ask(cloudApi.editorRoom, { room_name, room_id: room.room_id }, CHANGING)
      : await ask(cloudApi.addRoom, { room_name }, CHANGING)
    // Without an answer the room may have been made all the same.
    if (!isSaved) return void loadRooms()
    if (renamed.value === room) isNaming.value = false
    finish(room ? '修改成功!' : texts.added)
  })

  async function remove({ room_id, room_name }: Room) {
    if (!checkAdmin() || !(await askConfirm(`${texts.deleteQuestion} ${room_name} ?`))) return
    if (!(await ask(cloudApi.deleteRoom, { room_id }, CHANGING))) return void loadRooms()
    allRooms.value = allRooms.value.filter((room) => !sameValue(room.room_id, room_id))
    forgetRoom(order, room_id)
    finish('删除成功!')
  }

  return reactive({
    rooms,
    state: roomsState,
    loadRooms,
    naming: { isOpen: isNaming, room: renamed, isSaving: saving.isBusy, save: saving.run },
    add: () => askName(),
    rename: (room: Room) => askName(room),
    remove,
    reorder: (sorted: Room[]) => saveRoomOrder(order, sorted, floorId),
  })
}

export type RoomManager = ReturnType<typeof useRoomManager>
