import { useReconnection } from '@/composables/useAppEvent'
import { useLongPress } from '@/composables/useLongPress'
import { useSingleFlight } from '@/composables/useSingleFlight'
import { useTimers } from '@/composables/useTimers'
import { toast } from '@/platform/feedback'
import { failureText } from '@/platform/http'
import { openPage, usePage } from '@/platform/pageStack'
import type { Equipment } from '@/types/records'
import { cardState } from '@/utils/cardState'
import { askGridState, OFF_GRID } from '@/utils/deviceTaps'
import { isAtRest } from '@/utils/panels/panelKinds'
import { askPanel, usePanelList } from './usePanelList'
import { usePanelUpgrades } from './usePanelUpgrades'

/** How long the finger must stay after a long press: an upgrade isn't cancelled by accident. */
const HOLD_TO_CANCEL = 1500

const isInNetwork = (panel: Equipment) => cardState(panel).offGrid

function refuseAbsent(panel: Equipment) {
  toast(OFF_GRID)
  askGridState(panel)
}

/** The phone's list of panels, with what a tap and a long press on one do. */
export function usePhonePanelList() {
  const list = usePanelList({
    withoutUser: true,
    asking: { tag: '[房间列表数据]', failureTag: '[AreaManageError]', unanswered: failureText },
  })
  const { cancelUpgrade } = usePanelUpgrades(() => list.panels.value)
  const timers = useTimers()
  const { isFront } = usePage()

  // An upgrade that ended while no frames came would keep its panel locked.
  useReconnection(() => isFront.value && list.load())

  const { run: open } = useSingleFlight(async (listed: Equipment) => {
    if (!isAtRest(listed)) return toast('请稍后，设备正在升级中!', { mask: true })
    const device = isInNetwork(listed) ? await askPanel(listed) : listed
    if (!device || !isFront.value) return
    if (isInNetwork(device)) void openPage('/pages/home/panelDetail', { device })
    else refuseAbsent(device)
  })

  function hold(device: Equipment) {
    timers.cancelAll()
    if (!isAtRest(device)) timers.after(HOLD_TO_CANCEL, () => void cancelUpgrade(device))
    else if (!isInNetwork(device)) {
      askGridState(device)
      void openPage('/pages/home/deviceSetting', { device })
    }
  }

  return { ...list, open, press: useLongPress(hold, { onRelease: timers.cancelAll }) }
}
