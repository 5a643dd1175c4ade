import { X509Certificate } from 'node:crypto'
import { once } from 'node:events'
import { copyFileSync, mkdirSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { isIP, type AddressInfo } from 'node:net'
import { networkInterfaces } from 'node:os'
import { join } from 'node:path'
import { connect, createServer } from 'node:tls'
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { keptCertificates } from '../../../bridge/household/certificates'
import { DAY, issueAuthority, issueForHosts } from '../../../bridge/household/issuing'
import { homeAddresses, homeNetworks } from '../../../bridge/household/names'
import { householdWith, scratchFolder, SENTENCE } from './householdKit'

afterEach(() => void vi.useRealTimers())

/** The certificate that a port shows, and what OpenSSL holds against it. */
async function examine(port: number | string, ca: string, ecdhCurve = 'X25519') {
  const socket = connect({
    host: '127.0.0.1',
    port: Number(port),
    ca,
    ecdhCurve,
    rejectUnauthorized: false,
    checkServerIdentity: () => undefined,
  })
  await once(socket, 'secureConnect')
  const found = { isTrusted: socket.authorized, certificate: socket.getPeerX509Certificate()! }
  socket.destroy()
  return found
}

test.each([
  ['192.168.1.5', true],
  ['10.1.2.3', true],
  ['172.31.0.1', true],
  ['127.0.0.1', true],
  ['fd00::5', true],
  ['study.local', true],
  ['study.home.arpa', true],
  ['172.32.0.1', false],
  ['8.8.8.8', false],
  ['2001:db8::1', false],
  ['bank.example', false],
  ['local.example', false],
  ['notlocal', false],
])('a certificate for %s, made with the kept key, is trusted: %s', async (host, isTrusted) => {
  const { authority, issuer } = await issueAuthority('test')
  const server = createServer(await issueForHosts([isIP(host) ? 'a.local' : '10.0.0.1', host], issuer))
  await once(server.listen(0, '127.0.0.1'), 'listening')
  onTestFinished(() => void server.close())
  expect(await examine((server.address() as AddressInfo).port, authority)).toMatchObject({ isTrusted })
})

test('the first start keeps its files from others, offers the authority, and shows what iOS demands', async () => {
  const { folder, visit, authority, origin } = await householdWith()
  if (process.platform !== 'win32') {
    const paths = [folder, ...readdirSync(folder).map((name) => join(folder, name))]
    expect(paths.filter((path) => statSync(path).mode & 0o077)).toEqual([])
  }
  const { body } = await visit('/authority.crt')
  expect(body).not.toContain('PRIVATE')
  expect(new X509Certificate(body).fingerprint256).toBe(authority?.fingerprint256)

  const { certificate } = await examine(new URL(origin).port, body)
  expect(certificate.subjectAltName).toContain('IP Address:127.0.0.1')
  expect(certificate.keyUsage).toEqual(['1.3.6.1.5.5.7.3.1'])
  expect(Date.parse(certificate.validTo) - Date.parse(certificate.validFrom)).toBeLessThan(398 * DAY)
  const ECDSA_WITH_SHA256 = '06082a8648ce3d040302'
  expect(certificate.raw.toString('hex')).toContain(ECDSA_WITH_SHA256)
})

test('the certificate is kept, and renewed under the same authority for a new address', async () => {
  const folder = scratchFolder()
  async function startAt(address: string) {
    const { authority, identityFor } = await keptCertificates(folder, vi.fn())
    return { authority: String(authority), cert: (await identityFor([address])).pair.cert }
  }
  const first = await startAt('192.168.1.5')
  expect(await startAt('192.168.1.5')).toEqual(first)
  const moved = await startAt('192.168.1.6')
  expect(moved.authority).toBe(first.authority)
  expect(new X509Certificate(moved.cert).subjectAltName).toBe('IP Address:192.168.1.6')
  await expect(startAt('8.8.8.8')).rejects.toThrow('needs TLS_CERT and TLS_KEY')
})

test('a running bridge renews its certificate before the end', async () => {
  vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval'], now: Date.now() - 340 * DAY })
  const { origin, authority } = await householdWith()
  const daysLeft = async () => {
    const { isTrusted, certificate } = await examine(new URL(origin).port, String(authority))
    return isTrusted && Math.round((Date.parse(certificate.validTo) - vi.getRealSystemTime()) / DAY)
  }
  expect(await daysLeft()).toBe(25)
  vi.setSystemTime(vi.getRealSystemTime())
  vi.advanceTimersByTime(60_000)
  await expect.poll(daysLeft, { timeout: 10_000 }).toBe(365)
  // A stranger's many handshakes on it would keep this computer busy.
  await expect(examine(new URL(origin).port, '', 'P-384')).rejects.toThrow('handshake')
})

test('phones are sent to the Wi-Fi, not to a container or the internet', () => {
  const named = { lo: '127.0.0.1', docker0: '172.17.0.1', eth0: '203.0.113.7', wlan0: '10.0.0.5' }
  const interfaces = Object.fromEntries(Object.entries(named).map(([name, address]) => [name, [{ address }]]))
  expect(homeAddresses(interfaces as ReturnType<typeof networkInterfaces>)).toEqual([
    '10.0.0.5',
    '172.17.0.1',
  ])
})

test('cameras are where phones come from: on the Wi-Fi, or on the one network that is served', () => {
  const entry = (cidr: string, mac = '02:00:00:00:00:01') => [
    { address: cidr.split('/')[0], cidr, mac, internal: cidr.startsWith('127.') },
  ]
  const interfaces: unknown = {
    lo: entry('127.0.0.1/8'),
    docker0: entry('172.17.0.1/16'),
    corporate: entry('10.9.0.2/24', '00:00:00:00:00:00'),
    wlan0: [...entry('192.168.1.5/24'), ...entry('fd00::5/64')],
    eth0: entry('192.168.2.5/24'),
    eth1: entry('203.0.113.7/24'),
  }
  const cameras = ['192.168.1.77', '192.168.2.77', '192.168.3.77', '10.9.0.77', '172.17.0.77', '127.0.0.77']
  const near = (address: string) =>
    cameras.filter((camera) =>
      homeNetworks(address, interfaces as ReturnType<typeof networkInterfaces>).check(camera),
    )
  expect(['0.0.0.0', '127.0.0.1', '192.168.2.5', '10.9.0.2', 'fd00::5', '203.0.113.7'].map(near)).toEqual([
    ['192.168.1.77', '192.168.2.77'],
    ['192.168.1.77', '192.168.2.77'],
    ['192.168.2.77'],
    ['10.9.0.77'],
    ['192.168.1.77'],
    [],
  ])
})

test.each<[string, string, (file: string) => void]>([
  ['issuer.key', 'is missing', (file) => rmSync(file)],
  ['issuer.key', 'is not the key of', (file) => copyFileSync(join(file, '../machine.key'), file)],
  ['authority.crt', 'holds no certificate', (file) => writeFileSync(file, 'x')],
  ['pairing-secret', 'holds no secret', (file) => writeFileSync(file, '')],
])('a start says that the kept %s %s', async (name, complaint, spoil) => {
  const { folder } = await householdWith()
  spoil(join(folder, name))
  await expect(householdWith({ folder })).rejects.toThrow(`${join(folder, name)} ${complaint}`)
})

test.each([-2, 25 * 365])('a clock that is wrong by %d days costs no phone its pairing', async (days) => {
  const { folder } = await householdWith()
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + days * DAY })
  const { message } = await householdWith({ folder }).then(Object, (error: Error) => error)
  expect(message).toContain('clock may be wrong')
  expect(message).not.toContain('delete')
})

async function ownFiles() {
  const folder = scratchFolder()
  const { authority, issuer } = await issueAuthority('own')
  const { cert, key } = await issueForHosts(['study.home.arpa', 'door.home.arpa'], issuer)
  const own = { cert: join(folder, 'own.crt'), key: join(folder, 'own.key') }
  writeFileSync(own.cert, cert)
  writeFileSync(own.key, key)
  return { own, authority, otherKey: issuer.key }
}

test("with the user's own certificate the bridge answers to its names alone, and makes no authority", async () => {
  const { own, authority } = await ownFiles()
  const { origin, visit, pair, folder } = await householdWith({ own }, authority)
  expect(origin).toMatch(/^https:\/\/study\.home\.arpa:/)
  const cookie = await pair()
  expect((await visit('/', { cookie, host: 'door.home.arpa' })).status).toBe(200)
  expect((await visit('/', { cookie, host: '127.0.0.1' })).body).toBe(SENTENCE)
  expect(readdirSync(folder)).toEqual(['pairing-secret'])
})

test.each<['cert' | 'key', string, (file: string, otherKey: string) => void]>([
  ['cert', 'is missing', (file) => rmSync(file)],
  ['key', "can't be read", (file) => [rmSync(file), mkdirSync(file)]],
  ['key', 'holds no private key', (file) => writeFileSync(file, 'x')],
  ['key', 'is not the key of', (file, otherKey) => writeFileSync(file, otherKey)],
  ['cert', 'is no good for TLS', (file) => writeFileSync(file, String(readFileSync(file)).slice(0, -200))],
  ['cert', 'is valid only from', () => vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 400 * DAY })],
])("a start says that the user's own %s %s", async (which, complaint, spoil) => {
  const { own, otherKey } = await ownFiles()
  spoil(own[which], otherKey)
  await expect(householdWith({ own })).rejects.toThrow(`${own[which]} ${complaint}`)
})
