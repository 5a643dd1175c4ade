// What the tests of the scene editors share.
import type { Locator } from 'playwright-core'
import type { Simulator } from '../../simulator'
import type { GroupsFuncDetail } from '../../src/types/scenes'
import type { EditorRequest } from '../../src/utils/scenes/openSceneEditor'
import type { App } from '../kit/app'
import { drag } from '../kit/gestures'

export function sceneNamed(control: Simulator['control'], name: string, home?: 'knx') {
  const scene = control.home(home).scenes.find(({ groups_func_name }) => groups_func_name === name)
  if (!scene) throw new Error(`There is no scene ${name}`)
  return scene
}

export async function openEditor(app: App, request: EditorRequest) {
  await app.page.evaluate((request) => window.testHook?.openSceneEditor(request), request)
  await app.button('保存').waitFor()
}

export const edit = (app: App, scene: GroupsFuncDetail, asCopy = false) =>
  openEditor(app, { edit: scene.groups_func_id, asCopy })

/** Saves, and waits until the editor has left by itself. */
export async function save(app: App, success = '更新成功!') {
  await app.tap('保存')
  await app.expectToast(success)
  await app.wind(1500)
  await app.button('保存').waitFor({ state: 'detached' })
}

export const actionRows = (app: App) => app.role('list', '执行动作').getByRole('listitem')

export async function swipeAway(row: Locator) {
  await drag(row, { from: { x: 0.8, y: 0.4 }, to: { x: 0.25, y: 0.4 } })
  await row.getByRole('button', { name: '删除' }).click()
}

/** Presses keys on a wheel, such as "Home" and "ArrowDown". */
export async function turn(wheel: Locator, ...keys: string[]) {
  for (const key of keys) await wheel.press(key)
}

/** Sets a strip of hues to 180°, whose byte is 0x7f. */
export const chooseCyan = (strip: Locator) => turn(strip, 'Home', ...Array<string>(5).fill('PageUp'))

/** Drags an action to another place. The list makes room in steps, so the finger waits for it. */
export async function dragAction(app: App, name: string, place: number) {
  const rows = actionRows(app)
  await drag(rows.filter({ hasText: name }), { to: rows.nth(place), hold: 600, release: false })
  await rows.nth(place).filter({ hasText: name }).waitFor()
  await app.page.mouse.up()
}
