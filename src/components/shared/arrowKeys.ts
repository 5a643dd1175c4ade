const DIRECTIONS: Record<string, 1 | -1> = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 }

/** 1 for an arrow that leads to the next item, -1 to the previous one, nothing for other keys. */
export const directionOf = (event: KeyboardEvent): 1 | -1 | undefined => DIRECTIONS[event.key]

/** Moves the focus among the buttons of the listening element, wrapping around, and returns the one reached. */
export function focusByArrow(event: KeyboardEvent) {
  const direction = directionOf(event)
  if (!direction) return undefined
  event.preventDefault()
  const buttons = Array.from((event.currentTarget as HTMLElement).querySelectorAll('button'))
  const from = buttons.findIndex((button) => button === event.target)
  const next = buttons[(from + direction + buttons.length) % buttons.length]
  next?.focus()
  return next
}
