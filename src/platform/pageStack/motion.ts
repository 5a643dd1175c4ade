import type { Page, PageAnimation } from './pages'

const USUAL_DURATION = 260

const offStage: Record<PageAnimation, Keyframe | undefined> = {
  'slide-in-right': { transform: 'translateX(100%)' },
  'slide-in-bottom': { transform: 'translateY(100%)' },
  'fade-in': { opacity: 0 },
  none: undefined,
}

/**
 * Plays a page's animation on its element, backwards when it leaves. Settles at the end, also when it is
 * cancelled.
 */
export async function movePage(element: Element | null, page: Page, way: 'in' | 'out') {
  const away = offStage[page.animation]
  if (!element || !away || matchMedia('(prefers-reduced-motion: reduce)').matches) return
  const there = { transform: 'none', opacity: 1 }
  const animation = element.animate(way === 'in' ? [away, there] : [there, away], {
    duration: page.route.window.duration ?? USUAL_DURATION,
    easing: 'cubic-bezier(0.25, 0.8, 0.35, 1)',
    fill: way === 'out' ? 'forwards' : 'none',
  })
  await animation.finished.catch(() => {})
}
