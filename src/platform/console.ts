/** Writes one line as it is given. The app logs through `log`, which masks secrets first. */
export function writeLog(tag: string, data?: unknown) {
  if (data === undefined) console.log(tag)
  else console.log(tag, data)
}
