import { computed, reactive, ref } from 'vue'
import { useAppEvent, useReconnection, useReturn } from '@/composables/useAppEvent'
import { useIsGone } from '@/composables/useIsGone'
import { useLatest } from '@/composables/useLatest'
import { useMask } from '@/composables/useMask'
import { useRooms, type RoomsOptions } from '@/composables/useRooms'
import type { GroupsFunc } from '@/types/scenes'
import { askNamed, type AskOptions } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { sortScenes } from '@/utils/displayOrders'
import { isInEngineerMode } from '@/utils/rights'
import { AUTOMATION, SCENE } from '@/utils/scenes/autoSceneStore'
import { openSceneEditor } from '@/utils/scenes/openSceneEditor'
import type { SceneKind } from '@/utils/scenes/sceneRows'
import { session } from '@/utils/session'
import { sameValue } from '@/utils/values'
import { liveSocket } from '@/utils/websocket/websocket'

interface SceneListOptions extends Pick<RoomsOptions, 'floors' | 'remember'> {
  /** Loads only once the live socket is open. */
  needsSocket?: boolean
  /** Asks for what else the cards show, side by side with the floors. */
  alsoLoad?: (asking?: AskOptions) => unknown
}

const KINDS = {
  scene: { types: SCENE, order: 'SceneSort' },
  automation: { types: AUTOMATION, order: 'AutoSort' },
} as const

/** The home's scenes, or on the second tab its automations, room by room in the user's order. */
export function useSceneList({ needsSocket, alsoLoad, ...roomOptions }: SceneListOptions) {
  const place = useRooms({ ...roomOptions, order: 'sceneRoomSort' })
  const kind = ref<SceneKind>('scene')
  /** The rows of every floor; nothing until those of this tab have come. */
  const arrived = ref<GroupsFunc[]>()
  const runningLoads = ref(0)
  const awaitsSocket = ref(!!needsSocket && liveSocket.state)
  const begin = useLatest()
  /** What was accepted since the rows were last asked for: their reply may not know of it. */
  let changes: (() => void)[] = []

  const mayEdit = computed(() => session.user.online && session.isAdmin)
  /** Engineer mode. A verification can switch it on for as long as the list lives. */
  const isDebug = ref(session.user.online && isInEngineerMode())

  const lists = computed(() =>
    place
      .byRoom(arrived.value ?? [])
      .map((rows, index) =>
        sortScenes(KINDS[kind.value].order, rows, place.rooms.value[index]?.room_id ?? 0),
      ),
  )
  const roomsRows = computed(() => lists.value[place.roomIndex.value] ?? [])

  /** Why a page is empty, when it is. */
  const state = computed(() => {
    const hasNoRooms = session.user.home === '' || (place.haveArrived.value && place.rooms.value.length === 0)
    if (arrived.value || hasNoRooms) return 'loaded'
    if (awaitsSocket.value) return 'waiting'
    return runningLoads.value > 0 ? 'loading' : 'failed'
  })

  async function loadRows(asking?: AskOptions) {
    if (place.rooms.value.length === 0) return
    const isCurrent = begin()
    changes = []
    runningLoads.value++
    const fields = { types: KINDS[kind.value].types, room_id: 0 }
    const list = await askNamed('groups_func', cloudApi.getSceneList, fields, asking)
    if (list && isCurrent()) {
      arrived.value = list
      for (const change of changes.splice(0)) change()
    }
    runningLoads.value--
  }

  /** True when there are rooms to fill. A remembered place is found by its id; a position that has gone leads to the first. */
  async function loadPlace(asking?: AskOptions) {
    const [floor, room] = [place.floorIndex.value, place.roomIndex.value]
    const hasRooms = await place.load(asking)
    if (roomOptions.remember) return hasRooms
    const isFloorGone = floor > 0 && floor >= place.floors.value.length
    if (isFloorGone) place.floorIndex.value = 0
    if (room >= place.rooms.value.length) place.roomIndex.value = 0
    return hasRooms || isFloorGone
  }

  async function load(asking?: AskOptions) {
    awaitsSocket.value = false
    runningLoads.value++
    alsoLoad?.(asking)
    await place.loadWith(
      () => loadRows(asking),
      () => loadPlace(asking),
    )
    runningLoads.value--
  }

  function chooseKind(chosen: SceneKind) {
    if (chosen !== kind.value) {
      // Any pending reply belongs to the other tab.
      begin()
      arrived.value = undefined
    }
    kind.value = chosen
    return loadRows()
  }

  const mask = useMask()
  const isGone = useIsGone()

  async function chooseFloor(index: number) {
    place.floorIndex.value = index
    place.roomIndex.value = 0
    const hideOwnMask = mask.showBriefly()
    await loadRows()
    hideOwnMask()
  }

  /** Writes what the server has accepted, also into the row that a reload has put in this one's place. */
  function patch(row: GroupsFunc, fields: Partial<GroupsFunc>) {
    const successors = arrived.value?.filter((other) => sameValue(other.groups_func_id, row.groups_func_id))
    for (const each of [row, ...(successors ?? [])]) Object.assign(each, fields)
    changes.push(() => patch(row, fields))
  }

  function drop(gone: GroupsFunc) {
    changes.push(() => drop(gone))
    arrived.value = arrived.value?.filter((row) => !sameValue(row.groups_func_id, gone.groups_func_id))
  }

  /** The editor stays away when the user has left the scene tab before the record came. */
  const edit = (row: GroupsFunc, options: { asCopy?: boolean; loading?: string } = {}) =>
    openSceneEditor(
      { edit: row.groups_func_id, rooms: [...place.allRooms.value, row], ...options },
      () => !isGone(),
    )

  useAppEvent('refreshScene', () => load())
  useAppEvent('updateScene', () => loadRows())
  useReconnection(load)
  useReturn((asking) => awaitsSocket.value || load(asking))
  if (!awaitsSocket.value) void load()

  const { floors, floorIndex, floorId, rooms, roomIndex, room } = place
  return reactive({
    floors,
    floorIndex,
    floorId,
    rooms,
    roomIndex,
    room,
    chooseFloor,
    chooseRoom: (index: number) => (roomIndex.value = index),
    kind,
    chooseKind,
    lists,
    roomsRows,
    state,
    load,
    loadRows,
    patch,
    drop,
    mayEdit,
    isDebug,
    create: () => openSceneEditor({ create: kind.value }),
    edit,
  })
}

export type SceneList = ReturnType<typeof useSceneList>
