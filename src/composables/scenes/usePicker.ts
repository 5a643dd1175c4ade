import { computed, ref, shallowRef, watch } from 'vue'
import { toast } from '@/platform/feedback'
import type { Equipment } from '@/types/records'
import { sortDevices, sortScenes } from '@/utils/displayOrders'
import { log } from '@/utils/log'
import { addingNow, appendOnce, sceneItem } from '@/utils/scenes/newItems'
import { ALL, devicesOnTab, tabsOfRoom, type DeviceOffer } from '@/utils/scenes/offeredDevices'
import { isDevice, isScene, kindNames, type Pickable, type PickKind } from '@/utils/scenes/pickerCards'
import { isFixed } from '@/utils/scenes/sceneRows'
import { session } from '@/utils/session'
import { usePickerLists } from './usePickerLists'
import { useSelection } from './useSelection'

interface PickerOptions {
  offer: DeviceOffer
  /** What to say when the user goes on without a choice. */
  nothingChosen: Record<PickKind, string>
  /** Items have been appended to the scene store. */
  onAdded(): void
  /** Hands the records on as they were tapped, not as they are listed. */
  inTappedOrder?: boolean
  /** Another room starts on the tab "全部". */
  tabPerRoom?: boolean
  /** Scenes and automations are in the user's order, not the server's. */
  sortsScenes?: boolean
  /** Besides showing its rooms, a change of floor asks for the records again or drops the chosen scenes. */
  onFloorChange: 'reload' | 'dropScenes'
  deviceTag?: string
}

/** Chooses devices, scenes or automations, room by room, for the record in the scene store. */
export function usePicker(kind: PickKind, options: PickerOptions) {
  const { isAction, inAutomation } = addingNow()
  const { place, devices, scenes, state, load, loadRecords } = usePickerLists(
    kind,
    { floors: 'whereKnown' },
    options.deviceTag,
  )
  const { chosen, isChosen, choose, toggle } = useSelection()
  const tab = ref(ALL)
  /** The devices whose functions are being edited above the picker. */
  const editedDevices = shallowRef<Equipment[]>()
  const append = appendOnce(finish)

  const roomIdAt = (index: number) => place.rooms.value[index]?.room_id ?? 0

  function deviceLists() {
    const offered = devicesOnTab(devices.value, tab.value, options.offer, isAction)
    return place.byRoom(offered).map((list, index) => sortDevices('deviceSort', list, roomIdAt(index)))
  }

  function sceneLists() {
    const lists = place.byRoom(scenes.value.filter((scene) => !isFixed(scene)))
    const order = kind === 'scenes' ? 'SceneSort' : 'AutoSort'
    return options.sortsScenes ? lists.map((list, index) => sortScenes(order, list, roomIdAt(index))) : lists
  }

  const lists = computed<Pickable[][]>(() => (kind === 'devices' ? deviceLists() : sceneLists()))
  const shown = computed(() => lists.value[place.roomIndex.value] ?? [])
  const isAllChosen = computed(() => shown.value.length > 0 && shown.value.every(isChosen))
  const roomTabs = computed(() =>
    tabsOfRoom(place.byRoom(devices.value)[place.roomIndex.value] ?? [], options.offer, isAction),
  )

  if (options.tabPerRoom) watch([place.floorIndex, place.roomIndex], () => (tab.value = ALL))
  watch(place.floorIndex, () => {
    log('[当前楼层下的房间数据]', place.rooms.value)
    if (options.onFloorChange === 'dropScenes') chosen.value = chosen.value.filter(isDevice)
    else if (place.rooms.value.length > 0 && state.value !== 'loading') void loadRecords('loading...')
  })

  function chosenInOrder() {
    if (options.inTappedOrder) return chosen.value
    const listed: Pickable[] = kind === 'devices' ? devices.value : lists.value.flat()
    return listed.filter(isChosen)
  }

  function finish() {
    editedDevices.value = undefined
    options.onAdded()
  }

  function next() {
    const records = chosenInOrder()
    if (records.length === 0) return void toast(options.nothingChosen[kind])
    if (kind === 'devices') return void (editedDevices.value = records.filter(isDevice))
    append(records.filter(isScene).map((scene) => sceneItem(scene, kind)))
  }

  /** A KNX home takes a single scene, so the first tap ends the choice. */
  function tap(record: Pickable) {
    if (!session.isKnx || kind === 'devices') return toggle(record)
    choose([record], true)
    next()
  }

  function toggleAll() {
    if (state.value !== 'loaded') return
    if (shown.value.length === 0) toast(`当前区域没有${kindNames[kind]}！`)
    else choose(shown.value, !isAllChosen.value)
  }

  return {
    kind,
    place,
    state,
    load,
    lists,
    tab,
    roomTabs,
    count: computed(() => chosen.value.length),
    offersAll: !(session.isKnx && inAutomation),
    isAllChosen,
    editedDevices,
    isChosen,
    tap,
    toggleAll,
    next,
    finish,
  }
}
