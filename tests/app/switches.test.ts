/*
 * Checks that the switches on screen follow what the simulated cloud accepts or reports. The tests
 * open a device in the app and use the simulator's control to refuse, swallow or report a change,
 * or to cut the connection. The result is read from the buttons and switches themselves. Where
 * time matters, the app's clock is wound on instead of waited for.
 */
import { expect, test, type App } from '../kit'

const SOCKET = '电视插座'

async function expectSocket(app: App, isOn: boolean) {
  await expect(app.button('开启')).toHaveAttribute('aria-pressed', String(isOn))
  await expect(app.button('关闭')).toHaveAttribute('aria-pressed', String(!isOn))
}

test.for(['phone', 'pad'] as const)(
  '%s: a socket shows what was accepted or reported, and nothing that was refused',
  async (size, { start, control }) => {
    const app = await start({ size, device: SOCKET })
    await expectSocket(app, true)

    await app.tap('关闭')
    await expectSocket(app, false)
    expect(control.value(SOCKET, '开关')).toBe('0')

    control.refuseNext('controlDevice', '设备正忙')
    await app.tap('开启')
    await app.expectToast('设备正忙')
    await expectSocket(app, false)

    control.swallowNext('controlDevice')
    await app.tap('开启')
    // It is the third request, after the accepted and the refused one. The clock may be wound only
    // once it is sent, or its time limit would not be running yet.
    await control.waitForRequest('controlDevice', 3)
    await app.wind(60_000)
    await app.expectToast('请求超时！')
    await expectSocket(app, false)

    // None of these frames may change the buttons or stop the handling of the report that follows.
    for (const noise of ['PONG', '{', 'null', '{"action":"push_equipment"}']) control.pushFrame(noise)
    control.report(SOCKET, '开关', '开')
    await expectSocket(app, true)

    await app.tap(size === 'phone' ? '返回' : '关闭窗口')
    await expect(app.button('开启')).toBeHidden()
  },
)

test.for(['phone', 'pad'] as const)(
  '%s: a lost socket is tried every 3 s, and what was missed is shown once it is back',
  async (size, { start, control }) => {
    const app = await start({ size, device: SOCKET })
    await expectSocket(app, true)
    await app.stopClock()

    // New sockets are refused before the old ones are closed, so no attempt slips through and the
    // report below is missed for certain.
    control.refuseSockets()
    control.closeSockets()
    control.report(SOCKET, '开关', '关')
    await app.settle()
    await app.wind(3000)
    await app.settle()
    // The try after 3 s was refused too, so the old state still shows.
    await expectSocket(app, true)

    control.heal()
    await app.wind(3000)
    await expectSocket(app, false)

    control.report(SOCKET, '开关', '开')
    await expectSocket(app, true)
    // Three more intervals pass: a retry timer left running would open a second socket.
    await app.wind(9000)
    expect(control.sockets()).toHaveLength(1)
  },
)

test('each channel of an on/off device is switched and reported by itself', async ({ start, control }) => {
  // Reported before the app starts, so the page has to load these states and cannot hear them.
  control.report('花园通断器', '喷泉', '关')
  control.report('花园通断器', '浇花', '开')
  const app = await start({ device: '花园通断器' })
  const [fountain, sprinkler] = [app.role('switch', '喷泉'), app.role('switch', '浇花')]
  await expect(sprinkler).toBeChecked()

  await sprinkler.click()
  await expect(sprinkler).not.toBeChecked()
  // The list must match in length too: one tap sends one command, for this channel alone.
  expect(control.requests('controlDevice')).toMatchObject([{ fields: { num: '2', value: '0', is_set: 1 } }])

  control.refuseNext('controlDevice', '设备正忙')
  await fountain.click()
  await app.expectToast('设备正忙')
  await expect(fountain).not.toBeChecked()

  control.report('花园通断器', '喷泉', '开')
  await expect(fountain).toBeChecked()
  await expect(sprinkler).not.toBeChecked()
})
