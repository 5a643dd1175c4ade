// The app's core on a phone whose network, notifications and clock the test controls.
import { onTestFinished, vi } from 'vitest'
import type { HttpRequest } from '@/platform/http'
import type { PushNotice } from '@/platform/push'
import type { SocketListener } from '@/platform/socket'

/**
 * The listener's callbacks are part of the fake, so a test can raise socket events by calling
 * them.
 */
type FakeSocket = Required<SocketListener> & { url: string; token?: string; isClosed: boolean }
type FakeRequest = HttpRequest & { reply(body: unknown): Promise<void>; fail(): Promise<void> }
type PushHandler = (notice: PushNotice) => void

/** Lets the time pass, and whatever was waiting for its turn. */
export const pass = async (milliseconds = 0) => void (await vi.advanceTimersByTimeAsync(milliseconds))

/**
 * The default contents of the storage: a signed-in user whose token is 'old'.
 */
export const SIGNED_IN = {
  'request-token': 'old',
  loginInfo: { user: '138', online: true, role: 1, home: 'H1', home_role: 3, gwType: 'wifi' },
}

/**
 * Registers the platform fakes and returns the record they write to. vi.doMock is not hoisted and
 * affects only later imports, so this has to run before the app's modules are imported.
 */
function fakeFacilities() {
  const fakes = {
    sockets: [] as FakeSocket[],
    requests: [] as FakeRequest[],
    logged: [] as [tag: string, data: unknown][],
    // Does nothing until the app registers its network handler, which then replaces it. Call it
    // through `fakes`, as a copy taken earlier would stay the empty function.
    changeNetwork: () => {},
    push: {
      getClientId: vi.fn(async () => 'cid-1'),
      setBadge: vi.fn(),
      clear: vi.fn(),
      // Only the latest handler is kept, and `notify.click` is missing until the app has
      // registered one.
      onClick: (handler: PushHandler) => (fakes.notify.click = handler),
      onReceive: (handler: PushHandler) => (fakes.notify.receive = handler),
    },
    notify: {} as Record<'click' | 'receive', PushHandler>,
  }
  vi.doMock('@/platform/push', () => ({ push: fakes.push }))
  vi.doMock('@/platform/console', () => ({
    writeLog: (tag: string, data: unknown) => fakes.logged.push([tag, data]),
  }))
  vi.doMock('@/platform/network', () => ({
    onNetworkChange: (handler: () => void) => (fakes.changeNetwork = handler),
  }))
  vi.doMock('@/platform/socket', () => ({
    openSocket(url: string, { token }: Record<string, string>, listener: Required<SocketListener>) {
      const socket = { ...listener, url, token, isClosed: false }
      fakes.sockets.push(socket)
      // Closing just sets the flag; no callback of the listener is fired, so a test that needs a
      // close event raises it itself.
      return { close: () => (socket.isClosed = true) }
    },
  }))
  vi.doMock('@/platform/http', () => ({
    httpRequest: (request: HttpRequest) =>
      new Promise((resolve, reject) => {
        // Settles the request and then lets zero milliseconds pass, so that a test awaiting the
        // reply also sees what the app did with it.
        const reply = (body: unknown) => (resolve(body), pass())
        const fail = () => (reject(new Error('timed out')), pass())
        fakes.requests.push({ ...request, reply, fail })
      }),
  }))
  return fakes
}

/**
 * Starts a fresh core and returns its modules together with the fakes. The order counts: modules
 * are reset and the fakes registered before the first import, and the storage is filled before the
 * session is imported.
 */
export async function startCore(stored: Record<string, unknown> = SIGNED_IN, size = 'phone') {
  // Without the reset, a second test would get the modules, and the state in them, that the first
  // one had loaded.
  vi.resetModules()
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const fakes = fakeFacilities()

  const { storage } = await import('@/platform/storage')
  for (const [key, value] of Object.entries(stored)) storage.set(key, value)
  const { system } = await import('@/platform/system')
  // Set before the pages and the session are imported, so that they find the right size even if
  // they read it while loading.
  system.isPad = size === 'pad'

  const stack = await import('@/platform/pageStack')
  const { pages: routes } = await import('@/pages')
  // Each route loads an empty component, so pages can be opened and counted without their real
  // views.
  await stack.startPageStack(routes.map((route) => ({ ...route, load: async () => ({ default: {} }) })))
  const { pages } = await import('@/platform/pageStack/pages')
  const { shownToast, loadings } = await import('@/platform/feedback/state')
  const { appEvents } = await import('@/utils/appEvents')

  return {
    fakes,
    storage,
    ...stack,
    ...(await import('@/utils/ask')),
    ...(await import('@/utils/cloudApi')),
    ...(await import('@/utils/session')),
    ...(await import('@/utils/websocket/websocket')),
    // Without an index this is the latest socket. If there is none, the result is undefined
    // despite the type.
    socket: (index = -1) => fakes.sockets.at(index)!,
    request: (index = -1) => fakes.requests.at(index)!,
    toastText: () => shownToast.value?.text,
    maskTexts: () => loadings.value.map(({ text }) => text),
    /** The open pages by the last word of their route, with their parameters. */
    openPages: () => pages.value.map(({ route, parameters }) => [route.path.split('/').pop(), parameters]),
    /** A list that fills with the arguments of an app event. */
    collect(name: Parameters<typeof appEvents.on>[0]) {
      const heard: unknown[] = []
      appEvents.on(name, (argument) => heard.push(argument))
      return heard
    },
  }
}

export type Core = Awaited<ReturnType<typeof startCore>>
