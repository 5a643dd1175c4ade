/*
 * Draws the pictures of the sensors and alarms for phone and pad. Devices with a regular set of
 * pictures are rows of SECURITY, and each row is expanded into a background, a phone pair and a
 * pad trio. Radars, the air box and the thermometer have other sets and are written out after
 * them. Marks that occur under several names are drawn once as constants, so a change to one shows
 * in all its places.
 */
import * as mdi from '@mdi/js'
import { device, type DeviceKind } from '../devices'
import {
  backdrop,
  badge,
  circle,
  faded,
  folder,
  glyph,
  icon,
  illustration,
  palette,
  placed,
  rect,
  svg,
  type Mood,
} from '../kit'

/** Dark enough for white text whatever its mood. */
const ground = (mood: Mood) =>
  svg(375, 812, [
    placed(backdrop(mood, 375, 812, false), 0, 0, 375, 812),
    faded(0.72, rect(0, 0, 375, 812, 0, palette.night)),
  ])

/** Pale, so that it doesn't look like a button. */
const softBadge = (path: string) =>
  svg(48, 48, [faded(0.2, circle(24, 24, 24, palette.accent)), icon(path, 24, 24, 27, palette.accent)], 3)

/**
 * Marks the pad's switch pictures by a pale ground and a deep icon. The valve's row takes a plain
 * badge with a power sign instead.
 */
const emblem = (path: string) => badge(path, palette.accentSoft, palette.accentDeep)

/**
 * Returns two entries to be spread into a folder: 'c_bodyRadar' gives that key and
 * 'c_bodyRadar-switch'. The name may start with a subfolder, as in 'airBoxImgs/c_airBox'. Unlike
 * the rows of SECURITY, these devices get no raised picture.
 */
const onPad = (name: string, kind: DeviceKind, switchPicture: string) => ({
  [name]: device(kind, 'plain', 480),
  [`${name}-switch`]: switchPicture,
})

/** A valve that isn't open is shut; the others are at rest. */
const quietAndRaised = (kind: DeviceKind, pixels: number) => ({
  '': device(kind, kind === 'valve' ? false : 'plain', pixels),
  '-raised': device(kind, true, pixels),
})

/** The drawing, the phone's background with its mood, the phone's picture, the pad's pictures and their emblem. */
const SECURITY: [DeviceKind, string, Mood, string, string, string][] = [
  ['motionSensor', 'bodySensor', 'dawn', 'bodySensor', 'bodySensorImgs/c_bodySensor', emblem(mdi.mdiWalk)],
  ['panicButton', 'sos', 'rose', 'sosButton', 'sosSensorImgs/c_sosSensor', emblem(mdi.mdiBellRing)],
  ['gasSensor', 'gas', 'ember', 'gasSensor', 'gasSensorImgs/c_gasSensor', emblem(mdi.mdiFire)],
  ['smokeSensor', 'smoke', 'ember', 'smokeSensor', 'smokeSensorImgs/c_smoke', emblem(mdi.mdiSmokeDetector)],
  ['waterSensor', 'water', 'sea', 'waterSensor', 'waterSensorImgs/c_waterSensor', emblem(mdi.mdiWater)],
  ['valve', 'valve', 'sea', 'smartValve', 'smartValveImgs/c_smartValve', badge(mdi.mdiPower)],
  ['doorSensor', 'door', 'dawn', 'doorSensor', 'doorSensorImgs/c_doorSensor', emblem(mdi.mdiDoor)],
  [
    'siren',
    'soundLight',
    'dusk',
    'soundLightSensor',
    'soundAlarmImgs/c_soundAlarm',
    emblem(mdi.mdiVolumeHigh),
  ],
  ['curtainSensor', 'icd', 'dusk', 'InfraredCurtainDetector', 'icdImgs/c_icd', emblem(mdi.mdiMotionSensor)],
]

/**
 * Spread into the radar folders of both phone and pad, so the keys are picture names in both and a
 * new icon appears in both.
 */
const radarIcons = {
  sensitivity: softBadge(mdi.mdiSpeedometer),
  distance: softBadge(mdi.mdiSignalDistanceVariant),
  lux: softBadge(mdi.mdiWhiteBalanceSunny),
  linkage: softBadge(mdi.mdiLinkVariant),
  delay: softBadge(mdi.mdiTimerOutline),
  lamp: softBadge(mdi.mdiLightbulbOutline),
  perception: softBadge(mdi.mdiBrightnessAuto),
  high: softBadge(mdi.mdiBrightness7),
  low: softBadge(mdi.mdiBrightness4),
  indicator: softBadge(mdi.mdiLedOn),
  detection: softBadge(mdi.mdiRadar),
  push: softBadge(mdi.mdiBellOutline),
}

/**
 * Used as 'fallDown-off' on the phone and 'f-still-img' on the pad; fall is its counterpart for
 * 'fallDown-on' and 'f-fallDown-img'.
 */
const stay = softBadge(mdi.mdiAccountClock)
const fall = softBadge(mdi.mdiAccountAlert)
/**
 * Serves the phone's 'alarm-img' and the 'c_point' of both the valve and the sound alarm on the
 * pad.
 */
const alarmMark = glyph(mdi.mdiAlarmLight, palette.red)
const records = glyph(mdi.mdiHistory, palette.accent)
const thermometer = glyph(mdi.mdiThermometer, palette.accent)

/**
 * The valve's row gives 'valve-back-img', then 'smartValve' and 'smartValve-raised' at 576 pixels,
 * then 'smartValveImgs/c_smartValve' at 480 with its '-raised' and '-switch'. The names are
 * spelled out in the row because they don't follow from the kind: the panic button is 'sos' in one
 * folder and 'sosButton' in the next.
 */
export default [
  ...SECURITY.flatMap(([kind, background, mood, phone, pad, switchPicture]) => [
    folder('backgroundImgs', { [`${background}-back-img`]: ground(mood) }),
    folder('sensorDeviceImgs', { [`${phone}*`]: quietAndRaised(kind, 576) }),
    folder('padGroupImgs', { [`${pad}*`]: { ...quietAndRaised(kind, 480), '-switch': switchPicture } }),
  ]),
  folder('sensorDeviceImgs', {
    'monitor-img': records,
    'alarm-img': alarmMark,
    smartAirBox: device('airBox', true, 576),
  }),
  folder('tempHumiditySensorImgs', { 'temp-img': thermometer }),
  folder('bodyRadarImgs', { ...radarIcons, 'bodyRadar-img': device('presenceRadar', true, 576) }),
  folder('fallDownRadarImgs', {
    fallDownRadar: device('fallRadar', true, 576),
    'nobody-img': glyph(mdi.mdiAccountOffOutline),
    'still-img': glyph(mdi.mdiHumanMale, palette.green),
    'active-img': glyph(mdi.mdiWalk, palette.green),
    'fallDown-off': stay,
    'fallDown-on': fall,
    'f-time': softBadge(mdi.mdiTimerAlertOutline),
    's-time': softBadge(mdi.mdiTimerSand),
  }),
  folder('padGroupImgs/bodyRadarImgs', {
    ...radarIcons,
    ...onPad('c_bodyRadar', 'presenceRadar', emblem(mdi.mdiRadar)),
  }),
  folder('padGroupImgs', {
    'smartValveImgs/c_jk': records,
    'smartValveImgs/c_point': alarmMark,
    'soundAlarmImgs/c_point': alarmMark,
    'logo/alarm_img': illustration(mdi.mdiAlarmLight, palette.red),
    'tempHumSensorImgs/c_temp_img': thermometer,
    'fallDownDeviceImgs/f-still-img': stay,
    'fallDownDeviceImgs/f-fallDown-img': fall,
    ...onPad('airBoxImgs/c_airBox', 'airBox', emblem(mdi.mdiLeaf)),
    ...onPad('tempHumSensorImgs/c_tempHum', 'thermometer', emblem(mdi.mdiWaterPercent)),
    ...onPad('fallDownDeviceImgs/c_fallDown', 'fallRadar', emblem(mdi.mdiShieldAccount)),
  }),
]
