import { once } from 'node:events'
import type { IncomingMessage, RequestListener, ServerResponse } from 'node:http'
import { expect, test, vi } from 'vitest'
import { bridgeWith, channelTo, serve } from './kit'

// These names stand for what a resolver may answer; no test asks a real one.
vi.mock('node:dns/promises', () => ({
  lookup: async (name: string) => ({
    address: { 'camera.lan': '127.0.0.1', 'escape.lan': '0.0.0.0' }[name] ?? name,
  }),
}))

/** A page that watches a camera; HOST and PORT in the address are the camera's. */
async function watch(address: string, answer: RequestListener) {
  const asked: IncomingMessage[] = []
  const { host } = await serve((request, response) => {
    asked.push(request)
    answer(request, response)
  })
  const bridge = await bridgeWith()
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
  const other = await serve(({ url, headers }, response) =>
    response.end(`other ${url} ${headers.authorization}`),
  )
  const { host, path, get } = await watch('http://u:p@HOST/live', ({ url, headers }, response) => {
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
    else if (url !== '/hls/1/index') response.end(`${url} ${headers.authorization}`)
    else if (headers.range) response.writeHead(206, { 'content-type': 'audio/mpegURL' }).end('#E')
    else response.writeHead(200, { 'content-type': 'audio/mpegURL' }).end(playlist)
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
    'other /third.ts undefined',
  ])
  expect(playlist).toMatch(/",IV=0x1\r\n[^]*\.ts\r\nhttps:\/\/films\.example\/fourth\.ts$/)
  expect(await (await get(`${paths[0]}?_HLS_msn=7`)).text()).toContain('/hls/key?id=1&_HLS_msn=7')
  // Players take a live playlist whose addresses change for a broken one.
  expect(await (await get()).text()).toBe(playlist)
})

test.each(['text/html', 'image/svg+xml', 'video/x+xml', 'text/javascript', 'video/mp4, text/html'])(
  'what a camera sends as %s cannot run',
  async (type) => {
    const { get } = await watch('http://HOST/a.html', (_, response) =>
      response.writeHead(200, { 'content-type': type }).end('<script>steal()</script>'),
    )
    expect(Object.fromEntries((await get()).headers)).toMatchObject({
      'content-type': 'application/octet-stream',
      'x-content-type-options': 'nosniff',
      'content-security-policy': expect.stringMatching(/^sandbox;/),
    })
  },
)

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
test.each(['0.0.0.0:PORT', 'escape.lan:PORT', '127.0.0.1:BRIDGE'])(
  'neither a redirect nor a playlist leads to %s',
  async (place) => {
    const { asked, host, bridge, path, get } = await watch('http://HOST/list.m3u8', (_, response) => {
      const ports = place.replace('PORT', host.split(':')[1]!).replace('BRIDGE', new URL(bridge.url).port)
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
  const { asked, channel, path, get } = await watch('http://HOST/live.mp4', (_, response) => pour(response))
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
