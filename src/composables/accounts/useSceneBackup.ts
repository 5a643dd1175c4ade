import { reactive, ref, watch } from 'vue'
import { askConfirm } from '@/composables/askConfirm'
import { useLoadState } from '@/composables/useLoadState'
import { ask, type AskOptions } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { dateFormat } from '@/utils/dateFormat'
import { sayDone } from '@/utils/sayDone'
import { session } from '@/utils/session'

/** The one backup of scenes and automations that the server keeps for the current home. */
export function useSceneBackup(options?: AskOptions) {
  /** Empty while no backup is known. */
  const date = ref('')
  const { isLoading, hasFailed, follow } = useLoadState()

  // Another home has another backup, or none.
  watch(
    () => session.user.home,
    () => (date.value = ''),
  )

  const load = () =>
    follow(ask(cloudApi.getBackupData, {}, options), ({ time }) => {
      const day = dateFormat.formatDateToDay(time)
      if (day) date.value = `${day} ${dateFormat.formatTime(time)}`
    })

  async function restore() {
    if (!(await askConfirm(`是否恢复上一次备份？\n${date.value}`))) return
    if (await ask(cloudApi.restoreSceneData, {}, options)) sayDone('恢复成功!')
  }

  async function backUp() {
    if (!(await askConfirm('是否确定备份？\n（确定后会覆盖上一次备份）'))) return
    if (!(await ask(cloudApi.backupSceneData, {}, options))) return
    sayDone('备份成功!')
    await load()
  }

  return reactive({ date, isLoading, hasFailed, load, restore, backUp })
}

export type SceneBackup = ReturnType<typeof useSceneBackup>
