// What a running bridge says when this computer's addresses change.
import { syncBuiltinESMExports } from 'node:module'
import type { AddressInfo, Server } from 'node:net'
import os from 'node:os'
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { openHousehold } from '../../../bridge/household'
import { machineNames } from '../../../bridge/household/names'
import { scratchFolder } from './householdKit'

/**
 * Taken before any test replaces it, so that `afterEach` can put the real function back.
 */
const { networkInterfaces } = os

/**
 * Assigning to `os` changes only the default export. The sync carries it over to named imports of
 * `node:os`, which would otherwise still see the real interfaces.
 */
function pretend(interfaces: typeof networkInterfaces) {
  os.networkInterfaces = interfaces
  syncBuiltinESMExports()
}

afterEach(() => pretend(networkInterfaces))

/** The addresses by the names of their interfaces. */
type Networks = Record<string, string>

const plugIn = (networks: Networks) =>
  pretend(() =>
    Object.fromEntries(
      Object.entries(networks).map(([name, address]) => [
        name,
        [
          {
            address,
            netmask: '',
            family: 'IPv4',
            mac: '02:00:00:00:00:01',
            internal: false,
            cidr: `${address}/24`,
          },
        ],
      ]),
    ),
  )

/** A household that listens on loopback, whatever address it was given. */
async function openOn(networks: Networks, address?: string) {
  // The networks must be in place before the household opens, as they are its starting point.
  plugIn(networks)
  const [tell, onMove] = [vi.fn(), vi.fn()]
  const { entrance, pairingUrl, review, keptNotices } = await openHousehold({
    root: '',
    folder: scratchFolder(),
    address,
    tell,
    onMove,
  })
  const server = entrance.server as Server
  // The original is bound before it is replaced; otherwise the replacement would call itself.
  const listen = server.listen.bind(server)
  server.listen = ((port: number) => listen(port, '127.0.0.1')) as typeof listen
  await entrance.listen(0)
  onTestFinished(() => void server.close())

  const { port } = server.address() as AddressInfo
  // The socket is really bound to loopback, so the server is made to report the address it was
  // given, with the real port.
  if (address) server.address = () => ({ address, port, family: 'IPv4' })
  const printed: string[] = []
  // Notes where the pairing address leads at the moment of each move, so `printed` lists the hosts
  // in order.
  onMove.mockImplementation(() => printed.push(pairingUrl().hostname))
  return { tell, printed, review, port, leadsHere: keptNotices.leadsHere }
}

const HOME = { wlan0: '192.168.1.5' }
const MOVED = { wlan0: '192.168.1.6' }

test.each<[string, Networks[], string[]]>([
  ['a network that drops for a minute', [HOME, {}, HOME], []],
  ['one that leaves a container alone', [HOME, { docker0: '172.17.0.1' }, HOME], []],
  ['a better network beside it', [{ wlan0: '10.0.0.5' }, { wlan0: '10.0.0.5', eth0: '192.168.1.7' }], []],
  ['a network that comes after the start', [{}, { docker0: '172.17.0.1' }, HOME], ['192.168.1.5']],
])('%s asks phones elsewhere only when they must go there', async (_, [first = {}, ...later], expected) => {
  const { printed, review } = await openOn(first)
  for (const networks of [...later, MOVED]) {
    plugIn(networks)
    await review()
  }
  expect(printed).toEqual([...expected, '192.168.1.6'])
})

test('the terminal says once that the address of --host is gone', async () => {
  const { tell, review } = await openOn(HOME, HOME.wlan0)
  // Nothing has changed yet, so this review must stay silent; of the two after the move, only one
  // may speak.
  await review()
  plugIn(MOVED)
  await review()
  await review()
  expect(tell.mock.calls).toEqual([[expect.stringContaining('192.168.1.5 is no longer')]])
})

test('a phone finds this computer at each of its names and addresses, while they are its own', async () => {
  const local = { lo: '127.0.0.1' }
  const { port, leadsHere, review } = await openOn({ ...local, eth0: '192.168.1.5', wlan0: '192.168.1.7' })
  const always = ['127.0.0.1', 'localhost', ...machineNames()]
  const hosts = [...always, 'other.local', '192.168.1.5', '192.168.1.6', '192.168.1.7']
  const reached = () => hosts.filter((host) => leadsHere(`https://${host}:${port}`))
  expect(reached()).toEqual([...always, '192.168.1.5', '192.168.1.7'])
  // The name alone is not enough: the port must match, too.
  expect(leadsHere(`https://localhost:${port + 1}`)).toBe(false)
  plugIn({ ...local, ...MOVED })
  await review()
  // Both earlier network addresses drop out and the new one counts, while loopback and the names
  // stay.
  expect(reached()).toEqual([...always, '192.168.1.6'])
})
