import type { ValueRangeEntry } from '@/types/records'

/** One key of a remote. `num` is the type byte and the key byte, four hexadecimal digits. */
export interface RemoteKey {
  name: string
  num: string
  /** The prefix of the key's picture files, see `keyPictures`. */
  picture?: string
}

/** One function of an appliance that is about to be saved. */
export interface IrActRow {
  act_name: string
  num: string
  show_name: string
  value_range: string
  value_type: number
}

export const keyPictures = (stem: string) => ({
  resting: `/static/infraredImgs/${stem}1-icon.png`,
  pressed: `/static/infraredImgs/${stem}3-icon.png`,
})

export function actRow({ name, num }: RemoteKey, range: ValueRangeEntry[], valueType = 0): IrActRow {
  return { act_name: name, num, show_name: name, value_range: JSON.stringify(range), value_type: valueType }
}

/** The row of a key that has no choice to make: one option, named like the key. */
export const plainRow = (key: RemoteKey, value = '0') =>
  actRow(key, [{ name: key.name, show_name: key.name, value }])

/** The keys of a TV or a set-top box by their place on the remote. */
export type ScreenKeys = ReturnType<typeof screenKeys>

const NUMBER_PAD = ['1', '2', '3', '4', '5', '6', '7', '8', '9', '0', '-/--']

/** `names` are indexed by their key byte. Both remotes use the type byte of the TV. */
function screenKeys(names: string[]) {
  const key = (name: string, picture?: string): RemoteKey => ({
    name,
    num: `02${names.indexOf(name).toString(16).toUpperCase().padStart(2, '0')}`,
    picture,
  })
  const placed = {
    powerOn: key('电源开', 'powerOn0'),
    powerOff: key('电源关', 'switch0'),
    volumeUp: key('音量＋'),
    volumeDown: key('音量－'),
    back: key('返回', 'back0'),
    home: key('首页', 'main0'),
    channelUp: key('频道＋'),
    channelDown: key('频道－'),
  }
  const directions = { up: key('上'), down: key('下'), left: key('左'), right: key('右'), ok: key('OK') }
  const numbers = NUMBER_PAD.map((name) => key(name))
  const taken = [...Object.values(placed), ...Object.values(directions), ...numbers].map(({ name }) => name)
  const others = names.filter((name) => name && !taken.includes(name)).map((name) => key(name))
  return { placed, directions, numbers, others }
}

const NAVIGATION = [
  '首页',
  '菜单',
  '音量＋',
  '音量－',
  '频道＋',
  '频道－',
  '返回',
  '静音',
  '上',
  '下',
  '左',
  '右',
  'OK',
]
const TRANSPORT = ['停止', '上一首', '下一首', '快进', '快退', '录像', '电视/直播']

export const tvKeys = screenKeys([
  ...['电源开', '电源关', /* 02 is not used */ ''],
  ...NAVIGATION,
  ...NUMBER_PAD,
  ...['回看', '交替', '播放/暂停', '暂停'],
  ...TRANSPORT,
  ...['节目表', '3D', '喜好/收藏', '高清', 'USB', '屏显'],
])

export const topBoxKeys = screenKeys([
  ...['电源开', '电源关'],
  ...NAVIGATION,
  ...NUMBER_PAD,
  ...['回看', '交替', '播放/暂停', '信号源'],
  ...TRANSPORT,
  ...['点播/电影', '节目表', '喜好/收藏'],
])

/** The direction pad works on the remote but is not saved, so scenes don't offer it. */
export function screenRows({ placed, numbers, others }: ScreenKeys) {
  return [...Object.values(placed), ...numbers, ...others].map((key) => plainRow(key))
}

export const fanKeys = {
  power: [
    { name: '电源开', num: '0500', picture: 'fanPowerOn0' },
    { name: '电源关', num: '0501', picture: 'fanPowerOff0' },
  ],
  functions: [
    { name: '加湿', num: '050F', picture: 'hum0' },
    { name: '风速', num: '0504', picture: 'windSpeed0' },
    { name: '静音', num: '050E', picture: 'silence0' },
    { name: '上下摆风', num: '0517', picture: 'udsw0' },
    { name: '左右摆风', num: '0503', picture: 'lrsw0' },
    { name: '负离子', num: '0508', picture: 'negativeion0' },
    { name: '空气净化', num: '0514', picture: 'energy0' },
    { name: '自然风', num: '0515', picture: 'changeAir0' },
    { name: '照明', num: '0516', picture: 'lamp0' },
    { name: '定时＋', num: '0512', picture: 'timerAdd0' },
    { name: '定时－', num: '0513', picture: 'timerJian0' },
  ],
}

export const fanRows = () => [...fanKeys.power, ...fanKeys.functions].map((key) => plainRow(key))
