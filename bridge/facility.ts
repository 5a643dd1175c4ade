import type { AddressInfo } from 'node:net'
import * as v from 'valibot'
import type { Settings } from '../src/settings'
import type { Lines } from './lines'
import type { Notices } from './notices'

/** What all channels share. */
export interface Services {
  settings: Settings
  /** Where the bridge listens. */
  entrance: AddressInfo
  lines: Lines
  notices: Notices
}

/** One websocket between the page and a facility; its other end is `openChannel` of src/platform/channel.ts. */
export interface Channel extends Services {
  /** Aborted when the channel closes: release everything then. */
  ended: AbortSignal
  /** A text is JSON already. */
  send(message: object | string): void
  /** Settles when the bytes have left, so that a stream waits for a slow page. */
  sendBytes(bytes: Uint8Array): Promise<void>
  close(): void
}

/**
 * One service of the bridge, such as HTTP or UDP. Gets each new channel and returns the handler of its
 * messages. Throwing closes the channel.
 */
export type Facility = (channel: Channel) => (message: unknown) => void | Promise<void>

/** A facility that accepts only messages of the given shape; any other closes the channel. */
export function defineFacility<Schema extends v.GenericSchema>(
  schema: Schema,
  open: (channel: Channel) => (message: v.InferOutput<Schema>) => void | Promise<void>,
): Facility {
  return (channel) => {
    const handleMessage = open(channel)
    return (message) => handleMessage(v.parse(schema, message))
  }
}
