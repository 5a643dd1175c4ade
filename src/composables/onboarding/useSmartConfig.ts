import { onScopeDispose, ref } from 'vue'
import { useSingleFlight } from '@/composables/useSingleFlight'
import { toast } from '@/platform/feedback'
import { wifi } from '@/platform/wifi'
import { ask } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { log } from '@/utils/log'
import { session } from '@/utils/session'
import { useAttempts, type Attempt } from './useAttempts'
import { useCurrentWifi } from './useCurrentWifi'
import { waitForGateway } from './waitForGateway'

const BROADCAST_TIME = 10_000
const MOST_POLLS = 8
const TAG = '[wifi配网]'

/** Hands the Wi-Fi that the phone is on to any gateway that listens for a broadcast. */
export function useSmartConfig() {
  const { form } = useCurrentWifi()
  const isBroadcasting = ref(false)
  const begin = useAttempts()
  let current: Attempt | undefined

  function broadcast(attempt: Attempt) {
    const { bssid, ssid } = form.wifiInfo ?? {}
    const customData = JSON.stringify({ userHome: session.user.home })
    wifi
      .startSmartConfig({ bssid, ssid, password: form.wifiPassword, deviceCount: 1, aesKey: '', customData })
      .then(
        ({ code }) => {
          log(TAG, { code })
          if (code !== 0) attempt.unmask()
        },
        (failure) => log(TAG, failure),
      )
  }

  const { run: configWifi } = useSingleFlight(async () => {
    const attempt = (current = begin())
    const mayGoOn = await ask(cloudApi.cUserHome, {}, { toast: { position: 'bottom', mask: false } })
    if (!mayGoOn || !attempt.isLatest()) return
    isBroadcasting.value = true
    broadcast(attempt)
    attempt.after(BROADCAST_TIME, () => awaitBinding(attempt))
  })

  function awaitBinding(attempt: Attempt) {
    let pollsLeft = MOST_POLLS
    isBroadcasting.value = false
    attempt.mask('网关联网中,请稍后...')
    waitForGateway(attempt, {
      poll: () => cloudApi.gatewayIsOnline({}),
      delay: 0,
      period: 6000,
      onOnline: () => toast('配网绑定成功'),
      onNotYet: () => --pollsLeft < 1 && attempt.endWith('配网绑定失败'),
    })
  }

  function stopSmartConfig() {
    current?.end()
    isBroadcasting.value = false
    wifi.cancelSmartConfig().catch((failure) => log(TAG, failure))
  }
  onScopeDispose(stopSmartConfig)

  return { form, isBroadcasting, configWifi, stopSmartConfig }
}
