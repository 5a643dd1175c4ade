/** Opens camera and microphone as asked. Rejects when they are missing, busy or refused. */
export const captureMedia = async (constraints: MediaStreamConstraints) =>
  navigator.mediaDevices.getUserMedia(constraints)

/** Gives the devices back, and puts their light out. */
export function releaseMedia(stream: MediaStream | undefined) {
  stream?.getTracks().forEach((track) => track.stop())
}
