import { reactive, shallowRef, type Ref } from 'vue'
import { askConfirm } from '@/composables/askConfirm'
import { useLatest } from '@/composables/useLatest'
import { useLoadState } from '@/composables/useLoadState'
import { useMask } from '@/composables/useMask'
import type { LockId, LockMember, LockMemberDetail } from '@/types/deviceRecords'
import type { Equipment, Id } from '@/types/records'
import { ask, askList, type AskOptions } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { asRecords, asText, sameValue } from '@/utils/values'

export interface MemberRules {
  deleteQuestion: string
  /** A new member opens at once; else the list is read again. */
  opensNewMember: boolean
}

/**
 * The people who may open a lock, as the cloud keeps them: their list, and the one on screen. They are read anew after
 * a failure too: a change that went unanswered may have been carried out.
 */
export function useLockMembers(device: Ref<Equipment>, rules: MemberRules) {
  const list = shallowRef<LockMember[]>([])
  const { isLoading, hasFailed, follow } = useLoadState('loading')
  const member = shallowRef<LockMemberDetail>()
  /** The open name dialog, with the member whom it renames. */
  const naming = shallowRef<{ renames?: LockMember }>()
  const beginMember = useLatest()
  const mask = useMask()

  function load() {
    list.value = []
    return follow(askList(cloudApi.getMemberList, { equipment_id: device.value.equipment_id }), (members) => {
      list.value = members.map((each) => ({ ...each, user_info: asText(each.user_info) }))
    })
  }

  /** A member can be left without reading the list again, which must not lack them or show an old name. */
  function keepListed(shown: LockMember) {
    const at = list.value.findIndex((each) => sameValue(each.equipment_user_id, shown.equipment_user_id))
    list.value =
      at < 0 ? [...list.value, shown] : list.value.map((each, place) => (place === at ? shown : each))
  }

  async function open(equipment_user_id: Id, asking?: AskOptions) {
    const isCurrent = beginMember()
    const detail = await ask(cloudApi.getMemberInfo, { equipment_user_id }, asking)
    if (!detail || !isCurrent()) return
    const ids = asRecords(detail.lock_list).map((id) => ({ ...id, info: asText(id.info) }) as LockId)
    member.value = { equipment_user_id, user_info: asText(detail.user_info), lock_list: ids }
    keepListed(member.value)
  }

  const refresh = (asking?: AskOptions) => member.value && open(member.value.equipment_user_id, asking)

  function close() {
    beginMember()
    member.value = undefined
  }

  function leave() {
    close()
    void load()
  }

  async function add(user_info: string) {
    // Whoever has gone on to something else by the time of the reply is left there.
    const isCurrent = beginMember()
    const fields = { equipment_id: device.value.equipment_id, user_info }
    // Listed, a member isn't added twice.
    const hideMask = mask.showBriefly(load)
    const added = await ask(cloudApi.addNewMember, fields)
    hideMask()
    const id = added?.equipment_user_id
    await (rules.opensNewMember && id && isCurrent() ? open(id) : load())
  }

  async function rename({ equipment_user_id }: LockMember, user_info: string) {
    await ask(cloudApi.editorMember, { equipment_user_id, user_info })
    await (refresh() ?? load())
  }

  function confirmName(name: string) {
    const dialog = naming.value
    naming.value = undefined
    if (dialog) void (dialog.renames ? rename(dialog.renames, name) : add(name))
  }

  async function remove() {
    const equipment_user_id = member.value?.equipment_user_id
    if (equipment_user_id === undefined || !(await askConfirm(rules.deleteQuestion))) return
    const isRemoved = await ask(cloudApi.deleteMember, { equipment_user_id })
    if (isRemoved && sameValue(member.value?.equipment_user_id, equipment_user_id)) close()
    await load()
  }

  return reactive({
    list,
    isLoading,
    hasFailed,
    member,
    naming,
    load,
    open,
    refresh,
    close,
    leave,
    remove,
    askNewName: () => void (naming.value = {}),
    askRename: () => void (naming.value = { renames: member.value }),
    cancelName: () => void (naming.value = undefined),
    confirmName,
  })
}

export type LockMembers = ReturnType<typeof useLockMembers>
