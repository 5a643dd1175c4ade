// Shows notifications while no page of the app can, and leads from a tap to the app. It does nothing else: pages and
// files never pass through here.
const LONGEST_QUESTION = 3000
const LONGEST_START = 30_000
/** A build writes the picture itself here: see scripts/vite/workersIcon.ts. */
const ICON = '/static/appIcons/rounded-192.png'

/** The payload of the notification that was tapped last, until a page takes it. */
let tapped
let onTaken

const display = (notice, { body = notice.body, silent = notice.silent ?? false } = {}) =>
  self.registration.showNotification(notice.title, {
    body,
    tag: notice.tag,
    silent,
    // A newer alarm of the same device sounds again.
    renotify: !silent,
    icon: ICON,
    data: notice,
  })

async function countOnIcon() {
  const shown = await self.registration.getNotifications()
  // Only an installed app has an icon that can carry it.
  await navigator.setAppBadge?.(shown.length).catch(() => {})
}

// An app that stays open for weeks would keep the worker that it began with.
self.addEventListener('install', () => self.skipWaiting())

/** One that has just come to the front may show the same already. */
async function tellWindows() {
  const windows = await self.clients.matchAll({ type: 'window', includeUncontrolled: true })
  for (const page of windows) page.postMessage('shown')
}

let lastShown = Promise.resolve()

/** One after another: Chromium forgets a notification that it is about to show while the others are counted. */
function show(notice, changes) {
  lastShown = lastShown
    .then(() => display(notice, changes))
    .then(countOnIcon)
    .then(tellWindows)
    .catch(() => {})
  return lastShown
}

self.addEventListener('push', (event) => event.waitUntil(show(event.data?.json() ?? {})))

/** Away from home the computer is out of reach, and a new window would show the browser's error page. */
async function isHomeInReach() {
  const asking = new AbortController()
  setTimeout(() => asking.abort(), LONGEST_QUESTION)
  const options = { method: 'HEAD', cache: 'no-store', signal: asking.signal }
  return fetch('/', options).then(
    ({ ok }) => ok,
    () => false,
  )
}

async function openApp(notice) {
  tapped = notice.payload
  const taken = new Promise((resolve) => {
    onTaken = resolve
    setTimeout(resolve, LONGEST_START)
  })
  const windows = await self.clients.matchAll({ type: 'window', includeUncontrolled: true })
  // Not one inside the app, such as a policy.
  const page = windows.find(({ frameType }) => frameType !== 'nested')
  try {
    if (page) {
      await page.focus()
      page.postMessage('tapped')
    } else {
      if (!(await isHomeInReach())) throw new Error('Out of reach')
      await self.clients.openWindow('/')
    }
  } catch {
    // The last one from an address that has ended says itself what to do.
    const advice = notice.tag === 'moved' ? '' : '现在连不上家中的电脑，请连上家里的网络后再点开。'
    const body = `${notice.body}\n${advice}`.trim()
    return show(notice, { body, silent: true })
  }
  // The browser may end an idle worker, and with it the payload.
  if (notice.payload) await taken
}

self.addEventListener('notificationclick', (event) => {
  event.notification.close()
  event.waitUntil(openApp(event.notification.data))
})

self.addEventListener('message', ({ data, ports: [port] }) => {
  if (data !== 'tapped?' || !port) return
  port.postMessage(tapped)
  tapped = undefined
  onTaken?.()
})
