/*
 * Checks that a lamp's switch on its card and on its own screen stay right while commands, server
 * answers and device reports arrive at different times. Each test gives the simulated lamp a
 * command handler that does nothing, so an accepted command brings no report unless the test sends
 * one. What is shown then rests on the app's own memory of the command.
 */
import { expect, test, type App } from '../kit'

const LAMP = '客厅吊灯'
/**
 * A blank or the end must follow the name, so a longer name with the same beginning doesn't match.
 */
const face = (app: App) => app.button(new RegExp(`^${LAMP}( |$)`))
const switchOf = (app: App) => app.role('switch', LAMP)

test('phone: card and screen agree on a command, however late the server answers and the lamp reports', async ({
  start,
  control,
}) => {
  control.device(LAMP).traits.onCommand = () => undefined
  const app = await start()
  await expect(switchOf(app)).toBeChecked()
  // Holds back the answer, so the screen opened meanwhile must still show the lamp on.
  const answer = control.holdNext('controlDevice')
  await switchOf(app).click()
  await face(app).click()
  const power = app.role('switch', '开关')
  await expect(power).toBeChecked()
  answer()
  await expect(power).not.toBeChecked()

  await power.click()
  await expect(power).toBeChecked()
  await power.click()
  await expect(power).not.toBeChecked()
  control.clearRequests()
  await app.back()
  await control.waitForRequest('getDeviceList')
  await app.settle()
  await expect(switchOf(app)).not.toBeChecked()

  control.report(LAMP, '开关', '关')
  control.report(LAMP, '开关', '开')
  await expect(switchOf(app)).toBeChecked()
})

test('pad: through another tab, a tile keeps what a lamp has accepted, but only while its report may come', async ({
  start,
  control,
}) => {
  control.device(LAMP).traits.onCommand = () => undefined
  const app = await start({ size: 'pad' })
  await switchOf(app).click()
  await expect(switchOf(app)).not.toBeChecked()
  await app.tapEach('场景', '首页')
  await control.waitForRequest('getDeviceList', 2)
  await app.settle()
  await expect(switchOf(app)).not.toBeChecked()
  // No report came within ten seconds, so the tile goes back to what the lamp really is: on.
  await app.wind(10_000)
  await expect(switchOf(app)).toBeChecked()
})

test('a lamp that was switched before the live socket is back stays so when it is', async ({
  start,
  control,
}) => {
  control.device(LAMP).traits.onCommand = () => undefined
  const app = await start()
  await control.waitForSocket()
  control.refuseSockets()
  control.closeSockets()
  await expect(app.text('网络异常，请检查网络连接')).toBeVisible()
  await switchOf(app).click()
  await expect(switchOf(app)).not.toBeChecked()
  control.clearRequests()
  control.refuseSockets(false)
  await app.wind(3000)
  await control.waitForRequest('getDeviceList')
  await app.settle()
  await expect(switchOf(app)).not.toBeChecked()
})
