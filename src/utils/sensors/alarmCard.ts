/*
 * Turns an alarm into the texts of its card. A battery alarm gets a fixed title and its level. For
 * any other, eventOf looks up the words by category in the table that the card's size selects, and
 * falls back on the function's own names.
 */
import * as kind from '@/utils/categories'
import { currentOption, optionLabel } from '@/utils/deviceFunctions'
import { asRecord, asText, asWholeNumber } from '@/utils/values'

type EventWords = Record<number, [raised: string, ended: string]>

const PHONE_EVENTS: EventWords = {
  [kind.MOTION_SENSOR]: ['检测有人', '人已离开'],
  [kind.EMERGENCY_BUTTON]: ['紧急呼叫', '紧急呼叫'],
  [kind.GAS_SENSOR]: ['燃气告警', '告警解除'],
  [kind.SMOKE_ALARM]: ['烟雾告警', '报警解除'],
  [kind.WATER_SENSOR]: ['溢水告警', '报警解除'],
  [kind.VALVE]: ['阀门开启', '阀门关闭'],
  [kind.DOOR_SENSOR]: ['门磁开启', '门磁闭合'],
  [kind.SIREN]: ['声光报警', '报警解除'],
}
/**
 * Only the motion texts differ on the pad. Their key has to follow the spread to replace the
 * phone's.
 */
const PAD_EVENTS: EventWords = { ...PHONE_EVENTS, [kind.MOTION_SENSOR]: ['检测有人通过', '检测人已离开'] }

function eventOf(info: Record<string, unknown>, events: EventWords) {
  const entry = info.act_name === '报警开关' ? currentOption(info) : undefined
  const words = entry && events[asWholeNumber(info.category_id) ?? -1]
  // Any label but 开 counts as ended: a DOOR_SENSOR gives 门磁开启 for 开 and 门磁闭合 otherwise. Without
  // words, show_name is used, then act_name.
  return words ? words[optionLabel(entry) === '开' ? 0 : 1] : asText(info.show_name) || asText(info.act_name)
}

/** The texts of an alarm's card. The alarm comes from outside and may be anything. */
export function alarmCard(alarm: unknown, size: 'phone' | 'pad') {
  const { alarm_info, time } = asRecord(alarm)
  const info = asRecord(alarm_info)
  const isBattery = asText(info.act_name).includes('电量')
  const value = asText(info.value)
  return {
    isBattery,
    homeName: asText(info.home_name),
    roomName: asText(info.room_name),
    deviceName: asText(info.equipment_name) || '设备',
    categoryName: asText(info.category_name),
    time: asText(time),
    actionName: isBattery ? '低电量告警' : eventOf(info, size === 'pad' ? PAD_EVENTS : PHONE_EVENTS),
    valueName: isBattery && value !== '' ? `${value}%` : '',
  }
}
