/** Writes one line as it is given. The app logs through `log`, which masks secrets first. */
export function writeLog(tag: string, data?: unknown) {
  if (data === undefined) console.log(tag)
  // As text: the console would keep a record alive, and an attached inspector is slow to describe one.
  else console.log(tag, JSON.stringify(data))
}
