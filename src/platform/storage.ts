import { shallowRef, type ShallowRef } from 'vue'
import { writeLog } from './console'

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

// Without this, a second window would write its stale lists over what the first one saved.
if (typeof window !== 'undefined') {
  window.addEventListener('storage', (event) => {
    for (const [key, slot] of cache) {
      if (event.key === null || event.key === key) slot.value = read(key)
    }
  })
}
