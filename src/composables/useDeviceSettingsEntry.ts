import { computed, toValue, type MaybeRefOrGetter } from 'vue'
import { openPage } from '@/platform/pageStack'
import { system } from '@/platform/system'
import type { Equipment } from '@/types/records'
import { session } from '@/utils/session'

/** The way from a control screen to the device's settings: for the administrator of a home that is not KNX. */
export function useDeviceSettingsEntry(device: MaybeRefOrGetter<Equipment>, { inKnxToo = false } = {}) {
  const offersSettings = computed(
    () => session.isAdmin && (inKnxToo || !session.isKnx) && (session.user.online || !system.isPad),
  )
  const openSettings = () => void openPage('/pages/home/deviceSetting', { device: toValue(device) })
  return { offersSettings, openSettings }
}
