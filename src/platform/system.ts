import { computed, readonly, ref, shallowRef, watch } from 'vue'

const PAD_SHORTER_SIDE = 600
const hasWindow = typeof window !== 'undefined'

function measureWindow() {
  return hasWindow ? { width: window.innerWidth, height: window.innerHeight } : { width: 390, height: 844 }
}

/** A web view tells the height of the status bar to style sheets alone. */
function measureStatusBar() {
  if (!hasWindow) return 0
  const probe = document.createElement('div')
  probe.style.cssText = 'position:fixed;height:env(safe-area-inset-top,0px)'
  document.documentElement.append(probe)
  const height = probe.offsetHeight
  probe.remove()
  return height
}

const size = shallowRef(measureWindow())
const isVisible = ref(!hasWindow || !document.hidden)
const platform: 'android' | 'ios' = hasWindow && /android/i.test(navigator.userAgent) ? 'android' : 'ios'
const StatusBar = measureStatusBar()

/** What is known of the device at start, and stays as it is. Heights are in px. */
export const system = {
  /** A "pad" is a tablet: it gets the `Pad-` screens, anything smaller the `Phone-` ones. */
  isPad: Math.min(size.value.width, size.value.height) >= PAD_SHORTER_SIDE,
  platform,
  StatusBar,
  CustomBar: StatusBar + (platform === 'android' ? 50 : 45),
  versionName: '1.2.16',
  versionCode: 40,
}

export const windowSize = computed(() => size.value)
export const isLandScape = computed(() => size.value.width > size.value.height)
export const isAppInFront = readonly(isVisible)

if (hasWindow) {
  window.addEventListener('resize', () => (size.value = measureWindow()))
  document.addEventListener('visibilitychange', () => (isVisible.value = !document.hidden))
}

/** Calls `handler` now, for the first start, and each time the app comes back to the front. */
export function onAppShow(handler: () => void) {
  handler()
  return watch(isVisible, (visible) => visible && handler(), { flush: 'sync' })
}

/** Calls `handler` whenever the user does something, or looks at the app again. */
export function onUse(handler: () => void) {
  if (!hasWindow) return
  for (const event of ['pointerdown', 'keydown', 'visibilitychange'])
    window.addEventListener(event, handler, { capture: true, passive: true })
}

export function lockPortrait() {
  if (!hasWindow) return
  const orientation: { type: string; lock?(to: 'portrait-primary'): Promise<void> } | undefined =
    screen.orientation
  // Browsers grant this to an installed or full-screen app only; elsewhere the window stays free.
  orientation?.lock?.('portrait-primary').catch(() => {})
}

/** Lets the screen turn with the device, until the next `lockPortrait`. */
export function unlockOrientation() {
  try {
    screen.orientation.unlock()
  } catch {
    // Where nothing can be locked, the screen turns anyway.
  }
}

/** Takes away `#launch-screen`, which the page shows until the app's script runs. */
export function closeLaunchScreen() {
  if (hasWindow) document.getElementById('launch-screen')?.remove()
}

const pageColour = ref('#F8F8F8')

export const setPageColour = (colour: string) => void (pageColour.value = colour)

/**
 * The colour of the status bar's text. A browser chooses it against the colour of the bar, which for black text
 * is the page's: a dark theme gets no bright strip. Call it in an effect, to follow the theme.
 */
export function setStatusBarText(colour: 'white' | 'black') {
  const meta =
    document.querySelector<HTMLMetaElement>('meta[name="theme-color"]') ??
    document.head.appendChild(Object.assign(document.createElement('meta'), { name: 'theme-color' }))
  meta.content = colour === 'white' ? '#000000' : pageColour.value
}

/** Opens a web or app-store address outside the app, and rejects when it can't. */
export async function openExternal(url: string) {
  // Any other kind of address could run as script.
  if (!/^(https?|itms-apps|market):\/\//i.test(url)) throw new Error('Not a web address')
  const opened = window.open(url, '_blank')
  if (!opened) throw new Error('The window was blocked')
  opened.opener = null
}

export function restartApp() {
  if (hasWindow) location.reload()
}
