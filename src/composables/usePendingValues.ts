/** The values that were sent to one function and not answered yet, so that quick taps build on each other. */
export function usePendingValues<Value>() {
  /** Oldest first. */
  const pending: { value: Value }[] = []

  return {
    newest: () => pending[pending.length - 1]?.value,
    /** Waits for the reply. True when the value now holds: it was accepted, and no newer one was before it. */
    async add(value: Value, isAccepted: Promise<boolean>) {
      const own = { value }
      pending.push(own)
      const holds = await isAccepted
      const place = pending.indexOf(own)
      if (place < 0) return false
      // With an accepted value, the older ones no longer count.
      if (holds) pending.splice(0, place + 1)
      else pending.splice(place, 1)
      return holds
    },
  }
}

export type PendingValues<Value> = ReturnType<typeof usePendingValues<Value>>
