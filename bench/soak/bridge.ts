// The bridge's heap is measured without a browser: what drives one shares this process and keeps much itself.
import { on, once } from 'node:events'
import { setTimeout as sleep } from 'node:timers/promises'
import { setFlagsFromString } from 'node:v8'
import { runInNewContext } from 'node:vm'
import { WebSocket } from 'ws'
import { startBridge } from '../../bridge'
import { projectRoot } from '../../scripts/builds'
import type { Simulator } from '../../simulator'
import { operationPaths } from '../../src/types/operationPaths'
import { MB } from './census'
import { frameAbout } from './frames'

const ROUNDS = 100
const FRAMES_PER_ROUND = 1000
const REQUESTS_PER_ROUND = 50

setFlagsFromString('--expose-gc')
/**
 * A flag set while the process runs doesn't add `gc` to the existing global object, but a context
 * created afterwards has it.
 */
const collect = runInNewContext('gc') as () => void

async function heapAfterCollection() {
  // What `fetch` holds is let go by finalizers, which run some time after a collection.
  for (let pass = 0; pass < 3; pass++) await sleep(200).then(() => collect())
  return process.memoryUsage().heapUsed / MB
}

/** Plays the page's part, and returns the megabytes that the heap holds more than after the first round. */
export async function soakBridge({ settings, control }: Simulator) {
  const bridge = await startBridge({ root: `${projectRoot}public`, settings })
  const headers = { token: control.signIn().token }
  const lamp = control.device('客厅吊灯')

  async function openChannel(facility: string) {
    // Replacing `http` also turns an `https` address into `wss`.
    const channel = new WebSocket(`${bridge.url.replace('http', 'ws')}/bridge/${facility}`, {
      origin: bridge.url,
    })
    await once(channel, 'open')
    return channel
  }

  // Takes the next message on the channel as the reply, so calls must be awaited one after the
  // other. The listener is set right after sending, before a reply can be handled.
  async function ask(channel: WebSocket, message: object) {
    channel.send(JSON.stringify(message))
    const [reply] = await once(channel, 'message')
    if ('error' in JSON.parse(String(reply))) throw new Error(`The bridge failed: ${reply}`)
  }

  const requests = await openChannel('http')
  async function round(number: number) {
    const url = settings.cloudUrl + operationPaths.getRoomList
    for (let at = 0; at < REQUESTS_PER_ROUND; at++) {
      // Ids don't repeat across rounds: request 3 of round 2 gets 2 * 50 + 3 = 103.
      const id = number * REQUESTS_PER_ROUND + at
      await ask(requests, { type: 'request', id, url, method: 'POST', headers, body: '{}' })
    }
    // The simulator shares this heap, so requests it kept would count as growth.
    control.clearRequests()

    const live = await openChannel('socket')
    await ask(live, { type: 'connect', url: settings.cloudSocketUrl, headers })
    // The pushes and the start of the listening below happen without a pause between them, so no
    // message can slip by unheard.
    for (let turn = 0; turn < FRAMES_PER_ROUND; turn++) control.pushFrame(frameAbout(lamp, turn))
    let received = 0
    for await (const [data] of on(live, 'message')) {
      // One message may carry several frames: three markers split the text into four parts, which
      // counts 3. A message without the marker adds 0.
      received += String(data).split('soakFrame').length - 1
      if (received === FRAMES_PER_ROUND) break
    }
    control.closeSockets()
    // The round ends when the bridge has closed the page's channel in turn, so that no live
    // channel is carried into the next.
    await once(live, 'close')
  }

  try {
    // The first round loads code and fills caches; its heap is the baseline for the 100 rounds
    // that follow.
    await round(0)
    const first = await heapAfterCollection()
    for (let number = 1; number <= ROUNDS; number++) await round(number)
    return (await heapAfterCollection()) - first
  } finally {
    await bridge.close()
  }
}
