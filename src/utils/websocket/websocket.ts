import { shallowRef } from 'vue'
import { hideLoading } from '@/platform/feedback'
import { onNetworkChange } from '@/platform/network'
import { openSocket } from '@/platform/socket'
import { isAllowedAlarm, showAlarm } from '@/utils/alarms'
import { appEvents } from '@/utils/appEvents'
import { parseFrame } from '@/utils/liveFrames'
import { log } from '@/utils/log'
import { onlineMap } from '@/utils/onlineMap'
import { socketAddress, storedToken } from '@/utils/serverChoice'

const RECONNECT_PERIOD = 3000
const LOGGED_PER_SECOND = 20

const isOpen = shallowRef(false)
let wsUrl = ''
let isPeopleClose = true
let connection: ReturnType<typeof openSocket> | undefined
let reconnectInterval: ReturnType<typeof setInterval> | undefined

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

function dropConnection() {
  connection?.close()
  connection = undefined
  isOpen.value = false
}

function stopRetrying() {
  clearInterval(reconnectInterval)
  reconnectInterval = undefined
}

function attempt(onRefused?: () => void) {
  dropConnection()
  const own = openSocket(
    wsUrl,
    { token: storedToken() },
    {
      onOpen() {
        if (connection !== own) return
        hideLoading()
        stopRetrying()
        isOpen.value = true
        appEvents.emit('socketConnect', false)
      },
      onMessage(text) {
        if (connection === own) handleFrame(text)
      },
      onClose() {
        if (connection !== own) return
        // An address that is only being tried, during a switch of mode, is not tried again.
        if (wsUrl === socketAddress()) return reconnect()
        liveSocket.close()
        onRefused?.()
      },
    },
  )
  connection = own
}

function reconnect() {
  if (isPeopleClose) return
  dropConnection()
  if (reconnectInterval !== undefined) return
  reconnectInterval = setInterval(() => attempt(), RECONNECT_PERIOD)
  appEvents.emit('socketConnect', true)
}

onNetworkChange(() => {
  if (!isOpen.value && wsUrl === socketAddress()) reconnect()
})

/** The one receive-only connection over which the server pushes what happens in the home. */
export const liveSocket = {
  /** True while no connection is open. Reactive. */
  get state() {
    return !isOpen.value
  },

  /** The address of the connection that is open or opening; empty while there is none. */
  get wsUrl() {
    return connection ? wsUrl : ''
  },

  /**
   * Ends whatever connection there is and opens one to `address`. The stored choice's address is
   * retried until it answers; for any other, `onRefused` is told that it didn't.
   */
  connect(address: string, onRefused?: () => void) {
    stopRetrying()
    wsUrl = address
    isPeopleClose = false
    attempt(onRefused)
  },

  close() {
    isPeopleClose = true
    stopRetrying()
    dropConnection()
  },

  reconnect,
}
