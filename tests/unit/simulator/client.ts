/*
 * Starts a simulator for one test and talks to it as the app would, over HTTP and a live socket. A
 * test usually starts the simulator, signs in through its `control`, and passes the URL and token
 * on to the helpers here.
 */
import { once } from 'node:events'
import { expect, onTestFinished } from 'vitest'
import { WebSocket } from 'ws'
import type { SocketMessage } from '@/types/frames'
import { operationPaths } from '@/types/operationPaths'
import type { ContentOf, FieldsOf } from '@/types/operations'
import type { ApiReply, Equipment } from '@/types/records'
import { startSimulator, type SimulatorOptions } from '../../../simulator'
import { functionNamed } from '../../../simulator/kit'

type Name = keyof typeof operationPaths

export async function simulator(options?: SimulatorOptions) {
  // The caller's options are spread last, so a test may replace pace 0.
  const started = await startSimulator({ pace: 0, ...options })
  onTestFinished(started.close)
  return started
}

/** Speaks to a cloud or a gateway as the app would. */
export function client(base: string, token = '') {
  async function post(path: string, fields: unknown): Promise<ApiReply> {
    return (
      await fetch(base + path, { method: 'POST', headers: { token }, body: JSON.stringify(fields) })
    ).json()
  }
  const send = <Of extends Name>(name: Of, fields: FieldsOf<Of>) => post(operationPaths[name], fields)

  // Fails the test with the server's own message unless the code is 200. Where a refusal is
  // expected, use `send`, which returns the reply whatever its code.
  async function ask<Of extends Name>(name: Of, fields: FieldsOf<Of>) {
    const reply = await send(name, fields)
    expect(reply.code, reply.msg).toBe(200)
    return reply.content as ContentOf<Of>
  }
  return { post, send, ask }
}

/** The frames of a live socket, as they come. */
export async function listenTo(url: string, token: string) {
  const frames: SocketMessage[] = []
  const socket = new WebSocket(url, { headers: { token } })
  // Listening begins before the socket opens, so a greeting sent at once is not lost. The array
  // goes on filling after it is returned, so callers poll it.
  socket.on('message', (data) => frames.push(JSON.parse(String(data))))
  // A refused handshake emits 'error', which makes `once` reject; tests rely on that to see a 401.
  await once(socket, 'open')
  return frames
}

export function commandFor(device: Equipment, name: string, value: string) {
  const { equipment_id, gateway_id, ref_num } = device
  const { num, is_set } = functionNamed(device, name)
  return { equipment_id, gateway_id, ref_num, num, is_set, value }
}
