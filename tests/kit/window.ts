import type { Browser } from 'playwright-core'
import { PATIENCE } from './patience'
import { skipShields } from './shields'

export const sizes = {
  phone: { width: 390, height: 844 },
  pad: { width: 1280, height: 800 },
  upright: { width: 800, height: 1280 },
}

export type Size = keyof typeof sizes

export interface Viewport {
  width: number
  height: number
}

/** Reads "320x568". */
export function viewportOf(measures: string): Viewport {
  const [width, height] = measures.split('x').map(Number)
  if (!width || !height) throw new Error(`${measures} is not like 320x568`)
  return { width, height }
}

export interface WindowOptions {
  size?: Size
  /** The window's measures, where they are not the usual ones of its size. */
  viewport?: Viewport
  /** What a notch and a home bar take of the window, in px. */
  insets?: Partial<Record<'top' | 'right' | 'bottom' | 'left', number>>
  /** Keys that are stored before the first start. */
  storage?: Record<string, unknown>
  /** The app takes every other system for iOS. */
  android?: boolean
  /** A touch screen, for `locator.tap()`; the mouse works as well. */
  touch?: boolean
  /** True plays the animations. */
  motion?: boolean
}

const ANDROID = 'Mozilla/5.0 (Linux; Android 13) AppleWebKit/537.36 Chrome/120.0.0.0 Mobile Safari/537.36'

/** An empty window with a storage of its own, in the time zone of the app's users. */
export async function openWindow(browser: Browser, origin: string, options: WindowOptions) {
  const localStorage = Object.entries(options.storage ?? {})
    .filter(([, value]) => value !== undefined)
    .map(([name, value]) => ({ name, value: JSON.stringify(value) }))
  const context = await browser.newContext({
    viewport: options.viewport ?? sizes[options.size ?? 'phone'],
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    reducedMotion: options.motion ? 'no-preference' : 'reduce',
    hasTouch: options.touch,
    userAgent: options.android ? ANDROID : undefined,
    permissions: ['clipboard-read', 'clipboard-write'],
    storageState: { cookies: [], origins: [{ origin, localStorage }] },
  })
  context.setDefaultTimeout(PATIENCE * 2)
  const page = await context.newPage()
  await skipShields(page)
  const { insets } = options
  if (insets)
    await (await context.newCDPSession(page)).send('Emulation.setSafeAreaInsetsOverride', { insets })
  return page
}
