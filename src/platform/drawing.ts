/** Runs after the next animation frame is painted: a timer set in that frame's callback fires after the paint. */
export const afterNextPaint = (action: () => void) => void requestAnimationFrame(() => setTimeout(action))
