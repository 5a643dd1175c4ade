import * as v from 'valibot'
import type { Settings } from '../src/settings'

/** One conversation with the page; its other end is `openChannel` of src/platform/channel.ts. */
export interface Line {
  settings: Settings
  /** Aborted when the conversation is over: the moment to let go of everything. */
  ended: AbortSignal
  /** A text is JSON already. */
  send(message: object | string): void
  /** Settles when the bytes have left, so that a stream waits for a slow page. */
  sendBytes(bytes: Uint8Array): Promise<void>
  close(): void
}

/** Is given each new line and returns what hears the page's messages. Throwing ends the line. */
export type Facility = (line: Line) => (message: unknown) => void | Promise<void>

/** A facility that hears only messages of the given shape; any other ends the line. */
export function defineFacility<Schema extends v.GenericSchema>(
  schema: Schema,
  open: (line: Line) => (message: v.InferOutput<Schema>) => void | Promise<void>,
): Facility {
  return (line) => {
    const hear = open(line)
    return (message) => hear(v.parse(schema, message))
  }
}
