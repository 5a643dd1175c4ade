import { rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { hostOption, openForPhones } from '../../../scripts/phones'
import { householdWith, scratchFolder, SENTENCE } from './householdKit'

test.each([
  [[], undefined],
  [['--host'], ''],
  [['--host', '192.168.1.5'], '192.168.1.5'],
  [['--host=[fd00::5]'], 'fd00::5'],
])('the arguments %j ask for the address %j', (args, address) => expect(hostOption(args)).toBe(address))

test.each([[['--hots']], [['192.168.1.5']], [['--host', '--help']], [['--host', '192.168.1.5', '8160']]])(
  'the arguments %j are refused with the right ones',
  (args) => expect(() => hostOption(args)).toThrow('npm start -- --host'),
)

test.each(['https://192.168.1.5:8160', '192.168.1.5:8160'])(
  '--host says that %s is more than an address',
  (given) => expect(openForPhones('', given)).rejects.toThrow('an address alone'),
)

test('the printed address is exchanged for a cookie, which opens the page and its channels', async () => {
  const { visit, opensChannel, pair, path, origin } = await householdWith()
  const secret = path.split('=')[1]!
  const { status, headers, body } = await visit(path, {
    'sec-fetch-site': 'cross-site',
    'sec-fetch-dest': 'document',
  })
  expect([status, headers.location]).toEqual([303, '/'])
  expect(headers['set-cookie']?.[0]?.split('; ')).toEqual(
    expect.arrayContaining(['HttpOnly', 'Secure', 'Max-Age=34560000']),
  )

  const cookie = `other=1; ${await pair()}`
  const page = await visit('/', { cookie })
  expect(page.body).toContain('appSettings')
  expect(JSON.stringify([headers, body, page])).not.toContain(secret)
  expect(await opensChannel({ cookie, origin })).toBe(true)
})

test('a stranger gets one sentence, whatever is asked for and claimed', async () => {
  const { visit, opensChannel, pair, path, origin } = await householdWith()
  const cookie = await pair()
  const claims: Record<string, string>[] = [
    { origin },
    { host: 'localhost', origin: 'http://localhost' },
    { host: '127.0.0.1', origin: 'https://127.0.0.1', 'x-forwarded-for': '127.0.0.1' },
    { origin, cookie: cookie.slice(0, -1) },
    { origin, cookie: cookie.replace(/=.*/, '=') },
  ]
  const paths = ['/', '/index.html', '/manifest.webmanifest', '/static/appIcons/square-180.png', '/nothing']
  const tricks = [
    '/bridge/camera/x',
    '/?pair=',
    path.slice(0, -1),
    '//',
    '/static/appIcons/square-180.png?key=',
  ]
  for (const claim of claims) {
    for (const asked of [...paths, ...tricks]) {
      const { status, headers, body } = await visit(asked, claim)
      expect([asked, status, headers['set-cookie'], body]).toEqual([asked, 403, undefined, SENTENCE])
    }
    expect(await opensChannel(claim)).toBe(false)
  }
})

test('a foreign page is refused, although its requests carry the cookie', async () => {
  const { visit, opensChannel, pair, origin } = await householdWith()
  const cookie = await pair()
  const foreign: Record<string, string>[] = [
    { origin: 'https://evil.example' },
    { origin: 'https://127.0.0.1:1' },
    { origin: 'null' },
    { origin: origin.replace('https', 'http') },
    { 'sec-fetch-site': 'same-site', 'sec-fetch-dest': 'script' },
    { 'sec-fetch-site': 'cross-site', 'sec-fetch-dest': 'iframe' },
  ]
  for (const claim of foreign) {
    expect([claim, (await visit('/', { cookie, ...claim })).body]).toEqual([claim, SENTENCE])
    expect(await opensChannel({ cookie, ...claim })).toBe(false)
  }
  const rebound = { cookie, host: 'evil.example', origin: 'https://evil.example' }
  expect((await visit('/', rebound)).body).toBe(SENTENCE)
})

const iconStart = async ({ visit }: Awaited<ReturnType<typeof householdWith>>, cookie: string) =>
  JSON.parse((await visit('/manifest.webmanifest', { cookie, 'user-agent': 'iPhone' })).body).start_url

test('phones and icons stay paired over a restart, which ends the printed code', async () => {
  const first = await householdWith()
  const { folder, path } = first
  const cookie = await first.pair()
  const start = await iconStart(first, cookie)

  const second = await householdWith({ folder })
  expect((await second.visit('/', { cookie })).status).toBe(200)
  expect((await second.visit(path)).body).toBe(SENTENCE)
  expect(await second.pair(start)).toBe(cookie)
  expect(await second.pair()).toBe(cookie)
})

test('whoever deletes the secret locks all phones out', async () => {
  const first = await householdWith()
  const { folder } = first
  const cookie = await first.pair()
  const start = await iconStart(first, cookie)

  rmSync(join(folder, 'pairing-secret'))
  const locked = await householdWith({ folder })
  expect((await locked.visit('/', { cookie })).body).toBe(SENTENCE)
  for (const path of [first.path, start]) expect((await locked.visit(path)).body).toBe(SENTENCE)
  expect(locked.authority?.fingerprint256).toBe(first.authority?.fingerprint256)
})

test('a secret that phones were paired with long ago still admits them and their icons', async () => {
  const folder = scratchFolder()
  const secret = 'AbCdEfGhIjKlMnOpQrStUvWxYz012345'
  writeFileSync(join(folder, 'pairing-secret'), `${secret}\n`)
  const { visit, pair } = await householdWith({ folder })
  const cookie = '__Host-household=UwjZimvIt4syVFT05C8DeBcns66ZSRSSzKqcARSFuhc'
  expect((await visit('/', { cookie })).status).toBe(200)
  expect(await pair(`/?pair=${secret}`)).toBe(cookie)
  expect(
    (await visit('/static/appIcons/square-180.png?key=5zC79sUonvsfUnN1n2u3BdK3ZesfDSyHR9gVVR_d3EQ')).status,
  ).toBe(200)
})

test("an iPhone's icon pairs itself by its start address, which no script and no other system is told", async () => {
  const { visit, pair } = await householdWith()
  const cookie = await pair()
  const startFor = async (headers: Record<string, string>) =>
    JSON.parse((await visit('/manifest.webmanifest', { cookie, ...headers })).body).start_url

  // An iPad calls itself a Macintosh, and an Android tablet a Linux computer.
  for (const system of ['iPhone', 'Macintosh']) {
    const ownCookie = await pair(await startFor({ 'user-agent': system, 'sec-fetch-dest': 'manifest' }))
    expect((await visit('/', { cookie: ownCookie })).status).toBe(200)
    expect(await startFor({ 'user-agent': system, 'sec-fetch-dest': 'empty' })).toBe('/')
  }
  for (const system of ['Linux; Android 14', 'X11; Linux x86_64']) {
    expect(await startFor({ 'user-agent': system, 'sec-fetch-dest': 'manifest' })).toBe('/')
  }
})

test('the icon is fetched without a cookie, by a key that opens nothing else', async () => {
  const { visit, pair } = await householdWith()
  const { body } = await visit('/', { cookie: await pair() })
  const [, icon = '', key] = /"apple-touch-icon" href="(.*?\?key=(.*?))"/.exec(body) ?? []
  expect((await visit(icon)).status).toBe(200)
  for (const path of ['/?key=', '/?pair=', '/static/appIcons/../../index.html?key=', `/?${icon}&key=`]) {
    expect((await visit(path + key)).body).toBe(SENTENCE)
  }
})
