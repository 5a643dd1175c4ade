import { reactive, ref } from 'vue'
import { useSingleFlight } from '@/composables/useSingleFlight'
import type { GroupsFunc } from '@/types/scenes'
import { ask } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { sayDone } from '@/utils/sayDone'
import { session } from '@/utils/session'
import { asText, asWholeNumber } from '@/utils/values'
import type { SceneList } from './useSceneList'

/**
 * A KNX scene's group address and scene value, which only a verified engineer may change.
 * With `verifiesOnce` a verification switches the list's engineer mode on.
 */
export function useGroupAddress(list: SceneList, verifiesOnce = false) {
  const isVerifying = ref(false)
  const isEditing = ref(false)
  const address = ref('')
  const value = ref('')
  let scene: GroupsFunc | undefined

  function edit() {
    address.value = asText(scene?.ref_num)
    value.value = asText(scene?.value)
    isEditing.value = true
  }

  function open(row: GroupsFunc) {
    scene = row
    if (verifiesOnce ? list.isDebug : session.user.debugging) edit()
    else isVerifying.value = true
  }

  function onVerified() {
    if (verifiesOnce) list.isDebug = true
    edit()
  }

  const { run: save, isBusy: isSaving } = useSingleFlight(async () => {
    const row = scene
    if (!row) return
    const { groups_func_id, gateway_id } = row
    const typed = { ref_num: address.value, value: asWholeNumber(value.value) ?? null }
    if (!(await ask(cloudApi.editorSceneRefNum, { groups_func_id, gateway_id, ...typed }))) return
    sayDone('编辑成功!')
    // The next run sends both, and must not go to the old address.
    list.patch(row, { ref_num: typed.ref_num, value: typed.value ?? row.value })
    if (scene === row) isEditing.value = false
  })

  return reactive({ isVerifying, isEditing, isSaving, address, value, open, onVerified, save })
}
