/** Time for the browser to take a file over before its address is withdrawn. */
const HAND_OVER_TIME = 60_000

/** Lets the user choose a picture from the album. An old web view doesn't report a cancelled choice at all. */
export function choosePicture() {
  return new Promise<File | undefined>((resolve) => {
    const input = Object.assign(document.createElement('input'), { type: 'file', accept: 'image/*' })
    input.addEventListener('change', () => resolve(input.files?.[0]))
    input.addEventListener('cancel', () => resolve(undefined))
    input.click()
  })
}

/** Puts a file among the system's downloads. */
export function saveFile(file: Blob, name: string) {
  const href = URL.createObjectURL(file)
  Object.assign(document.createElement('a'), { href, download: name }).click()
  setTimeout(() => URL.revokeObjectURL(href), HAND_OVER_TIME)
}
