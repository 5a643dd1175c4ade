/*
 * Turns a device's category number into the screen type that controls it and into the paths of its
 * pictures. One table holds both; it is indexed by category when the module loads, and the lookups
 * go through that index after the category has been made a number. Picture paths are built from
 * short stems on each call, and one column may borrow the picture of another. The yes-or-no
 * questions about a category rest on separate lists that are not derived from the table, so a new
 * kind has to be entered in each list it belongs to as well as in the table. An unknown category
 * gets no screen type, empty pictures and a no from each list; only the panel picture has a
 * default.
 */
import * as kind from './categories'
import { ScreenType, type ByScreenType } from './screenTypes'
import { asNumber } from './values'

/**
 * Unlike '', a symbol is truthy, so it has to be compared before a stem is tested with `&&` or put
 * into a path; a template string throws on a symbol. In the home and add columns it stands for the
 * device picture, in the icon column for the add list's picture.
 */
const SAME = Symbol('the picture of another column')

/** The changing part of a file's name; '' where the kind has no such picture. */
type Stem = string | typeof SAME
/**
 * The order must match the destructuring in `picturesOf`. The device column can't hold `SAME`
 * because borrowing ends there: an icon may borrow from the add list, which may itself borrow from
 * the device picture. The pad column has nothing to borrow from, since its stems make prefixes for
 * two states.
 */
type Pictures = [home: Stem, pad: string, add: Stem, device: string, icon: Stem]
/**
 * A row has all five stems or none, so a kind can have a control screen without any picture, as
 * `MIXING_CENTRE` does. Categories that share a screen type and all their pictures can share a
 * row, as three of the lamps do.
 */
type Row = [categories: number[], screenType: ScreenType, ...pictures: Pictures | []]

// prettier-ignore
const rows: Row[] = [
  [kind.AIR_CONDITIONERS, ScreenType.airConditioner, 'home-aircondition', 'airCondition', 'aircondition', 'airCondition', 'airCondition'],
  [[kind.WALL_PANEL], ScreenType.wallPanel, '', 'panel', 'panel', 'panel', SAME],
  [[kind.FLOOR_HEATING], ScreenType.floorHeating, 'home-floorHeating', 'floorHeating', 'floorheating', 'floorHeating', 'floorHeating'],
  [[kind.FRESH_AIR_UNIT], ScreenType.freshAir, 'home-fresh', 'fresh', 'fresh', 'freshAir', 'freshAir'],
  [[kind.CURTAIN], ScreenType.curtain, 'home-curtain', 'curtain', 'curtain', 'curtain', 'curtain'],
  [[kind.PLAIN_LAMP, kind.TUNABLE_WHITE_LAMP, kind.DIMMABLE_LAMP], ScreenType.lamp, 'home-lamp', 'lamp', 'lamp', 'lamp', 'lamp'],
  [[kind.MOTION_SENSOR], ScreenType.securitySensor, 'home-body', 'moveBody', 'bodysensor', 'bodySensor', 'bodySensor'],
  [[kind.EMERGENCY_BUTTON], ScreenType.securitySensor, 'home-sos', 'panic', 'sossensor', 'panicButton', 'panicButton'],
  [[kind.GAS_SENSOR], ScreenType.securitySensor, 'home-gas', 'gas', 'gassensor', 'gasSensor', 'gasSensor'],
  [[kind.SMOKE_ALARM], ScreenType.securitySensor, 'home-smoke', 'smoke', 'smokesensor', 'smokeSensor', 'smokeSensor'],
  [[kind.WATER_SENSOR], ScreenType.securitySensor, 'home-water', 'water', 'watersensor', 'waterSensor', 'water'],
  [[kind.VALVE], ScreenType.securitySensor, 'home-valve', 'valve', 'valve', 'smartValve', 'valve'],
  [[kind.THERMOMETER], ScreenType.thermometer, 'home-tempHumSensor', 'tempHum', 'temphumidity', 'thSensor', 'thSensor'],
  [[kind.DOOR_SENSOR], ScreenType.securitySensor, 'home-door', 'door', 'doorsensor', 'magneticDoor', 'magneticDoor'],
  [[kind.SIREN], ScreenType.securitySensor, 'home-voiceLight', 'sandLightAlarm', 'soundlight', 'soundLightAlarm', 'soundLight'],
  [[kind.AIR_BOX], ScreenType.airBox, 'home-airBox', 'air', 'smartair', 'smartAirBox', 'smartAir'],
  [[kind.SOCKET], ScreenType.socket, 'home-socket', 'socket', 'socketdevice', 'smartSocket', 'smartSocket'],
  [[kind.WIFI_TEMPERATURE_PANEL], ScreenType.wifiTemperaturePanel, '', 'panel', 'tPanel', 'tempControl', 'tempControl'],
  [[kind.INFRARED_AIR_CONDITIONER], ScreenType.infraredAirConditioner, 'infrared-airCondition', 'infraredAir', SAME, 'infraredAirCondition', 'airCondition'],
  [[kind.INFRARED_FAN], ScreenType.infraredFan, 'infrared-fan', 'infraredFan', SAME, 'InfraredFan', 'fan'],
  [[kind.INFRARED_TV], ScreenType.infraredTv, 'infrared-TV', 'infraredTV', SAME, 'infraredTV', 'tv'],
  [[kind.INFRARED_SET_TOP_BOX], ScreenType.infraredSetTopBox, 'infrared-topBox', 'topBox', SAME, 'infraredTopBox', 'topBox'],
  [[kind.INFRARED_PROJECTOR], ScreenType.infraredProjector, 'infrared-projector', 'projector', SAME, 'infraredProjector', 'projector'],
  [[kind.HVAC_GATEWAY], ScreenType.hvacGateway, '', 'zhGateway', 'zhgateway', 'zhGateway', SAME],
  [[kind.ANDROID_PANEL], ScreenType.wallPanel, '', 'androidGateway', 'smartgateway', 'androidGateway', SAME],
  [[kind.COLOUR_LAMP], ScreenType.lamp, 'home-lamp', 'lamp', 'lamp', 'RGBW', 'RGBW'],
  [[kind.ON_OFF_DEVICE], ScreenType.onOffDevice, 'home-onoffdevice', 'onoffDevice', 'onoff', 'onOffDevice', 'onoff'],
  [[kind.PUSH_WINDOW], ScreenType.pushWindow, 'home-windowPush', 'pushWindow', 'pushwindow', 'windowPusher', 'windowPush'],
  [[kind.KNOB_PANEL], ScreenType.knobPanel, '', 'dimmingPanel', 'knobpanel', 'knobPanel', SAME],
  [[kind.ROLLER_SHUTTER], ScreenType.rollerShutter, 'home-shutterCurtain', 'rollerShutter', 'rollershutter', 'rollerShutter', 'rollerShutter'],
  [[kind.MUSIC_PLAYER], ScreenType.musicPlayer, 'home-music', 'musicPlayer', 'musicplayer', 'musicDevice', 'music'],
  [[kind.ANDROID_GATEWAY], ScreenType.androidGateway, '', 'androidGateway', 'smartgateway', 'androidGateway', SAME],
  [[kind.RAIL_BREAKER], ScreenType.railBreaker, 'home-airSwitch', 'airSwitch', 'guideswitch', 'guideSwitch', 'guideSwitch'],
  [[kind.FALL_RADAR], ScreenType.fallRadar, 'home-fallDownRadar', 'fallDown', 'falldownradar', 'fallDownDevice', 'fallDown'],
  [[kind.DOUBLE_CURTAIN], ScreenType.doubleCurtain, 'home-curtain', 'curtain', 'curtain', 'curtain', 'curtain'],
  [[kind.SPOTLIGHT], ScreenType.lamp, 'home-lamp', 'lamp', 'lamp', 'spotLight', 'spotLight'],
  [[kind.DOOR_LOCK], ScreenType.doorLock, 'home-smartLock', 'smartLock', 'smartlock', 'smartLock', 'smartLock'],
  [[kind.THREE_IN_ONE_PANEL], ScreenType.threeInOneController, 'home-tempControl', 'dimmingPanel', 'tempcontrol', 'tempControl', 'tempControl'],
  [[kind.MASTER_SWITCH_CONTROLLER], ScreenType.threeInOneController, 'home-tempControl2', 'dimmingPanel2', 'tempcontrol2', 'tempControl2', 'tempControl2'],
  [[kind.PRESENCE_RADAR], ScreenType.presenceRadar, 'home-bodyRadar', 'bodyRadar', 'bodyradar', 'bodyRadar', 'bodyRadar'],
  [[kind.LAMP_WITHOUT_PICTURES], ScreenType.lamp],
  [[kind.DAY_NIGHT_CURTAIN], ScreenType.dayNightCurtain, 'home-curtain', 'curtain', 'curtain', 'curtain', 'curtain'],
  [[kind.SLAT_CURTAIN], ScreenType.slatCurtain, 'home-curtain', 'curtain', 'curtain', 'curtain', 'curtain'],
  [[kind.DREAMS_CURTAIN], ScreenType.dreamsCurtain, 'home-curtain', 'curtain', 'curtain', 'curtain', 'curtain'],
  [[kind.FRESH_AIR_CONTROLLER], ScreenType.freshAirController, 'home-freshControl', 'freshControl', 'freshControl', 'freshAirControl', 'freshControl'],
  [[kind.CURTAIN_SENSOR], ScreenType.securitySensor, 'home-icd', 'icd', 'icd', 'icd', 'icd'],
  [[kind.RGBW_LAMP], ScreenType.rgbwLamp, 'home-rgbw', 'rgbw', 'rgbw', 'RGBW', 'RGBW'],
  [[kind.PUSH_ROD], ScreenType.pushRod, 'home-pushrod', 'pushRod', 'pushrod', 'pushrod', 'pushrod'],
  [[kind.CAPILLARY_TUBE], ScreenType.fiveConstantPart, 'home-capillaryTube', 'capillarytube', 'capillarytube', 'capillarytube', 'capillarytube'],
  [[kind.FAN_COIL_UNIT], ScreenType.fiveConstantPart, 'home-fanCoilUnit', 'fancoilunit', 'fancoilunit', 'fancoilunit', 'fancoilunit'],
  [[kind.RETURN_AIR], ScreenType.fiveConstantPart, 'home-returnAir', 'returnair', 'returnair', 'returnair', 'returnair'],
  [[kind.HVAC_HOST], ScreenType.fiveConstantPart, 'home-hvacEngine', 'hvacengine', 'hvacengine', 'hvacengine', 'hvacengine'],
  [[kind.DRAWER], ScreenType.fiveConstantPart, 'home-drawer', 'drawer', 'drawer', 'drawer', 'drawer'],
  [[kind.DIGITAL_DISPLAY], ScreenType.fiveConstantPart, 'home-digitalScreen', 'digitalscreen', 'digitalscreen', 'digitalscreen', 'digitalscreen'],
  [[kind.RIPPLE_NP_PANEL_61], ScreenType.rippleNpPanel61, SAME, 'ripplePanel', SAME, 'rippleNP', ''],
  [[kind.RIPPLE_PANEL], ScreenType.ripplePanel, SAME, 'ripplePanel', SAME, 'ripplePanel', ''],
  [[kind.INFRARED_CONTROLLER], ScreenType.infraredController, SAME, 'infrared', SAME, 'infraredControl', ''],
  [[kind.ARMING_UNIT], ScreenType.armingUnit, 'home-CCSecurity', 'CCSecurity', SAME, 'CCSecurity', 'CCSecurity'],
  [[kind.TEMPERATURE_CONTROLLER], ScreenType.temperatureController, 'home-tempControl', 'dimmingPanel', 'tempcontrol', 'tempControl', 'tempControl'],
  [[kind.RIPPLE_NP_PANEL_66], ScreenType.rippleNpPanel66, SAME, 'rippleNP', SAME, 'rippleNP', ''],
  [[kind.MIXING_CENTRE], ScreenType.mixingCentre],
  [[kind.ROOM_TERMINAL], ScreenType.roomTerminal, '', 'hvacterminal', '', 'hvacterminal', ''],
]

/**
 * Read only by `setPanelImg`, and free to differ from the device column above:
 * `WIFI_TEMPERATURE_PANEL` is 'wifiPanel' here but 'tempControl' there. A category that is missing
 * here gets the plain 'panel', so a new panel with a picture of its own needs an entry.
 */
const panelPictures: Record<number, string> = {
  [kind.WIFI_TEMPERATURE_PANEL]: 'wifiPanel',
  [kind.HVAC_GATEWAY]: 'zhGateway',
  [kind.ANDROID_PANEL]: 'androidGateway',
  [kind.ON_OFF_DEVICE]: 'onOffDevice',
  [kind.KNOB_PANEL]: 'knobPanel',
  [kind.ANDROID_GATEWAY]: 'androidGateway',
  [kind.THREE_IN_ONE_PANEL]: 'tempControl',
  [kind.RIPPLE_NP_PANEL_61]: 'ripplePanel',
  [kind.RIPPLE_PANEL]: 'ripplePanel',
  [kind.INFRARED_CONTROLLER]: 'infraredControl',
  [kind.TEMPERATURE_CONTROLLER]: 'tempControl',
  [kind.RIPPLE_NP_PANEL_66]: 'rippleNP',
}

// The device settings preselect the first name found inside a category's name, so the order matters.
const pictureChoices = {
  空调: kind.AIR_CONDITIONER_1,
  窗帘: kind.CURTAIN,
  卷帘: kind.ROLLER_SHUTTER,
  灯光: kind.PLAIN_LAMP,
  新风: kind.FRESH_AIR_UNIT,
  地暖: kind.FLOOR_HEATING,
  RGBW调光灯: kind.RGBW_LAMP,
  电动推杆: kind.PUSH_ROD,
  毛细管: kind.CAPILLARY_TUBE,
  风机盘管: kind.FAN_COIL_UNIT,
  回风: kind.RETURN_AIR,
  暖通主机: kind.HVAC_HOST,
  抽屉: kind.DRAWER,
  数码显示屏: kind.DIGITAL_DISPLAY,
  '1路导轨空开': kind.RAIL_BREAKER,
  智能插座: kind.SOCKET,
  开关通断器: kind.ON_OFF_DEVICE,
  推窗器: kind.PUSH_WINDOW,
  新风控制器: kind.FRESH_AIR_CONTROLLER,
  三合一温控执行器: kind.THREE_IN_ONE_PANEL,
  '三合一温控执行器(总开关)': kind.MASTER_SWITCH_CONTROLLER,
  人体移动传感器: kind.MOTION_SENSOR,
  紧急按钮: kind.EMERGENCY_BUTTON,
  燃气检测传感器: kind.GAS_SENSOR,
  烟雾报警器: kind.SMOKE_ALARM,
  水浸传感器: kind.WATER_SENSOR,
  温湿度传感器: kind.THERMOMETER,
  门磁传感器: kind.DOOR_SENSOR,
  声光报警器: kind.SIREN,
  智能空气盒子: kind.AIR_BOX,
  音乐播放器: kind.MUSIC_PLAYER,
  人体跌倒感应: kind.FALL_RADAR,
  雷达人体存在传感器: kind.PRESENCE_RADAR,
  红外幕帘传感器: kind.CURTAIN_SENSOR,
  智能门锁: kind.DOOR_LOCK,
  智能阀门: kind.VALVE,
}

/** A `category_id`, as a number or as its decimal text. */
type Category = number | string | null | undefined

/**
 * What can't be read as a number becomes NaN, which keeps the type a plain number and matches no
 * listed category. Both the map and `includes` would find NaN if a list held it, so an undefined
 * constant must not slip in as a category through a conversion.
 */
const numberOf = (category: Category) => asNumber(category) ?? NaN

/**
 * Each category of a row becomes a key of its own that leads to the same row object, so the row
 * with three lamps gives three entries. If a category stood in two rows, the later row would
 * silently win. The keys are numbers and a map doesn't convert, so a category given as text has to
 * pass through `numberOf` first.
 */
const rowsByCategory = new Map(rows.flatMap((row) => row[0].map((category) => [category, row])))
const rowOf = (category: Category) => rowsByCategory.get(numberOf(category))

/**
 * Makes a test that remembers its list and takes a category as number or text. It doesn't use
 * `this`, so the catalogue's members made with it can be handed on as plain functions.
 */
function family(...members: number[]) {
  return (category: Category) => members.includes(numberOf(category))
}

const devicePicture = (stem: string) => `/static/newDeviceImgs/${stem}-img.png`

/**
 * The two skipped places are the categories and the screen type. The defaults cover an unknown
 * category and a row without pictures alike, since both leave the stems undefined; a stem that is
 * '' or `SAME` passes unchanged.
 */
function picturesOf(category: Category) {
  const [, , home = '', pad = '', add = '', stem = '', icon = ''] = rowOf(category) ?? []
  // The `&&` keeps '' as '' so that callers can test for a missing picture. Without it they would
  // get the path of a file named just '-img.png'.
  const device = stem && devicePicture(stem)
  // Has to follow `device` and precede the icon, because each may borrow from the one before.
  // `INFRARED_FAN` has `SAME` here and so gets '/static/newDeviceImgs/InfraredFan-img.png', while
  // `WALL_PANEL` gets '/static/deviceAddImgs/d-panel-img.png', which its icon then borrows.
  const addList = add === SAME ? device : add && `/static/deviceAddImgs/d-${add}-img.png`
  return {
    device,
    addList,
    homeList: home === SAME ? device : home && `/static/homeImgs/${home}.png`,
    padPrefix: pad && `/static/padGroupImgs/deviceImgs/pad_${pad}_`,
    iconPrefix: icon === SAME ? addList : icon && `/static/newDeviceIcons/d-${icon}-`,
  }
}

/**
 * Membership reaches further than pictures: `equipmentType` answers 1 for these, and the parameter
 * rows take that as the sign of a panel. Their key settings then open the choice of a key type,
 * and the special case for the alarm push by name no longer applies.
 */
const hasOwnFirmware = family(
  ...kind.ANDROID_PANELS,
  kind.WALL_PANEL,
  kind.WIFI_TEMPERATURE_PANEL,
  kind.HVAC_GATEWAY,
  kind.ON_OFF_DEVICE,
  kind.KNOB_PANEL,
  kind.THREE_IN_ONE_PANEL,
  kind.RIPPLE_NP_PANEL_61,
  kind.RIPPLE_PANEL,
  kind.RIPPLE_NP_PANEL_66,
)

/** A table's entry for the screen type of a category. */
export function entryFor<Entry>(table: ByScreenType<Entry>, category: Category) {
  const screenType = rowOf(category)?.[1]
  // Compares with undefined instead of testing for truth, so a screen type numbered 0 would still
  // find its entry.
  return screenType === undefined ? undefined : table[screenType]
}

/** What the screens need to know of a device's category. A picture is '' where the kind has none. */
export const deviceTypeCatalog = {
  /** The screen type, which chooses the control screen. It is not a category number. */
  deviceType: (category: Category) => rowOf(category)?.[1],

  /** 1 for panels, gateways and other devices with firmware of their own. */
  equipmentType: (category: Category) => (hasOwnFirmware(category) ? 1 : 0),
  /** Devices whose values an automation may synchronise. */
  passThroughDeviceType: family(
    ...kind.AIR_CONDITIONERS,
    kind.FLOOR_HEATING,
    kind.FRESH_AIR_UNIT,
    kind.WIFI_TEMPERATURE_PANEL,
    kind.THREE_IN_ONE_PANEL,
    kind.MASTER_SWITCH_CONTROLLER,
    kind.TEMPERATURE_CONTROLLER,
  ),
  filterSensorType: family(
    kind.MOTION_SENSOR,
    kind.EMERGENCY_BUTTON,
    kind.GAS_SENSOR,
    kind.SMOKE_ALARM,
    kind.WATER_SENSOR,
    kind.THERMOMETER,
    kind.DOOR_SENSOR,
    kind.AIR_BOX,
    kind.FALL_RADAR,
    kind.DOOR_LOCK,
    kind.PRESENCE_RADAR,
    kind.CURTAIN_SENSOR,
  ),
  filterLampType: family(
    kind.PLAIN_LAMP,
    kind.TUNABLE_WHITE_LAMP,
    kind.COLOUR_LAMP,
    kind.DIMMABLE_LAMP,
    kind.SPOTLIGHT,
    kind.LAMP_WITHOUT_PICTURES,
    kind.RGBW_LAMP,
  ),
  filterCurtainType: family(
    kind.CURTAIN,
    kind.ROLLER_SHUTTER,
    kind.DOUBLE_CURTAIN,
    kind.DAY_NIGHT_CURTAIN,
    kind.SLAT_CURTAIN,
    kind.DREAMS_CURTAIN,
  ),
  filterFloorType: family(kind.FLOOR_HEATING),
  filterAirType: family(...kind.AIR_CONDITIONERS),
  filterMusicType: family(kind.MUSIC_PLAYER),
  /** Appliances learned on an infrared controller. */
  filterInfraredType: family(...kind.INFRARED_APPLIANCES),
  /** Parts of the five-constant system. */
  filterConstantType: family(kind.HVAC_HOST, kind.MIXING_CENTRE, kind.ROOM_TERMINAL),
  /** Devices that a key of a ripple panel may control. */
  filterRipplePanelType: family(
    kind.AIR_CONDITIONER_4,
    kind.FLOOR_HEATING,
    kind.FRESH_AIR_UNIT,
    kind.CURTAIN,
    kind.PLAIN_LAMP,
    kind.VALVE,
    kind.SOCKET,
    kind.TUNABLE_WHITE_LAMP,
    kind.COLOUR_LAMP,
    kind.ON_OFF_DEVICE,
    kind.DIMMABLE_LAMP,
    kind.PUSH_WINDOW,
    kind.ROLLER_SHUTTER,
    kind.SPOTLIGHT,
    kind.LAMP_WITHOUT_PICTURES,
    kind.DAY_NIGHT_CURTAIN,
    kind.SLAT_CURTAIN,
    kind.DREAMS_CURTAIN,
    kind.FRESH_AIR_CONTROLLER,
    kind.RGBW_LAMP,
  ),

  // A whole path, unlike the pad's prefix. Where the row says `SAME`, as for `RIPPLE_PANEL`, it is
  // the device picture.
  setHomeDeviceImg: (category: Category) => picturesOf(category).homeList,
  /** A prefix: the caller appends "on.png" or "off.png". */
  setPadDeviceImg: (category: Category) => picturesOf(category).padPrefix,
  /** The pad's picture of a device, for lists that show no state. Empty where there is none. */
  padPicture(category: Category) {
    const { padPrefix, device } = picturesOf(category)
    // A sensor that is on is raising its alarm, and a knob panel shares its prefix with the thermostats.
    const screenType = rowOf(category)?.[1]
    // Both exceptions return the picture that shows no state: `MOTION_SENSOR` gives
    // '/static/newDeviceImgs/bodySensor-img.png', where a socket goes on to
    // '/static/padGroupImgs/deviceImgs/pad_socket_on.png'. The test is by screen type, so
    // `THERMOMETER`, which has a screen type of its own, is not among the exceptions and gets its
    // "on" picture.
    if (screenType === ScreenType.securitySensor || screenType === ScreenType.knobPanel) return device
    return padPrefix && `${padPrefix}on.png`
  },
  setAddDeviceImg: (category: Category) => picturesOf(category).addList,
  // The picture that `SAME` finally leads to. It is '' for the kinds whose row ends after the
  // screen type.
  setDeviceNewImg: (category: Category) => picturesOf(category).device,
  /** A prefix for "on.png" or "off.png", but a whole path where the row says `SAME`. */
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
