import { reachCamera } from './cameraRelay'

const EARPIECE_VOLUME = 0.4

/** Where the browser lets no sound start by itself, the picture starts without it. */
function play(video: HTMLVideoElement) {
  video.play().catch((error: Error) => {
    if (error.name !== 'NotAllowedError' || video.muted) return
    video.muted = true
    play(video)
  })
}

export function playStream(video: HTMLVideoElement, stream: MediaStream) {
  video.srcObject = stream
  play(video)
}

function playSource(video: HTMLVideoElement, url: string) {
  let isStopped = false
  let player: { destroy(): void } | undefined

  function dropPlayer() {
    player?.destroy()
    player = undefined
  }

  function playDirectly() {
    if (isStopped) return
    dropPlayer()
    video.src = url
    play(video)
  }

  async function playPlaylist() {
    const { default: Hls } = await import('hls.js')
    if (isStopped || !Hls.isSupported()) return playDirectly()
    const hls = (player = new Hls())
    // A camera that allows no script to read it may still be played by the web view itself.
    hls.on(Hls.Events.ERROR, (_, { fatal }) => fatal && playDirectly())
    hls.on(Hls.Events.MANIFEST_PARSED, () => play(video))
    hls.loadSource(url)
    hls.attachMedia(video)
  }

  if (/\.m3u8\s*($|[?#])/i.test(url)) playPlaylist().catch(playDirectly)
  else playDirectly()

  return () => {
    isStopped = true
    dropPlayer()
    // A video that is merely taken off the page goes on loading.
    video.removeAttribute('src')
    video.load()
  }
}

/** Plays a film or an HLS playlist until the returned function is called. What can't be played stays empty. */
export function playAddress(video: HTMLVideoElement, url: string) {
  let stop: (() => void) | undefined
  const release = reachCamera(url, (address) => {
    stop?.()
    stop = playSource(video, address)
  })
  return () => {
    stop?.()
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
