/*
 * Builds the action menu for one row of a scene or automation list and carries out what is picked
 * from it. `openForScene` and `openForAutomation` store the row together with entries whose
 * callbacks already hold that row; `choose` then closes the menu and runs the picked callback.
 * Editing goes to the list, while the address settings and the show or hide switch go to their own
 * composables. Deleting is done here, and choosing a picture only sets `pictured`.
 */
import * as mdi from '@mdi/js'
import { reactive, ref, shallowRef } from 'vue'
import { askConfirm } from '@/composables/askConfirm'
import type { GroupsFunc } from '@/types/scenes'
import { ask, type AskOptions } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { checkAdmin, checkOnline } from '@/utils/rights'
import { sayDone } from '@/utils/sayDone'
import { isFixed, isShown } from '@/utils/scenes/sceneRows'
import { session } from '@/utils/session'
import { useGroupAddress } from './useGroupAddress'
import { useRowSwitches } from './useRowSwitches'
import type { SceneList } from './useSceneList'

interface Entry {
  name: string
  icon: string
  /**
   * An entry without it has no action of its own; choosing it merely closes the menu.
   */
  choose?: () => unknown
  /**
   * Such an entry skips the admin check in `choose`. For the others, a failed check leaves the
   * menu open.
   */
  isForEverybody?: boolean
  isDanger?: boolean
  /** It carries the switch that offers the scene to other platforms. */
  hasSwitch?: boolean
}

interface SceneMenuOptions {
  pictureEntry: () => string
  /** A member gets the picture chooser at once, in place of a menu that refuses all else. */
  membersSkipMenu?: boolean
  /** A tap beside the switch of "第三方支持" closes the menu like any entry. */
  switchRowCloses?: boolean
  /** The text of the mask while a scene is fetched for the editor. */
  loading?: string
  /** See `useGroupAddress`. */
  verifiesOnce?: boolean
  /** What a delete without reply says. */
  deleteUnanswered?: AskOptions['unanswered']
  /**
   * Runs once the row has been dropped, without waiting for the list to load again.
   */
  onDeleted?: (row: GroupsFunc) => void
}

/** The menu of one scene or automation, and all that it leads to. */
export function useSceneMenu(list: SceneList, options: SceneMenuOptions) {
  const switches = useRowSwitches(list)
  const groupAddress = useGroupAddress(list, options.verifiesOnce)
  const isOpen = ref(false)
  const record = ref<GroupsFunc>()
  const entries = shallowRef<Entry[]>([])
  /** The scene whose picture is being chosen. */
  const pictured = ref<GroupsFunc>()

  async function remove(row: GroupsFunc) {
    if (!(await askConfirm(`是否确定删除 ${row.groups_func_name} ?`))) return
    const fields = { groups_func_id: row.groups_func_id }
    // Without an accepted reply the row stays listed and `onDeleted` isn't called.
    if (!(await ask(cloudApi.deleteCustomScene, fields, { unanswered: options.deleteUnanswered }))) return
    sayDone('删除成功!', 2000)
    list.drop(row)
    options.onDeleted?.(row)
    await list.loadRows()
  }

  const editing = (name: string, row: GroupsFunc, loading?: string, asCopy = false): Entry => ({
    name,
    icon: asCopy ? mdi.mdiContentCopy : mdi.mdiPencilOutline,
    choose: () => list.edit(row, { asCopy, loading }),
  })

  const deleting = (name: string, row: GroupsFunc): Entry => ({
    name,
    icon: mdi.mdiTrashCanOutline,
    isDanger: true,
    choose: () => remove(row),
  })

  function sceneEntries(row: GroupsFunc): Entry[] {
    const picture = {
      name: options.pictureEntry(),
      icon: mdi.mdiImageOutline,
      isForEverybody: true,
      choose: () => (pictured.value = row),
    }
    const otherSupport = { name: '第三方支持', icon: mdi.mdiShareVariantOutline, hasSwitch: true }
    // A fixed row can't be edited, copied, hidden or deleted from here, so its menu ends with
    // these two entries.
    if (isFixed(row)) return [picture, otherSupport]

    const address = { name: '工程调试设置', icon: mdi.mdiWrenchOutline, choose: () => groupAddress.open(row) }
    // The entry names the change, not the present state: a shown row gets "隐藏". The name is
    // settled when the menu opens.
    const visibility = {
      name: isShown(row) ? '隐藏' : '显示',
      icon: isShown(row) ? mdi.mdiEyeOffOutline : mdi.mdiEyeOutline,
      choose: () => switches.showOrHide(row),
    }
    return [
      picture,
      editing('编辑场景', row, options.loading),
      editing('复制场景', row, options.loading, true),
      otherSupport,
      ...(session.isKnx ? [address] : []),
      ...(list.isDebug ? [visibility] : []),
      deleting('删除场景', row),
    ]
  }

  function show(row: GroupsFunc, offered: Entry[]) {
    record.value = row
    entries.value = offered
    isOpen.value = true
  }

  function openForScene(row: GroupsFunc) {
    if (!checkOnline()) return
    // On the shortcut `isOpen` and `record` stay as they were, since only `pictured` is set.
    if (options.membersSkipMenu && !session.isAdmin) pictured.value = row
    else show(row, sceneEntries(row))
  }

  // Neither entry is marked for everybody, so both need admin rights once chosen.
  function openForAutomation(row: GroupsFunc) {
    const names = session.isKnx
      ? { edit: '编辑定时任务', remove: '删除定时任务' }
      : { edit: '编辑自动化', remove: '删除自动化' }
    show(row, [editing(names.edit, row), deleting(names.remove, row)])
  }

  // The row of "第三方支持" has no action, so it counts as choosable only with `switchRowCloses`.
  const canChoose = (entry: Entry) => !!entry.choose || !!options.switchRowCloses

  function choose(entry: Entry) {
    // A second tap after the menu has closed does nothing, so one opening runs at most one action.
    if (!isOpen.value || !(entry.isForEverybody || checkAdmin())) return
    isOpen.value = false
    entry.choose?.()
  }

  return reactive({
    ...switches,
    isOpen,
    record,
    entries,
    pictured,
    groupAddress,
    openForScene,
    openForAutomation,
    canChoose,
    choose,
  })
}

export type SceneMenu = ReturnType<typeof useSceneMenu>
