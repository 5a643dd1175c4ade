import { shallowRef } from 'vue'
import { toast } from '@/platform/feedback'
import type { Equipment } from '@/types/records'
import { cardState, isInfrared } from '@/utils/cardState'
import { askGridState, isMereSwitch, OFF_GRID, switchDevice } from '@/utils/deviceTaps'
import { maySetUpDevices } from '@/utils/rights'

/** What `PadDevicePopups` shows. */
export interface DevicePopup {
  device: Equipment
  layer: 'control' | 'settings' | 'fallHistory' | 'radarHistory' | 'radarSettings'
}

/**
 * What a tap on a pad's tile, or on its key, does. The home screen alone asks the server about a device
 * that has left the network and offers its settings, opens every infrared appliance and arms the arming unit.
 */
export function usePadTiles({ onHomeScreen = false } = {}) {
  const popup = shallowRef<DevicePopup>()

  function tap(device: Equipment) {
    if (!cardState(device).offGrid) {
      if (onHomeScreen) askGridState(device)
      if (onHomeScreen && maySetUpDevices()) popup.value = { device, layer: 'settings' }
      else toast(OFF_GRID)
    } else if (!isMereSwitch(device) || (onHomeScreen && isInfrared(device))) {
      popup.value = { device, layer: 'control' }
    } else if (maySetUpDevices()) {
      popup.value = { device, layer: 'settings' }
    }
  }

  function toggle(device: Equipment) {
    if (cardState(device).offGrid) return void switchDevice(device, { arms: onHomeScreen })
    toast(OFF_GRID)
    if (onHomeScreen) askGridState(device)
  }

  return { popup, tap, toggle }
}
