/*
 * Feeds the engineer's page: the chosen segment decides which devices are listed, and picking one
 * of their functions opens it for editing. A value that is sent goes to the device and function
 * picked last, whatever segment is showing by then.
 */
import { computed, reactive, ref, shallowRef, watch } from 'vue'
import type { Equipment, EquipmentAct } from '@/types/records'
import { engineerFunctions } from '@/utils/climate/engineerData'
import { deviceCommand } from '@/utils/deviceCommand'
import { CONTROL } from '@/utils/deviceFunctions'
import type { FiveConstant } from './useFiveConstant'

const [HOST, TERMINALS, MIXING_CENTRES] = [0, 1, 2]
/** The system takes its settings as controls too. */
const COMMAND = { operation: 'controlDevice', isSet: CONTROL, withTypes: true, tag: '[功能控制]' } as const

/** The engineer's three lists of a five-constant system, and the function that is being set. */
export function useEngineerData(system: FiveConstant, { placesCentres = false } = {}) {
  const segment = ref(HOST)
  const isHost = computed(() => segment.value === HOST)
  const devices = computed(() => {
    // A host without engineer functions gives an empty list rather than a device with nothing
    // beneath it.
    if (isHost.value) return engineerFunctions(system.host).length > 0 ? [system.host] : []
    return segment.value === TERMINALS ? system.terminals : system.mixingCentres
  })

  // Holds positions in the current list, not device ids, so a change of segment must clear it;
  // otherwise row 2 of the terminals would leave row 2 of the mixing centres unfolded.
  const unfolded = reactive(new Set<number>())
  watch(segment, () => unfolded.clear())
  // Deleting returns true only if the index was present, so the add runs just for an index that
  // was missing.
  const fold = (index: number) => unfolded.delete(index) || unfolded.add(index)

  function placeOf(device: Equipment) {
    if (segment.value === MIXING_CENTRES && !placesCentres) return undefined
    // The floor is named only where there are several. With two floors a terminal may read "floor
    // | room", with one floor just "room"; a missing name takes its separator with it.
    const { floors } = system
    const floor = floors.length > 1 ? floors.find(({ terminals }) => terminals.includes(device)) : undefined
    return [floor?.floor_name, device.room_name].filter(Boolean).join(' | ')
  }

  /** `opening` counts up, so that each opening gets a fresh sheet. */
  const edited = shallowRef<{ device: Equipment; fn: EquipmentAct; opening: number }>()
  const isEditing = ref(false)

  function edit(device: Equipment, fn: EquipmentAct) {
    edited.value = { device, fn, opening: (edited.value?.opening ?? 0) + 1 }
    isEditing.value = true
  }

  const send = (value: string | number) =>
    edited.value && deviceCommand(edited.value.device, edited.value.fn, value, COMMAND)

  return { segment, isHost, devices, unfolded, fold, placeOf, edited, isEditing, edit, send }
}
