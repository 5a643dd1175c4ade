// Moves the app between the cloud and a gateway. Nothing stored changes before the new side has answered.
import { toast } from '@/platform/feedback'
import { settings } from '@/settings'
import type { SocketMessage } from '@/types/frames'
import { appEvents } from '@/utils/appEvents'
import { NO_REPLY } from '@/utils/ask'
import { liveFrames } from '@/utils/liveFrames'
import { askOnlineStates } from '@/utils/onlineStates'
import { gatewayAddresses } from '@/utils/serverChoice'
import { session } from '@/utils/session'
import { liveSocket } from '@/utils/websocket/websocket'
import type { GatewayEntry } from './gatewaySearch'

const LONGEST_WAIT = 10_000

type Acknowledgement = SocketMessage['payload']

interface Switch {
  address: string
  commit(acknowledgement: Acknowledgement): void
  success: string
}

function run({ address, commit, success }: Switch, signal: AbortSignal) {
  return new Promise<void>((resolve) => {
    const giveUp = () => end()
    const timer = setTimeout(giveUp, LONGEST_WAIT)
    const stopListening = liveFrames.join(({ action, payload }) => {
      if ((action === 'login' || action === 'login2') && liveSocket.wsUrl === address) end(payload)
    })
    // The address of the stored choice is never reported as refused: it is reported as lost, and retried.
    const stopWatching = appEvents.on('socketConnect', (isLost) => isLost && giveUp())

    function end(acknowledgement?: Acknowledgement) {
      clearTimeout(timer)
      stopListening()
      stopWatching()
      signal.removeEventListener('abort', giveUp)
      resolve()
      if (!session.isLogin) return
      if (acknowledgement) commit(acknowledgement)
      else session.connect()
      void askOnlineStates()
      toast(acknowledgement ? success : NO_REPLY, { mask: true })
    }

    signal.addEventListener('abort', giveUp)
    liveSocket.connect(address, giveUp)
  })
}

/** Always leads to the production cloud. An abort ends the wait, as a time-out and a refusal do. */
export const switchOnline = (signal: AbortSignal) =>
  run(
    {
      address: settings.cloudSocketUrl,
      commit: ({ gwtype }) => session.goOnline(gwtype),
      success: '在线模式切换成功!',
    },
    signal,
  )

export const switchOffline = (gateway: GatewayEntry, signal: AbortSignal) =>
  run(
    {
      address: gatewayAddresses(gateway).localUrlCon,
      commit: () => session.goOffline(gateway),
      success: '离线模式切换成功!',
    },
    signal,
  )
