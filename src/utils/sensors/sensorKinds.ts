import * as kind from '@/utils/categories'

/** By category: the names of the phone's background and picture, and of the pad's two pictures. */
const PICTURES: Record<number, [background: string, phone: string, pad: string]> = {
  [kind.MOTION_SENSOR]: ['bodySensor', 'bodySensor', 'bodySensorImgs/c_bodySensor'],
  [kind.EMERGENCY_BUTTON]: ['sos', 'sosButton', 'sosSensorImgs/c_sosSensor'],
  [kind.GAS_SENSOR]: ['gas', 'gasSensor', 'gasSensorImgs/c_gasSensor'],
  [kind.SMOKE_ALARM]: ['smoke', 'smokeSensor', 'smokeSensorImgs/c_smoke'],
  [kind.WATER_SENSOR]: ['water', 'waterSensor', 'waterSensorImgs/c_waterSensor'],
  [kind.VALVE]: ['valve', 'smartValve', 'smartValveImgs/c_smartValve'],
  [kind.DOOR_SENSOR]: ['door', 'doorSensor', 'doorSensorImgs/c_doorSensor'],
  [kind.SIREN]: ['soundLight', 'soundLightSensor', 'soundAlarmImgs/c_soundAlarm'],
  [kind.CURTAIN_SENSOR]: ['icd', 'InfraredCurtainDetector', 'icdImgs/c_icd'],
}

/** By category: the alarm mark's text, and the titles of a record of value 0 and of any other. */
const WORDS: Record<number, [mark: string, quiet: string, raised: string]> = {
  [kind.MOTION_SENSOR]: ['有人经过', '人已离开', '感应到人'],
  [kind.EMERGENCY_BUTTON]: ['紧急呼叫', '紧急呼叫', '紧急呼叫'],
  [kind.GAS_SENSOR]: ['燃气报警', '设备正常', '燃气报警'],
  [kind.SMOKE_ALARM]: ['烟雾报警', '设备正常', '烟雾报警'],
  [kind.WATER_SENSOR]: ['溢水报警', '设备正常', '溢水报警'],
  [kind.VALVE]: ['阀门开启', '阀门关闭', '阀门开启'],
  [kind.DOOR_SENSOR]: ['门磁分开', '门磁关闭', '门磁开启'],
  [kind.SIREN]: ['声光报警', '声光报警关闭', '声光报警打开'],
  [kind.CURTAIN_SENSOR]: ['', '人已离开', '有人经过'],
}

/** What tells one kind of security sensor from another on the screen. */
export function sensorKind(categoryId: number) {
  const [background, phone, pad] = PICTURES[categoryId] ?? PICTURES[kind.MOTION_SENSOR] ?? []
  const [alarmText = '', quietTitle = '', raisedTitle = ''] = WORDS[categoryId] ?? []
  return {
    background: `/static/backgroundImgs/${background}-back-img.png`,
    picture: (isRaised: boolean) => `/static/sensorDeviceImgs/${phone}${isRaised ? '-raised' : ''}.png`,
    padPictures: pad ?? '',
    alarmText,
    quietTitle,
    raisedTitle,
  }
}
