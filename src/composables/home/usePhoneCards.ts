import { shallowRef } from 'vue'
import { useLongPress } from '@/composables/useLongPress'
import { useTimers } from '@/composables/useTimers'
import { toast } from '@/platform/feedback'
import { openPage } from '@/platform/pageStack'
import type { Equipment } from '@/types/records'
import { WITHOUT_MASK } from '@/utils/ask'
import { cardState, isArmingUnit, isInfrared } from '@/utils/cardState'
import { askGridState, isMereSwitch, OFF_GRID, switchDevice } from '@/utils/deviceTaps'
import { session } from '@/utils/session'

/** How long the finger must stay once its press is known to be a long one. */
const HOLD_FOR_SETTINGS = 1500

/**
 * What a finger on a phone's device card does. The home screen alone asks the server about a device that
 * has left the network, opens every infrared appliance and has no page for the arming unit.
 */
export function usePhoneCards({ onHomeScreen }: { onHomeScreen: boolean }) {
  const hasLeft = (device: Equipment) => !session.isKnx && !cardState(device).offGrid

  function refuse(device: Equipment) {
    toast(OFF_GRID)
    if (onHomeScreen) askGridState(device, WITHOUT_MASK)
  }

  function hasPage(device: Equipment) {
    if (!onHomeScreen) return !isMereSwitch(device)
    return !isArmingUnit(device) && (isInfrared(device) || !isMereSwitch(device))
  }

  function tap(device: Equipment) {
    if (hasLeft(device)) refuse(device)
    else if (hasPage(device)) void openPage('/pages/home/deviceDetail', { device })
  }

  /** The device whose settings are about to open. */
  const held = shallowRef<Equipment>()
  const timers = useTimers()

  function letGo() {
    timers.cancelAll()
    held.value = undefined
  }

  function hold(device: Equipment) {
    if (session.isKnx || !session.isAdmin) return
    if (onHomeScreen && hasLeft(device)) askGridState(device, WITHOUT_MASK)
    letGo()
    held.value = device
    timers.after(HOLD_FOR_SETTINGS, () => {
      letGo()
      void openPage('/pages/home/deviceSetting', { device })
    })
  }

  function toggle(device: Equipment) {
    if (hasLeft(device)) refuse(device)
    else void switchDevice(device, { arms: true, ...WITHOUT_MASK })
  }

  return { tap, toggle, held, letGo, press: useLongPress(hold, { onRelease: letGo }) }
}
