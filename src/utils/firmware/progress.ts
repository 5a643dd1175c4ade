import type { SocketMessage } from '@/types/frames'
import type { Equipment } from '@/types/records'
import { isFrameOf } from '@/utils/deviceFrames'
import { asWholeNumber } from '@/utils/values'

/** The progress of a finished upgrade, which an idle device reports too. */
export const UPGRADE_DONE = 100
const UPGRADE_FAILED = 500

/** Why an upgrade failed, by the value of its `err_progress` frame. */
export const failedUpgradeText = (value: number | undefined) =>
  value === UPGRADE_FAILED ? '升级失败!' : '已是最新版本!'

/** Writes what a frame says about an upgrade into the panels that it names, and returns those. */
export function takeUpgradeFrame(panels: readonly Equipment[], frame: SocketMessage) {
  if (frame.action !== 'equipment_progress' && frame.action !== 'err_progress') return []
  const percent = frame.action === 'err_progress' ? UPGRADE_DONE : asWholeNumber(frame.payload.value)
  const named = panels.filter((panel) => isFrameOf(frame, panel))
  for (const panel of named) panel.upgrade = percent ?? panel.upgrade
  return named
}
