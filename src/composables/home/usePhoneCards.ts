import { toast } from '@/platform/feedback'
import { openPage } from '@/platform/pageStack'
import type { Equipment } from '@/types/records'
import { cardState } from '@/utils/cardState'
import {
  askGridState,
  isArmingUnit,
  isInfrared,
  isMereSwitch,
  OFF_GRID,
  switchDevice,
} from '@/utils/home/deviceTaps'
import { session } from '@/utils/session'
import { useLongPress } from './useLongPress'

/**
 * What a finger on a phone's device card does. The home screen alone asks the server about a device that
 * has left the network, opens every infrared appliance and has no page for the arming unit.
 */
export function usePhoneCards({ onHomeScreen }: { onHomeScreen: boolean }) {
  const hasLeft = (device: Equipment) => !session.isKnx && !cardState(device).offGrid

  function refuse(device: Equipment) {
    toast(OFF_GRID)
    if (onHomeScreen) askGridState(device)
  }

  function hasPage(device: Equipment) {
    if (!onHomeScreen) return !isMereSwitch(device)
    return !isArmingUnit(device) && (isInfrared(device) || !isMereSwitch(device))
  }

  const press = useLongPress<Equipment>({
    onTap(device) {
      if (hasLeft(device)) refuse(device)
      else if (hasPage(device)) void openPage('/pages/home/deviceDetail', { device })
    },
    onRecognised(device) {
      if (session.isKnx || !session.isAdmin) return false
      if (onHomeScreen && hasLeft(device)) askGridState(device)
      return true
    },
    onHeld: (device) => void openPage('/pages/home/deviceSetting', { device }),
  })

  function toggle(device: Equipment) {
    if (hasLeft(device)) refuse(device)
    else void switchDevice(device, { arms: true })
  }

  return { ...press, toggle }
}
