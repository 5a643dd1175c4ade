import type { Control } from '../../simulator/core/control'
import type { AppOptions } from '../kit'
import type { Start } from '../kit/stage'

export const LIST = { phone: '/pages/home/panelManage', pad: '/pages/home/pad_panelManage' }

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
