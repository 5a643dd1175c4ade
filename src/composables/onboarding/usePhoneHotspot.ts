import { ref } from 'vue'
import { useTimers } from '@/composables/useTimers'
import { showModal, toast } from '@/platform/feedback'
import { usePage } from '@/platform/pageStack'
import { HOTSPOT_NAME } from '@/utils/onboarding/gatewayHotspot'
import { rememberWifi } from '@/utils/onboarding/rememberedWifi'
import { sayDone } from '@/utils/sayDone'
import { session } from '@/utils/session'
import { HANDOVER_DONE } from './useAttempts'
import { useCurrentWifi } from './useCurrentWifi'
import { useHotspotHandover } from './useHotspotHandover'

const SUCCESS_TIME = 1500
const WARNING =
  '如APP更换家庭并重新给网关配网，此操作会导致已配置的数据丢失，进而使智能面板场景及APP失去控制功能，需重新进行调试，请谨慎执行此操作。'

/** The phone's way through a gateway's hotspot, for a gateway on Wi-Fi or on a cable. */
export function usePhoneHotspot() {
  const page = usePage()
  const timers = useTimers()
  const isCable = ref(false)
  const { form, read, clear } = useCurrentWifi({ fillsPassword: true })
  const startConfig = useHotspotHandover(form, ({ ssid, psk }) => {
    void rememberWifi(ssid, psk)
    sayDone(HANDOVER_DONE, SUCCESS_TIME)
    timers.after(SUCCESS_TIME, page.close)
  })

  // Without a home there is nothing to lose, and the page leads on to making one.
  if (session.user.home !== '')
    void showModal({ title: '重要提示', content: WARNING, confirmText: '确认', showCancel: false })

  function changeCable() {
    isCable.value = !isCable.value
    if (isCable.value) clear()
    else void read()
  }

  function connect() {
    // A phone that is on the hotspot already has read the hotspot's name.
    if (form.wifiName === HOTSPOT_NAME) form.wifiName = ''
    if (isCable.value || (form.wifiName !== '' && form.wifiPassword !== '')) void startConfig()
    else toast('请先输入wifi名称和密码！')
  }

  return { form, isCable, changeCable, connect }
}
