import { useSingleFlight } from '@/composables/useSingleFlight'
import { useTimers } from '@/composables/useTimers'
import type { Equipment } from '@/types/records'
import { ask } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import type { IrActRow } from '@/utils/infrared/keyTables'
import { sayDone } from '@/utils/sayDone'

const SUCCESS_MS = 1500

/** Returns a function that shows a success toast and continues once there was time to read it. */
export function useSuccessPause() {
  const timers = useTimers()
  return (text: string, goOn: () => void) => {
    sayDone(text, SUCCESS_MS)
    timers.after(SUCCESS_MS, goOn)
  }
}

/** Saves a new appliance on a controller. `save` says whether it did; `onSaved` follows the toast. */
export function useApplianceSaving(controller: () => Equipment, onSaved: () => void) {
  const tellSuccess = useSuccessPause()

  const { run: save } = useSingleFlight(
    async (equipment_name: string, model: string, act_list: IrActRow[]) => {
      const { gateway_id, equipment_id, room_id, ref_num } = controller()
      const saved = await ask(
        cloudApi.addInfraredSubDevice,
        { gateway_id, equipment_id, room_id, ref_num, equipment_name, model, act_list },
        { tag: '[创建红外子设备]', loading: 'loading...' },
      )
      if (saved) tellSuccess('创建成功!', onSaved)
      return !!saved
    },
  )
  return save
}
