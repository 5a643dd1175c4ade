import { reactive, ref } from 'vue'
import { askConfirm } from '@/composables/askConfirm'
import { toast } from '@/platform/feedback'
import type { Equipment } from '@/types/records'
import { functionRows, setSwitches, type FunctionRow } from '@/utils/scenes/functionRows'
import { addingNow, appendOnce, deviceItem } from '@/utils/scenes/newItems'
import { asText } from '@/utils/values'

export interface EditedDevice {
  device: Equipment
  rows: FunctionRow[]
}

export const tickedRows = ({ rows }: EditedDevice) => rows.filter((row) => row.status)

function byRoom(devices: EditedDevice[]) {
  const rooms = new Map<string, { room_name: string; devices: EditedDevice[] }>()
  for (const edited of devices) {
    const { room_id, room_name } = edited.device
    const room = rooms.get(asText(room_id)) ?? { room_name, devices: [] }
    room.devices.push(edited)
    rooms.set(asText(room_id), room)
  }
  return [...rooms.values()]
}

interface FunctionEditorOptions {
  /** Whose rules decide the rows. */
  size: 'phone' | 'pad'
  /** The items follow the room tabs, not the order of the devices given. */
  savesByRoom?: boolean
  /** The items have been appended to the scene store. */
  onAdded(): void
}

/** Ticks and sets the functions of the chosen devices, and makes items of them. */
export function useFunctionEditor(
  chosen: readonly Equipment[],
  { size, savesByRoom, onAdded }: FunctionEditorOptions,
) {
  const adding = addingNow()
  const devices = chosen.map((device): EditedDevice => ({
    device,
    rows: reactive(functionRows(device, adding, size)),
  }))
  const rooms = byRoom(devices)
  /** What "开关全选" has set every switch to; nothing while it is off. */
  const allSwitches = ref<'开' | '关'>()
  const append = appendOnce(onAdded)

  function switchAll(position?: '开' | '关') {
    allSwitches.value = position
    for (const { rows } of devices) setSwitches(rows, position)
  }

  const itemsOf = (edited: EditedDevice) =>
    tickedRows(edited).map((row) => deviceItem(row, edited.device, adding.isAction))

  async function finish() {
    const ticked = devices.map(tickedRows)
    if (ticked.flat().length === 0) return void toast('请先编辑设备的功能!')
    if (ticked.flat().some((row) => row.value === ''))
      return void toast('存在未编辑的功能设置，请先设置功能!')
    const isComplete = ticked.every((rows) => rows.length > 0)
    if (!isComplete && !(await askConfirm('检测到存在未编辑功能的设备，是否确定完成编辑?'))) return
    append((savesByRoom ? rooms.flatMap((room) => room.devices) : devices).flatMap(itemsOf))
  }

  return { ...adding, rooms, roomIndex: ref(0), allSwitches, switchAll, finish }
}
