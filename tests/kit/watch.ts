import type { Page, Request } from 'playwright-core'
import { readUntil } from './patience'

/** Collects what must never happen: uncaught errors, Vue's warnings, and files that nobody made. */
export function watchProblems(page: Page, problems: string[]) {
  page.on('pageerror', (error) => problems.push(`Uncaught: ${error.stack || error.message}`))
  page.on('console', (message) => {
    const text = message.text()
    // What the browser itself says about the network has no arguments.
    const isAppError = message.type() === 'error' && message.args().length > 0
    if (isAppError || text.startsWith('[Vue warn]')) problems.push(text.slice(0, 800))
  })
  page.on('response', (response) => {
    const { pathname } = new URL(response.url())
    if (response.status() === 404 && /^\/(static|hybrid)\//.test(pathname)) {
      problems.push(`Missing file: ${decodeURIComponent(pathname)}`)
    }
  })
}

declare global {
  interface Window {
    /** The sockets that are connecting and the requests without a reply. */
    underWay: { sockets: Set<unknown>; requests: Set<unknown> }
  }
}

/** Runs in the page before the app, and reads along on its channels to the bridge. */
function readAlong() {
  const { sockets, requests } = (window.underWay = { sockets: new Set(), requests: new Set() })
  // A compressed reply is pending until it is decompressed.
  const { text } = Response.prototype
  Response.prototype.text = function () {
    requests.add(this)
    return text.call(this).finally(() => requests.delete(this))
  }
  window.WebSocket = class extends WebSocket {
    constructor(url: string | URL, protocols?: string | string[]) {
      super(url, protocols)
      if (this.url.endsWith('/bridge/socket')) {
        sockets.add(this)
        // A channel that was opened early may stay unused, so an open one counts only from its "connect" on.
        for (const event of ['open', 'message', 'close'])
          this.addEventListener(event, () => sockets.delete(this))
      } else if (this.url.endsWith('/bridge/http')) {
        requests.add(this)
        for (const event of ['open', 'close']) this.addEventListener(event, () => requests.delete(this))
        // The id comes first; parsing a large reply a second time would spoil the figures.
        this.addEventListener('message', ({ data }) =>
          requests.delete(
            typeof data === 'string' ? Number(/\d+/.exec(data)) : new DataView(data).getUint32(0),
          ),
        )
      }
    }

    send(text: string) {
      const { id, type } = JSON.parse(text)
      if (type === 'request') requests.add(id)
      else if (type === 'connect') sockets.add(this)
      super.send(text)
    }
  }
}

/** Returns a function that waits until the page is idle. It gives up quietly: a test may be holding a reply back. */
export async function watchTraffic(page: Page) {
  // tsx wraps the functions that are sent to the page in this helper of its own.
  await page.addInitScript('window.__name = (named) => named')
  await page.addInitScript(readAlong)

  const loading = new Set<Request>()
  page.on('request', (request) => request.resourceType() !== 'media' && loading.add(request))
  page.on('requestfinished', (request) => loading.delete(request))
  page.on('requestfailed', (request) => loading.delete(request))

  return async ({ replies }: { replies: boolean }) => {
    let quietLooks = 0
    const look = async () => {
      const { sockets, requests } = await page.evaluate(() => ({
        sockets: window.underWay.sockets.size,
        requests: window.underWay.requests.size,
      }))
      const isBusy = loading.size + sockets + (replies ? requests : 0) > 0
      return (quietLooks = isBusy ? 0 : quietLooks + 1)
    }
    // One thing often starts the next, so a single quiet moment says little.
    await readUntil(look, (looks) => looks >= 2, 5000)
  }
}
