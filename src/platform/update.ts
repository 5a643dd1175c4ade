// The build that this page runs, the one that the bridge serves, and the way from one to the other.
import { holdSockets } from './socket'

/** Notes for the page that follows in this window. */
const AIMED_AT = 'update-build'
const CARRIED = 'update-carried'
const LONGEST_QUESTION = 5000

const hasWindow = typeof window !== 'undefined'

/** The bridge writes it into the page. Under a development server there is none. */
export const ownBuild = hasWindow && document.querySelector<HTMLMetaElement>('meta[name="build"]')?.content

function takeCarried(): { place: number } | undefined {
  try {
    const text = sessionStorage.getItem(CARRIED)
    sessionStorage.removeItem(CARRIED)
    if (sessionStorage.getItem(AIMED_AT) === ownBuild) sessionStorage.removeItem(AIMED_AT)
    return text ? JSON.parse(text) : undefined
  } catch {
    return undefined
  }
}

const carried = ownBuild ? takeCarried() : undefined

/** Where the user was, if an update began this page. Whoever leads back there clears it. */
export const resumed = { place: carried?.place }

/** The bridge's build if it is another, and one that this window hasn't restarted for in vain. Rejects without an answer. */
export async function newBuild() {
  const asking = new AbortController()
  setTimeout(() => asking.abort(), LONGEST_QUESTION)
  const reply = await fetch('/', { method: 'HEAD', cache: 'no-store', signal: asking.signal })
  const build = reply.headers.get('app-build')
  return build && build !== ownBuild && build !== sessionStorage.getItem(AIMED_AT) ? build : undefined
}

/**
 * Loads the new build, unless `placeOf` has no place to come back to at the last moment. A frame that came
 * before the sockets were held has been handled by then, and any later one reaches the next page.
 */
export async function restartIntoNewBuild(placeOf: () => number | undefined) {
  await holdSockets()
  // Asked last: without the bridge, a reload would end on the browser's error page.
  const build = await newBuild()
  const place = placeOf()
  if (!build || place === undefined) return
  sessionStorage.setItem(AIMED_AT, build)
  sessionStorage.setItem(CARRIED, JSON.stringify({ place }))
  location.reload()
}
