import type { EquipmentAct } from '../../src/types/records'
import { rangeOf } from './devices'
import type { Device, Home } from './state'

const ALARMING = /^(报警|告警|有人|跌倒|触发|打开|开)/

/** The function by which a device raises an alarm, and the value that does it. */
export function alarmingValue(device: Device, given?: EquipmentAct) {
  const fn =
    given ?? device.equipment_act.find(({ act_name, is_set }) => is_set === 1 && act_name !== '告警推送')
  if (!fn) throw new Error(`${device.equipment_name} has nothing to raise an alarm with`)
  return { fn, value: String(rangeOf(fn).find(({ name }) => ALARMING.test(name))?.value ?? 1) }
}

/** What an alarm's frame and its notification carry. */
export function alarmPayload({ home_name }: Home, device: Device, fn: EquipmentAct) {
  const { equipment_id, equipment_name, room_name, category_id, category_name } = device
  const { act_name, show_name, value } = fn
  const value_range = JSON.stringify(rangeOf(fn))
  return {
    // Swedish writes local times as 2024-05-07 09:03:01.
    time: new Date().toLocaleString('sv'),
    alarm_info: {
      equipment_id,
      equipment_name,
      room_name,
      home_name,
      category_id,
      // An alarm names the kind in words, without the sub-kind.
      category_name: category_name.split(';')[0],
      act_name,
      show_name,
      value,
      value_range,
    },
  }
}
