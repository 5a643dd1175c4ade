import { existsSync } from 'node:fs'
import { isDeepStrictEqual } from 'node:util'
import * as v from 'valibot'
import { generateVAPIDKeys } from 'web-push'
import type { Settings } from '../../src/settings'
import { isLoopback, permittedUrl } from '../addresses'
import { keep, readText, remove } from '../household/keptFiles'
import type { Lines } from '../lines'
import { deliveryTo } from './delivery'
import { listenFor, Watch } from './subscriber'
import { movedNotice } from './wording'

const MOST_PHONES = 50

const Kept = v.object({
  /** Who may subscribe: other watches than this household's are void. */
  household: v.string(),
  keys: v.object({ publicKey: v.string(), privateKey: v.string() }),
  watches: v.array(Watch),
})

export interface KeptNotices {
  /** It holds tokens. */
  file: string
  /** Changes when all phones are locked out. */
  household: string
  /** Whether a phone that was set up at this address still finds this computer there. By default it does. */
  leadsHere?(address: string): boolean
}

function readKept({ file, household }: KeptNotices) {
  if (!existsSync(file)) return undefined
  try {
    const kept = v.parse(Kept, JSON.parse(readText(file)))
    if (kept.household === household) return kept
  } catch {
    // A damaged file costs a phone one start of the app, which subscribes anew.
  }
  // The tokens of phones that are locked out must not stay.
  remove(file)
  return undefined
}

export type Notices = ReturnType<typeof createNotices>

/** Notifications for the phones that asked for them. Without `kept`, they end with this process. */
export function createNotices(settings: Settings, lines: Lines, kept?: KeptNotices) {
  const before = kept && readKept(kept)
  const keys = before?.keys ?? generateVAPIDKeys()
  const phones = new Map<string, { watch: Watch; withdrawAll(): void; end(): void }>()
  const { leadsHere = () => true } = kept ?? {}
  const closing = new AbortController()

  /** Push addresses that have ended, of which a browser may not have heard. */
  const gone = new Set<string>()

  let saved = ''

  /** Throws when the disk is full, say. The phone then asks again, until a restart can undo nothing. */
  function save() {
    if (!kept) return
    const watches = [...phones.values()].map(({ watch }) => watch)
    const text = JSON.stringify({ household: kept.household, keys, watches })
    if (text !== saved) keep(kept.file, text)
    saved = text
  }

  function end(phone: string) {
    phones.get(phone)?.end()
    phones.delete(phone)
  }

  function forget(phone: string) {
    end(phone)
    save()
  }

  function begin(watch: Watch) {
    if (phones.size >= MOST_PHONES && !phones.has(watch.phone)) throw new Error('Too many phones')
    for (const { url } of [watch.live, ...(watch.push ? [watch.push] : [])]) permittedUrl(url, 'ws', settings)
    const ending = new AbortController()
    const { signal } = ending
    function onGone() {
      gone.add(watch.subscription.endpoint)
      try {
        if (!signal.aborted) forget(watch.phone)
      } catch {
        // Not saved: after a restart the push service would only say no again.
      }
    }
    const { send, withdraw, withdrawAll } = deliveryTo(watch.subscription, { keys, settings, signal, onGone })
    const stop = listenFor(watch, { lines, settings, notify: send, withdraw })
    const replaced = phones.get(watch.phone)
    phones.set(watch.phone, { watch, withdrawAll, end: () => (ending.abort(), stop()) })
    // After the new one listens, so that a line both use stays open.
    replaced?.end()
    // A browser whose storage was cleared has a new name, and would hear everything twice.
    for (const { watch: other } of phones.values()) {
      if (other.phone !== watch.phone && other.subscription.endpoint === watch.subscription.endpoint)
        end(other.phone)
    }
  }

  /**
   * Phones come to a new address when the computer has moved. What they subscribed to at the old one would repeat every
   * alarm, and they couldn't end it there. This computer's own browser says nothing of phones.
   */
  function leaveOldAddresses(newest: string) {
    if (isLoopback(new URL(newest).hostname)) return
    for (const { watch } of phones.values()) {
      const { phone, subscription, address } = watch
      if (!address || address === newest || leadsHere(address)) continue
      deliveryTo(subscription, { keys, settings, signal: closing.signal, onGone() {} }).send(movedNotice)
      end(phone)
    }
  }

  for (const watch of before?.watches ?? []) {
    try {
      begin(watch)
    } catch {
      // Its server is no longer in the settings.
    }
  }

  return {
    /** With it a phone subscribes to its push service, which then takes messages from this bridge alone. */
    publicKey: keys.publicKey,
    /**
     * Begins to listen for a phone, or goes on with what has changed. An app in front shows itself what has come.
     * Returns false if the phone must subscribe anew.
     */
    listenFor(watch: Watch, isInFront = false) {
      if (gone.has(watch.subscription.endpoint)) return false
      const known = phones.get(watch.phone)
      if (isInFront) known?.withdrawAll()
      if (!isDeepStrictEqual(watch, known?.watch)) begin(watch)
      if (!known && watch.address) leaveOldAddresses(watch.address)
      save()
      return true
    },
    /** Whoever has signed out hears no more. */
    forget,
    close() {
      closing.abort()
      phones.forEach((phone) => phone.end())
    },
  }
}
