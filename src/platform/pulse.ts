import { watch } from 'vue'
import { isAppInFront } from './system'

const PERIOD = 10_000
/** In periods. A quiet bridge is asked at every second one. */
const LONGEST_SILENCE = 5
/** The page may have slept for hours, and its user is looking now. */
const ANSWER_AFTER_SLEEP = 5000

/**
 * Notices that the bridge has gone without a word, as when the computer loses power: a page is never told,
 * and can't see a websocket's own pings. `ask` returns whether it could.
 */
export function keepPulse(ask: () => boolean, onSilence: () => void) {
  let quiet = 0
  let sleepCheck: ReturnType<typeof setTimeout> | undefined

  const timer = setInterval(() => {
    quiet++
    if (quiet >= LONGEST_SILENCE) onSilence()
    else if (quiet % 2 === 0) ask()
  }, PERIOD)

  const stopWatching = watch(isAppInFront, (isInFront) => {
    clearTimeout(sleepCheck)
    if (isInFront && ask()) sleepCheck = setTimeout(onSilence, ANSWER_AFTER_SLEEP)
  })

  return {
    /** Call it for whatever comes from the bridge. */
    heard() {
      quiet = 0
      clearTimeout(sleepCheck)
    },
    stop() {
      clearInterval(timer)
      clearTimeout(sleepCheck)
      stopWatching()
    },
  }
}
