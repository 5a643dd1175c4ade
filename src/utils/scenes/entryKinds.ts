import { deviceTypeCatalog } from '@/utils/deviceTypeCatalog'
import { isItem, runsScene, switchesAutomation, type ConditionEntry } from './entries'

/** One thing that can be added to a record, as an editor offers it. */
export interface EntryKind {
  name: string
  tips: string
  img: string
  /** The page of the picker that it opens; a timer has none. */
  picks?: number
}

export const phoneTiles = {
  device: { name: '设备', tips: '如：打开空调', img: '/static/sceneImgs/device.png', picks: 0 },
  timer: { name: '定时', tips: '如：工作日08:00', img: '/static/sceneImgs/timer.png' },
  scene: { name: '场景', tips: '如：一键开灯', img: '/static/sceneImgs/scene.png', picks: 1 },
  automation: { name: '自动化', tips: '如：启用或禁用自动化', img: '/static/sceneImgs/auto.png', picks: 2 },
} satisfies Record<string, EntryKind>

const padPicture = (name: string) => `/static/padGroupImgs/autoEditorImgs/se-${name}-img.png`

export const padCards = {
  timer: { name: '定时', tips: '例如: 每天晚上23点执行', img: padPicture('time') },
  delay: { name: '延时', tips: '例如: 延时5分钟执行关灯指令', img: padPicture('time') },
  device: { name: '设备状态变化时', tips: '例如: 当报警器检测报警时', img: padPicture('device'), picks: 1 },
  scene: { name: '智能场景', tips: '例如: 回家模式', img: padPicture('scene'), picks: 2 },
  automation: { name: '自动化', tips: '例如: 启用或禁用自动化', img: padPicture('auto'), picks: 3 },
} satisfies Record<string, EntryKind>

/** The editor that shows a row: the phone's, the pad's, or that of a KNX timer task. */
export type RowLook = 'phone' | 'pad' | 'task'

const rowPictures = {
  phone: {
    timer: '/static/sceneImgs/s-e-timer.png',
    scene: '/static/sceneImgs/s-e-scene.png',
    automation: '/static/sceneImgs/s-e-auto.png',
  },
  pad: {
    timer: '/static/padGroupImgs/autoEditorImgs/editor-timer.png',
    scene: padCards.scene.img,
    automation: padCards.automation.img,
  },
}

/** The picture of a row; none for a device that the catalogue has no picture of. */
export function entryPicture(entry: ConditionEntry, look: RowLook) {
  const pictures = rowPictures[look === 'pad' ? 'pad' : 'phone']
  if (!isItem(entry)) return pictures.timer
  if (runsScene(entry)) return pictures.scene
  if (switchesAutomation(entry)) return pictures.automation
  if (look === 'phone') return deviceTypeCatalog.setDeviceNewImg(entry.category_id)
  if (look === 'task') return deviceTypeCatalog.setAddDeviceImg(entry.category_id)
  return deviceTypeCatalog.padPicture(entry.category_id)
}
