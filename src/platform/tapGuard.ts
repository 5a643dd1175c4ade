// A double tap does one thing: what appears or vanishes under a finger takes no second tap. An invisible
// element (the "shield") covers it for a moment, so no screen needs a guard of its own.

const GUARD_MS = 400
/** How far from the first tap the second may land. */
const REACH_PX = 40
const CONTROL = 'button, a, label, [tabindex="0"]'
const EVERYWHERE = 'top: 0; right: 0; bottom: 0; left: 0'

/** Timed as an animation, which starts with the first frame: a slow device's drawing uses none of it up. */
function raiseShield(parent: Element, place: string, onEnd?: () => void) {
  const shield = parent.appendChild(document.createElement('div'))
  shield.className = 'tap-shield'
  shield.style.cssText = `position: fixed; z-index: 10000; ${place}`
  // The focus stays where it is, and a finger still down when the shield goes taps nothing when it lifts.
  for (const press of ['mousedown', 'touchstart'])
    shield.addEventListener(press, (event) => event.preventDefault(), { passive: false })
  const end = () => {
    onEnd?.()
    shield.remove()
  }
  shield.animate(null, GUARD_MS).finished.then(end, end)
  return shield
}

/** True while a tap there would do what it did before, or nothing: a pressed button shrinks from its edge. */
function isStillThere(control: Element, under: Element) {
  return control.contains(under) || (under.contains(control) && control.getClientRects().length > 0)
}

function watchTappedSpot({ target, detail, clientX: x, clientY: y }: MouseEvent) {
  // A click made by the keyboard has no count and no place.
  if (detail === 0 || !(target instanceof Element) || target.matches('.tap-shield')) return
  const control = target.closest(CONTROL) ?? target
  const repeats = !control.matches('[data-once]')
  const changes = new MutationObserver(() => {
    const under = document.elementsFromPoint(x, y).find((element) => !element.matches('.tap-shield'))
    const isSame = !under || (repeats && isStillThere(control, under))
    shield.hidden = isSame || !!under?.closest('[data-urgent]')
  })
  const size = `width: ${2 * REACH_PX}px; height: ${2 * REACH_PX}px`
  const place = `left: ${x - REACH_PX}px; top: ${y - REACH_PX}px; ${size}`
  const shield = raiseShield(document.body, place, () => changes.disconnect())
  shield.hidden = repeats
  changes.observe(document.body, { subtree: true, childList: true, attributeFilter: ['class', 'style'] })
}

/**
 * After each tap, its spot is shielded while something other than the tapped control lies there. Quick taps on
 * a control that stays all count, unless it is marked `data-once`; so does any tap on one marked `data-urgent`.
 */
export function guardDoubleTaps() {
  window.addEventListener('click', watchTappedSpot, true)
}

/** For a question or an alarm that has just come up: its whole layer takes no tap until it can have been seen. */
export function guardQuestion(question: Element | null) {
  const layer = question?.closest('[role="dialog"], [role="alertdialog"]')?.parentElement
  if (layer) raiseShield(layer, EVERYWHERE)
}

/**
 * For something that moves what stands below it: a finger on its way would hit the neighbour of what it aims at. The
 * page's pop-ups stay in reach.
 */
export function guardMovedPage(mover: Element | null) {
  const page = mover?.closest('.page-box')
  if (page) raiseShield(page, `${EVERYWHERE}; z-index: 999`)
}
