/*
 * Shows the home's devices by family and opens the pages behind them. `load` reads rooms and
 * devices at the start, after a refresh event, on reconnection and on return, while live frames go
 * to `handleFrame` in between. The families are computed from the one device list, so their
 * tallies follow it. A tally is recounted only while the page is in front; until then the last
 * count is shown.
 */
import { computed, reactive, ref } from 'vue'
import { useAppEvent, useReconnection, useReturn } from '@/composables/useAppEvent'
import { useLiveDevices } from '@/composables/useLiveDevices'
import { useLiveFrames } from '@/composables/useLiveFrames'
import { useRooms } from '@/composables/useRooms'
import { showLoading, toast } from '@/platform/feedback'
import { openPage, preloadPage, usePage } from '@/platform/pageStack'
import type { AskOptions } from '@/utils/ask'
import { isHvacHost } from '@/utils/climate/fiveConstant'
import { countOn, FAMILIES, isMember, switchFamily, type FamilyType } from '@/utils/families/families'
import { openOverHome } from '@/utils/openOverHome'
import { session } from '@/utils/session'

interface DevicesTabOptions {
  refreshEvent: 'refreshData' | 'refreshPadData'
  familyRoute: string
  systemRoute: string
  /** Holds a loading mask until a family's page has opened. */
  masksOpening?: boolean
}

/** The home by family, with live counts of what is on. */
export function useDevicesTab({ refreshEvent, familyRoute, systemRoute, masksOpening }: DevicesTabOptions) {
  const place = useRooms({
    floors: 'whereKnown',
    order: false,
    allFloors: true,
    asking: { failureTag: '[房间Error]' },
  })
  const { arrived, devices, handleFrame, read } = useLiveDevices()
  const { isFront } = usePage()
  // A number and not a flag, because loads can overlap: when the first of two ends, 2 becomes 1
  // and the tab still counts as loading.
  const runningLoads = ref(0)
  // A reload after the devices have arrived shows no loading state, so the cards stay as they are.
  const isLoading = computed(() => runningLoads.value > 0 && !arrived.value)
  const hasFailed = computed(() => {
    // A home whose rooms have arrived and are none has nothing to show, which is no failure.
    const isEmptyHome =
      session.user.home === '' || (place.haveArrived.value && place.rooms.value.length === 0)
    return runningLoads.value === 0 && !arrived.value && !isEmptyHome
  })

  async function load(asking?: AskOptions) {
    runningLoads.value++
    await place.loadWith(
      () => read('[设备列表]', undefined, asking),
      () => place.load(asking),
    )
    runningLoads.value--
  }

  useLiveFrames(handleFrame)
  // Wrapped, so that nothing the event carries is taken for `asking`. The two hooks below pass
  // `load` itself, and what they hand over becomes the options.
  useAppEvent(refreshEvent, () => load())
  useReconnection(load)
  useReturn(load)
  void load()
  void preloadPage(familyRoute)

  function family(type: FamilyType) {
    const members = computed(() => devices.value.filter((device) => isMember(type, device)))
    // The count of a covered tab isn't visible, so it isn't recomputed.
    const count = computed<number>((last = 0) => (isFront.value ? countOn(members.value) : last))

    // Also tells the user when there are none, so callers just stop.
    function hasMembers() {
      if (members.value.length === 0) toast('当前类型设备不存在!')
      return members.value.length > 0
    }

    async function open() {
      if (!hasMembers()) return
      const hideMask = masksOpening ? showLoading('loading...') : undefined
      // Plain values as they are at the tap, not refs: the parameters don't follow a list that is
      // replaced later.
      const parameters = {
        type,
        data: members.value,
        allData: devices.value,
        floor: place.hasFloors.value ? place.floors.value : '',
        room: place.allRooms.value,
      }
      await openPage(familyRoute, parameters, { animation: 'slide-in-bottom' })
      // Waits until the page has opened. Without `masksOpening` there is no mask to hide.
      hideMask?.()
    }

    // `reactive` unwraps the computed values, so a card reads `tally` as text, such as "3/8" for
    // three of eight devices on.
    return reactive({
      name: FAMILIES[type].name,
      tally: computed(() => `${count.value}/${members.value.length}`),
      loading: isLoading,
      onOpen: open,
      ...(type !== 'music' && {
        // Music gets no switch: spreading false adds no key, so `onTurn` is absent there. In an
        // empty family the message appears and nothing is switched.
        onTurn: (on: boolean) => hasMembers() && switchFamily(type, members.value, on),
      }),
    })
  }

  // Hands over the devices of the whole home, not one family's, and the floors as they are,
  // without the replacement that `open` makes.
  const openSystem = () =>
    openOverHome(systemRoute, {
      floor: place.floors.value,
      room: place.allRooms.value,
      device: devices.value,
    })

  return {
    /** What a family's card shows and does. */
    family,
    /** The families are unknown, so their cards would suggest an empty home. */
    hasFailed,
    load,
    hasSystem: computed(() => devices.value.some(isHvacHost)),
    openSystem,
  }
}
