import { reactive, ref, watch } from 'vue'
import { askConfirm } from '@/composables/askConfirm'
import { useLatest } from '@/composables/useLatest'
import { toast } from '@/platform/feedback'
import { ask, type AskOptions } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { dateFormat } from '@/utils/dateFormat'
import { session } from '@/utils/session'

/** The one backup of scenes and automations that the server keeps for the current home. */
export function useSceneBackup(options?: AskOptions) {
  /** Empty while no backup is known. */
  const date = ref('')
  const isLoading = ref(false)
  const hasFailed = ref(false)
  const beginLoad = useLatest()

  // Another home has another backup, or none.
  watch(
    () => session.user.home,
    () => (date.value = ''),
  )

  async function load() {
    const isCurrent = beginLoad()
    isLoading.value = true
    const backup = await ask(cloudApi.getBackupData, {}, options)
    if (!isCurrent()) return
    isLoading.value = false
    hasFailed.value = !backup
    const day = dateFormat.formatDateToDay(backup?.time)
    if (day) date.value = `${day} ${dateFormat.formatTime(backup?.time)}`
  }

  async function restore() {
    if (!(await askConfirm(`是否恢复上一次备份？\n${date.value}`))) return
    if (await ask(cloudApi.restoreSceneData, {}, options)) toast('恢复成功!', { icon: 'success' })
  }

  async function backUp() {
    if (!(await askConfirm('是否确定备份？\n（确定后会覆盖上一次备份）'))) return
    if (!(await ask(cloudApi.backupSceneData, {}, options))) return
    toast('备份成功!', { icon: 'success' })
    await load()
  }

  return reactive({ date, isLoading, hasFailed, load, restore, backUp })
}

export type SceneBackup = ReturnType<typeof useSceneBackup>
