import { computed, ref, shallowRef } from 'vue'
import { storage } from '@/platform/storage'
import type { Floor, Id, Room } from '@/types/records'
import { askNamed, type AskOptions } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { NO_FLOOR, sortRooms, type RoomOrder } from '@/utils/displayOrders'
import { session } from '@/utils/session'
import { asText, clamp, sameValue } from '@/utils/values'
import { useLatest } from './useLatest'
import type { LoadState } from './useLoadState'

export interface RoomsOptions {
  /**
   * When the floors are asked for. 'whereKnown' spares a local Wi-Fi gateway, which has none;
   * with 'never' the rooms of all floors are one list. 'always' unless said otherwise.
   */
  floors?: 'always' | 'whereKnown' | 'never'
  /** The rooms of all floors are one list, although the floors are asked for. */
  allFloors?: boolean
  /** Asks for the rooms without naming the user and the role. */
  withoutUser?: boolean
  /** How the request for the rooms is logged, and what its failure says. */
  asking?: AskOptions
  /** The stored order of the rooms, "roomSort" unless said otherwise; false keeps the server's. */
  order?: RoomOrder | false
  /** The storage keys under which the choice outlives the screen. */
  remember?: { floor: string; room: string }
  /** The name of an entry with `room_id` 0 that comes before the rooms and holds everything. */
  allRoomsName?: string
}

/** The home's floors and rooms, and the user's choice among them. Nothing is asked before `load`. */
export function useRooms(options: RoomsOptions = {}) {
  const { order = 'roomSort', remember, allRoomsName } = options
  const floors = shallowRef<Floor[]>([])
  /** The rooms of every floor, in the server's order. */
  const allRooms = shallowRef<Room[]>([])
  /** Tells a home without rooms from one whose rooms haven't come. */
  const haveArrived = ref(false)
  const runningLoads = ref(0)
  const roomsState = computed((): LoadState => {
    if (haveArrived.value) return 'loaded'
    return runningLoads.value > 0 ? 'loading' : 'failed'
  })
  const chosenFloor = ref(0)
  /** Whether the user chose it, now or before. Else it gives way when it has no rooms. */
  let isFloorChosen = false
  const chosenRoom = ref(0)
  const beginFloors = useLatest()
  const beginRooms = useLatest()

  const hasFloors = computed(() => floors.value.length > 1)
  const floorIndex = computed({ get: () => within(floors.value, chosenFloor.value), set: chooseFloor })
  const floorId = computed(
    () => (hasFloors.value ? floors.value[floorIndex.value]?.floor_id : undefined) ?? NO_FLOOR,
  )

  /** The chosen floor's rooms, in the user's order. */
  const rooms = computed(() => {
    const onFloor = allRooms.value.filter(
      (room) => options.allFloors || !hasFloors.value || sameValue(room.floor_id, floorId.value),
    )
    const ordered = order ? sortRooms(order, onFloor, floorId.value) : onFloor
    const [first] = ordered
    if (!allRoomsName || !first) return ordered
    return [{ ...first, room_id: 0, room_name: allRoomsName }, ...ordered]
  })
  const roomIndex = computed({ get: () => within(rooms.value, chosenRoom.value), set: chooseRoom })
  const room = computed<Room | undefined>(() => rooms.value[roomIndex.value])

  function chooseRoom(index: number) {
    chosenRoom.value = index
    if (remember && room.value) storage.set(remember.room, room.value.room_id)
  }

  const firstFloorWithRooms = () =>
    floors.value.findIndex(({ floor_id }) =>
      allRooms.value.some((room) => sameValue(room.floor_id, floor_id)),
    )

  /** Shows the floor's first room, or the remembered room when it is on that floor. */
  function chooseFloor(index: number) {
    chosenFloor.value = index
    isFloorChosen = true
    chosenRoom.value = recalled(remember?.room, rooms.value, 'room_id') ?? 0
    if (remember) storage.set(remember.floor, floorId.value)
  }

  function asksForFloors() {
    if (options.floors === 'whereKnown') return session.user.online || session.isKnx
    return options.floors !== 'never'
  }

  /** Asks for the rooms alone. True when they came, the chosen floor has some and no newer load has begun. */
  async function loadRooms(asking?: AskOptions) {
    const isLatest = beginRooms()
    const { user_id, home_role } = session.user
    const fields = options.withoutUser ? {} : { user_id, home_role }
    runningLoads.value++
    const list = await askNamed('room', cloudApi.getRoomList, fields, {
      tag: '[房间数据]',
      ...options.asking,
      ...asking,
    })
    runningLoads.value--
    if (!list || !isLatest()) return false
    const shown = room.value
    allRooms.value = list
    haveArrived.value = true
    const floor = recalled(remember?.floor, floors.value, 'floor_id')
    if (floor !== undefined) {
      chosenFloor.value = floor
      isFloorChosen = floor !== NONE
    }
    if (!isFloorChosen && rooms.value.length === 0) chosenFloor.value = firstFloorWithRooms()
    chosenRoom.value =
      recalled(remember?.room, rooms.value, 'room_id') ??
      placeOf(rooms.value, 'room_id', shown) ??
      roomIndex.value
    return rooms.value.length > 0
  }

  /** False when the load should end here: refused floors don't keep the rooms away, unanswered ones do. */
  async function loadFloors(asking?: AskOptions) {
    const isLatest = beginFloors()
    let isAnswered = false
    async function getFloorList() {
      const reply = await cloudApi.getFloorList({})
      isAnswered = true
      return reply
    }
    const list = await askNamed(
      'floor',
      getFloorList,
      {},
      { tag: '[楼层数据]', failureTag: '[楼层Error]', ...asking },
    )
    if (list && isLatest()) {
      const shown = floors.value[floorIndex.value]
      floors.value = list
      chosenFloor.value = placeOf(list, 'floor_id', shown) ?? chosenFloor.value
    }
    return isAnswered && isLatest()
  }

  /** Asks for the floors, then as `loadRooms`. `asking` says what differs this time. */
  async function load(asking?: AskOptions) {
    runningLoads.value++
    const hasRooms = (!asksForFloors() || (await loadFloors(asking))) && (await loadRooms(asking))
    runningLoads.value--
    return hasRooms
  }

  /** Asks for the rooms, then for what they hold. Once there are rooms, that is read whatever becomes of them. */
  async function loadWith(loadContent: () => Promise<unknown>, findRooms = load) {
    if (rooms.value.length > 0) await Promise.all([findRooms(), loadContent()])
    else if (await findRooms()) await loadContent()
  }

  /** One list per entry of `rooms`, each in the order given. */
  function byRoom<Item extends { room_id: Id }>(items: readonly Item[]) {
    const lists = new Map(rooms.value.map((room) => [asText(room.room_id), [] as Item[]]))
    for (const item of items) lists.get(asText(item.room_id))?.push(item)
    if (allRoomsName) lists.set('0', [...items])
    return rooms.value.map((room) => lists.get(asText(room.room_id)) ?? [])
  }

  return {
    floors,
    hasFloors,
    floorIndex,
    floorId,
    allRooms,
    haveArrived,
    roomsState,
    rooms,
    roomIndex,
    room,
    load,
    loadRooms,
    loadWith,
    byRoom,
  }
}

const NONE = -1

const within = (list: unknown[], index: number) => clamp(index, 0, Math.max(list.length - 1, 0))

/** The place of the remembered entry: `NONE` when it is gone, nothing when nothing is remembered. */
function recalled<Item>(key: string | undefined, list: Item[], field: keyof Item) {
  const id = key ? asText(storage.get(key)) : ''
  if (id === '') return undefined
  return list.findIndex((item) => sameValue(item[field], id))
}

/** Where the entry stands that stood elsewhere before somebody added or removed others. */
function placeOf<Item>(list: Item[], field: keyof Item, shown: Item | undefined) {
  const place = shown ? list.findIndex((item) => sameValue(item[field], shown[field])) : NONE
  return place === NONE ? undefined : place
}

/** An entry of the room bar's menu. */
export interface MenuEntry {
  name: string
  /** False when the menu should stay open. */
  choose: () => unknown
}
