/*
 * Checks that a gzipped reply of about 600 kB in three-byte characters is decoded whole, even
 * where a chunk ends inside a character.
 */
import { gzipSync } from 'node:zlib'
import { expect, test, vi } from 'vitest'
import { httpRequest } from '@/platform/http'

/** A bridge that answers every request with the same long text, packed. */
const name = '客厅吊灯'.repeat(50_000)
vi.mock('@/platform/channel', () => ({
  openChannel: (_facility: string, { onBytes }: { onBytes(bytes: ArrayBuffer): void }) => ({
    send({ id }: { id: number }) {
      // A reply starts with the request id as four big-endian bytes; the gzipped JSON follows.
      const head = Buffer.alloc(4)
      head.writeUInt32BE(id)
      onBytes(new Uint8Array([...head, ...gzipSync(JSON.stringify({ name }))]).buffer)
    },
  }),
}))

test('a long reply is unpacked whole, wherever its pieces end', async () =>
  expect(await httpRequest({ url: '' })).toEqual({ name }))
