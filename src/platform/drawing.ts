/** Runs once the next picture has been drawn: a timer set in a frame's callback comes after that frame. */
export const afterNextPicture = (action: () => void) => void requestAnimationFrame(() => setTimeout(action))
