// Alarms and rings reach the phone in the pocket, too: the bridge listens for it. It must know to whose home, and
// hear of every change at once.
import { computed, watch } from 'vue'
import { pushAddress } from '@/platform/push'
import { isAppInFront, onAppShow } from '@/platform/system'
import { onNotification, subscribe, tellListening, type Listening } from '@/platform/webPush'
import { alarmFilter } from './alarms'
import { appEvents } from './appEvents'
import { clearNotifications, storedClientId } from './notifications'
import { socketAddress, storedToken } from './serverChoice'
import { session } from './session'
import { liveSocket } from './websocket/websocket'

const RETRY_AFTER = 10_000

const listening = computed((): Listening | undefined => {
  if (!session.isLogin || session.user.home === '') return undefined
  const push = pushAddress()
  return {
    live: { url: socketAddress(), headers: { token: storedToken() } },
    push: push ? { url: push, headers: {} } : undefined,
    cid: storedClientId(),
    silenced: alarmFilter.silenced,
  }
})

/**
 * A notification may arrive when the user is back in the app already, which then shows the same by itself. Not when
 * the phone has left the house: the socket may still seem open, but the bridge doesn't answer.
 */
async function clearIfSeen() {
  const isLive = isAppInFront.value && !liveSocket.state
  if (isLive && (await tellListening(listening.value))) clearNotifications()
}

/** From now on the bridge knows what to listen to. */
export function listenWhileAway() {
  let isDue = false
  let isAtWork = false

  async function bringUpToDate() {
    isDue = true
    if (isAtWork) return
    isAtWork = true
    while (isDue) {
      isDue = false
      // What can't be done now is tried again for the next reason below.
      if (listening.value) await subscribe().catch(() => {})
      if (await tellListening(listening.value)) continue
      isDue = true
      await new Promise((resolve) => setTimeout(resolve, RETRY_AFTER))
    }
    isAtWork = false
  }

  watch(listening, bringUpToDate)
  appEvents.on('socketConnect', (isLost) => isLost || void bringUpToDate())
  onAppShow(bringUpToDate)
  onNotification(clearIfSeen)
}
