import { shallowRef, type ShallowRef } from 'vue'
import { writeLog } from './console'

/** Another window's keys arrive one by one, yet a token must not be seen without its home. */
const GATHERING_TIME = 50

const cache = new Map<string, ShallowRef<unknown>>()

function read(key: string): unknown {
  try {
    const text = window.localStorage.getItem(key)
    return text === null ? undefined : JSON.parse(text)
  } catch {
    return undefined
  }
}

function write(key: string, text: string | undefined) {
  if (typeof window === 'undefined') return
  try {
    if (text === undefined) window.localStorage.removeItem(key)
    else window.localStorage.setItem(key, text)
  } catch (error) {
    writeLog('[存储失败]', { key, error: String(error) })
  }
}

function slotOf(key: string) {
  const slot = cache.get(key) ?? shallowRef(read(key))
  cache.set(key, slot)
  return slot
}

/** Values that outlive a restart. When the store is full or refused, they last while the app runs. */
export const storage = {
  /** Reactive: a `computed` follows the keys it reads. The value is shared, so never change it in place. */
  get: (key: string): unknown => slotOf(key).value,

  /** Keeps a copy, exactly as the next start will read it. */
  set(key: string, value: unknown) {
    const text: string | undefined = JSON.stringify(value)
    write(key, text)
    slotOf(key).value = text === undefined ? undefined : JSON.parse(text)
  },

  remove(key: string) {
    storage.set(key, undefined)
  },
}

/** Counts up in the same tick in which changes of another window are taken over. */
export const outsideChanges = shallowRef(0)

// Without this, a second window would write its stale lists over what the first one saved.
if (typeof window !== 'undefined') {
  const changed = new Set<string | null>()

  function takeOver() {
    for (const [key, slot] of cache) if (changed.has(null) || changed.has(key)) slot.value = read(key)
    changed.clear()
    outsideChanges.value++
  }

  window.addEventListener('storage', ({ key }) => {
    if (changed.size === 0) setTimeout(takeOver, GATHERING_TIME)
    changed.add(key)
  })
}
