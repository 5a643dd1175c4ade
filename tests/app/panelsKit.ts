import type { Control } from '../../simulator/core/control'
import type { Equipment } from '../../src/types/records'
import type { App, AppOptions } from '../kit'
import type { Start } from '../kit/stage'

export const LIST = { phone: '/pages/home/panelManage', pad: '/pages/home/pad_panelManage' }

/** Taps its way from the home screen to a panel's own screen. */
export async function tapToPanel(app: App, { room_name, equipment_name }: Equipment) {
  await app.button(/更多/).click()
  await app.tap('面板管理')
  await app.role('heading', /^(面板列表|智能面板)$/).waitFor()
  await app.role('tab', room_name).click()
  await app.button(new RegExp(`^${equipment_name}`)).click()
}

/** Opens a panel's own screen: on the phone its page, on the pad its pop-up over the list. */
export async function openPanel(
  start: Start,
  control: Control,
  size: 'phone' | 'pad',
  name: string,
  more?: AppOptions,
) {
  const device = control.record(name)
  if (size === 'phone')
    return start({ size, route: '/pages/home/panelDetail', parameters: { device }, ...more })
  const app = await start({ size, route: LIST.pad, ...more })
  await app.role('tab', device.room_name).click()
  await app.button(name).click()
  await app.text('通用设置').waitFor()
  return app
}
