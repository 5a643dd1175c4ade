// What the soak needs inside the page. It runs before the app, and so can name nothing outside itself.

/** A device's card. Without a `room` it has none that leads to a screen, and its record is opened instead. */
export interface Stop {
  /**
   * Compared exactly with a card's `aria-label`, or with its trimmed text where it has none.
   */
  name: string
  floor?: string
  room?: string
  /**
   * The device as JSON, parsed again in the page before it is handed to the test hook.
   */
  record: string
}

declare global {
  interface Window {
    soak: ReturnType<typeof equipPage>
  }
}

/**
 * Replaces the page's timer functions and its `WebSocket` with counting ones, and leaves the tools
 * that drive the soak on `window.soak`. It must run before the app, or timers and sockets made
 * earlier would go uncounted.
 */
export function equipPage() {
  const RECONNECT_PERIOD = 3000
  const PATIENCE = 30_000
  // The originals, taken before they are replaced below. The wrappers call them, and the soak's
  // own waiting uses them too, so it never shows up in the count of timers.
  const { setTimeout, setInterval, clearTimeout, requestAnimationFrame, cancelAnimationFrame } = window

  const timers = new Map<number, { run: () => void; period?: number }>()
  const pictures = new Set<number>()
  // Serves both kinds of timer, since timeouts and intervals share one set of ids in the browser.
  const clear = (id: number) => (timers.delete(id), clearTimeout(id))
  Object.assign(window, {
    setTimeout(run: () => void, delay?: number) {
      // Forgotten before it runs, so the map holds only timeouts still to come. An interval stays
      // in it until it is cleared.
      const id: number = setTimeout(() => (timers.delete(id), run()), delay)
      timers.set(id, { run })
      return id
    },
    setInterval(run: () => void, period?: number) {
      const id = setInterval(run, period)
      timers.set(id, { run, period })
      return id
    },
    clearTimeout: clear,
    clearInterval: clear,
    requestAnimationFrame(run: FrameRequestCallback) {
      const id: number = requestAnimationFrame((time) => (pictures.delete(id), run(time)))
      pictures.add(id)
      return id
    },
    cancelAnimationFrame: (id: number) => (pictures.delete(id), cancelAnimationFrame(id)),
  })

  const received = { frames: 0, openings: 0, closings: 0 }
  // `extends` is evaluated before the assignment, so the base class is still the browser's own.
  window.WebSocket = class extends WebSocket {
    send(text: string) {
      super.send(text)
      // A socket is known as the live one by its address and by the text of the message sent on
      // it, which is why the listeners are added here and not on construction.
      const isLiveSocket = this.url.endsWith('/bridge/socket') && text.includes('/cloud/ws')
      if (!isLiveSocket) return
      this.addEventListener('close', () => received.closings++)
      this.addEventListener('message', ({ data }: MessageEvent<string>) => {
        if (data === '{"type":"open"}') received.openings++
        // Counts markers, not messages, as one message can hold several frames.
        received.frames += data.split('soakFrame').length - 1
      })
    }
  }

  // Polls about every 4 ms until `find` gives something truthy, and returns that. After 30 seconds
  // it throws, with the end of the page's text to show where it was stuck.
  async function until<Found>(what: string, find: () => Found | undefined | null | false) {
    const end = Date.now() + PATIENCE
    for (;;) {
      const found = find()
      if (found) return found
      if (Date.now() > end)
        throw new Error(`The soak waited in vain for ${what}, before: ${document.body.innerText.slice(-200)}`)
      await new Promise((resolve) => setTimeout(resolve, 4))
    }
  }

  const all = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)]
  const named = (selector: string, name: string) =>
    until(`${selector} ${name}`, () =>
      all(selector).find((each) => (each.getAttribute('aria-label') ?? each.textContent.trim()) === name),
    )
  const answered = () => until('the replies', () => window.underWay.requests.size === 0)
  // Exactly one route or dialog element is left at home; an open screen or sheet adds to that
  // number.
  const isAtHome = () => all('[data-route], [role="dialog"]').length === 1

  async function goTo(floor: string, room: string) {
    const chooser = await until('the floors', () => all('.room-bar button')[0])
    // The menu is opened only for a change of floor. The wait afterwards also covers the closing
    // of the menu, before the room's tab is looked for.
    if (!chooser.textContent.includes(floor)) {
      chooser.click()
      ;(await named('[role^="menuitem"], [role="option"]', floor)).click()
      await until('the floor', () => chooser.textContent.includes(floor) && isAtHome())
    }
    const tab = await named('.room-bar [role="tab"]', room)
    if (tab.getAttribute('aria-selected') !== 'true') tab.click()
  }

  const soak = {
    received,
    // Counts what is still pending: timeouts, intervals and requested animation frames.
    timers: () => timers.size + pictures.size,

    async open({ name, floor, room, record }: Stop) {
      if (floor && room) {
        await goTo(floor, room)
        ;(await named('.room-page:not(.aside) article', name)).click()
      } else await window.testHook?.openDevice(JSON.parse(record))
      // Being away from home isn't enough: the screen counts as open once a control frame is
      // there, and then its requests must have been answered.
      await until(`the screen of ${name}`, () => !isAtHome() && all('.control-frame').length > 0)
      await answered()
    },

    /** Leaves the screen once the frames so far have arrived and been drawn. */
    async close(frames: number) {
      // `frames` is the total since the page was loaded, not that of this visit.
      await until(`frame ${frames}`, () => received.frames >= frames)
      await new Promise(requestAnimationFrame)
      const [button] = all('[aria-label="关闭窗口"]')
      button?.click()
      // On the phone a history that arrives may open a sheet, so one step back is not always enough.
      await until('the home screen', () => {
        // Without a close button, Escape is sent again at each poll until the home screen is back.
        if (!button) dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }))
        return isAtHome()
      })
    },

    /** Spares the wait for the next attempt: the app's own retry is run ahead of its time. */
    async reconnect(losses: number) {
      // Both counts run from the start of the page, where the first opening came without a loss.
      // After loss 3 there must be 3 closings and then a fourth opening.
      await until('the loss of the socket', () => received.closings >= losses)
      // Works on a copy, as a retry may set or clear timers, and entries added to a map during a
      // loop over it would be visited too.
      for (const { run, period } of [...timers.values()]) if (period === RECONNECT_PERIOD) run()
      await until('the new socket', () => received.openings > losses)
      await answered()
    },
  }
  window.soak = soak
  return soak
}
