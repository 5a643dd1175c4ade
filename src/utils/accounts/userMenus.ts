import type { LoginRecord } from '@/types/records'
import { administers, isChiefEngineer } from '@/utils/roles'

type Audience = (user: LoginRecord) => boolean

const everybody: Audience = () => true
const isKnx: Audience = (user) => user.gwType === 'knx'
const wifiAdministrators: Audience = (user) => !isKnx(user) && administers(user)
const installers: Audience = (user) => !isKnx(user) && (administers(user) || isChiefEngineer(user))
const knxOrAdministrators: Audience = (user) => isKnx(user) || administers(user)

/** An id below 100 is the entry's sub-screen of the user detail page. */
const PHONE_MENU = [
  { id: 0, name: 'WiFi配网', isFor: installers },
  { id: 1, name: '蓝牙配置', isFor: installers },
  { id: 3, name: '家庭管理', isFor: everybody },
  { id: 5, name: '账户管理', isFor: knxOrAdministrators },
  { id: 100, name: '数据同步', isFor: wifiAdministrators },
  { id: 111, name: '场景和自动化同步', isFor: knxOrAdministrators },
  { id: 112, name: '工程师调试', isFor: wifiAdministrators },
] as const

/** Every entry needs the cloud, so offline there are none. */
export const phoneMenu = (user: LoginRecord) => PHONE_MENU.filter(({ isFor }) => user.online && isFor(user))

/** `index` numbers the entry's icon. */
const PAD_MENU = [
  { index: 0, key: 'hotspot', name: 'WiFi配网', isFor: everybody },
  { index: 1, key: 'bluetooth', name: '蓝牙配网', isFor: everybody },
  { index: 4, key: 'homes', name: '家庭管理', isFor: everybody },
  { index: 5, key: 'members', name: '账户管理', isFor: administers },
  { index: 6, key: 'backup', name: '场景与自动化备份', isFor: administers },
  { index: 7, key: 'engineer', name: '工程师调试', isFor: administers },
  { index: 8, key: 'themes', name: '更换主题', isFor: everybody },
  { index: 9, key: 'more', name: '更多功能', isFor: administers },
  { index: 10, key: 'scan', name: '扫一扫', isFor: administers },
  { index: 11, key: 'about', name: '关于我们', isFor: everybody },
] as const

export type PadMenuKey = (typeof PAD_MENU)[number]['key']

export const padMenu = (user: LoginRecord) => PAD_MENU.filter(({ isFor }) => isFor(user))
