/** A scroll listener that acts near the end: once for each approach, and again when the content has grown. */
export function useReachEnd(action: () => unknown, distance = 60) {
  let reportedAtHeight: number | undefined
  return (event: Event) => {
    const { scrollHeight, scrollTop, clientHeight } = event.target as HTMLElement
    if (scrollHeight - scrollTop - clientHeight > distance) reportedAtHeight = undefined
    else if (reportedAtHeight !== scrollHeight) {
      reportedAtHeight = scrollHeight
      action()
    }
  }
}
