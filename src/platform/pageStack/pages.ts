import { computed, shallowRef, type Component } from 'vue'

export type PageAnimation = 'slide-in-right' | 'slide-in-bottom' | 'fade-in' | 'none'

export interface PageRoute {
  /** Without the leading slash. */
  path: string
  /** `quit`: the back key leaves the app. `native`: a packaged shell draws the page itself. */
  meta?: { quit?: true; native?: true }
  window: {
    title?: string
    statusBarText?: 'white' | 'black'
    animation?: 'fade-in'
    duration?: number
    transparent?: true
    /** A call or an alarm: nothing that another page raises may block it. */
    urgent?: true
    swipeBack?: false
    background?: string
  }
  load: () => Promise<{ default: Component }>
}

/** Returns true to keep the page open. */
export type BackHandler = () => boolean | void

export interface Page {
  id: number
  route: PageRoute
  component: Component
  parameters: object
  animation: PageAnimation
  backHandlers: BackHandler[]
}

/** The open pages, from the bottom to the front. */
export const pages = shallowRef<Page[]>([])

export const lastOf = <Item>(list: readonly Item[]): Item | undefined => list[list.length - 1]

export const frontPage = computed(() => lastOf(pages.value))

/** A call or an alarm is in front. Dialogs of the pages below are cancelled or wait, and none that come late are taken. */
export const isInterrupted = computed(() => frontPage.value?.route.window.urgent === true)

/** Handlers of what is drawn above all pages; they are asked before those of the page in front. */
export const appBackHandlers: BackHandler[] = []
