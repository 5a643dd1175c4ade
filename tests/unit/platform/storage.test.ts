/*
 * Checks the storage module over a fake localStorage held in a plain record. Each storageOver call
 * loads the module afresh, so calling it twice with the same record acts as a restart of the app.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { computed } from 'vue'

async function storageOver(stored: Record<string, string>, isFull = false) {
  vi.resetModules()
  vi.stubGlobal('window', {
    addEventListener() {},
    localStorage: {
      getItem: (key: string) => stored[key] ?? null,
      removeItem: (key: string) => delete stored[key],
      setItem(key: string, text: string) {
        if (isFull) throw new Error('full')
        stored[key] = text
      },
    },
  })
  return (await import('@/platform/storage')).storage
}

afterEach(() => vi.unstubAllGlobals())

test('values outlive a restart, and a damaged one is no value', async () => {
  const stored = { damaged: '{"a":', removed: '1' }
  const before = await storageOver(stored)
  before.set('order', [{ id: 1, name: '50%灯' }])
  before.remove('removed')

  const after = await storageOver(stored)
  // get is handed over without its object, so it must not depend on this.
  expect(['order', 'damaged', 'removed'].map(after.get)).toEqual([
    [{ id: 1, name: '50%灯' }],
    undefined,
    undefined,
  ])
})

test('a full store keeps a copy while the app runs, and readers follow it', async () => {
  const storage = await storageOver({}, true)
  const order = computed(() => storage.get('order'))
  expect(order.value).toBeUndefined()

  const list = [1]
  storage.set('order', list)
  // The kept value has to be a copy, or this push would show up in it.
  list.push(2)
  expect(order.value).toEqual([1])
})
