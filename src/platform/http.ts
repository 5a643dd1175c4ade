import { openChannel, type Channel } from './channel'
import { readJson, writeJson } from './json'

export interface HttpRequest {
  url: string
  /** POST unless given. */
  method?: 'POST' | 'GET'
  headers?: Record<string, string>
  /** The JSON body of a POST. */
  data?: unknown
  timeout?: number
  /** Rejects a reply whose status is not 200. */
  onlyOk?: boolean
}

type Outcome = { body: unknown } | { error: string }

const TIMED_OUT = 'The request timed out'

const pending = new Map<number, (outcome: Outcome) => void>()
let lastId = 0
let channel: Channel | undefined

/** iOS can from 16.4 on; before that, long replies travel as they are. */
const unpacks = typeof DecompressionStream !== 'undefined'

/** Piece by piece: to turn it all into text at once takes many times longer, and holds up the page meanwhile. */
async function unpack(bytes: ArrayBuffer) {
  const pieces = new Response(bytes).body!.pipeThrough(new DecompressionStream('gzip')).getReader()
  const decoder = new TextDecoder()
  let text = ''
  for (;;) {
    const { value, done } = await pieces.read()
    if (done) return text + decoder.decode()
    text += decoder.decode(value, { stream: true })
  }
}

/** A long reply comes as four bytes of id, then its text in gzip. */
async function takePacked(bytes: ArrayBuffer) {
  const id = new DataView(bytes).getUint32(0)
  const outcome = await unpack(bytes.slice(4)).then(
    (text) => ({ body: readJson(text) }),
    () => ({ error: 'The reply could not be unpacked' }),
  )
  pending.get(id)?.(outcome)
}

// One channel carries all requests: a browser has six connections, and slow replies would use them up.
function sharedChannel() {
  return (channel ??= openChannel<{ id: number } & Outcome>('http', {
    onMessage: (outcome) => pending.get(outcome.id)?.(outcome),
    onBytes: takePacked,
    onClose() {
      channel = undefined
      pending.forEach((settle) => settle({ error: 'The connection was lost' }))
    },
  }))
}

/** Returns the parsed JSON reply, whatever its status, and rejects when there is none in time. */
export function httpRequest({
  url,
  method = 'POST',
  headers = {},
  data = {},
  timeout = 60_000,
  onlyOk,
}: HttpRequest) {
  return new Promise<unknown>((resolve, reject) => {
    const id = ++lastId
    const body = method === 'POST' ? writeJson(data) : undefined
    const timer = setTimeout(() => {
      channel?.send({ type: 'cancel', id })
      settle({ error: TIMED_OUT })
    }, timeout)

    function settle(outcome: Outcome) {
      clearTimeout(timer)
      pending.delete(id)
      if ('error' in outcome) reject(new Error(outcome.error))
      else resolve(outcome.body)
    }

    pending.set(id, settle)
    sharedChannel().send({ type: 'request', id, url, method, headers, body, onlyOk, unpacks })
  })
}

export const isTimeOut = (failure: unknown) => failure instanceof Error && failure.message === TIMED_OUT

/** Whether the server did answer, but with nothing that can be used. */
export const isOddReply = (failure: unknown) =>
  failure instanceof Error && failure.message.startsWith('The reply')

/** Why a request failed, in words for the user. */
export const failureText = (failure: unknown) =>
  isTimeOut(failure) ? '请求超时！' : '连接服务器失败，请检查网络'
