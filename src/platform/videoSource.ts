/** What one attempt to play a camera must know of those before it. */
export interface Camera {
  /** Its live picture has been seen. */
  isLive: boolean
  /** The newest part of its playlist. */
  newestPart?: number
}

export interface Source {
  /** To be asked while it plays. */
  isLive(): boolean
  /** Leaves the video black. */
  stop(): void
}

/** Where the browser lets no sound start by itself, the picture starts without it. */
export function play(video: HTMLVideoElement) {
  video.play().catch((error: Error) => {
    if (error.name !== 'NotAllowedError' || video.muted) return
    video.muted = true
    play(video)
  })
}

/** Plays a film or an HLS playlist. `fail` is called when a live picture can't go on. */
export function playSource(video: HTMLVideoElement, url: string, camera: Camera, fail: () => void): Source {
  let isStopped = false
  let player: { destroy(): void } | undefined
  let isLivePlaylist: boolean | undefined
  let firstDuration: number | undefined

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
    hls.on(Hls.Events.LEVEL_LOADED, (_, { details }) => {
      // A camera that has gone may leave its last pictures behind.
      const isOld = isLivePlaylist === undefined && details.endSN === camera.newestPart
      isLivePlaylist = details.live
      camera.newestPart = details.endSN
      if (camera.isLive && (isOld || !details.live)) fail()
    })
    // A camera that allows no script to read it may still be played by the web view itself.
    hls.on(Hls.Events.ERROR, (_, { fatal }) => fatal && (camera.isLive ? fail() : playDirectly()))
    hls.on(Hls.Events.MANIFEST_PARSED, () => play(video))
    hls.loadSource(url)
    hls.attachMedia(video)
  }

  if (/\.m3u8\s*($|[?#])/i.test(url)) playPlaylist().catch(playDirectly)
  else playDirectly()

  /** A live stream can't be wound, and grows. */
  function isLiveStream() {
    const { duration, seekable } = video
    firstDuration ??= duration
    const canWind = seekable.length > 0 && seekable.end(0) > 0
    return duration === Infinity || (!canWind && duration !== firstDuration)
  }

  return {
    isLive: () => isLivePlaylist ?? isLiveStream(),
    stop() {
      isStopped = true
      dropPlayer()
      // A video that is merely taken off the page goes on loading.
      video.removeAttribute('src')
      video.load()
    },
  }
}
