/*
 * Checks that the simulated gateways act like separate machines on a local network, each serving
 * its home at its own loopback address and answering the search broadcast. The search uses fixed
 * UDP ports, so those tests take a lock before they start a simulator. The last one takes away all
 * loopback addresses but one and searches through the bridge's own UDP code instead of a plain
 * socket.
 */
import { createSocket, Socket } from 'node:dgram'
import { once } from 'node:events'
import { Server } from 'node:net'
import { expect, onTestFinished, test, vi } from 'vitest'
import { udp } from '../../../bridge/facilities/udp'
import { createLines } from '../../../bridge/lines'
import { createNotices } from '../../../bridge/notices'
import { lockSearch } from '../../kit/searchLock'
import { client, commandFor, listenTo, simulator } from './client'

// Elsewhere loopback has one address only, and so room for one gateway.
const onLinux = test.runIf(process.platform === 'linux')

onLinux('each gateway serves its own home, beside those of another simulator', async () => {
  const [{ gateways, control }, other] = await Promise.all([simulator(), simulator()])
  // Two simulators started together must not claim the same address: two gateways each make four.
  expect(new Set([...gateways, ...other.gateways].map(({ address }) => address)).size).toBe(4)

  const { address, gwid } = gateways.find(({ kind }) => kind === 'knx')!
  // The token is signed in for the wifi home, yet the knx gateway accepts it and serves its own
  // home.
  const { token } = control.signIn('admin', 'wifi')
  const socketUrl = `ws://${address}:8182/cloud/dws?home=`
  // Both are refused at the handshake, first for a home this gateway does not have, then for an
  // account without access to the right one.
  await expect(listenTo(`${socketUrl}other`, token)).rejects.toThrow('401')
  await expect(listenTo(socketUrl + gwid, control.signIn('member').token)).rejects.toThrow('401')

  const frames = await listenTo(socketUrl + gwid, token)
  await client(`http://${address}:8180`, token).ask(
    'controlDevice',
    commandFor(control.device('公寓餐灯'), '开关', '1'),
  )
  await expect
    .poll(() => frames)
    .toMatchObject([{ action: 'login2', payload: { gwtype: 1 } }, { action: 'push_knx_value' }])
  expect(control.requests('controlDevice')).toMatchObject([{ server: 'gateway' }])
  // The other simulator has a lamp of the same name, which must stay off.
  expect(other.control.value('公寓餐灯', '开关')).toBe('0')
})

onLinux('both gateways answer the search from their own addresses', { timeout: 120_000 }, async () => {
  const unlock = await lockSearch()
  // Vitest runs these hooks in reverse order, so the socket and the simulator close before the
  // lock is given up.
  onTestFinished(async () => void (await unlock()))
  const { gateways } = await simulator({ search: true })

  const answers: unknown[] = []
  const phone = createSocket('udp4').on('message', (text, { address }) =>
    answers.push({ address, ...JSON.parse(String(text)) }),
  )
  onTestFinished(() => void phone.close())
  // The search is answered at port 9683. Binding must be complete before `setBroadcast`, which
  // fails on an unbound socket.
  await once(phone.bind(9683, '127.0.0.9'), 'listening')
  phone.setBroadcast(true)
  phone.send('get_gateway_id', 9682, '255.255.255.255')

  const expected = gateways.map(({ address, gwid, kind }) =>
    expect.objectContaining({ address, gwid, datatype: kind === 'knx' ? 'knx' : 'zigbee' }),
  )
  // With no gateways the expected list would be empty, and the poll below would pass without an
  // answer.
  expect(expected).toHaveLength(2)
  await expect.poll(() => answers).toEqual(expect.arrayContaining(expected))
})

/** Plays a machine whose loopback has one address and carries no broadcast. */
function narrowLoopback() {
  // Kept before the spies replace them, so that calls let through reach the real methods and not
  // the spies again.
  const { listen } = Server.prototype
  const { send } = Socket.prototype
  onTestFinished(() => void vi.restoreAllMocks())
  // Reads the host from the second argument, as in `listen(port, host)`. The failure comes as an
  // event on a later turn, like a real one, so the caller has time to attach its handler.
  vi.spyOn(Server.prototype, 'listen').mockImplementation(function (this: Server, ...given: unknown[]) {
    if (given[1] === '127.0.0.1') return Reflect.apply(listen, this, given)
    setImmediate(() => this.emit('error', new Error('EADDRNOTAVAIL')))
    return this
  })
  // Expects the form `send(text, port, address, callback)`. A broadcast without a callback would
  // throw here, since `setImmediate` needs a function.
  vi.spyOn(Socket.prototype, 'send').mockImplementation(function (this: Socket, ...given: unknown[]) {
    if (given[2] !== '255.255.255.255') Reflect.apply(send, this, given)
    else setImmediate(given[3] as (error: Error) => void, new Error('ENETUNREACH'))
  })
}

// Elsewhere the simulator of any other test may hold the gateway's ports at 127.0.0.1.
onLinux('with one loopback address, one gateway is found and serves', { timeout: 120_000 }, async () => {
  const unlock = await lockSearch()
  onTestFinished(async () => void (await unlock()))
  // Must come before the simulator starts, because that is when the gateways take their addresses.
  narrowLoopback()
  const { gateways, settings, control } = await simulator({ search: true })
  expect(gateways).toMatchObject([{ kind: 'wifi', address: '127.0.0.1' }])
  const { address, gwid } = gateways[0]!

  const heard: object[] = []
  const ending = new AbortController()
  onTestFinished(() => ending.abort())
  const lines = createLines()
  const tell = udp({
    settings,
    entrance: { address: '127.0.0.1', family: 'IPv4', port: 0 },
    lines,
    notices: createNotices(settings, lines),
    ended: ending.signal,
    send: (message) => heard.push(message as object),
    sendBytes: async () => {},
    close: () => ending.abort(),
  })
  await tell({ type: 'bind', port: 9683 })
  // The socket has to be bound before the search goes out, or the answer would find nobody
  // listening.
  await expect.poll(() => heard).toEqual([{ status: '0' }])
  // The broadcast itself fails with ENETUNREACH on this narrowed machine, yet the gateway's answer
  // must still arrive.
  await tell({ type: 'send', text: 'get_gateway_id', address: '255.255.255.255', port: 9682 })
  await expect
    .poll(() => heard)
    .toContainEqual(expect.objectContaining({ address, text: expect.stringContaining(gwid) }))

  const { token } = control.signIn('admin', 'wifi')
  const frames = await listenTo(`ws://${address}:8182/cloud/dws?home=${gwid}`, token)
  await client(`http://${address}:8180`, token).ask('getDeviceList', {})
  await expect.poll(() => frames).toMatchObject([{ action: 'login2' }])
})
