import { askConfirm } from '@/composables/askConfirm'
import { useMask } from '@/composables/useMask'
import { useSingleFlight } from '@/composables/useSingleFlight'
import { useTimers } from '@/composables/useTimers'
import { toast } from '@/platform/feedback'
import type { Id } from '@/types/records'
import type { TimerCondition } from '@/types/scenes'
import { ask } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { namesRecord } from '@/utils/ids'
import { isBlank } from '@/utils/names'
import { AUTOMATION, autoSceneStore, type SceneDraft } from '@/utils/scenes/autoSceneStore'
import { isItem } from '@/utils/scenes/entries'
import { settleItems, type SettlingOptions } from '@/utils/scenes/itemEdits'
import { parseSceneDetailData } from '@/utils/scenes/loadScene'
import {
  changedParts,
  savesAsNew,
  sceneSaveBody,
  withOthersWork,
  type SaveBody,
  type ScenePart,
} from '@/utils/scenes/saveScene'
import { session } from '@/utils/session'
import { sameValue } from '@/utils/values'
import type { EditedRecord } from './useEditedRecord'

const SUCCESS_MS = 1500

export interface SavingOptions extends SettlingOptions {
  /** For a KNX timer task, whose timer is in no list: what a record still lacks, and the timers to send. */
  schedule?: { lack(draft: SceneDraft): string | undefined; timers(draft: SceneDraft): TimerCondition[] }
  /** Runs as soon as the server has accepted the record, also when the editor was left meanwhile. */
  onSaved?(id: Id): void
}

/** Checks, saves and deletes the edited record, and leaves the editor after a success. */
export function useSceneSaving(record: EditedRecord, { schedule, onSaved, ...settling }: SavingOptions) {
  const timers = useTimers()
  const options = { tag: '[自动化]', failureTag: '[sceneError]', unanswered: record.unanswered }
  const bodyOf = (draft: SceneDraft, name: string) => sceneSaveBody(draft, name, schedule?.timers(draft))
  // A copy, since what it is made of changes in place.
  const opened = JSON.parse(JSON.stringify(bodyOf(autoSceneStore, record.name.value))) as SaveBody
  /** What was sent once stays in here, also when it is changed back: it may have arrived without a reply. */
  const changed = new Set<ScenePart>()
  let isDone = false
  // The back key leaves the editor also while it saves; the mask goes with it.
  const mask = useMask()

  function lack(draft: SceneDraft, name: string) {
    const { room_id, types, conditions, executes } = draft
    if (isBlank(name)) return '请先输入名称!'
    if (sameValue(room_id, 0)) return '请先选择房间!'
    const lacksTime = schedule?.lack(draft)
    if (lacksTime) return lacksTime
    if (!schedule && types === AUTOMATION && conditions.length === 0) return '请先添加执行条件!'
    return executes.some(isItem) ? undefined : '请先添加执行任务!'
  }

  /** Another phone may have changed the record since it was opened here. */
  async function update(body: SaveBody) {
    const detail = await ask(cloudApi.getSceneDetail, { groups_func_id: body.groups_func_id }, options)
    if (!detail) return undefined
    const newest = parseSceneDetailData(detail)
    settleItems(newest, settling)
    // It may come without its room's name.
    if (sameValue(newest.room_id, body.room_id)) newest.room_name = body.room_name
    // After a failure, what was added here may be among the newest items. And a timer task has a single action.
    const canJoin = changed.size === 0 && !(session.isKnx && body.types === AUTOMATION)
    changedParts(body, opened).forEach((part) => changed.add(part))
    const theirs = bodyOf(newest, newest.groups_func_name)
    const joint = withOthersWork(body, changed, theirs, canJoin ? opened : undefined)
    // What couldn't be saved here can't be what another phone has saved. Nor may both have emptied it together.
    const isWhole = [theirs, joint].every((each) => !lack(parseSceneDetailData(each), each.groups_func_name))
    const merged = isWhole ? joint : body
    return (await ask(cloudApi.editorCustomScene, merged, options)) && body
  }

  function finish(text: string) {
    isDone = true
    toast(text, { icon: 'success', mask: record.isHeld(), duration: SUCCESS_MS })
    // The list that was reloaded when the editor closed doesn't know of this yet.
    if (record.isHeld()) timers.after(SUCCESS_MS, record.leave)
    else record.refreshLists()
  }

  const { run: save } = useSingleFlight(async () => {
    if (isDone) return
    const complaint = lack(autoSceneStore, record.name.value)
    if (complaint) return toast(complaint, { mask: true, duration: SUCCESS_MS })
    const body = bodyOf(autoSceneStore, record.name.value)
    const creates = savesAsNew(autoSceneStore)
    mask.show()
    const saved = creates ? await ask(cloudApi.creatCustomScene, body, options) : await update(body)
    mask.hide()
    if (!saved) return
    if (namesRecord(saved.groups_func_id)) onSaved?.(saved.groups_func_id)
    finish(creates ? '创建成功!' : '更新成功!')
  })

  const { run: remove } = useSingleFlight(async () => {
    const { groups_func_id, groups_func_name } = autoSceneStore
    if (isDone || !(await askConfirm(`是否确定删除 ${groups_func_name} ?`))) return
    if (await ask(cloudApi.deleteCustomScene, { groups_func_id }, options)) finish('删除成功!')
  })

  return { save, remove }
}
