/*
 * Runs one device's settings for a host that learns the outcome of a change through two callbacks.
 * Renaming, moving, removing and plain settings end in `finish`, which picks the callback, while a
 * replacement goes back to the main view and reports the device as outdated. The open pane, the
 * open number and the chosen candidate belong together, and `showMain` clears all three.
 */
import { computed, ref, shallowRef } from 'vue'
import { useIsGone } from '@/composables/useIsGone'
import type { Equipment, EquipmentAct, Id, Room } from '@/types/records'
import { realRooms } from '@/utils/byRoom'
import { hideableFunctions, padListsFunctions } from '@/utils/deviceSettings/parameterRows'
import { sameValue } from '@/utils/values'
import { useDeviceSettings } from './useDeviceSettings'
import { PAD_PARAMETERS, useParameters } from './useParameters'
import { useReplacement } from './useReplacement'

interface Host {
  areas: () => readonly Room[]
  /** The device has changed, and the settings are to close. */
  onFinished: () => void
  /** The host should read its devices again and close nothing. */
  onOutdated: () => void
}

/** The pad's settings pop-up: its further panes, and what its host is told after each change. */
export function usePadDeviceSettings(device: () => Equipment, { areas, onFinished, onOutdated }: Host) {
  const isGone = useIsGone()
  // Asked when a change ends, not when it starts: a change that outlives the settings makes the
  // host read again but close nothing.
  const finish = () => (isGone() ? onOutdated() : onFinished())

  const settings = useDeviceSettings(device, { onFailure: onOutdated })
  const { candidates, placeholders, countNum, ...replacement } = useReplacement(device, { toastTime: 1500 })
  const { rows, openNumber, edit, sendCommand } = useParameters(device, PAD_PARAMETERS, finish)

  const pane = ref<'room' | 'replace' | 'group'>()
  const isRenaming = ref(false)
  const candidate = shallowRef<Equipment>()
  const rooms = computed(() => realRooms(areas()))
  const hideable = computed(() => (padListsFunctions(device()) ? hideableFunctions(device()) : []))

  function showMain() {
    pane.value = openNumber.value = candidate.value = undefined
  }

  async function finishAfter(change: Promise<boolean>) {
    if (await change) finish()
  }

  function move(roomId: Id) {
    // An id that is in none of the rooms falls back to the device itself, which carries the id and
    // name of its present room.
    const room = rooms.value.find((each) => sameValue(each.room_id, roomId)) ?? device()
    void finishAfter(settings.moveTo(room))
  }

  async function openReplacement() {
    // A pane or number that was opened while the list was loading stays. A failed, empty or
    // overtaken load opens nothing.
    if ((await replacement.load()) && !openNumber.value) pane.value ??= 'replace'
  }

  async function replace() {
    if (!(await replacement.replace(candidate.value))) return
    showMain()
    onOutdated()
  }

  async function sendNumber(fn: EquipmentAct, value: number) {
    // Another number may have been opened during the request, and that one must stay open.
    if ((await sendCommand(fn, value)) && openNumber.value?.fn === fn) showMain()
  }

  return {
    ...settings,
    // Has to come after the spread: this and `remove` replace the functions of the same name from
    // `settings` and add the report to the host.
    rename: (name: string) => finishAfter(settings.rename(name)),
    remove: () => finishAfter(settings.remove()),
    candidates,
    placeholders,
    countNum,
    rows,
    openNumber,
    edit,
    pane,
    isRenaming,
    candidate,
    rooms,
    hideable,
    showMain,
    finish,
    move,
    openReplacement,
    replace,
    sendNumber,
  }
}
