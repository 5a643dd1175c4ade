import { computed, onScopeDispose, ref, shallowRef, toRaw } from 'vue'
import { useAppEvent } from '@/composables/useAppEvent'
import { useLatest } from '@/composables/useLatest'
import { useLiveFrames, writeFramesInto } from '@/composables/useLiveFrames'
import { showLoading } from '@/platform/feedback'
import { onPageShow, usePage } from '@/platform/pageStack'
import type { SocketMessage } from '@/types/frames'
import type { Equipment } from '@/types/records'
import { ask, askDevices } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { deviceTypeCatalog } from '@/utils/deviceTypeCatalog'
import { sortDevices } from '@/utils/displayOrders'
import { takeHeadStart } from '@/utils/home/headStart'
import { onlineMap } from '@/utils/onlineMap'
import { session } from '@/utils/session'
import { useRooms, type RoomsOptions } from './useRooms'

/** Why a list is empty, when it is. */
export type HomeState = 'loading' | 'failed' | 'ready'

interface HomeOptions extends RoomsOptions {
  /** Asks for what else the rooms show, side by side with the devices. */
  alsoLoad?: () => unknown
}

const askForDevices = () => askDevices(cloudApi.getDeviceList, {}, { tag: '[new_Home设备列表]' })

/** The current home, room by room. It is read again each time it is shown, and kept live in between. */
export function useHome({ alsoLoad, ...roomOptions }: HomeOptions) {
  const place = useRooms(roomOptions)
  const arrived = shallowRef<Equipment[]>()
  const runningLoads = ref(0)
  const begin = useLatest()

  /** The devices of every floor. */
  const devices = computed(() => arrived.value ?? [])
  /** One list for each room, in the user's order. */
  const lists = computed(() =>
    place
      .byRoom(devices.value)
      .map((list, index) => sortDevices('deviceSort', list, place.rooms.value[index]?.room_id ?? 0)),
  )
  const state = computed((): HomeState => {
    if (place.haveArrived.value && (arrived.value || place.rooms.value.length === 0)) return 'ready'
    return runningLoads.value > 0 ? 'loading' : 'failed'
  })

  // A covered page hears no frames, so what was fetched ahead would go stale.
  let headStart = usePage().isFront.value ? takeHeadStart() : undefined
  const writeFrame = writeFramesInto(devices)
  /** A reply may be older than the frames that overtake it, so these are written again after it. */
  let overtaking: SocketMessage[] | undefined
  useLiveFrames((frame) => {
    overtaking?.push(frame)
    writeFrame(frame)
  })

  let hideMask: (() => void) | undefined
  onScopeDispose(() => hideMask?.())

  async function loadDevices() {
    const isCurrent = begin()
    const frames = (overtaking = headStart?.frames ?? [])
    const askedAhead = headStart?.devices
    headStart = undefined
    // Cards that are already there stay usable while they are refreshed.
    hideMask?.()
    hideMask = arrived.value ? undefined : showLoading('loading...')
    const list = await (askedAhead?.then((early) => early ?? askForDevices()) ?? askForDevices())
    if (!isCurrent()) return
    hideMask?.()
    overtaking = undefined
    if (!list) return
    arrived.value = list.filter((device) => !deviceTypeCatalog.filterConstantType(toRaw(device).category_id))
    frames.forEach(writeFrame)
    if (list.length > 0 && !session.isKnx && !onlineMap.isStored())
      void ask(cloudApi.getDeviceIsOnline, { ref_num: '' })
  }

  async function loadAfter(findRooms: () => Promise<boolean> | boolean) {
    runningLoads.value++
    // The first cards shouldn't wait for three replies in a row, so the longest is asked for at once.
    const early = arrived.value ? undefined : loadDevices()
    if (await findRooms()) {
      alsoLoad?.()
      if (!early) await loadDevices()
    }
    await early
    runningLoads.value--
  }

  const refreshPageData = () => loadAfter(place.load)

  function chooseFloor(index: number) {
    place.floorIndex.value = index
    return loadAfter(() => place.rooms.value.length > 0)
  }

  onPageShow(refreshPageData)
  useAppEvent('socketConnect', (isLost) => void (isLost || refreshPageData()))

  return {
    ...place,
    devices,
    lists,
    state,
    chooseFloor,
    refreshPageData,
    refreshRooms: () => loadAfter(place.loadRooms),
  }
}

export type Home = ReturnType<typeof useHome>
