/** By category: the names of the phone's background and picture, and of the pad's two pictures. */
const PICTURES: Record<number, [background: string, phone: string, pad: string]> = {
  9: ['bodySensor', 'bodySensor', 'bodySensorImgs/c_bodySensor'],
  10: ['sos', 'sosButton', 'sosSensorImgs/c_sosSensor'],
  11: ['gas', 'gasSensor', 'gasSensorImgs/c_gasSensor'],
  12: ['smoke', 'smokeSensor', 'smokeSensorImgs/c_smoke'],
  13: ['water', 'waterSensor', 'waterSensorImgs/c_waterSensor'],
  14: ['valve', 'smartValve', 'smartValveImgs/c_smartValve'],
  16: ['door', 'doorSensor', 'doorSensorImgs/c_doorSensor'],
  17: ['soundLight', 'soundLightSensor', 'soundAlarmImgs/c_soundAlarm'],
  52: ['icd', 'InfraredCurtainDetector', 'icdImgs/c_icd'],
}

/** By category: the alarm mark's text, and the titles of a record of value 0 and of any other. */
const WORDS: Record<number, [mark: string, quiet: string, raised: string]> = {
  9: ['有人经过', '人已离开', '感应到人'],
  10: ['紧急呼叫', '紧急呼叫', '紧急呼叫'],
  11: ['燃气报警', '设备正常', '燃气报警'],
  12: ['烟雾报警', '设备正常', '烟雾报警'],
  13: ['溢水报警', '设备正常', '溢水报警'],
  14: ['阀门开启', '阀门关闭', '阀门开启'],
  16: ['门磁分开', '门磁关闭', '门磁开启'],
  17: ['声光报警', '声光报警关闭', '声光报警打开'],
  52: ['', '人已离开', '有人经过'],
}

/** What tells one kind of security sensor from another on the screen. */
export function sensorKind(categoryId: number) {
  const [background, phone, pad] = PICTURES[categoryId] ?? PICTURES[9] ?? []
  const [alarmText = '', quietTitle = '', raisedTitle = ''] = WORDS[categoryId] ?? []
  return {
    background: `/static/backgroundImgs/${background}-back-img.png`,
    picture: `/static/sensorDeviceImgs/${phone}.png`,
    padPictures: pad ?? '',
    alarmText,
    quietTitle,
    raisedTitle,
  }
}
