/** Opens camera and microphone as asked. Rejects when they are missing, busy or refused. */
export async function captureMedia(constraints: MediaStreamConstraints) {
  try {
    return await navigator.mediaDevices.getUserMedia(constraints)
  } catch (error) {
    const video = typeof constraints.video === 'object' ? constraints.video : {}
    const { exact } = Object(video.facingMode) as ConstrainDOMStringParameters
    if (!exact || (error as Error).name !== 'OverconstrainedError') throw error

    // A computer's camera reports no facing and will do; one that faces another way will not.
    const stream = await navigator.mediaDevices.getUserMedia({
      ...constraints,
      video: { ...video, facingMode: exact },
    })
    const facing = stream.getVideoTracks()[0]?.getSettings().facingMode
    if (!facing || facing === exact) return stream
    releaseMedia(stream)
    throw error
  }
}

/** Releases camera and microphone, which turns their indicator light off. */
export function releaseMedia(stream: MediaStream | undefined) {
  stream?.getTracks().forEach((track) => track.stop())
}
