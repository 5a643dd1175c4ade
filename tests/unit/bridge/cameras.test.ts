import { createHash } from 'node:crypto'
import { once } from 'node:events'
import type { IncomingMessage, RequestListener, ServerResponse } from 'node:http'
import { expect, test, vi } from 'vitest'
import type { Settings } from '@/settings'
import { bridgeWith, channelTo, serve } from './kit'

// These names stand for what a resolver may answer; no test asks a real one.
vi.mock('node:dns/promises', () => ({
  lookup: async (name: string) => ({
    address: { 'camera.lan': '127.0.0.1', 'escape.lan': '0.0.0.0' }[name] ?? name,
  }),
}))

// So is this machine's place in its networks.
vi.mock('node:os', async (original) => ({
  ...(await original<typeof import('node:os')>()),
  networkInterfaces: () => ({
    wlan0: [{ address: '192.168.1.5', cidr: '192.168.1.5/24' }],
    docker0: [{ address: '172.17.0.1', cidr: '172.17.0.1/16' }],
    wg0: [{ address: '10.8.0.2', cidr: '10.8.0.2/24' }],
  }),
}))

/** A page that watches one of the simulator's cameras; HOST and PORT in the address are the camera's. */
async function watch(address: string, answer: RequestListener, settings: Partial<Settings> = {}) {
  const asked: IncomingMessage[] = []
  const { host } = await serve((request, response) => {
    asked.push(request)
    answer(request, response)
  })
  const bridge = await bridgeWith({ cloudUrl: `http://${host}`, ...settings })
  const channel = await channelTo(bridge, 'camera')
  channel.send({ url: address.replace('HOST', host).replace('PORT', host.split(':')[1]!) })
  const { path } = await channel.next()
  const get = (at: string = path, options?: RequestInit) => fetch(new URL(at, bridge.url), options)
  return { asked, host, bridge, channel, path, get }
}

test('a film is carried in parts, with its password and without cookies', async () => {
  const { asked, host, path, get } = await watch(
    'http://admin:p%40ss@camera.lan:PORT/a.mp4?key=hidden',
    (_, response) => {
      const headers = { 'content-type': 'video/mp4', 'content-range': 'bytes 2-4/9', 'set-cookie': 'a=b' }
      response.writeHead(206, { ...headers, 'clear-site-data': '"*"' }).end('234')
    },
  )
  expect(path).toMatch(/^\/bridge\/camera\/[\w-]+\/start\.mp4$/)

  const reply = await get(path, { headers: { range: 'bytes=2-4', cookie: 'paired=secret' } })
  expect([reply.status, await reply.text()]).toEqual([206, '234'])
  expect(
    ['content-type', 'content-range', 'set-cookie', 'clear-site-data'].map((name) => reply.headers.get(name)),
  ).toEqual(['video/mp4', 'bytes 2-4/9', null, null])
  expect(asked[0]!.url).toBe('/a.mp4?key=hidden')
  expect(asked[0]!.headers).toEqual({
    host: host.replace('127.0.0.1', 'camera.lan'),
    range: 'bytes=2-4',
    authorization: `Basic ${btoa('admin:p@ss')}`,
    'accept-encoding': 'identity',
    connection: 'close',
  })
})

test('every address of a playlist leads through the bridge, and the password stays with its camera', async () => {
  const sendFilm = ({ url, headers }: IncomingMessage, response: ServerResponse) =>
    response.writeHead(200, { 'content-type': 'video/mp2t' }).end(`${url} ${headers.authorization}`)
  const other = await serve(sendFilm)
  const answer: RequestListener = (request, response) => {
    const { url, headers } = request
    const playlist = [
      '\uFEFF#EXTM3U',
      '#EXT-X-KEY:METHOD=AES-128,URI="../key?id=1",IV=0x1',
      '#EXT-X-MAP:URI="/header.mp4"',
      '#EXT-X-MEDIA:TYPE=AUDIO,URI="sound/list"',
      '#EXTINF:4,',
      '第一.ts?t=a%20b',
      `http://${host}/second.ts`,
      `//${other.host}/third.ts`,
      'https://films.example/fourth.ts',
    ].join('\r\n')
    if (url === '/live') response.writeHead(302, { location: '/hls/1/index' }).end()
    else if (url !== '/hls/1/index') sendFilm(request, response)
    else if (headers.range) response.writeHead(206, { 'content-type': 'audio/mpegURL' }).end('#E')
    else response.writeHead(200, { 'content-type': 'audio/mpegURL' }).end(playlist)
  }
  const { host, path, get } = await watch('http://u:p@HOST/live', answer, {
    testCloudUrl: `http://${other.host}`,
  })

  // An iPhone begins with the first two bytes.
  const reply = await get(path, { headers: { range: 'bytes=0-1' } })
  expect(reply.headers.get('content-type')).toBe('application/vnd.apple.mpegurl')
  const playlist = await reply.text()
  const paths = playlist.match(/\/bridge\/[^"\s]+/g) ?? []
  const login = `Basic ${btoa('u:p')}`
  expect(await Promise.all(paths.map(async (each) => (await get(each)).text()))).toEqual([
    `/hls/key?id=1 ${login}`,
    `/header.mp4 ${login}`,
    `/hls/1/sound/list ${login}`,
    `/hls/1/%E7%AC%AC%E4%B8%80.ts?t=a%20b ${login}`,
    `/second.ts ${login}`,
    '/third.ts undefined',
  ])
  expect(playlist).toMatch(/",IV=0x1\r\n[^]*\.ts\r\nhttps:\/\/films\.example\/fourth\.ts$/)
  expect(await (await get(`${paths[0]}?_HLS_msn=7`)).text()).toContain('/hls/key?id=1&_HLS_msn=7')
  // Players take a live playlist whose addresses change for a broken one.
  expect(await (await get()).text()).toBe(playlist)
})

const packet = `G${'\xff'.repeat(187)}`
const noise = Buffer.concat(
  Array.from({ length: 99 }, (_, index) => createHash('md5').update(`${index}`).digest()),
)

test.each<[string, string, string | Buffer]>([
  ['a transport stream', 'text/vnd.trolltech.linguist', Buffer.from(packet + packet, 'latin1')],
  ['a header of MP4', '', '\0\0\0\x1cftypiso5'],
  ['a fragment of MP4', 'application/octet-stream', '\0\0\0\x18styp'],
  ['a key', 'application/pgp-keys', noise.subarray(0, 16)],
  ['an encrypted part', 'binary/octet-stream', noise],
])('%s that comes as "%s" is carried, but cannot run', async (_, type, body) => {
  const content = Buffer.from(body)
  const { get } = await watch('http://HOST/a', ({ headers }, response) => {
    if (type) response.setHeader('content-type', type)
    const [, first, last] = /(\d+)-(\d+)/.exec(headers.range ?? '') ?? []
    if (first) response.writeHead(206).end(content.subarray(Number(first), Number(last) + 1))
    else response.end(content)
  })
  const reply = await get()
  expect(Buffer.from(await reply.arrayBuffer())).toEqual(content)
  expect(Object.fromEntries(reply.headers)).toMatchObject({
    'content-type': 'application/octet-stream',
    'x-content-type-options': 'nosniff',
    'content-security-policy': expect.stringMatching(/^sandbox;/),
  })
  const piece = await get(undefined, { headers: { range: 'bytes=5-6' } })
  expect(Buffer.from(await piece.arrayBuffer())).toEqual(content.subarray(5, 7))
})

const page = '<script>steal()</script>'
test.each<[string, string | Buffer]>([
  ['text/html', page],
  ['image/svg+xml', page],
  ['video/x+xml', page],
  ['video/mp4, text/html', page],
  ['application/json', '{"token":"abc"}\n'],
  ['application/octet-stream', `PASSWORD=${'secret '.repeat(300)}`],
  ['', Buffer.concat([Buffer.from('PK\x03\x04'), noise])],
  ['application/zip', noise],
])('what comes as "%s" and is no film is refused, whole or in pieces', async (type, body) => {
  const { get } = await watch('http://HOST/a', ({ headers }, response) => {
    if (type) response.setHeader('content-type', type)
    const first = Number(/\d+/.exec(headers.range ?? '')?.[0] ?? 0)
    response.writeHead(headers.range ? 206 : 200).end(Buffer.from(body).subarray(first))
  })
  for (const headers of [{}, { range: `bytes=${body.length - 16}-` }] as Record<string, string>[]) {
    const reply = await get(undefined, { headers })
    expect([reply.status, await reply.text()]).toEqual([502, ''])
  }
})

test.each([
  ['http://192.168.1.9/', {}, true],
  ['http://172.17.0.2/', {}, false],
  ['http://10.8.0.1/', {}, false],
  ['http://192.168.2.9/', {}, false],
  ['http://127.0.0.1:8170/', {}, true],
  ['http://127.0.0.1:8172/', {}, false],
  ['http://127.0.0.1:8170/', { searchAddress: '0.0.0.0' }, false],
])('%s may be a camera with the settings %o: %s', async (url, settings, isCarried) => {
  const channel = await channelTo(await bridgeWith(settings), 'camera')
  channel.send({ url })
  expect('path' in (await channel.next())).toBe(isCarried)
})

test.each([
  'http://0.0.0.0:PORT/',
  'http://escape.lan:PORT/',
  'http://[::1]/',
  'https://HOST/',
  'file:///a',
  'a',
])('no camera is carried from %s', async (address) =>
  expect((await watch(address, () => {})).path).toBeUndefined(),
)

// Linux takes 0.0.0.0 for this machine, so a request that slipped through would arrive.
test.each(['0.0.0.0:PORT', 'escape.lan:PORT', '127.0.0.1:BRIDGE', '127.0.0.1:OTHER'])(
  'neither a redirect nor a playlist leads to %s',
  async (place) => {
    const other = await serve((_, response) => response.setHeader('content-type', 'video/mp4').end('film'))
    const { asked, host, bridge, path, get } = await watch('http://HOST/list.m3u8', (_, response) => {
      const ports = place
        .replace('PORT', host.split(':')[1]!)
        .replace('BRIDGE', new URL(bridge.url).port)
        .replace('OTHER', other.host.split(':')[1]!)
      const location = `http://${ports}/kit.ts`
      if (asked.length === 1) response.end(`#EXTM3U\n${location}\nmoved.ts`)
      else response.writeHead(302, { location }).end()
    })
    const [, named, moved] = (await (await get(path)).text()).split('\n')
    expect([(await get(named)).status, (await get(moved)).status]).toEqual([502, 502])
    expect(asked.map(({ url }) => url)).toEqual(['/list.m3u8', '/moved.ts'])
  },
)

function pour(response: ServerResponse) {
  while (response.write('#EXTM3U\n'.repeat(8000)));
  response.once('drain', () => pour(response))
}

test.each<[string, (response: ServerResponse) => unknown, number]>([
  ['an endless playlist', pour, 502],
  ['a playlist that swells', (response) => response.end(`#EXTM3U${'\na'.repeat(1e6)}`), 502],
  ['a page in place of a playlist', (response) => response.end('<html>'), 502],
  ['endless redirects', (response) => response.writeHead(302, { location: '?' }).end(), 502],
  [
    'a change of protocol',
    (response) => response.writeHead(101, { connection: 'upgrade', upgrade: 'a' }).end(),
    502,
  ],
  ['nonsense', (response) => response.socket?.end('RTSP/1.0 \0'), 502],
  [
    'a demand for a password',
    (response) => response.writeHead(401, { 'www-authenticate': 'Basic' }).end('a'),
    401,
  ],
])('%s fails that request', async (_, answer, status) => {
  const { get } = await watch('http://HOST/list.m3u8', (_, response) => answer(response))
  const reply = await get()
  expect([reply.status, reply.headers.get('www-authenticate'), await reply.text()]).toEqual([
    status,
    null,
    '',
  ])
})

test('a stream ends with its request or its channel, and the path with the channel', async () => {
  const { asked, channel, path, get } = await watch('http://HOST/live.mp4', (_, response) =>
    pour(response.setHeader('content-type', 'video/mp4')),
  )
  const isOpen = () => asked.map(({ socket }) => !socket.destroyed)
  const [first, second] = [await get(), await get()]
  await first.body?.cancel()
  await expect.poll(isOpen).toEqual([false, true])
  expect((await get(path.replace(/camera\/./, 'camera/_'))).status).toBe(404)

  channel.socket.close()
  await once(channel.socket, 'close')
  await expect.poll(isOpen).toEqual([false, false])
  await expect(second.text()).rejects.toThrow()
  expect((await get()).status).toBe(404)
})
