// Each open page has one entry in the browser's history, which holds nothing but its depth. The entry that
// the app was loaded in lies below them at depth 0, so that "back" on the lowest page is noticed too.

/** A browser fires no event when it can't go back, so the wait has a time-out. */
const TRAVEL_TIMEOUT = 2000

let depth = 0
let onArrival: (() => void) | undefined
/**
 * After a reload, until there is one entry for the first page. What the last run added at the very last moment has
 * replaced an entry, so the way down may be a step shorter than it seems.
 */
let isReturning = false

const hasHistory = () => typeof window !== 'undefined'

function depthOf(state: unknown) {
  const stored = (state as { pageDepth?: unknown } | null)?.pageDepth
  return typeof stored === 'number' ? stored : 0
}

/** Reports how many entries the user went back; forward counts below zero. */
export function watchHistory(onTravel: (stepsBack: number) => void) {
  if (!hasHistory()) return
  // After a reload, the entries of the last run are still there.
  depth = depthOf(history.state)
  isReturning = depth > 1
  window.addEventListener('popstate', (event) => {
    const stepsBack = depth - depthOf(event.state)
    depth -= stepsBack
    onArrival?.()
    if (stepsBack !== 0 && !isReturning) onTravel(stepsBack)
  })
  // The browser may keep an app that was left, and bring it back as it was.
  window.addEventListener('pageshow', (event) => {
    if (!event.persisted) return
    depth = depthOf(history.state)
    onTravel(0)
  })
}

/** Adds entries or goes back until there is one for each page. Calls must not overlap. */
export async function matchHistory(pageCount: number) {
  if (!hasHistory()) return
  if (depth > pageCount) {
    await new Promise<void>((resolve) => {
      onArrival = resolve
      setTimeout(resolve, TRAVEL_TIMEOUT)
      history.go(pageCount - depth)
      depth = pageCount
    })
    // Where the browser couldn't go back, the entry of the last page serves for the one that is in front now.
    if (depthOf(history.state) > depth) history.replaceState({ pageDepth: depth }, '')
  }
  isReturning = false
  while (depth < pageCount) {
    history.pushState({ pageDepth: depth + 1 }, '')
    depth++
  }
}

/** Goes to where the user was before the app. A tab that began with the app stays as it is. */
export function leaveHistory() {
  if (hasHistory()) history.go(-depth - 1)
}
