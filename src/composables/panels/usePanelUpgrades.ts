import { askConfirm } from '@/composables/askConfirm'
import { useLiveFrames } from '@/composables/useLiveFrames'
import { toast } from '@/platform/feedback'
import type { Equipment } from '@/types/records'
import { ask } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { roomAndName } from '@/utils/deviceRecord'
import { failedUpgradeText, takeUpgradeFrame, UPGRADE_DONE } from '@/utils/firmware/progress'
import { liveFrames } from '@/utils/liveFrames'
import { asWholeNumber } from '@/utils/values'

/** Keeps the `upgrade` of these panels current, and reports a failed upgrade. */
export function usePanelUpgrades(panels: () => readonly Equipment[]) {
  useLiveFrames((frame) => {
    const [panel] = takeUpgradeFrame(panels(), frame)
    if (!panel || frame.action !== 'err_progress') return
    const text = failedUpgradeText(asWholeNumber(frame.payload.value))
    toast(`${roomAndName(panel, ' ')} ${text}`, { duration: 2500 })
  })

  async function cancelUpgrade({ equipment_id, ref_num }: Equipment) {
    if (!(await askConfirm('是否确定取消升级?'))) return
    if (!(await ask(cloudApi.cancelPanelUpdate, { equipment_id }))) return
    toast('取消升级成功!')
    // As a frame, it also reaches a list that was read again meanwhile, or is on its way.
    liveFrames.tell({
      action: 'equipment_progress',
      topic: { number: ref_num },
      payload: { value: UPGRADE_DONE },
    })
  }

  return { cancelUpgrade }
}
