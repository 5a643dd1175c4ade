import { once } from 'node:events'
import { createServer } from 'node:https'
import type { AddressInfo } from 'node:net'
import { expect, onTestFinished, test, vi } from 'vitest'
import { issueAuthority, issueForHosts } from '../../../bridge/household/issuing'
import { bridgeWith, channelTo } from './kit'

test("the terminal tells once, and without a secret, that the cloud's certificate is not trusted", async () => {
  const printed = vi.spyOn(console, 'error').mockImplementation(() => {})
  const { issuer } = await issueAuthority('cloud')
  const server = createServer(await issueForHosts(['127.0.0.1'], issuer))
  await once(server.listen(0, '127.0.0.1'), 'listening')
  onTestFinished(() => void server.close())
  const host = `127.0.0.1:${(server.address() as AddressInfo).port}`

  const bridge = await bridgeWith({ cloudUrl: `https://${host}`, cloudSocketUrl: `wss://${host}` })
  const headers = { token: 'secret' }
  const requests = await channelTo(bridge, 'http')
  for (const id of [1, 2]) {
    requests.send({ type: 'request', id, url: `https://${host}/?key=secret`, method: 'GET', headers })
    expect(await requests.next()).toEqual({ id, error: 'The server did not answer' })
  }
  const live = await channelTo(bridge, 'socket')
  live.send({ type: 'connect', url: `wss://${host}/secret`, headers })
  const file = await channelTo(bridge, 'download')
  file.send({ url: `https://${host}/secret` })
  await Promise.all([live, file].map(({ socket }) => once(socket, 'close')))

  expect(printed.mock.calls).toEqual([[expect.stringContaining(host)]])
  expect(String(printed.mock.calls)).toMatch(/certificate.*NODE_EXTRA_CA_CERTS/)
  expect(String(printed.mock.calls)).not.toContain('secret')
})
