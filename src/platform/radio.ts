// A browser has no way to the phone's radios. Where `radioUrl` is set, a socket through the bridge simulates them.
import { settings } from '@/settings'
import { openSocket, type Socket } from './socket'

/** What every failed call rejects with. */
interface RadioFailure {
  errMsg: string
}

type RadioMessage = { id?: number; event?: string; result?: unknown; errMsg?: string }

const UNAVAILABLE = '当前设备不支持此功能'

const pending = new Map<number, (answer: RadioMessage) => void>()
const listeners = new Set<(message: RadioMessage) => void>()
let lastId = 0
let connection: Promise<Socket> | undefined

export const hasRadio = settings.radioUrl !== ''

function handleMessage(text: string) {
  let message: RadioMessage | null
  try {
    message = JSON.parse(text)
  } catch {
    return
  }
  if (message?.id !== undefined) pending.get(message.id)?.(message)
  else if (message) for (const listener of [...listeners]) listener(message)
}

function sharedSocket() {
  return (connection ??= new Promise((resolve) => {
    const socket = openSocket(
      settings.radioUrl,
      {},
      {
        onOpen: () => resolve(socket),
        onMessage: handleMessage,
        onClose() {
          connection = undefined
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
    void sharedSocket().then((socket) => socket.send(JSON.stringify({ id, call, fields })))
  })
}

/** Reports each such event until the returned function is called. */
export function onRadioEvent<Result>(name: string, handler: (result: Result) => void) {
  const listener = ({ event, result }: RadioMessage) => event === name && handler(result as Result)
  listeners.add(listener)
  return () => void listeners.delete(listener)
}
