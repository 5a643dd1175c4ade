// What the tests of the scene tabs share.
import type { App } from '../kit'

/** Opens the scene tab on the living room, which both homes have. */
export async function openSceneTab(app: App) {
  await app.role('tab', '场景').click()
  await app.role('tablist', '场景与自动化').waitFor()
  await app.role('tab', '客厅').click()
  await app.settle()
  return app
}

export const menuEntries = (app: App) => app.dialog.locator('.list-row').allInnerTexts()

/** The names of the listed records, in their order. */
export async function listed(app: App) {
  const buttons = await app.button(/^更多 /).all()
  return Promise.all(buttons.map(async (button) => (await button.getAttribute('aria-label'))?.slice(3)))
}

export async function verifyAs(app: App, password: string) {
  await app.field('请输入账号').fill('13800000099')
  await app.field('请输入密码').fill(password)
  await app.tap('确定')
}
