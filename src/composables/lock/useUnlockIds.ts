/*
 * Runs the editor for a member's unlock IDs and sorts those IDs by type for display. `edit` fills
 * the editor's fields, `type` and `toggleDuress` change them, and `save` sends them as an addition
 * or an edit. It holds no IDs of its own: they are read from `members`, which is asked to refresh
 * after each save or removal that was sent.
 */
import { computed, reactive, ref, shallowRef, watch, type Ref } from 'vue'
import { askConfirm } from '@/composables/askConfirm'
import { useSingleFlight } from '@/composables/useSingleFlight'
import { toast } from '@/platform/feedback'
import { failureText } from '@/platform/http'
import type { LockId } from '@/types/deviceRecords'
import type { Equipment, Id } from '@/types/records'
import { ask, QUIETLY } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { isKeyedModel } from '@/utils/lock/lockModel'
import { checkNumber, unlockTypeList, type UnlockType } from '@/utils/lock/unlockTypes'
import { sameValue } from '@/utils/values'
import type { LockMembers } from './useLockMembers'

export interface UnlockIdRules {
  /** The card's type reads "刷卡解锁" for every model, also in the editor. */
  saysSwipeCard: boolean
  cleansNumber: boolean
  /** An edit carries the lock's `equipment_id`. */
  editNamesLock: boolean
  /** An unanswered addition shows the failure's own text. */
  tellsFailure: boolean
}

/** The unlock IDs of the member on screen, and their editor. */
export function useUnlockIds(device: Ref<Equipment>, members: LockMembers, rules: UnlockIdRules) {
  /** The open editor; without a record it adds one. */
  const editing = shallowRef<{ type: UnlockType; title: string; record?: LockId }>()
  const text = ref('')
  const isDuress = ref(false)

  function edit(type: UnlockType, record?: LockId) {
    // A fresh object at every opening, which lets `saving` tell this editor from a later one.
    editing.value = { type, title: rules.saysSwipeCard ? type.label : type.name, record }
    text.value = record?.info ?? ''
    isDuress.value = sameValue(record?.is_notice, 1)
  }

  const closeEditor = () => void (editing.value = undefined)
  // An editor belongs to one member, so it closes when another is opened or the member is left.
  // Refreshing the same member keeps the ID and leaves the editor open.
  watch(() => members.member?.equipment_user_id, closeEditor)

  function send(type: UnlockType, record: LockId | undefined, equipment_user_id: Id) {
    const lock = { equipment_id: device.value.equipment_id }
    const fields = { info: text.value, is_notice: isDuress.value ? 1 : 0 } as const
    // An edit is addressed by the record's own `id` and doesn't send the type, which therefore
    // stays as it was. When `editNamesLock` is false, the spread adds nothing.
    if (record)
      return ask(cloudApi.editorLockID, { id: record.id, ...fields, ...(rules.editNamesLock && lock) })
    const added = { ...lock, equipment_user_id, ...fields, types: type.number }
    return ask(cloudApi.addLockID, added, rules.tellsFailure ? { unanswered: failureText } : {})
  }

  const saving = useSingleFlight(async () => {
    const editor = editing.value
    if (!editor || !members.member) return
    if (text.value === '') return toast('输入的编号不能为空!')
    const isSaved = await send(editor.type, editor.record, members.member.equipment_user_id)
    // The user may have opened another editor while the reply was awaited; that one stays open.
    if (isSaved && editing.value === editor) closeEditor()
    // Runs after a failure too, as the change may have reached the cloud all the same.
    void members.refresh(isSaved ? {} : QUIETLY)
  })

  async function remove({ id }: LockId) {
    if (!(await askConfirm('是否确定删除?'))) return
    await ask(cloudApi.deleteLockID, { id })
    await members.refresh()
  }

  return reactive({
    types: computed(() => unlockTypeList(device.value, rules.saysSwipeCard)),
    // Gives an empty list while no member is open.
    ofType: ({ number }: UnlockType) =>
      members.member?.lock_list.filter(({ types }) => sameValue(types, number)) ?? [],
    offersDuress: computed(() => !isKeyedModel(device.value)),
    editing,
    text,
    isDuress,
    edit,
    // Only typed text is cleaned; the number that `edit` takes from a record is shown as it is.
    type: (typed: string) => void (text.value = rules.cleansNumber ? checkNumber(typed) : typed),
    toggleDuress: () => void (isDuress.value = !isDuress.value),
    closeEditor,
    save: saving.run,
    remove,
  })
}

export type UnlockIds = ReturnType<typeof useUnlockIds>
