/*
 * Moves, replaces or deletes a panel by way of the shared device settings. `roomId` and
 * `candidate` hold the choice, and `move` and `replace` look it up in the current lists only when
 * they run. An action that doesn't succeed never reaches `onLeft`.
 */
import { computed, ref, shallowRef } from 'vue'
import { useDeviceSettings } from '@/composables/deviceSettings/useDeviceSettings'
import { useReplacement } from '@/composables/deviceSettings/useReplacement'
import { useTimers } from '@/composables/useTimers'
import type { Equipment, Room } from '@/types/records'
import { replacementCandidates } from '@/utils/deviceSettings/replacement'
import { sameValue } from '@/utils/values'

/**
 * Serves as both the toast's time and the wait before `onLeft`, so the two must stay equal.
 */
const MOVED_FOR = 1500

interface PanelInHome {
  panel: () => Equipment
  rooms: () => readonly Room[]
  panels: () => readonly Equipment[]
}

/** The three ways in which a panel leaves its place: moved, put in another's, deleted. `onLeft` follows each. */
export function usePanelPlace({ panel, rooms, panels }: PanelInHome, onLeft: () => void) {
  const settings = useDeviceSettings(panel, { toastTimes: { move: MOVED_FOR } })
  const replacement = useReplacement(panel, { toastTime: 1500 })
  const timers = useTimers()
  // Starts at the panel's present room and doesn't follow later records.
  const roomId = ref(panel().room_id)
  const candidate = shallowRef<Equipment>()
  const candidates = computed(() => replacementCandidates(panels(), panel()))

  async function move() {
    // If the chosen room is no longer listed, the panel's own record stands in, which carries its
    // present room id.
    const room = rooms().find((each) => sameValue(each.room_id, roomId.value)) ?? panel()
    if (await settings.moveTo(room)) timers.after(MOVED_FOR, onLeft)
  }

  async function replace() {
    // A choice that the list no longer holds counts as none.
    const chosen = candidates.value.find((each) =>
      sameValue(each.equipment_id, candidate.value?.equipment_id),
    )
    if (await replacement.replace(chosen)) onLeft()
  }

  async function remove() {
    if (await settings.remove()) onLeft()
  }

  return { roomId, candidate, candidates, move, replace, remove }
}
