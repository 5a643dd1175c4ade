import { once } from 'node:events'
import { setTimeout as sleep } from 'node:timers/promises'
import { MALFORMED, UNKNOWN_PATH } from './refusal'
import type { Site } from './server'
import type { Received, Target } from './traffic'

const PATIENCE = 20_000

/** The part of the control that watches requests and sockets, and makes them fail. */
export function trafficControl(site: Site) {
  const { world, traffic } = site

  async function until<Found>(what: string, find: () => Found | undefined | false) {
    const signal = AbortSignal.timeout(PATIENCE)
    for (;;) {
      const found = find()
      if (found) return found
      await once(traffic.events, 'change', { signal }).catch(() => {
        throw new Error(`The simulator waited in vain for ${what}`)
      })
    }
  }

  function requests<Of extends Target>(target?: Of) {
    const path = target && traffic.pathOf(target)
    return traffic.received.filter((request) => !path || request.path === path) as Received<Of>[]
  }

  return {
    /** The requests received, oldest first: all, or those of one operation or path. */
    requests,
    clearRequests: () => void (traffic.received = []),
    /** The `count`th request of that kind since the start or `clearRequests`, as soon as it is there. */
    waitForRequest: <Of extends Target>(target: Of, count = 1) =>
      until(`request ${count} of ${target}`, () => requests(target)[count - 1]),
    /** The requests that broke the wire's rules. */
    faults: () => requests().filter(({ reply }) => [MALFORMED, UNKNOWN_PATH].includes(reply?.code ?? 0)),

    refuseNext: (target: Target, msg = '操作失败', code = 500) =>
      traffic.once(target, ({ send }) => send({ code, msg })),
    /** Answers with anything in place of carrying the request out; a text is sent as it is. */
    replyNext: (target: Target, reply: unknown) => traffic.once(target, ({ send }) => send(reply)),
    /** Carries the request out at once and sends its reply late. */
    delayNext: (target: Target, ms: number) =>
      traffic.once(target, async ({ perform, send }) =>
        send(await sleep(ms, await perform(), { ref: false })),
      ),
    /** Like `delayNext`, until the returned function is called. */
    holdNext(target: Target) {
      let release = () => {}
      const released = new Promise<void>((resolve) => (release = resolve))
      traffic.once(target, async ({ perform, send }) => {
        const reply = await perform()
        await released
        send(reply)
      })
      return release
    },
    /** Neither carries the request out nor answers: the caller runs into its time-out. */
    swallowNext: (target: Target) => traffic.once(target, () => {}),
    /** Cuts the connection: the caller knows at once that no reply will come. */
    dropNext: (target: Target) => traffic.once(target, ({ response }) => response.destroy()),
    /** Like `replyNext` and `dropNext`, until the returned function or `heal` is called. "*" is every path. */
    replyAlways: (target: Target | '*', reply: unknown) => traffic.always(target, ({ send }) => send(reply)),
    dropAlways: (target: Target | '*') => traffic.always(target, ({ response }) => response.destroy()),
    /** Carries every request out, and sends what `alter` makes of its reply. */
    alterAlways: (target: Target | '*', alter: (reply: unknown, path: string) => unknown) =>
      traffic.always(target, async ({ perform, send, response }) =>
        send(alter(await perform(), response.req.url ?? '')),
      ),
    heal() {
      traffic.heal()
      site.refusesSockets = false
      site.searchAnswers = {}
    },

    sockets: () => [...world.connections].map(({ server, homeId, userId }) => ({ server, homeId, userId })),
    waitForSocket: (count = 1) => until('a live socket', () => world.connections.size >= count),
    waitForPhone: () => until('a push socket', () => world.phones.size > 0),
    closeSockets() {
      world.connections.forEach(({ socket }) => socket.terminate())
      world.connections.clear()
    },
    refuseSockets: (refuses = true) => void (site.refusesSockets = refuses),
    /** What each gateway says to the search: a text of your own, false for nothing, or by default its id. */
    answerSearch: (answers: Site['searchAnswers']) => void (site.searchAnswers = answers),
  }
}
