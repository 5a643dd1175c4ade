// The building blocks of `places.ts`.
import type { SignInOptions } from '../../kit/signIn'
import type { TestStart } from '../../../src/testHook'

/** The control whose name is, begins with or holds this text ("…" at its end: goes on after it); or a text to type and enter. */
export type Tap = string | { type: string }

/** As a tap: works every button, switch and slider that doesn't lead away. */
export const EVERYTHING = '*'

/** The phone's and the pad's version of a screen are its twins. */
export type Twin = 'phone' | 'pad'

export interface Origin extends SignInOptions {
  name: string
  start: TestStart
  signedOut?: boolean
  /** Stored in place of the user's set-up. */
  storage?: Record<string, unknown>
  /** This kind of device has no control screen. */
  isPlain?: boolean
}

/** An origin and the taps that follow it. Wherever one of them leads is a place. */
export interface Trail extends Origin {
  taps: Tap[]
  /** The routes that must come to the front on the way. */
  routes: string[]
}

/** A page by its route, less "/pages/". */
export function page(route: string, parameters: object = {}, variant = ''): Origin {
  const name = [route.split('/').at(-1), variant].filter(Boolean).join(' ')
  return { name, start: { route: `/pages/${route}`, parameters } }
}

export function as(who: Pick<Origin, 'account' | 'home' | 'signedOut'>, origin: Origin): Origin {
  return { ...origin, ...who, name: [origin.name, who.account, who.home].filter(Boolean).join(' ') }
}

/** `way` is taps with " > " between them; "=text" is typed, and "/home/searchPage" a route that must appear. */
export function trail(origin: Origin, way = ''): Trail {
  const words = way.split(' > ').filter(Boolean)
  const isRoute = (word: string) => word.startsWith('/')
  return {
    ...origin,
    taps: words
      .filter((word) => !isRoute(word))
      .map((word) => (word[0] === '=' ? { type: word.slice(1) } : word)),
    routes: [
      ...('route' in origin.start ? [origin.start.route] : []),
      ...words.filter(isRoute).map((route) => `/pages${route}`),
    ],
  }
}

export const trails = (origin: Origin, ...ways: string[]) => ways.map((way) => trail(origin, way))

/** The name of the place after so many taps. */
export function placeName({ name, taps }: Trail, count = taps.length) {
  return [name, ...taps.slice(0, count).map((tap) => (typeof tap === 'string' ? tap : tap.type))].join(' > ')
}
