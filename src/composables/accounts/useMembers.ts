import { reactive, shallowRef } from 'vue'
import { askConfirm } from '@/composables/askConfirm'
import { useLoadState } from '@/composables/useLoadState'
import { toast } from '@/platform/feedback'
import type { SubAccount } from '@/types/homes'
import { ask, askList } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { asId } from '@/utils/ids'
import { sayDone } from '@/utils/sayDone'
import { session } from '@/utils/session'
import { asText } from '@/utils/values'

/**
 * The sub-accounts of the current home. `onChanged` is called for every one that was added or removed. They are read
 * anew after a failure too: a change that went unanswered may have been carried out.
 */
export function useMembers(onChanged?: () => void) {
  const members = shallowRef<SubAccount[]>([])
  const { isLoading, hasFailed, follow } = useLoadState()

  const load = () => follow(askList(cloudApi.getSubAccountList, {}), take)

  function take(list: SubAccount[]) {
    members.value = list.flatMap((row) => {
      const [id, user_id] = [asId(row.id), asId(row.user_id)]
      return id === undefined || user_id === undefined ? [] : { id, user_id, phone: asText(row.phone) }
    })
  }

  function changed(success: string) {
    sayDone(success)
    onChanged?.()
    void load()
  }

  /** Returns whether the account was added. */
  async function add(phone: string) {
    if (phone === '') {
      toast('输入的账号不能为空!')
      return false
    }
    const isAdded = !!(await ask(cloudApi.addSubAccount, { phone }))
    if (isAdded) changed('添加成功!')
    else void load()
    return isAdded
  }

  async function remove({ id, phone }: SubAccount) {
    if (!(await askConfirm(`是否确定删除 ${phone} ?`))) return
    if (await ask(cloudApi.deleteSubAccount, { id })) changed('删除成功!')
    else void load()
  }

  /** Makes a sub-account the administrator, and returns whether it did. */
  async function handOverRole({ user_id }: SubAccount) {
    if (!(await askConfirm('移交权限后登录账号会转为普通账号，确定要移交权限吗？'))) return false
    const isSameSignIn = session.watchSignIn()
    if (!(await ask(cloudApi.moveHomer, { user_id })) || !isSameSignIn()) return false
    sayDone('移交成功!')
    session.patch({ home_role: 1 })
    members.value = []
    return true
  }

  return reactive({ members, isLoading, hasFailed, load, add, remove, handOverRole })
}

export type Members = ReturnType<typeof useMembers>
