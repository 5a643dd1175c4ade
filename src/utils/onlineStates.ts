// The server reports a device going online or offline only once, so a disconnection leaves the stored map stale.
import { system } from '@/platform/system'
import { appEvents } from './appEvents'
import { ask, QUIETLY, type AskOptions } from './ask'
import { cloudApi } from './cloudApi'
import { onlineMap } from './onlineMap'
import { socketAddress } from './serverChoice'
import { session } from './session'
import { liveSocket } from './websocket/websocket'

/** On phones, the devices of a KNX home count as online. */
export const showsOnlineStates = () => system.isPad || !session.isKnx

/** The request made for the connection that is open, unless it failed. */
let request: { isAccepted: boolean } | undefined

/** Asks who is online, unless that is known. The answer is a frame, so it takes the open socket of the same server. */
export async function askOnlineStates(options?: AskOptions) {
  if (!showsOnlineStates() || liveSocket.state || liveSocket.wsUrl !== socketAddress()) return
  if (request && (!request.isAccepted || onlineMap.isStored())) return
  const own = { isAccepted: false }
  request = own
  // A KNX home need not know, and nobody asked.
  if (await ask(cloudApi.getDeviceIsOnline, { ref_num: '' }, session.isKnx ? QUIETLY : options))
    own.isAccepted = true
  else if (request === own) request = undefined
}

/** Asks whenever the socket opens, for as long as the app lives. */
export function followOnlineStates() {
  appEvents.on('socketConnect', (isLost) => {
    request = undefined
    if (!isLost) void askOnlineStates()
  })
}
