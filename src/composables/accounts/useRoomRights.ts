import { computed, reactive, ref, shallowRef } from 'vue'
import { useLatest } from '@/composables/useLatest'
import type { SubAccount, SubAccountRoom } from '@/types/homes'
import type { Id } from '@/types/records'
import { ask, askList } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { asId, namesRecord } from '@/utils/ids'
import { session } from '@/utils/session'
import { asText, sameValue } from '@/utils/values'

export interface RoomRight extends Omit<SubAccountRoom, 'id'> {
  isSelected: boolean
}

/** The rooms that the user has marked or cleared. */
type Marks = Map<string, boolean>

function readRight(row: SubAccountRoom): RoomRight[] {
  const room_id = asId(row.room_id)
  if (room_id === undefined) return []
  const isSelected = namesRecord(row.id)
  return [{ room_id, room_name: asText(row.room_name), floor_id: row.floor_id, isSelected }]
}

/** The rooms that the chosen sub-account may use. With `savesAtOnce`, every mark is saved as it is made. */
export function useRoomRights({ savesAtOnce }: { savesAtOnce: boolean }) {
  const member = shallowRef<SubAccount>()
  /** Nothing until the rights of this very member are there. */
  const rooms = ref<RoomRight[]>()
  const isLoading = ref(false)
  const hasAll = computed(() => rooms.value?.every((room) => room.isSelected) ?? false)
  const beginLoad = useLatest()

  /** Since the member was chosen. */
  let marks: Marks = new Map()
  /** By account: the newest marks that are still to be sent, and the sending that is under way. */
  const unsent = new Map<Id, Marks>()
  const sending = new Map<Id, Promise<boolean>>()

  async function askRights(user_id: Id) {
    const list = await askList(cloudApi.getSubAccountRoom, { user_id })
    return list?.flatMap(readRight)
  }

  async function choose(chosen: SubAccount | undefined) {
    const isCurrent = beginLoad()
    member.value = chosen
    rooms.value = undefined
    marks = new Map()
    isLoading.value = chosen !== undefined
    if (!chosen) return

    // Asked for sooner, the rights would be those before the last save.
    await sending.get(chosen.user_id)
    if (!isCurrent()) return
    const rights = await askRights(chosen.user_id)
    if (!isCurrent()) return
    rooms.value = rights
    isLoading.value = false
  }

  const reload = () => choose(member.value)

  /** A save replaces the whole set: rooms that weren't touched here stay as another phone has left them. */
  async function send(user_id: Id, changes: Marks, isSameSignIn: () => boolean) {
    const rights = await askRights(user_id)
    if (!rights || !isSameSignIn()) return false
    const granted = rights.filter((room) => changes.get(asText(room.room_id)) ?? room.isSelected)
    const room_id = granted.map((room) => room.room_id)
    return !!(await ask(cloudApi.updateSubAccountRoomOwner, { user_id, room_id }))
  }

  /** Saves go one at a time, and only the newest waits. */
  async function sendInTurn(user_id: Id) {
    const isSameSignIn = session.watchSignIn()
    let isSaved = false
    for (let changes = unsent.get(user_id); changes && isSameSignIn(); changes = unsent.get(user_id)) {
      unsent.delete(user_id)
      isSaved = await send(user_id, changes, isSameSignIn)
    }
    sending.delete(user_id)
    if (!isSaved && savesAtOnce && isSameSignIn() && sameValue(member.value?.user_id, user_id)) void reload()
    return isSaved
  }

  /** Returns whether the marks are stored. */
  async function save() {
    if (!member.value || !rooms.value) return false
    const { user_id } = member.value
    unsent.set(user_id, new Map(marks))
    const turn = sending.get(user_id) ?? sendInTurn(user_id)
    sending.set(user_id, turn)
    return turn
  }

  function mark(which: RoomRight[], isSelected: boolean) {
    for (const room of which) {
      room.isSelected = isSelected
      marks.set(asText(room.room_id), isSelected)
    }
    if (savesAtOnce) void save()
  }

  return reactive({
    member,
    rooms,
    isLoading,
    hasAll,
    choose,
    reload,
    save,
    toggle: (room: RoomRight) => mark([room], !room.isSelected),
    toggleAll: () => mark(rooms.value ?? [], !hasAll.value),
  })
}

export type RoomRights = ReturnType<typeof useRoomRights>
