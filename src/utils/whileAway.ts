// Alarms and rings reach the phone in the pocket, too: the bridge listens for it. It must know to whose home, and
// hear of every change at once.
import { computed, watch } from 'vue'
import { pushAddress } from '@/platform/push'
import { openWebPush, type Listening } from '@/platform/webPush'
import { alarmFilter } from './alarms'
import { storedClientId } from './notifications'
import { socketAddress, storedToken } from './serverChoice'
import { session } from './session'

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

export async function listenWhileAway() {
  const webPush = await openWebPush()
  if (!webPush) return
  let isTelling = false

  async function tell() {
    if (isTelling) return
    isTelling = true
    for (let isTold = false; !isTold;) {
      const now = listening.value
      isTold = (await webPush!.tell(now)) && now === listening.value
      if (!isTold) await new Promise((resolve) => setTimeout(resolve, RETRY_AFTER))
    }
    isTelling = false
  }

  watch(
    listening,
    async (now) => {
      if (now) await webPush.subscribe()
      if (webPush.isSubscribed) await tell()
    },
    { immediate: true },
  )
}
