import { askConfirm } from '@/composables/askConfirm'
import { useLiveFrames } from '@/composables/useLiveFrames'
import { toast } from '@/platform/feedback'
import type { Equipment } from '@/types/records'
import { ask } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { isFrameOf } from '@/utils/deviceFrames'
import { roomAndName } from '@/utils/deviceRecord'
import { failedUpgradeText, UPGRADE_DONE } from '@/utils/firmware/progress'
import { asWholeNumber, sameValue } from '@/utils/values'

/** Keeps the `upgrade` of these panels current, and tells of an upgrade that came to nothing. */
export function usePanelUpgrades(panels: () => readonly Equipment[]) {
  useLiveFrames((frame) => {
    if (frame.action !== 'equipment_progress' && frame.action !== 'err_progress') return
    const named = panels().filter((panel) => isFrameOf(frame, panel))
    const value = asWholeNumber(frame.payload.value)
    const hasEnded = frame.action === 'err_progress'
    if (hasEnded && named[0]) {
      toast(`${roomAndName(named[0], ' ')} ${failedUpgradeText(value)}`, { duration: 2500 })
    }
    for (const panel of named) panel.upgrade = hasEnded ? UPGRADE_DONE : (value ?? panel.upgrade)
  })

  async function cancelUpgrade({ equipment_id }: Equipment) {
    if (!(await askConfirm('是否确定取消升级?'))) return
    if (!(await ask(cloudApi.cancelPanelUpdate, { equipment_id }))) return
    toast('取消升级成功!')
    // The list may have been read again meanwhile.
    for (const panel of panels())
      if (sameValue(panel.equipment_id, equipment_id)) panel.upgrade = UPGRADE_DONE
  }

  return { cancelUpgrade }
}
