import { cloudApi } from '@/utils/cloudApi'
import { acknowledge, sendConfigNetwork, type HotspotRequest } from '@/utils/onboarding/gatewayHotspot'
import { pauseLiveSocket } from '@/utils/onboarding/pauseLiveSocket'
import { session } from '@/utils/session'
import { HANDOVER_FAILED, useAttempts, type Attempt } from './useAttempts'
import type { WifiForm } from './useCurrentWifi'
import { waitForGateway } from './waitForGateway'

const MOST_REQUESTS = 5

/** The gateway's hardware number. When it can't be had, the attempt has ended with a toast. */
async function exchange(attempt: Attempt, request: HotspotRequest) {
  for (let sent = 0; sent < MOST_REQUESTS; sent++) {
    const outcome = await attempt.step(sendConfigNetwork(request))
    if (typeof outcome === 'object') return outcome.gwid
    if (outcome === 'timedOut') return void attempt.endWith('网络异常，请检查后重试!')
    if (outcome === 'odd') break
    await attempt.pause(2000)
  }
  return void attempt.endWith(HANDOVER_FAILED)
}

/** Hands a gateway the Wi-Fi through its hotspot. `onOnline` is told what was handed over. */
export function useHotspotHandover(form: WifiForm, onOnline: (handed: HotspotRequest) => void) {
  const begin = useAttempts()

  return async function startConfig() {
    const attempt = begin()
    const request = { home: session.user.home, ssid: form.wifiName, psk: form.wifiPassword }
    // The hotspot leads to no cloud.
    attempt.onEnd(pauseLiveSocket())
    attempt.mask('正在配网中，请稍后...')
    await attempt.pause(3000)

    const ref_num = await exchange(attempt, request)
    if (ref_num === undefined) return
    acknowledge()
    await attempt.pause(2000)
    waitForGateway(attempt, {
      poll: () => cloudApi.isOnlineGateway({ ref_num }),
      delay: 5000,
      period: 2000,
      giveUpAfter: 25_000,
      onOnline: () => onOnline(request),
    })
  }
}
