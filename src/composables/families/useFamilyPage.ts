import { computed, ref, shallowRef } from 'vue'
import { useReconnection } from '@/composables/useAppEvent'
import { useLiveDevices } from '@/composables/useLiveDevices'
import { useFrameListener, useLiveFrames } from '@/composables/useLiveFrames'
import type { Equipment, Floor, Room } from '@/types/records'
import { openedDevice } from '@/utils/deviceRecord'
import { FAMILIES, isMember, switchFamily, type FamilyType } from '@/utils/families/families'
import { sectionsOf, sectionsOn } from '@/utils/families/sections'
import { sameValue } from '@/utils/values'
import { usePacedFrames } from './usePacedFrames'

export interface FamilyPageParameters {
  type: FamilyType
  /** The family's devices. */
  data: Equipment[]
  /** Every device of the home, for the pad's settings. */
  allData: Equipment[]
  /** The empty text in a home of one floor. */
  floor: Floor[] | ''
  room: Room[]
}

/** One family by floor and room. It starts from its opener's records. */
export function useFamilyPage(given: Partial<FamilyPageParameters>) {
  const type = given.type && given.type in FAMILIES ? given.type : 'music'
  const allFloors = given.floor || []
  const allRooms = given.room ?? []

  const {
    arrived,
    devices: members,
    handleFrame,
    read,
  } = useLiveDevices({ keeps: (device) => isMember(type, device) })
  arrived.value = (given.data ?? []).map(openedDevice)
  const allDevices = shallowRef(given.allData ?? [])
  // Listens without claiming the frames, so that none is missed while a device's page is on top.
  useFrameListener(usePacedFrames(handleFrame))
  // The tab below holds the same records and would write every frame a second time.
  useLiveFrames(() => undefined)

  async function reload() {
    allDevices.value = (await read('[设备列表]')) ?? allDevices.value
  }
  useReconnection(reload)

  const allSections = computed(() => sectionsOf(members.value, allRooms))
  const floors = computed(() => allFloors.filter((floor) => sectionsOn(floor, allSections.value).length > 0))
  /** The floor is remembered, not its place: a reload can empty another. */
  const floorId = ref(floors.value[0]?.floor_id)
  const floorIndex = computed({
    get: () =>
      Math.max(
        floors.value.findIndex((floor) => sameValue(floor.floor_id, floorId.value)),
        0,
      ),
    set: (index) => (floorId.value = floors.value[index]?.floor_id),
  })
  const sections = computed(() =>
    allFloors.length > 0 ? sectionsOn(floors.value[floorIndex.value], allSections.value) : allSections.value,
  )

  return {
    word: FAMILIES[type].word,
    isMusic: type === 'music',
    members,
    allDevices,
    allRooms,
    floors,
    floorIndex,
    sections,
    switchAll: (devices: readonly Equipment[], on: boolean) => switchFamily(type, devices, on),
    reload,
  }
}
