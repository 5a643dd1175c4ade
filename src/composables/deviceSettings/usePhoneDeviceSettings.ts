/*
 * Keeps a device's settings page up to date and leads back after a successful change. Incoming
 * `push_value` frames are written into the device's record while the page listens. Renaming,
 * moving, replacing, removing and synchronising each wait for their request, and on success they
 * call `leave`, which closes two pages; after a failure the page stays.
 */
import { computed, ref, watch } from 'vue'
import { useFrameListener, writeFramesInto } from '@/composables/useLiveFrames'
import { useMissedValues } from '@/composables/useMissedValues'
import { useTimers } from '@/composables/useTimers'
import { usePage } from '@/platform/pageStack'
import type { Equipment, Room } from '@/types/records'
import { RIPPLE_PANEL } from '@/utils/categories'
import { devicePictures } from '@/utils/deviceSettings/devicePictures'
import { hideableFunctions, phoneListsFunctions } from '@/utils/deviceSettings/parameterRows'
import { isBlank } from '@/utils/names'
import { useDeviceSettings } from './useDeviceSettings'
import { useHomeRooms } from './useHomeRooms'
import { useReplacement } from './useReplacement'

/**
 * Also the toast time of renaming, removing and replacing, so a new value moves the message and
 * the closing together.
 */
const RETURN_DELAY = 1000

/** The phone's settings page: its pop-ups, and the way back after each change of the device itself. */
export function usePhoneDeviceSettings(device: () => Equipment) {
  const settings = useDeviceSettings(device, {
    toastTimes: { rename: RETURN_DELAY, move: 1500, remove: RETURN_DELAY },
    marksAsText: true,
  })
  const replacement = useReplacement(device, { toastTime: RETURN_DELAY, loading: 'loading...' })
  const { rooms, roomsState, loadRooms } = useHomeRooms()
  const page = usePage()
  const timers = useTimers()

  const isRenaming = ref(false)
  const isMoving = ref(false)
  const isReplacing = ref(false)

  // A getter, because `device()` may return another record later.
  const writeFrame = writeFramesInto(() => [device()])
  useFrameListener((frame) => frame.action === 'push_value' && writeFrame(frame))
  useMissedValues(device)
  // The devices are asked for before the chooser opens, since `countNum` is derived from them.
  // Without rooms they aren't asked for here.
  void loadRooms().then((hasRooms) => hasRooms && replacement.load())
  // Opening the pop-up asks again after a failure; rooms that are there or on their way are left
  // alone.
  watch(isMoving, (isOpen) => isOpen && roomsState.value === 'failed' && loadRooms())

  /** The screen that opened the settings shows the device as it was, so it goes too. */
  function leave(delay = RETURN_DELAY) {
    // Two changes within the delay would otherwise close pages twice. After a rename at 0 ms and a
    // move at 600 ms there is one closing, at 1600 ms.
    timers.cancelAll()
    timers.after(delay, () => page.closePages(2))
  }

  async function rename(name: string) {
    // A blank name keeps the pop-up open for another try; any other name closes it before the
    // answer is there.
    isRenaming.value = isBlank(name)
    if (await settings.rename(name)) leave()
  }

  async function move(room: Room) {
    // After a failure the pop-up stays open, so that another room can be picked.
    if (!(await settings.moveTo(room))) return
    isMoving.value = false
    leave()
  }

  function openChooser() {
    isReplacing.value = true
    void replacement.load()
  }

  async function replace(candidate: Equipment) {
    if (await replacement.replace(candidate)) leave()
  }

  async function remove() {
    if (!(await settings.remove())) return
    // Waits for the removal to succeed, as a device that is still there needs its picture.
    devicePictures.forget(device().equipment_id)
    leave()
  }

  async function synchronise() {
    if (await settings.synchronise()) leave(0)
  }

  // The spread comes first, so that the versions below, which also close the pages, win over those
  // of `settings`.
  return {
    ...settings,
    offersSync: computed(() => settings.offersSync.value && device().category_id !== RIPPLE_PANEL),
    hideable: computed(() => (phoneListsFunctions(device()) ? hideableFunctions(device()) : [])),
    rooms,
    roomsState,
    loadRooms,
    candidates: replacement.candidates,
    placeholders: replacement.placeholders,
    countNum: replacement.countNum,
    candidatesState: replacement.state,
    isRenaming,
    isMoving,
    isReplacing,
    rename,
    move,
    openChooser,
    replace,
    remove,
    synchronise,
  }
}
