import { computed, ref, toRaw } from 'vue'
import { useAppEvent, useReconnection } from '@/composables/useAppEvent'
import { useLiveDevices } from '@/composables/useLiveDevices'
import { useFrameListener } from '@/composables/useLiveFrames'
import type { LoadState } from '@/composables/useLoadState'
import { useRooms, type RoomsOptions } from '@/composables/useRooms'
import { useTimers } from '@/composables/useTimers'
import { isLeftAlone } from '@/platform/leftAlone'
import { onPageShow, usePage } from '@/platform/pageStack'
import { isAppInFront } from '@/platform/system'
import { QUIETLY, type AskOptions } from '@/utils/ask'
import { deviceTypeCatalog } from '@/utils/deviceTypeCatalog'
import { sortDevices } from '@/utils/displayOrders'
import { takeHeadStart } from '@/utils/headStart'
import { prepareToBeAway } from '@/utils/notifications'
import { askOnlineStates } from '@/utils/onlineStates'
import { session } from '@/utils/session'

/** What others add, rename or remove is announced by nobody. A large home's list is long, so it isn't read often. */
const READ_AGAIN = 5 * 60_000
/** A new member gets the first room from the administrator, perhaps just now. */
const READ_EMPTY_AGAIN = 30_000
/** After a touch for this long, nothing is read that could move what the finger aims at. */
const PAUSE = 3000

interface HomeOptions extends RoomsOptions {
  /** How its failures are told. */
  telling?: AskOptions
  /** Asks for what else the rooms show. */
  alsoLoad?: (asking: AskOptions) => unknown
}

/** The current home, room by room. It is read again when it is shown and now and then, and kept live in between. */
export function useHome({ telling = {}, alsoLoad, ...roomOptions }: HomeOptions) {
  const place = useRooms(roomOptions)
  const { arrived, devices, handleFrame, read } = useLiveDevices({
    keeps: (device) => !deviceTypeCatalog.filterConstantType(toRaw(device).category_id),
  })
  // Listens without claiming the frames, so that the cards are current when a page above them closes.
  useFrameListener(handleFrame)
  const runningLoads = ref(0)
  let readAt = 0

  /** One list for each room, in the user's order. */
  const lists = computed(() =>
    place
      .byRoom(devices.value)
      .map((list, index) => sortDevices('deviceSort', list, place.rooms.value[index]?.room_id ?? 0)),
  )
  const state = computed((): LoadState => {
    if (place.haveArrived.value && (arrived.value || place.rooms.value.length === 0)) return 'loaded'
    return runningLoads.value > 0 ? 'loading' : 'failed'
  })

  const { isFront } = usePage()
  // A covered page loads only when it is shown, and by then the prefetched list is stale.
  let headStart = isFront.value ? takeHeadStart() : undefined

  async function loadDevices(asking: AskOptions) {
    const ahead = headStart
    headStart = undefined
    const list = await read('[new_Home设备列表]', ahead, asking)
    if (list?.length) void askOnlineStates(asking === telling ? {} : asking)
  }

  /**
   * Requested in parallel: the cards neither wait for three replies in a row nor stay stale when the floors fail,
   * and what stands above them is there before a finger aims at them. No mask: a slow server must not block the
   * other tabs.
   */
  async function load(findRooms?: typeof place.load, asking = telling) {
    readAt = performance.now()
    runningLoads.value++
    const loading = Promise.all([loadDevices(asking), findRooms?.(asking)])
    alsoLoad?.(asking)
    await loading
    runningLoads.value--
    if (state.value === 'loaded') prepareToBeAway()
  }

  const refreshPageData = () => load(place.load)

  function chooseFloor(index: number) {
    place.floorIndex.value = index
    return load()
  }

  onPageShow(refreshPageData)
  useReconnection(refreshPageData)
  useAppEvent('refusal', () => (readAt = -Infinity))

  const isInUse = () => !isFront.value || !isAppInFront.value || !isLeftAlone(PAUSE)
  /** A reply that meets a finger is dropped, and asked for again in the next pause. */
  function isUnwanted() {
    if (isInUse()) readAt = -Infinity
    return isInUse()
  }
  useTimers().every(PAUSE, () => {
    const isEmpty = state.value === 'loaded' && place.rooms.value.length === 0
    const isOld = performance.now() - readAt >= (isEmpty ? READ_EMPTY_AGAIN : READ_AGAIN)
    // Another reading would void the reply that the user may be waiting for.
    const isDue = isOld && runningLoads.value === 0
    if (isDue && session.user.home !== '' && !isInUse()) void load(place.load, { ...QUIETLY, isUnwanted })
  })

  return {
    ...place,
    devices,
    lists,
    state,
    chooseFloor,
    refreshPageData,
    refreshRooms: () => load(place.loadRooms),
  }
}

export type Home = ReturnType<typeof useHome>
