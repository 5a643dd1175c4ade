import decodeQR from 'qr/decode.js'

/** Enough for any code that a person holds up, and quick on an old tablet. */
const LONGEST_SIDE = 1280

let canvas: HTMLCanvasElement | undefined

/** The text of the code in a film's current frame or in a picture, or nothing when it shows none. */
export function readCode(source: CanvasImageSource, sourceWidth: number, sourceHeight: number) {
  const scale = Math.min(LONGEST_SIDE / Math.max(sourceWidth, sourceHeight), 1)
  const [width, height] = [Math.round(sourceWidth * scale), Math.round(sourceHeight * scale)]
  canvas = Object.assign(canvas ?? document.createElement('canvas'), { width, height })
  const context = canvas.getContext('2d', { willReadFrequently: true })
  if (!context || width === 0 || height === 0) return undefined

  // A transparent background would read as black.
  context.fillStyle = '#fff'
  context.fillRect(0, 0, width, height)
  context.drawImage(source, 0, 0, width, height)
  try {
    return decodeQR(context.getImageData(0, 0, width, height))
  } catch {
    return undefined
  }
}

export async function readCodeInPicture(file: Blob) {
  const picture = Object.assign(new Image(), { src: URL.createObjectURL(file) })
  try {
    await picture.decode()
    return readCode(picture, picture.naturalWidth, picture.naturalHeight)
  } catch {
    return undefined
  } finally {
    URL.revokeObjectURL(picture.src)
  }
}
