/*
 * Steps for tests of the infrared hub, shared between the app's screen and the simulator's side.
 * `openWizard` comes first: it turns off the controller's own attendance, so that a remote is
 * pointed only when a test says so. The other steps then press buttons and fill dialogs in the app
 * it returns, while `sent` reads what reached the simulator. Nothing is kept here between calls.
 */
import { controllerOf, pointRemote } from '../../simulator/core/infraredController'
import type { Control } from '../../simulator/core/control'
import type { Target } from '../../simulator/core/traffic'
import { HUB } from '../../simulator/devices/infrared'
import type { App } from '../kit'
import type { Start } from '../kit/stage'
import { openPanel } from './panelsKit'

/** Opens the brands of a type. No remote is pointed at the controller but by `point`. */
export async function openWizard(start: Start, control: Control, size: 'phone' | 'pad', type: string) {
  controllerOf(control.device(HUB)).isAttended = false
  const app = await openPanel(start, control, size, HUB)
  await app.button(size === 'phone' ? '添加' : '添加遥控器').click()
  await app.within(app.role('dialog', '添加遥控器')).button(type).click()
  // The search button marks the list of brands as open, so callers can go on at once.
  await app.button('搜索').waitFor()
  return app
}

export const point = (control: Control, code?: number) =>
  pointRemote(control.world, control.home('wifi'), control.device(HUB), code)

export async function typeName(app: App, title: string, name: string) {
  const dialog = app.within(app.role('dialog', title))
  await dialog.role('textbox', title).fill(name)
  await dialog.button('确定').click()
}

export const sent = <Of extends Target>(control: Control, operation: Of) =>
  control.requests(operation).map(({ fields }) => fields)

/** The way back from a pop-up, whose arrow lies over those of the layers below. */
export const backFrom = (app: App, layer: string) =>
  app.within(app.role('dialog', layer)).button('返回').click()

export async function chooseWay(app: App, way: '自定义' | '识别未知遥控器') {
  await app.button('其他方式').click()
  await app.button(way).click()
}

export async function addButton(app: App, name: string) {
  await app.button('添加按键').click()
  await typeName(app, '按键名称', name)
  // Returns only when the new button shows that it is learning, so a test can point the remote
  // right after.
  await app.button(`${name} 学习中`).waitFor()
}
