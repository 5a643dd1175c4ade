// A browser has no way to the phone's radios. Where `radioUrl` is set, a socket through the bridge simulates them.
import { settings } from '@/settings'
import { openSocket, type Socket } from './socket'

/** What every failed call rejects with. */
export interface RadioFailure {
  errMsg: string
}

type Heard = { id?: number; event?: string; result?: unknown; errMsg?: string }

const UNAVAILABLE = '当前设备不支持此功能'

const pending = new Map<number, (answer: Heard) => void>()
const listeners = new Set<(heard: Heard) => void>()
let lastId = 0
let line: Promise<Socket> | undefined

export const hasRadio = settings.radioUrl !== ''

function hear(text: string) {
  let heard: Heard | null
  try {
    heard = JSON.parse(text)
  } catch {
    return
  }
  if (heard?.id !== undefined) pending.get(heard.id)?.(heard)
  else if (heard) for (const listener of [...listeners]) listener(heard)
}

function sharedLine() {
  return (line ??= new Promise((resolve) => {
    const socket = openSocket(
      settings.radioUrl,
      {},
      {
        onOpen: () => resolve(socket),
        onMessage: hear,
        onClose() {
          line = undefined
          pending.forEach((settle) => settle({ errMsg: UNAVAILABLE }))
        },
      },
    )
  }))
}

/** Calls arrive in the order in which they were made. */
export function callRadio<Result = void>(call: string, fields: object = {}) {
  return new Promise<Result>((resolve, reject: (failure: RadioFailure) => void) => {
    if (!hasRadio) return reject({ errMsg: UNAVAILABLE })
    const id = ++lastId
    pending.set(id, ({ result, errMsg }) => {
      pending.delete(id)
      if (errMsg === undefined) resolve(result as Result)
      else reject({ errMsg })
    })
    void sharedLine().then((socket) => socket.send(JSON.stringify({ id, call, fields })))
  })
}

/** Reports each such event until the returned function is called. */
export function onRadioEvent<Result>(name: string, handler: (result: Result) => void) {
  const listener = ({ event, result }: Heard) => event === name && handler(result as Result)
  listeners.add(listener)
  return () => void listeners.delete(listener)
}
