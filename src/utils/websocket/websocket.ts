import { shallowRef } from 'vue'
import { hideLoading } from '@/platform/feedback'
import { onNetworkChange } from '@/platform/network'
import { createRetryingSocket } from '@/platform/retryingSocket'
import { isAllowedAlarm, showAlarm } from '@/utils/alarms'
import { appEvents } from '@/utils/appEvents'
import { parseFrame } from '@/utils/liveFrames'
import { log } from '@/utils/log'
import { onlineMap } from '@/utils/onlineMap'
import { socketAddress, storedToken } from '@/utils/serverChoice'

const LOGGED_PER_SECOND = 20

const isOpen = shallowRef(false)
let wsUrl = ''
let isPeopleClose = true
/** Screens are told of a loss once, however many attempts fail. */
let isLossTold = false
let tellRefusal: (() => void) | undefined

let logged = { second: 0, count: 0 }

/** A burst of frames would drown the log and hold up the page, so only its beginning is kept. */
function logFrame(frame: unknown) {
  const second = Math.floor(Date.now() / 1000)
  logged = { second, count: logged.second === second ? logged.count + 1 : 1 }
  if (logged.count <= LOGGED_PER_SECOND) log('[socket消息]', frame)
}

function handleFrame(text: string) {
  const frame = parseFrame(text)
  if (!frame) return
  logFrame(frame)
  if (frame.action === 'push_online') onlineMap.merge(frame.payload.onlineList)
  if (frame.action === 'push_alarmInfo' && isAllowedAlarm(frame.payload)) showAlarm(frame.payload)
  appEvents.emit('socketResule', { data: text })
}

/** An address that is only being tried, during a switch of mode, is not tried again. */
const isStoredChoice = () => wsUrl === socketAddress()

const connection = createRetryingSocket({
  address: () => wsUrl,
  headers: () => ({ token: storedToken() }),
  isKept: true,
  onMessage: handleFrame,
  onOpen() {
    hideLoading()
    isOpen.value = true
    isLossTold = false
    appEvents.emit('socketConnect', false)
  },
  onClose() {
    isOpen.value = false
    if (!isStoredChoice()) {
      liveSocket.close()
      return tellRefusal?.()
    }
    connection.retry()
    if (isLossTold) return
    isLossTold = true
    appEvents.emit('socketConnect', true)
  },
})

function reconnect() {
  if (!isPeopleClose) connection.lose()
}

// An attempt that was begun on the former network would only hang.
onNetworkChange(() => {
  if (!isOpen.value && isStoredChoice()) reconnect()
})

/** The one receive-only connection over which the server pushes what happens in the home. */
export const liveSocket = {
  /** True while no connection is open. Reactive. */
  get state() {
    return !isOpen.value
  },

  /** The address of the connection that is open or opening; empty while there is none. */
  get wsUrl() {
    return connection.isAlive ? wsUrl : ''
  },

  /**
   * Ends whatever connection there is and opens one to `address`. The stored choice's address is
   * retried until it answers; for any other, `onRefused` is told that it didn't.
   */
  connect(address: string, onRefused?: () => void) {
    wsUrl = address
    tellRefusal = onRefused
    isOpen.value = isPeopleClose = isLossTold = false
    connection.connect()
    if (isStoredChoice()) connection.retry()
  },

  close() {
    isPeopleClose = true
    isOpen.value = false
    connection.close()
  },

  reconnect,
}
