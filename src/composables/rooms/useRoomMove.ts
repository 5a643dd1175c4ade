import { ref } from 'vue'
import { useSingleFlight } from '@/composables/useSingleFlight'
import { useTimers } from '@/composables/useTimers'
import { toast } from '@/platform/feedback'
import type { Equipment, Id, Room } from '@/types/records'
import { ask } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { idsOf } from '@/utils/deviceRecord'
import { sayDone } from '@/utils/sayDone'
import { sameValue } from '@/utils/values'

interface RoomMoveOptions {
  devices: () => readonly Equipment[]
  rooms: () => readonly Room[]
  /** How the refusal of the devices' own room ends. */
  chooseAnother: string
  /** Tells `onMoved` only when the success has been shown. */
  lingers: boolean
  onMoved: () => void
}

const DONE_FOR = 1500

/** Moves several devices to one chosen room in a single request. */
export function useRoomMove({ devices, rooms, chooseAnother, lingers, onMoved }: RoomMoveOptions) {
  /** No room has the id 0. */
  const roomId = ref<Id>(0)
  const timers = useTimers()

  const { run: move, isBusy } = useSingleFlight(async () => {
    const room = rooms().find((each) => sameValue(each.room_id, roomId.value))
    if (!room) return toast('您还未选择房间，请先选择房间！')
    if (sameValue(room.room_id, devices()[0]?.room_id))
      return toast(`设备已存在${room.room_name}中，${chooseAnother}`)

    const fields = { room_id: room.room_id, equipment_list: idsOf(devices()).join(',') }
    const asking = { loading: 'loading...', tag: '[设备批量移动到某房间]' }
    if (!(await ask(cloudApi.equipmentBatchRoom, fields, asking))) return
    sayDone('转移成功!', DONE_FOR)
    if (lingers) await new Promise<void>((resolve) => timers.after(DONE_FOR, resolve))
    onMoved()
  })

  return { roomId, move, isBusy }
}
