import { ref, shallowRef } from 'vue'
import { useSingleFlight } from '@/composables/useSingleFlight'
import type { Equipment } from '@/types/records'
import { askOnlineStates } from '@/utils/onlineStates'
import { askPanel, usePanelList } from './usePanelList'

/** The pad's list of panels with its one pop-up. It is read at once, and again whenever that closes. */
export function usePadPanelList() {
  const list = usePanelList({ asking: { tag: '[new_Home]', failureTag: '[AreaManageError]' } })
  const isManage = ref(false)
  const panelDetailData = shallowRef<Equipment>()

  async function load() {
    await list.load()
    if (list.panels.value.length > 0) void askOnlineStates()
  }

  const { run: choosePanel } = useSingleFlight(async (listed: Equipment) => {
    panelDetailData.value = await askPanel(listed)
  })

  function closePopup() {
    isManage.value = false
    panelDetailData.value = undefined
    void load()
  }

  void load()
  return { ...list, load, isManage, panelDetailData, choosePanel, closePopup }
}
