/*
 * Checks how the app opens, loses and regains its connection, and when it asks which devices are
 * online. The tests drop sockets or silence the line through the simulator's controls, then watch
 * the page, the stored equipment_online map and the requests that arrived. Starting values are
 * often the opposite of the expected ones, so a pass needs fresh data. The last test stands apart
 * and plays the launch film in the page.
 */
import { onTestFinished } from 'vitest'
import { expect, test } from '../kit'
import { brokenLink } from '../kit/brokenLink'

const PHONE_FILM = '/static/launchImg/launchVideo2.mp4'

test('the app starts with one connection, tells its client id and finds a lost server again', async ({
  start,
  control,
}) => {
  const app = await start({ entry: 'blank' })
  await expect(app.page.locator('#launch-screen')).toHaveCount(0)
  await control.waitForSocket()
  await control.waitForRequest('sendUserCID', 1)
  expect(control.sockets()).toHaveLength(1)

  control.closeSockets()
  await control.waitForSocket()
  // A frame needs an open connection to travel on, so the new socket is awaited first. Finding A1
  // in storage shows that the app listens on it.
  control.pushFrame({ action: 'push_online', payload: { onlineList: { A1: 0 } } })
  await expect.poll(() => app.stored('equipment_online')).toMatchObject({ A1: 0 })
})

test.for(['phone', 'pad'] as const)(
  '%s: who is online is asked at each start and whenever the socket returns',
  async (size, { start, control }) => {
    const { ref_num } = control.record('客厅吊灯')
    // Storage begins with 0 for the lamp, so the 1 below must come from an answer and can't be a
    // leftover.
    const app = await start({ size, storage: { equipment_online: { [ref_num]: 0 } } })
    await expect.poll(() => app.stored('equipment_online')).toMatchObject({ [ref_num]: 1 })
    await app.settle()
    expect(control.requests('getDeviceIsOnline').map(({ fields }) => fields)).toEqual([{ ref_num: '' }])

    // On a tab that asks for nothing itself.
    await app.tap('我的')
    control.closeSockets()
    control.setOnline('客厅吊灯', false)
    await expect.poll(() => app.stored('equipment_online')).toMatchObject({ [ref_num]: 0 })

    // The refusal is armed before the sockets close, so it meets the question asked on
    // reconnecting. Storage still says 0, and the visit to 首页 has to bring the 1.
    control.refuseNext('getDeviceIsOnline', '网关忙')
    control.closeSockets()
    control.setOnline('客厅吊灯', true)
    await app.expectToast('网关忙')
    await app.tap('首页')
    await expect.poll(() => app.stored('equipment_online')).toMatchObject({ [ref_num]: 1 })
  },
)

test('a line that falls silent without closing is lost after 50 s, and found again', async ({
  start,
  control,
}) => {
  const link = brokenLink()
  onTestFinished(link.close)
  const app = await start({ size: 'pad', through: link.through })
  const lamp = app.role('article', /客厅吊灯/)
  await expect(lamp).toContainText('已开启')
  // A healthy line must outlast 60 s without a warning, which is longer than the 50 s that condemn
  // a silent one.
  await app.wind(60_000)
  await expect(app.text(/网络异常/)).toBeHidden()

  link.fallSilent()
  await app.wind(50_000)
  await expect(app.text(/网络异常/)).toBeVisible()
  // This report is made while the line is dead, so 已关闭 can appear only if the app catches up after
  // the recovery.
  control.report('客厅吊灯', '开关', '0')
  link.recover()
  await app.wind(20_000)
  await expect(app.text(/网络异常/)).toBeHidden()
  await expect(lamp).toContainText('已关闭')
})

test('in a KNX home only the pad shows who is online, so only the pad asks', async ({ start, control }) => {
  const lamp = '公寓主灯'
  const storage = { equipment_online: { [control.record(lamp).ref_num]: 0 } }
  const phone = await start({ home: 'knx', storage })
  await control.waitForSocket()
  await expect(phone.role('article', lamp)).toContainText('已开启')
  await phone.settle()
  expect(control.requests('getDeviceIsOnline')).toEqual([])

  // A KNX cloud may not know the question.
  control.refuseNext('getDeviceIsOnline', '不支持')
  const pad = await start({ home: 'knx', size: 'pad', storage })
  await control.waitForRequest('getDeviceIsOnline')
  await pad.settle()
  expect(await pad.toasts()).toEqual([])
  control.closeSockets()
  await expect(pad.role('article', lamp)).toContainText('已开启')
})

test('the launch film is served and plays to its end in 3 s', async ({ start }) => {
  const app = await start({ entry: 'blank', clock: false })
  const seconds = await app.page.evaluate(
    (src) =>
      new Promise<number>((resolve, reject) => {
        // The rate shortens the wait, while duration stays the film's own length. Muted video may
        // start without a user gesture, and a film that can't be loaded rejects play() instead of
        // leaving the promise open.
        const video = Object.assign(document.createElement('video'), { src, muted: true, playbackRate: 4 })
        video.addEventListener('ended', () => resolve(video.duration))
        document.body.append(video)
        video.play().catch(reject)
      }),
    PHONE_FILM,
  )
  // With 0 digits the check accepts anything less than 0.5 away, so 2.6 s would pass and 3.6 s
  // would not.
  expect(seconds).toBeCloseTo(3, 0)
})
