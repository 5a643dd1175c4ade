import { nextTick, shallowReactive, shallowRef, type Component } from 'vue'
import { writeLog } from '@/platform/console'
import { toast } from '@/platform/feedback'
import { cancelDialogs, shownDialog } from '@/platform/feedback/state'
import { createQueue } from '@/platform/queue'
import { leaveHistory, matchHistory, watchHistory } from './browserHistory'
import { appBackHandlers, frontPage, lastOf, pages } from './pages'
import type { Page, PageAnimation, PageRoute } from './pages'

export interface OpenOptions {
  animation?: PageAnimation
}

/** Time for the browser to leave the app, before it is taken to have stayed. */
const QUIT_WAIT = 500
/** Whoever steps back from a page that has just closed by itself means that page, not the app. */
const CLOSED_JUST_NOW = 1000
/** What closes so soon after a tap was closed by the user. */
const TAPPED_JUST_NOW = 300

let routes: readonly PageRoute[] = []
let lastId = 0
/** Pages that were requested and are still opening. */
const awaited = shallowRef<{ path: string; done: Promise<void> }[]>([])
/** Pages that were asked to close and wait for their turn. */
const closing = shallowReactive(new Set<Page>())
const queue = createQueue()
let tappedAt = -Infinity
/** When a page last closed by itself, unless a step back has closed another since. */
let closedAt = -Infinity

/** Changes of the stack wait for code and for the browser's history, so they take turns. */
const inTurn = (change: () => Promise<void>) =>
  queue(change).catch((error) => writeLog('[页面跳转失败]', String(error)))

const findRoute = (path: string) => routes.find((route) => `/${route.path}` === path)

/** The page that will be in front once those that are closing have gone. */
export const stayingPage = () => lastOf(pages.value.filter((page) => !closing.has(page)))

async function settle() {
  await matchHistory(pages.value.length)
  await nextTick()
}

function load(route: PageRoute): Promise<Component | undefined> {
  return route.load().then(
    (module) => module.default,
    (error) => void writeLog('[页面加载失败]', { path: route.path, error: String(error) }),
  )
}

/** Loads a page at once and shows the stack that `place` makes with it when its turn has come. */
function bring(
  path: string,
  parameters: object,
  animationOf: (route: PageRoute) => PageAnimation,
  place: (page: Page) => Page[] | Promise<Page[]>,
) {
  const route = findRoute(path)
  if (!route) {
    // What follows a "?" would be somebody's parameters.
    writeLog('[页面不存在]', path.split('?')[0])
    return Promise.resolve()
  }
  const loading = load(route)
  const done: Promise<void> = inTurn(async () => {
    const component = await loading
    if (component) {
      const animation = animationOf(route)
      pages.value = await place({ id: ++lastId, route, component, parameters, animation, backHandlers: [] })
    } else toast('页面加载失败，请重试')
    awaited.value = awaited.value.filter((other) => other.done !== done)
    await settle()
  })
  awaited.value = [...awaited.value, { path, done }]
  return done
}

const animationOr = (usual: PageAnimation, options: OpenOptions) => (route: PageRoute) =>
  options.animation ?? route.window.animation ?? usual

function isInFront(path: string, parameters: object) {
  const page = stayingPage()
  if (!page || page.route !== findRoute(path)) return false
  const shown = new Map(Object.entries(page.parameters))
  const asked = Object.entries(parameters)
  return shown.size === asked.length && asked.every(([name, value]) => shown.get(name) === value)
}

/** Opens a page over the others. Asked twice for the same, as by a double tap, it opens one. */
export function openPage(path: string, parameters: object = {}, options: OpenOptions = {}) {
  const coming = lastOf(awaited.value)
  if (coming?.path === path) return coming.done
  if (!coming && isInFront(path, parameters)) return inTurn(nextTick)
  return bring(path, parameters, animationOr('slide-in-right', options), (page) => [...pages.value, page])
}

/** Puts a page in the place of `old`, unless that has gone in the meantime. */
export function replace(
  old: Page | undefined,
  path: string,
  parameters: object = {},
  options: OpenOptions = {},
) {
  return bring(path, parameters, animationOr('slide-in-right', options), (page) => {
    const replaced = old ?? frontPage.value
    return replaced ? pages.value.map((other) => (other === replaced ? page : other)) : [page]
  })
}

/** Puts a page in the place of the one in front. */
export function replacePage(path: string, parameters?: object, options?: OpenOptions) {
  return replace(stayingPage(), path, parameters, options)
}

/** Closes all pages and dialogs, and starts anew with one page. */
export function relaunch(path: string, parameters: object = {}, options: OpenOptions = {}) {
  // At once, so that a dialog which the caller opens next stays for the new page.
  if (findRoute(path)) cancelDialogs()
  return bring(path, parameters, animationOr('none', options), async (page) => {
    await matchHistory(1)
    return [page]
  })
}

/** Like `relaunch`, for a change that the user may not be waiting for: a call or an alarm stays in front. */
export function relaunchBelow(path: string, parameters: object = {}) {
  const staying = pages.value.filter(({ route }) => route.window.urgent)
  cancelDialogs(({ pageId }) => !staying.some(({ id }) => id === pageId))
  return bring(path, parameters, animationOr('none', {}), (page) => [
    page,
    ...pages.value.filter(({ route }) => route.window.urgent),
  ])
}

/** Closes a page wherever it lies. The last page stays: there would be nothing to show. */
export function close(page: Page | undefined) {
  if (!page) return Promise.resolve()
  const wasTapped = performance.now() - tappedAt < TAPPED_JUST_NOW
  if (pages.value.some((other) => other !== page && !closing.has(other))) closing.add(page)
  return inTurn(() => {
    if (pages.value.length > 1) pages.value = pages.value.filter((other) => other !== page)
    closing.delete(page)
    if (!wasTapped) closedAt = performance.now()
    return settle()
  })
}

/** Closes the page in front, without asking its `onBackPress` handlers. */
export const goBack = () => close(stayingPage())

/** The route in front or on its way there, with the leading slash; '' before the first. Reactive. */
export function frontRoute() {
  const page = stayingPage()
  return lastOf(awaited.value)?.path ?? (page ? `/${page.route.path}` : '')
}

/** The routes of all pages that stay or are on their way, with the leading slash. */
export function openRoutes() {
  const staying = pages.value.filter((page) => !closing.has(page))
  return [...staying.map(({ route }) => `/${route.path}`), ...awaited.value.map(({ path }) => path)]
}

/** Fetches a page's code ahead of need. */
export async function preloadPage(path: string) {
  const route = findRoute(path)
  if (route) await load(route)
}

const openEntryPage = () => relaunch(`/${routes[0]?.path}`)

/** Leaves the app. Where a browser has nowhere to go, the app starts anew at its entry page. */
export async function quitApp() {
  await inTurn(async () => {
    leaveHistory()
    await new Promise((resolve) => setTimeout(resolve, QUIT_WAIT))
  })
  await openEntryPage()
}

/** Offers a press of "back" to the dialog, then to the handlers from the newest on. */
function isBackTaken() {
  if (shownDialog.value) {
    shownDialog.value.answer()
    return true
  }
  const handlers = [...(frontPage.value?.backHandlers ?? []), ...appBackHandlers]
  return handlers.reverse().some((handler) => handler() === true)
}

const isWayOut = () => pages.value.length <= 1 || frontPage.value?.route.meta?.quit

async function followHistory(stepsBack: number) {
  for (let step = 0; step < stepsBack && !isBackTaken(); step++) {
    if (isWayOut()) {
      if (performance.now() - closedAt < CLOSED_JUST_NOW) break
      return leaveHistory()
    }
    pages.value = pages.value.slice(0, -1)
    closedAt = -Infinity
  }
  // Gives a kept page its entry again, and undoes a step forward.
  await matchHistory(pages.value.length)
}

/** Goes back like the back key, but never out of the app. */
export function pressBack() {
  if (!isBackTaken() && !isWayOut()) void goBack()
}

/** Whether a page lies below, or a pop-up or the like is open that handles the back key. */
export const canPressBack = () =>
  !isWayOut() || appBackHandlers.length > 0 || !!frontPage.value?.backHandlers.length

function onKeydown(event: KeyboardEvent) {
  if (event.key !== 'Escape' || event.defaultPrevented || event.isComposing || event.repeat) return
  pressBack()
}

/** Takes the route table and opens its first route, the entry page. */
export function startPageStack(table: readonly PageRoute[]) {
  routes = table
  watchHistory((stepsBack) => void inTurn(() => followHistory(stepsBack)))
  if (typeof window !== 'undefined') {
    window.addEventListener('keydown', onKeydown)
    window.addEventListener('click', () => (tappedAt = performance.now()), true)
  }
  return openEntryPage()
}
