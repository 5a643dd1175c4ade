import { bluetooth, type FoundDevice } from '@/platform/bluetooth'
import { toast } from '@/platform/feedback'
import { system } from '@/platform/system'
import { NO_REPLY } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { log } from '@/utils/log'
import { wifiHandoverRecord } from '@/utils/onboarding/gatewayBluetooth'
import { sayDone } from '@/utils/sayDone'
import { session } from '@/utils/session'
import { gatewayLink } from './gatewayLink'
import { HANDOVER_DONE, useAttempts, type Attempt } from './useAttempts'
import { useCurrentWifi } from './useCurrentWifi'
import { useGatewayScan } from './useGatewayScan'
import { waitForGateway } from './waitForGateway'

export interface BluetoothHandoverOptions {
  scanTime: number
  /** How long the gateway may take to come online. */
  giveUpAfter: number
}

/** Finds gateways over Bluetooth LE and hands the chosen one the Wi-Fi. */
export function useBluetoothHandover({ scanTime, giveUpAfter }: BluetoothHandoverOptions) {
  const { gateways, isScanning, refresh, ...scan } = useGatewayScan(scanTime)
  const { form } = useCurrentWifi({ onAllowed: scan.start })
  const begin = useAttempts()

  function waitingToRegister(attempt: Attempt, mac: string) {
    attempt.mask('蓝牙连接成功,正在等待网关注册...')
    return waitForGateway(attempt, {
      poll: () =>
        mac
          ? cloudApi.isOnlineGateway({ ref_num: mac })
          : cloudApi.gatewayIsOnline({ home: session.user.home }),
      delay: 10_000,
      period: 2000,
      giveUpAfter,
      onOnline: () => sayDone(HANDOVER_DONE),
      onUnanswered() {
        attempt.unmask()
        toast(NO_REPLY, { mask: true })
      },
    })
  }

  async function choose(gateway: FoundDevice) {
    log('[蓝牙]', gateway)
    const attempt = begin()
    attempt.mask('蓝牙连接中...')
    void scan.stop()
    const link = gatewayLink(attempt, gateway.deviceId)
    const target = await link.open()
    if (!target) return

    let gatewayMAC = ''
    let stopWaiting: (() => void) | undefined
    /** A notified reply and Android's fixed time can both complete it; the wait runs from the later. */
    function complete(mac = gatewayMAC) {
      gatewayMAC = mac
      link.close()
      stopWaiting?.()
      stopWaiting = waitingToRegister(attempt, mac)
    }

    const isAndroid = system.platform === 'android'
    // The reply isn't read there but notified. Without its number, any gateway of the home would pass for this one.
    if (isAndroid) {
      attempt.after(1000, () => {
        link.onReply(complete)
        bluetooth.enableNotifications(target).then(
          () => log('[启用nofity成功]'),
          (failure) => log('[启用nofity错误]', failure),
        )
      })
    }
    await link.write(target, wifiHandoverRecord(form.wifiName, form.wifiPassword, session.user.home))
    await attempt.pause(isAndroid ? 3000 : 300)
    if (isAndroid) return complete()
    link.onReply(complete)
    log('readBLECharacteristicValue:', await bluetooth.read(target).catch((failure: unknown) => failure))
  }

  return { form, gateways, isScanning, refresh, choose }
}
