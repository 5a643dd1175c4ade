import { reachCamera } from './cameraRelay'
import { play, playSource, type Camera, type Source } from './videoSource'

const EARPIECE_VOLUME = 0.4

const RETRY_AFTER = 3000
/** An attempt that shows nothing for so long is given up. */
const LONGEST_START = 10_000

/** Without a stream the video goes black. */
export function playStream(video: HTMLVideoElement, stream?: MediaStream) {
  video.srcObject = stream ?? null
  if (stream) play(video)
}

/**
 * Plays a film or an HLS playlist until the returned function is called. What can't be played stays empty. A live
 * camera whose picture stops leaves none behind, and is tried again until it is back.
 */
export function playAddress(video: HTMLVideoElement, url: string) {
  const camera: Camera = { isLive: false }
  let address = url
  let source: Source | undefined
  let position = 0
  let timer: ReturnType<typeof setTimeout> | undefined

  function startIn(delay: number) {
    clearTimeout(timer)
    timer = setTimeout(start, delay)
  }
  function start() {
    if (document.hidden) return startIn(RETRY_AFTER)
    source?.stop()
    source = playSource(video, address, camera, fail)
    if (camera.isLive) startIn(LONGEST_START)
  }
  function fail() {
    if (!camera.isLive) return
    source?.stop()
    startIn(RETRY_AFTER)
  }

  video.onerror = video.onended = fail
  video.ontimeupdate = () => {
    if (video.currentTime === position || video.seeking || video.readyState < video.HAVE_CURRENT_DATA) return
    position = video.currentTime
    camera.isLive ||= !!source?.isLive()
    if (!camera.isLive) return
    // At its end it would begin again with what it has kept.
    video.loop = false
    startIn(RETRY_AFTER)
  }
  const release = reachCamera(url, (found) => {
    address = found
    start()
  })
  return () => {
    video.onerror = video.onended = video.ontimeupdate = null
    clearTimeout(timer)
    source?.stop()
    release()
  }
}

/** A browser can't choose between earpiece and loudspeaker, so it plays softly or at full volume. */
export function setLoudspeaker(video: HTMLVideoElement, isOn: boolean) {
  video.volume = isOn ? 1 : EARPIECE_VOLUME
}

export const isFullScreen = (box: Element) => document.fullscreenElement === box

/** Gives `box` the whole screen, or takes it back. An iPhone grants that to the video alone. */
export function toggleFullScreen(box: Element, video: HTMLVideoElement & { webkitEnterFullscreen?(): void }) {
  if (isFullScreen(box)) document.exitFullscreen().catch(() => {})
  else if (document.fullscreenEnabled) box.requestFullscreen().catch(() => {})
  else if (video.readyState > 0) video.webkitEnterFullscreen?.()
}

/** The headers with which an address answers a HEAD request. */
export function headersAt(url: string) {
  let release: () => void
  return new Promise<string>((resolve) => (release = reachCamera(url, resolve)))
    .then(async (address) => (await fetch(address, { method: 'HEAD' })).headers)
    .finally(() => release())
}
