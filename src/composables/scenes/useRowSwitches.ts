/*
 * Switches a scene or automation row on the server first and in the list afterwards. Each switch
 * works out the opposite of what the row shows, sends it, and patches the list only when the
 * request succeeds, so a refusal leaves the row unchanged.
 */
import { useTimers } from '@/composables/useTimers'
import type { GroupsFunc } from '@/types/scenes'
import { ask } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { checkAdmin, checkOnline } from '@/utils/rights'
import { isOfferedToOthers, isShown } from '@/utils/scenes/sceneRows'
import { asText, asWholeNumber } from '@/utils/values'
import type { SceneList } from './useSceneList'

const EYE_REST_MS = 500

/**
 * What can be switched on a row. A row takes the value that was sent rather than flipping, so two
 * requests under way leave it as they leave the server.
 */
export function useRowSwitches(list: SceneList) {
  const timers = useTimers()
  let isEyeResting = false

  async function turnSwitch(row: GroupsFunc) {
    if (!checkAdmin()) return
    // Only a value that reads as 0 turns into 1; anything else is sent as 0.
    const value = asWholeNumber(row.value) === 0 ? 1 : 0
    if (await ask(cloudApi.enableAutoScene, { groups_func_id: row.groups_func_id, value }))
      list.patch(row, { value })
  }

  async function showOrHide(row: GroupsFunc) {
    const is_show = isShown(row) ? 0 : 1
    const fields = { groups_func_id: row.groups_func_id, ref_num: asText(row.ref_num), is_show } as const
    if (await ask(cloudApi.sceneShowOrHide, fields)) list.patch(row, { is_show })
  }

  function tapEye(row: GroupsFunc) {
    if (isEyeResting) return
    isEyeResting = true
    // The rest counts from the tap, not from the reply: after a tap at 0 ms, one at 300 ms is
    // ignored and one at 600 ms is taken.
    timers.after(EYE_REST_MS, () => (isEyeResting = false))
    void showOrHide(row)
  }

  async function turnOtherSupport(row: GroupsFunc) {
    // The order matters: offline, the first check fails and the admin check is not run.
    if (!checkOnline('离线模式不支持此功能!') || !checkAdmin()) return
    const other_support = isOfferedToOthers(row) ? 0 : 1
    if (await ask(cloudApi.sceneOtherSupport, { groups_func_id: row.groups_func_id, other_support }))
      list.patch(row, { other_support })
  }

  return { turnSwitch, showOrHide, tapEye, turnOtherSupport }
}
