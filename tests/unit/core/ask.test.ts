/*
 * Follows a cloud request from cloudApi through ask to its outcome. startCore catches the
 * requests, and each test answers or fails them by hand before it looks at the result, the toast
 * and the loading mask. Code 200 yields the content; a refusal or a missing answer yields
 * undefined, with a toast unless the caller has turned it off or the session has changed
 * meanwhile.
 */
import { expect, test } from 'vitest'
import { settings } from '@/settings'
import type { AskOptions } from '@/utils/ask'
import { startCore, type Core } from './startCore'

/**
 * A symbol cannot be confused with a reply that a case wants to send, whatever that reply is.
 */
const NO_ANSWER = Symbol('no answer')
/**
 * False drops the toast. For a refusal a string is possible too, and it replaces the server's
 * words.
 */
const quietly = { refused: false, unanswered: false } as const

test('a request is a POST of its fields with the token of the moment', async () => {
  const core = await startCore({})
  void core.cloudApi.addRoom({ room_name: '50%' })
  // The token is read when a request is made, so the first one leaves with an empty token and the
  // second with this one. The room name must arrive as "50%", without any escaping.
  core.storage.set('request-token', 'new')
  void core.cloudApi.getFloorList({})
  const post = (path: string, token: string, data: object) => [
    settings.cloudUrl + path,
    'POST',
    { token },
    data,
  ]
  expect(core.fakes.requests.map(({ url, method, headers, data }) => [url, method, headers, data])).toEqual([
    post('/room/addroom', '', { room_name: '50%' }),
    post('/room/floorList', 'new', {}),
  ])
})

// Code -1 shows its message even when both toasts are turned off. An HTML page does not have the
// shape of a reply and counts as no answer.
test.each<[string, reply: unknown, AskOptions, result: unknown, toast: string | undefined]>([
  ['content', { code: 200, msg: '成功', content: { a: 1 } }, {}, { a: 1 }, undefined],
  ['success without content', { code: 200, content: null }, {}, {}, undefined],
  ['a refusal', { code: 500, msg: '无权限', content: { a: 1 } }, {}, undefined, '无权限'],
  ['a refusal without a reason', { code: 500 }, {}, undefined, '请求失败'],
  [
    "a refusal in the caller's words",
    { code: 500, msg: 'x' },
    { refused: '切换失败' },
    undefined,
    '切换失败',
  ],
  ['a quiet refusal', { code: 500, msg: 'x' }, quietly, undefined, undefined],
  ['code -1, which is never quiet', { code: -1, msg: '请登录' }, quietly, undefined, '请登录'],
  ['no answer', NO_ANSWER, {}, undefined, '请求超时！'],
  ['no answer, quietly', NO_ANSWER, quietly, undefined, undefined],
  ['an answer that is no reply', '<html>', {}, undefined, '请求超时！'],
])('%s', async (_name, reply, options, result, toast) => {
  const core = await startCore()
  const asked = core.ask(core.cloudApi.getFloorList, {}, { loading: '加载中', ...options })
  // The mask has to be up as soon as ask is called, before any answer, and gone after every
  // outcome in the table.
  expect(core.maskTexts()).toEqual(['加载中'])
  await (reply === NO_ANSWER ? core.request().fail() : core.request().reply(reply))
  expect([await asked, core.toastText(), core.maskTexts()]).toEqual([result, toast, []])
})

test.each<[string, (core: Core) => unknown]>([
  [
    'a switch to the gateway and back',
    ({ session }) => {
      session.goOffline({ id: 'G1', type: 'wifi', address: '10.0.0.2' })
      session.goOnline(0)
    },
  ],
  ['signing out', ({ session }) => session.end('logout')],
])('%s silences what was asked before', async (_, leave) => {
  const core = await startCore()
  // Three requests stay open across the change and then end in three ways: no answer, a refusal
  // and code -1. Even the last must stay silent now, although quiet options alone would not
  // silence it.
  const asked = [1, 2, 3].map(() => core.ask(core.cloudApi.getFloorList, {}))
  await leave(core)
  await core.request(0).fail()
  await core.request(1).reply({ code: 500, msg: '无权限' })
  await core.request(2).reply({ code: -1, msg: '登录已过期' })
  expect([await Promise.all(asked), core.toastText()]).toEqual([[undefined, undefined, undefined], undefined])

  // The silence belongs to the earlier requests; one made after the change reports its failure
  // again.
  void core.ask(core.cloudApi.getFloorList, {})
  await core.request().fail()
  expect(core.toastText()).toBe('请求超时！')
})

// Entries that are not objects are dropped singly, and content without a list gives an empty
// array, so a caller can loop over the result unchecked.
test.each([
  [{ list: [{ floor_id: 1 }, null, 'x'] }, [{ floor_id: 1 }]],
  [{ list: 'x' }, []],
  [undefined, []],
])('the content %j lists %j', async (content, expected) => {
  const core = await startCore()
  const asked = core.askList(core.cloudApi.getFloorList, {})
  await core.request().reply({ code: 200, content })
  expect(await asked).toEqual(expected)
})

test('a scanned code can name a join path and no other', async () => {
  const { cloudApi, fakes } = await startCore()
  const data = { home_id: 'H2' }
  // A good prefix is not enough, as the path that climbs back out shows. Text that begins with @
  // could turn the host before it into user information and lead to another host.
  for (const url of ['/user/logOff', '/userhome/join/../moveHome', '@elsewhere.example/', '']) {
    await expect(cloudApi.qrcodeAPI({ url, data })).rejects.toThrow()
  }
  void cloudApi.qrcodeAPI({ url: '/userhome/join', data })
  // Matching an array also compares its length, so this proves that the refused paths sent
  // nothing.
  expect(fakes.requests).toMatchObject([{ url: `${settings.cloudUrl}/userhome/join`, data }])
})
