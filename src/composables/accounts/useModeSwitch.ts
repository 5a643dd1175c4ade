/*
 * Lets the user move between cloud and gateway mode, with one abort controller standing for
 * whatever search or switch is under way. Each new attempt aborts the one before it and closes the
 * popup. Going offline searches first, then connects, asks or reports, depending on how many
 * gateways are known.
 */
import { computed, onScopeDispose, reactive, ref } from 'vue'
import { showLoading, toast } from '@/platform/feedback'
import { onPageHide } from '@/platform/pageStack'
import { searchGateways, type GatewayEntry } from '@/utils/accounts/gatewaySearch'
import { switchOffline, switchOnline } from '@/utils/accounts/modeSwitch'
import { session } from '@/utils/session'

/** The choice between the cloud and a gateway. Leaving the page cancels a search and aborts a pending switch. */
export function useModeSwitch() {
  const popup = ref<'mode' | 'gateways'>()
  /** Grows with every search of this visit. */
  const gateways = ref<GatewayEntry[]>([])
  const chosenAddress = ref('')
  const isWaiting = ref(false)
  let attempt = new AbortController()

  const cancel = () => attempt.abort()
  onPageHide(cancel)
  onScopeDispose(cancel)

  function beginAttempt() {
    // The old controller must be aborted before it is replaced, as afterwards nothing here could
    // reach its signal.
    cancel()
    popup.value = undefined
    attempt = new AbortController()
    return attempt.signal
  }

  async function waitFor(switching: Promise<void>) {
    isWaiting.value = true
    await switching
    isWaiting.value = false
  }

  function remember(found: GatewayEntry) {
    // The address identifies a gateway: a repeated answer updates its entry instead of adding a
    // second one.
    const known = gateways.value.find(({ address }) => address === found.address)
    if (known) Object.assign(known, found)
    else gateways.value.push(found)
  }

  function connectTo(gateway: GatewayEntry) {
    chosenAddress.value = gateway.address
    return waitFor(switchOffline(gateway, beginAttempt()))
  }

  async function goOffline() {
    const signal = beginAttempt()
    const hideMask = showLoading('正在搜索网关中...')
    await searchGateways(remember, signal)
    hideMask()
    // The mask is already gone here, but a cancelled search must neither open the list nor
    // connect.
    if (signal.aborted) return

    // Finds of earlier searches count too: one known gateway is connected to directly, two or more
    // open the list.
    const [first, second] = gateways.value
    if (second) popup.value = 'gateways'
    else if (first) await connectTo(first)
    else toast('局域网没有找到网关，请检查网络后重试', { position: 'bottom' })
  }

  return reactive({
    popup,
    gateways,
    chosenAddress,
    label: computed(() => (isWaiting.value ? '切换中…' : session.user.online ? '在线模式' : '离线模式')),
    open: () => void (isWaiting.value || (popup.value = 'mode')),
    close: () => void (popup.value = undefined),
    goOnline: () => waitFor(switchOnline(beginAttempt())),
    goOffline,
    connectTo,
  })
}

export type ModeSwitch = ReturnType<typeof useModeSwitch>
