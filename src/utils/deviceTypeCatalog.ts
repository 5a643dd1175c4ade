import { asNumber } from './values'

const SAME = Symbol('the picture of another column')

/** The changing part of a file's name; '' where the kind has no such picture. */
type Stem = string | typeof SAME
type PictureRow = [categories: number[], home: Stem, pad: string, add: Stem, device: string, icon: Stem]

const pictureRows: PictureRow[] = [
  [[1, 2, 4], 'home-aircondition', 'airCondition', 'aircondition', 'airCondition', 'airCondition'],
  [[3], '', 'panel', 'panel', 'panel', SAME],
  [[5], 'home-floorHeating', 'floorHeating', 'floorheating', 'floorHeating', 'floorHeating'],
  [[6], 'home-fresh', 'fresh', 'fresh', 'freshAir', 'freshAir'],
  [[7, 40, 48, 49, 50], 'home-curtain', 'curtain', 'curtain', 'curtain', 'curtain'],
  [[8, 28, 31], 'home-lamp', 'lamp', 'lamp', 'lamp', 'lamp'],
  [[9], 'home-body', 'moveBody', 'bodysensor', 'bodySensor', 'bodySensor'],
  [[10], 'home-sos', 'panic', 'sossensor', 'panicButton', 'panicButton'],
  [[11], 'home-gas', 'gas', 'gassensor', 'gasSensor', 'gasSensor'],
  [[12], 'home-smoke', 'smoke', 'smokesensor', 'smokeSensor', 'smokeSensor'],
  [[13], 'home-water', 'water', 'watersensor', 'waterSensor', 'water'],
  [[14], 'home-valve', 'valve', 'valve', 'smartValve', 'valve'],
  [[15], 'home-tempHumSensor', 'tempHum', 'temphumidity', 'thSensor', 'thSensor'],
  [[16], 'home-door', 'door', 'doorsensor', 'magneticDoor', 'magneticDoor'],
  [[17], 'home-voiceLight', 'sandLightAlarm', 'soundlight', 'soundLightAlarm', 'soundLight'],
  [[18], 'home-airBox', 'air', 'smartair', 'smartAirBox', 'smartAir'],
  [[19], 'home-socket', 'socket', 'socketdevice', 'smartSocket', 'smartSocket'],
  [[20], '', 'panel', 'tPanel', 'tempControl', 'tempControl'],
  [[21], 'infrared-airCondition', 'infraredAir', SAME, 'infraredAirCondition', 'airCondition'],
  [[22], 'infrared-fan', 'infraredFan', SAME, 'InfraredFan', 'fan'],
  [[23], 'infrared-TV', 'infraredTV', SAME, 'infraredTV', 'tv'],
  [[24], 'infrared-topBox', 'topBox', SAME, 'infraredTopBox', 'topBox'],
  [[25], 'infrared-projector', 'projector', SAME, 'infraredProjector', 'projector'],
  [[26], '', 'zhGateway', 'zhgateway', 'zhGateway', SAME],
  [[27, 36], '', 'androidGateway', 'smartgateway', 'androidGateway', SAME],
  [[29], 'home-lamp', 'lamp', 'lamp', 'RGBW', 'RGBW'],
  [[30], 'home-onoffdevice', 'onoffDevice', 'onoff', 'onOffDevice', 'onoff'],
  [[32], 'home-windowPush', 'pushWindow', 'pushwindow', 'windowPusher', 'windowPush'],
  [[33], '', 'dimmingPanel', 'knobpanel', 'knobPanel', SAME],
  [[34], 'home-shutterCurtain', 'rollerShutter', 'rollershutter', 'rollerShutter', 'rollerShutter'],
  [[35], 'home-music', 'musicPlayer', 'musicplayer', 'musicDevice', 'music'],
  [[37], 'home-airSwitch', 'airSwitch', 'guideswitch', 'guideSwitch', 'guideSwitch'],
  [[39], 'home-fallDownRadar', 'fallDown', 'falldownradar', 'fallDownDevice', 'fallDown'],
  [[41], 'home-lamp', 'lamp', 'lamp', 'spotLight', 'spotLight'],
  [[42], 'home-smartLock', 'smartLock', 'smartlock', 'smartLock', 'smartLock'],
  [[43, 65], 'home-tempControl', 'dimmingPanel', 'tempcontrol', 'tempControl', 'tempControl'],
  [[44], 'home-tempControl2', 'dimmingPanel2', 'tempcontrol2', 'tempControl2', 'tempControl2'],
  [[45], 'home-bodyRadar', 'bodyRadar', 'bodyradar', 'bodyRadar', 'bodyRadar'],
  [[51], 'home-freshControl', 'freshControl', 'freshControl', 'freshAirControl', 'freshControl'],
  [[52], 'home-icd', 'icd', 'icd', 'icd', 'icd'],
  [[53], 'home-rgbw', 'rgbw', 'rgbw', 'RGBW', 'RGBW'],
  [[54], 'home-pushrod', 'pushRod', 'pushrod', 'pushrod', 'pushrod'],
  [[55], 'home-capillaryTube', '', 'capillarytube', 'capillarytube', 'capillarytube'],
  [[56], 'home-fanCoilUnit', '', 'fancoilunit', 'fancoilunit', 'fancoilunit'],
  [[57], 'home-returnAir', '', 'returnair', 'returnair', 'returnair'],
  [[58], 'home-hvacEngine', 'hvacengine', 'hvacengine', 'hvacengine', 'hvacengine'],
  [[59], 'home-drawer', '', 'drawer', 'drawer', 'drawer'],
  [[60], 'home-digitalScreen', '', 'digitalscreen', 'digitalscreen', 'digitalscreen'],
  [[61], SAME, 'ripplePanel', SAME, 'rippleNP', ''],
  [[62], SAME, 'ripplePanel', SAME, 'ripplePanel', ''],
  [[63], SAME, 'infrared', SAME, 'infraredControl', ''],
  [[64], 'home-CCSecurity', '', SAME, 'CCSecurity', 'CCSecurity'],
  [[66], SAME, 'rippleNP', SAME, 'rippleNP', ''],
  [[75], '', 'hvacterminal', '', 'hvacterminal', ''],
]

// prettier-ignore
const screenTypes: Record<number, number> = {
  1: 1, 2: 1, 3: 0, 4: 1, 5: 2, 6: 3, 7: 5, 8: 4, 9: 6, 10: 6, 11: 6, 12: 6,
  13: 6, 14: 6, 15: 12, 16: 6, 17: 6, 18: 15, 19: 7, 20: 17, 21: 18, 22: 19, 23: 20, 24: 21,
  25: 22, 26: 23, 27: 0, 28: 4, 29: 4, 30: 29, 31: 4, 32: 24, 33: 25, 34: 26, 35: 27, 36: 28,
  37: 30, 39: 31, 40: 32, 41: 4, 42: 33, 43: 34, 44: 34, 45: 35, 47: 4, 48: 36, 49: 37, 50: 38,
  51: 39, 52: 6, 53: 40, 54: 41, 55: 42, 56: 42, 57: 42, 58: 42, 59: 42, 60: 42, 61: 43, 62: 44,
  63: 45, 64: 46, 65: 48, 66: 49, 67: 50, 75: 47,
}

// prettier-ignore
const panelPictures: Record<number, string> = {
  20: 'wifiPanel', 26: 'zhGateway', 27: 'androidGateway', 30: 'onOffDevice', 33: 'knobPanel',
  36: 'androidGateway', 43: 'tempControl', 61: 'ripplePanel', 62: 'ripplePanel', 63: 'infraredControl',
  65: 'tempControl', 66: 'rippleNP',
}

// The device settings preselect the first name found inside a category's name, so the order matters.
// prettier-ignore
const pictureChoices = {
  空调: 1, 窗帘: 7, 卷帘: 34, 灯光: 8, 新风: 6, 地暖: 5, RGBW调光灯: 53, 电动推杆: 54, 毛细管: 55,
  风机盘管: 56, 回风: 57, 暖通主机: 58, 抽屉: 59, 数码显示屏: 60, '1路导轨空开': 37, 智能插座: 19,
  开关通断器: 30, 推窗器: 32, 新风控制器: 51, 三合一温控执行器: 43, '三合一温控执行器(总开关)': 44,
  人体移动传感器: 9, 紧急按钮: 10, 燃气检测传感器: 11, 烟雾报警器: 12, 水浸传感器: 13, 温湿度传感器: 15,
  门磁传感器: 16, 声光报警器: 17, 智能空气盒子: 18, 音乐播放器: 35, 人体跌倒感应: 39,
  雷达人体存在传感器: 45, 红外幕帘传感器: 52, 智能门锁: 42, 智能阀门: 14,
}

/** A `category_id`, as a number or as its decimal text. */
type Category = number | string | null | undefined

const numberOf = (category: Category) => asNumber(category) ?? NaN

function family(...members: number[]) {
  return (category: Category) => members.includes(numberOf(category))
}

const devicePicture = (stem: string) => `/static/newDeviceImgs/${stem}-img.png`

function picturesOf(category: Category) {
  const row = pictureRows.find(([categories]) => categories.includes(numberOf(category)))
  const [, home = '', pad = '', add = '', stem = '', icon = ''] = row ?? []
  const device = stem && devicePicture(stem)
  const addList = add === SAME ? device : add && `/static/deviceAddImgs/d-${add}-img.png`
  return {
    device,
    addList,
    homeList: home === SAME ? device : home && `/static/homeImgs/${home}.png`,
    padPrefix: pad && `/static/padGroupImgs/deviceImgs/pad_${pad}_`,
    iconPrefix: icon === SAME ? addList : icon && `/static/newDeviceIcons/d-${icon}-`,
  }
}

const hasOwnFirmware = family(3, 20, 26, 27, 30, 33, 36, 43, 61, 62, 66)

/** What the screens need to know of a device's category. A picture is '' where the kind has none. */
export const deviceTypeCatalog = {
  /** The screen type, which chooses the control screen. It is not a category number. */
  deviceType: (category: Category): number | undefined => screenTypes[numberOf(category)],

  /** 1 for panels, gateways and other devices with firmware of their own. */
  equipmentType: (category: Category) => (hasOwnFirmware(category) ? 1 : 0),
  /** Devices whose values an automation may synchronise. */
  passThroughDeviceType: family(1, 2, 4, 5, 6, 20, 43, 44, 65),
  filterSensorType: family(9, 10, 11, 12, 13, 15, 16, 18, 39, 42, 45, 52),
  filterLampType: family(8, 28, 29, 31, 41, 47, 53),
  filterCurtainType: family(7, 34, 40, 48, 49, 50),
  filterFloorType: family(5),
  filterAirType: family(1, 2, 4),
  filterMusicType: family(35),
  /** Appliances learned on an infrared controller. */
  filterInfraredType: family(21, 22, 23, 24, 25),
  /** Parts of the five-constant system. */
  filterConstantType: family(58, 67, 75),
  /** Devices that a key of a ripple panel may control. */
  filterRipplePanelType: family(4, 5, 6, 7, 8, 14, 19, 28, 29, 30, 31, 32, 34, 41, 47, 48, 49, 50, 51, 53),

  setHomeDeviceImg: (category: Category) => picturesOf(category).homeList,
  /** A prefix: the caller appends "on.png" or "off.png". */
  setPadDeviceImg: (category: Category) => picturesOf(category).padPrefix,
  /** The pad's picture of a device that is on, for lists that show no state. Empty where there is none. */
  padPicture(category: Category) {
    const { padPrefix } = picturesOf(category)
    return padPrefix && `${padPrefix}on.png`
  },
  setAddDeviceImg: (category: Category) => picturesOf(category).addList,
  setDeviceNewImg: (category: Category) => picturesOf(category).device,
  /** A prefix for "on.png" or "off.png", but a whole path for the panels and gateways 3, 26, 27, 33 and 36. */
  setDeviceIcon: (category: Category) => picturesOf(category).iconPrefix,
  /** Never empty: an unknown category gets the plain wall panel. */
  setPanelImg: (category: Category) => devicePicture(panelPictures[numberOf(category)] ?? 'panel'),

  /** The pictures that a person can choose for a device. */
  getDeviceType: () =>
    Object.entries(pictureChoices).map(([name, category]) => ({
      name,
      imgUrl: picturesOf(category).homeList,
    })),
}
