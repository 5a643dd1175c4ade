import { reactive } from 'vue'
import { useLatest } from '@/composables/useLatest'
import { showModal, toast } from '@/platform/feedback'
import {
  checkLocationPermission,
  getLocation,
  openLocationSettings,
  requestLocationPermission,
} from '@/platform/location'
import { NOT_ASKED_YET } from '@/platform/permissions'
import { system } from '@/platform/system'
import { getNetworkType, wifi, type WifiReading } from '@/platform/wifi'
import { log } from '@/utils/log'
import { rememberedPassword } from '@/utils/onboarding/rememberedWifi'
import { asText } from '@/utils/values'

interface CurrentWifiOptions {
  /** Neither prompts for the location permission nor says that the location failed. */
  silentAboutLocation?: boolean
  /** Fills in the password too: the remembered one, or none. */
  fillsPassword?: boolean
  /** Runs beside the reading, once the phone is known to be on Wi-Fi and to have the permission. */
  onAllowed?(): void
}

export interface WifiForm {
  wifiName: string
  wifiPassword: string
  /** The last reading that succeeded. */
  wifiInfo?: WifiReading
}

const NO_WIFI = '未检测到wifi，请检查是否连接上了wifi以及是否开启了网络权限。'

async function promptForPermission(state: number) {
  const [content, grant] =
    state === NOT_ASKED_YET
      ? ['需要您授权定位权限以便获取您当前连接的WIFI信息。', requestLocationPermission]
      : ['需要您开启定位权限以便获取您当前连接的WIFI信息。', openLocationSettings]
  if (await showModal({ title: '提示', content, confirmText: '设置' })) await grant()
}

/** The Wi-Fi that is to be handed over, filled in at once from the network that the phone is on. */
export function useCurrentWifi(options: CurrentWifiOptions = {}) {
  const form = reactive<WifiForm>({ wifiName: '', wifiPassword: '' })
  const begin = useLatest()

  async function fill(isCurrent: () => boolean) {
    // A phone names its network only to an app that may know where it is.
    try {
      await getLocation()
    } catch (failure) {
      log('locationError: ', failure)
      if (isCurrent() && !options.silentAboutLocation)
        toast((failure as Error).message, { icon: 'error', duration: 2500 })
      return
    }
    const reading = await wifi.read()
    if (reading.code !== 1) {
      if (isCurrent()) await showModal({ title: '提示', content: NO_WIFI, showCancel: false })
      return
    }
    const wifiName = asText(reading.ssid)
    const filled = options.fillsPassword && { wifiPassword: await rememberedPassword(wifiName) }
    if (isCurrent()) Object.assign(form, { wifiInfo: reading, wifiName }, filled)
  }

  async function read({ checksPermission = false } = {}) {
    const isCurrent = begin()
    if ((await getNetworkType()) !== 'wifi') return
    log('已连接到Wi-Fi')
    // The location serves only to read the network's name.
    const permission = checksPermission && wifi.canRead ? await checkLocationPermission() : 0
    if (!isCurrent()) return
    if (permission < 0) return promptForPermission(permission)
    options.onAllowed?.()
    if (wifi.canRead) await fill(isCurrent)
  }

  /** Empties the fields, and keeps a reading that is under way from filling them. */
  function clear() {
    begin()
    form.wifiName = form.wifiPassword = ''
  }

  void read({ checksPermission: system.platform === 'android' && !options.silentAboutLocation })
  return { form, read, clear }
}
