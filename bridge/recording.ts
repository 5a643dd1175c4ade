import { limits, overhead } from './limits'
import type { LineAddress, Lines } from './lines'

const LONGEST_RECORDING = 60_000

/** A page that restarts into a new build would miss frames for a moment. This keeps its line, and gives them to the next page. */
export function recordLine(lines: Lines, address: LineAddress) {
  const texts: string[] = []
  let size = 0
  const line = lines.join(address, {
    onText(text) {
      texts.push(text)
      size += Buffer.byteLength(text) + overhead.piece
      if (size > limits.held) stop()
    },
    onClose: () => clearTimeout(timer),
    onPage() {
      stop()
      return texts
    },
  })
  const timer = setTimeout(stop, LONGEST_RECORDING).unref()
  function stop() {
    clearTimeout(timer)
    line.leave()
  }
}
