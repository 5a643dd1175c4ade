// Prefetches the device list, the home's longest reply, while the splash plays.
import type { SocketMessage } from '@/types/frames'
import type { Equipment } from '@/types/records'
import { liveSocket } from '@/utils/websocket/websocket'
import { appEvents } from './appEvents'
import { askDevices, QUIETLY } from './ask'
import { cloudApi } from './cloudApi'
import { liveFrames } from './liveFrames'

/** A request for the devices, and every frame since it was sent. */
interface HeadStart {
  devices: Promise<Equipment[] | undefined>
  frames: SocketMessage[]
}

const LONGEST_WAIT = 1000

let current: HeadStart | undefined

/** Asks whenever the socket opens, so that no change can slip by, until the returned function is called. */
export function askDevicesAhead() {
  function follow(isLost: boolean) {
    current = isLost ? undefined : { devices: askDevices(cloudApi.getDeviceList, {}, QUIETLY), frames: [] }
  }

  follow(liveSocket.state)
  const stops = [
    appEvents.on('socketConnect', follow),
    liveFrames.join((frame) => current?.frames.push(frame)),
  ]
  return () => {
    current = undefined
    stops.forEach((stop) => stop())
  }
}

/**
 * Settles when the socket has opened or failed, or after a second. A home screen that comes sooner
 * reads the list twice: at once, and again when the socket opens.
 */
export function socketSettled() {
  return new Promise<void>((resolve) => {
    if (!liveSocket.state || liveSocket.wsUrl === '') return resolve()
    const stop = appEvents.on('socketConnect', settle)
    const timer = setTimeout(settle, LONGEST_WAIT)
    function settle() {
      stop()
      clearTimeout(timer)
      resolve()
    }
  })
}

/** Returns the prefetched request, once. */
export function takeHeadStart() {
  const taken = current
  current = undefined
  return taken
}
