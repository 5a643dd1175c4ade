import { expect, test, type App } from '../kit'

const LAMP = '客厅吊灯'
const face = (app: App) => app.button(new RegExp(`^${LAMP}( |$)`))
const switchOf = (app: App) => app.role('switch', LAMP)

test('phone: card and screen agree on a command, however late the server answers and the lamp reports', async ({
  start,
  control,
}) => {
  control.device(LAMP).traits.onCommand = () => undefined
  const app = await start()
  await expect(switchOf(app)).toBeChecked()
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

test('pad: a tile keeps what a slow lamp has accepted through another tab, but not through a lost socket', async ({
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

  control.closeSockets()
  await control.waitForSocket()
  await expect(switchOf(app)).toBeChecked()
})
