// Listens for one phone, also while no page of it can.
import { setTimeout as pause } from 'node:timers/promises'
import * as v from 'valibot'
import type { Settings } from '../../src/settings'
import { signallingAddress } from '../../src/utils/calls/signals'
import { asRecord, asText, parseJson } from '../../src/utils/values'
import type { LineAddress, LineListener, Lines } from '../lines'
import { tellOnce } from '../telling'
import { followRing } from './ringing'
import { deafNotice, endOfCallNotice, hearingNotice, noticeOf, roomOfCall, type Notice } from './wording'

const RETRY_PERIOD = 3000
const LONGEST_REFUSAL = 10 * 60_000
const RELOAD_TIME = 3000
const LONGEST_DOUBT = 5000
const MOST_KNOWN = 100
const LONGEST_ECHO = 60_000

const text = v.pipe(v.string(), v.maxLength(2000))
const Address = v.object({ url: text, headers: v.record(text, text) })

/** What the bridge needs to know to listen for a phone. */
export const Watch = v.object({
  phone: v.pipe(text, v.minLength(32)),
  subscription: v.object({ endpoint: text, keys: v.object({ p256dh: text, auth: text }) }),
  /** The live socket, which brings alarms. */
  live: Address,
  /** The socket for notifications, which brings rings. */
  push: v.optional(Address),
  /** The app's client id. */
  cid: text,
  /** The devices whose alarms the user has silenced on this phone. */
  silenced: v.pipe(v.array(text), v.maxLength(5000)),
  /** The app's origin. To a browser, each is another app with a subscription of its own. Earlier versions kept none. */
  address: v.optional(v.pipe(v.string(), v.url())),
})
export type Watch = v.InferOutput<typeof Watch>

interface Surroundings {
  lines: Lines
  settings: Settings
  notify(notice: Notice, onSent?: () => void): void
  /** Takes back what hasn't left yet. */
  withdraw(notice: Notice): void
}

interface Missed {
  text: string
  room: string
  staleAt: number
  /** A page has it. */
  isTaken?: boolean
}

/** Returns the function that ends it. */
export function listenFor(watch: Watch, { lines, settings, notify, withdraw }: Surroundings) {
  const { phone, cid, live, push, silenced } = watch
  const endings: (() => void)[] = []
  const signalling = settings.signallingUrl
    ? {
        url: signallingAddress(settings.signallingUrl, cid),
        headers: { token: live.headers.token ?? '' },
        phone,
      }
    : undefined

  let known: { alarm: string; at: number }[] = []

  /** The same alarm may come on both sockets. Without a time in it, a later one looks no different. */
  function isEcho({ payload }: Notice) {
    const alarm = JSON.stringify(payload)
    const now = performance.now()
    known = known.filter(({ at }) => now - at < LONGEST_ECHO).slice(-MOST_KNOWN)
    if (known.some((one) => one.alarm === alarm)) return true
    known.push({ alarm, at: now })
    return false
  }

  function listen(
    address: LineAddress,
    read: (frame: Record<string, unknown>) => Record<string, unknown>,
    { onOpen, onRefusal }: { onOpen?(): void; onRefusal?(): void } = {},
  ) {
    let line: ReturnType<Lines['join']>
    let timer: NodeJS.Timeout | undefined
    let lostAt: number | undefined
    let stopFollowing: (() => void) | undefined
    /** For the next page. */
    let missed: Missed[] = []
    let pageGoneAt = -Infinity

    async function isSeen(one: Missed) {
      const askedAt = performance.now()
      missed = [...missed.filter(({ isTaken }) => !isTaken), one].slice(-MOST_KNOWN)
      const presence = await line.askPages(() => (one.isTaken = true))
      if (presence) return presence === 'front'
      // A page that is only being loaded anew takes it over, and shows it itself.
      const returnsBy = Math.min(pageGoneAt + RELOAD_TIME, askedAt + LONGEST_DOUBT)
      if (returnsBy > performance.now()) await pause(returnsBy - performance.now())
      return one.isTaken === true && (await line.askPages()) === 'front'
    }

    function follow(room: string) {
      stopFollowing?.()
      stopFollowing = followRing(lines, signalling, room, async (reason) => {
        missed = missed.filter((one) => one.room !== room)
        if ((await line.askPages()) !== 'front') notify(endOfCallNotice(reason))
      })
    }

    async function judge(text: string) {
      const payload = read(asRecord(parseJson(text)))
      const notice = noticeOf(payload)
      const device = asText(asRecord(payload.alarm_info).equipment_id)
      if (!notice || silenced.includes(device)) return
      const room = roomOfCall(payload)
      const staleAt = performance.now() + notice.lasts * 1000
      // Rings come on one socket alone, and a door station may have one room for all of them.
      if ((await isSeen({ text, room, staleAt })) || (!room && isEcho(notice))) return
      notify(notice)
      if (room) follow(room)
    }

    const listener: LineListener = {
      onOpen() {
        lostAt = undefined
        onOpen?.()
      },
      // Nothing that a server sends may end the program.
      onText: (text) => void judge(text).catch(() => tellOnce('A message of the server could not be read.')),
      onPage() {
        const fresh = missed.filter(({ isTaken, staleAt }) => !isTaken && performance.now() < staleAt)
        return fresh.map((one) => {
          one.isTaken = true
          return one.text
        })
      },
      onPageGone: () => (pageGoneAt = performance.now()),
      onClose() {
        lostAt ??= performance.now()
        if (performance.now() - lostAt > LONGEST_REFUSAL) {
          lostAt = Infinity
          onRefusal?.()
        }
        timer = setTimeout(join, RETRY_PERIOD)
      },
    }
    function join() {
      line = lines.join({ ...address, phone }, listener)
    }
    join()
    endings.push(() => {
      clearTimeout(timer)
      stopFollowing?.()
      line.leave()
    })
  }

  let toldDeaf: Promise<void> | undefined
  listen(
    live,
    ({ action, payload }) => (action === 'push_alarmInfo' ? { ...asRecord(payload), action } : {}),
    {
      onOpen() {
        // The internet may have been away, for this computer's messages, too.
        withdraw(deafNotice)
        void toldDeaf?.then(() => notify(hearingNotice))
        toldDeaf = undefined
      },
      onRefusal: () => (toldDeaf = new Promise((resolve) => notify(deafNotice, resolve))),
    },
  )
  if (push) listen(push, ({ type, payload }) => (type === 'receive' ? asRecord(payload) : {}))

  return () => endings.forEach((end) => end())
}
