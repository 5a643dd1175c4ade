import { writeLog } from './console'
import { createQueue } from './queue'
import { randomBytes } from './random'

/** A secret under a key of its own, which the browser will use but never hand out. */
interface Sealed {
  key: CryptoKey
  iv: Uint8Array<ArrayBuffer>
  data: ArrayBuffer
}

const STORE = 'secrets'
/** On some releases of iOS 14 the store never opens, and never says so. */
const OPENING_TIME = 3000
const inTurn = createQueue()
/** What the store refused lasts while the app runs; it is never written in the clear instead. */
const unsaved = new Map<string, string>()

function openDatabase() {
  return new Promise<IDBDatabase>((resolve, reject) => {
    const request = indexedDB.open('credentials')
    let isLate = false
    setTimeout(() => {
      isLate = true
      reject(new Error('The store did not open in time'))
    }, OPENING_TIME)
    request.onupgradeneeded = () => request.result.createObjectStore(STORE)
    request.onsuccess = () => (isLate ? request.result.close() : resolve(request.result))
    request.onerror = () => reject(request.error)
  })
}

async function transact<Result>(
  mode: IDBTransactionMode,
  act: (store: IDBObjectStore) => IDBRequest<Result>,
) {
  const database = await openDatabase()
  return new Promise<Result>((resolve, reject) => {
    const transaction = database.transaction(STORE, mode)
    const request = act(transaction.objectStore(STORE))
    transaction.oncomplete = () => resolve(request.result)
    transaction.onabort = () => reject(transaction.error)
  }).finally(() => database.close())
}

async function seal(secret: string): Promise<Sealed> {
  const key = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt'])
  const iv = randomBytes(12)
  const data = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, key, new TextEncoder().encode(secret))
  return { key, iv, data }
}

async function read(name: string) {
  const sealed = await transact<Sealed | undefined>('readonly', (store) => store.get(name))
  if (!sealed) return ''
  const { key, iv, data } = sealed
  return new TextDecoder().decode(await crypto.subtle.decrypt({ name: 'AES-GCM', iv }, key, data))
}

async function write(name: string, secret: string) {
  try {
    // The old one goes first: if the new one can't be kept, the next start must not offer somebody else's.
    await transact('readwrite', (store) => store.delete(name))
    if (secret !== '') {
      const sealed = await seal(secret)
      await transact('readwrite', (store) => store.put(sealed, name))
    }
    unsaved.delete(name)
  } catch (error) {
    unsaved.set(name, secret)
    if (typeof window !== 'undefined') writeLog('[凭据保存失败]', { name, error: String(error) })
  }
}

/** The protected store for remembered passwords. Calls take effect in their order and never reject. */
export const credentials = {
  /** The secret, or '' when there is none that can be read. */
  get: (name: string): Promise<string> => inTurn(() => unsaved.get(name) ?? read(name).catch(() => '')),
  set: (name: string, secret: string) => inTurn(() => write(name, secret)),
  remove: (name: string) => inTurn(() => write(name, '')),
}
