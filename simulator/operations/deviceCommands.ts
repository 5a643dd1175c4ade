/*
 * Checks commands to devices and carries them out, one device at a time or as a cluster. The
 * single operations share command, which finds the device and its function, checks the value and
 * hands over to carryOut. The cluster operation sets the values itself and pushes one message per
 * function number. Both find the function through addressedFunction, which group and settings
 * operations use as well.
 */
import type { FieldsOf } from '../../src/types/operations'
import {
  carryOut,
  checkCopies,
  checkValue,
  defineOperations,
  isEngineerData,
  isReachable,
  MALFORMED,
  refuse,
  type Call,
  type Device,
} from '../kit'

type CommandFields = Omit<FieldsOf<'controlDevice'>, 'is_set'> & { is_set?: number }

/** The function that a request names. Controls and settings may share a number. */
export function addressedFunction(
  device: Device,
  { num, is_set }: { num: string | number; is_set?: number },
) {
  // Numbers are compared as text, so 3 and '3' match. Without is_set a function is compared with
  // itself, and the first one with the number wins. Engineer data matches by number alone,
  // whatever is_set says.
  return (
    device.equipment_act.find(
      (fn) => String(fn.num) === String(num) && ((is_set ?? fn.is_set) === fn.is_set || isEngineerData(fn)),
    ) ??
    refuse(
      `参数错误: ${device.equipment_name}没有 num 为 ${num}、is_set 为 ${is_set ?? '任意'} 的功能`,
      MALFORMED,
    )
  )
}

function command(fields: CommandFields, call: Call) {
  const device = call.device(fields.equipment_id)
  checkCopies<Pick<Device, 'ref_num' | 'gateway_id' | 'types'>>(
    device,
    fields,
    'ref_num',
    'gateway_id',
    'types',
  )
  const fn = addressedFunction(device, fields)
  checkValue(fn, fields.value)
  // Tested after the request itself, so a wrong value sent to an offline device is refused for the
  // value.
  if (!isReachable(device)) refuse('设备不在线')
  carryOut(call.world, call.home, device, fn, fields.value)
}

export default defineOperations({
  controlDevice: command,
  controlDeviceBack: command,
  controlSet: command,
  setTempLimit: command,

  androidControl(fields, call) {
    if (!call.device(fields.equipment_id).model.includes('android')) refuse('该设备不是安卓设备', MALFORMED)
    command(fields, call)
  },

  controlCluster({ equipment_list, value }, { world, home, devices }) {
    // Every target is looked up and checked before a value is set, so one bad entry refuses the
    // whole cluster and leaves all devices as they were.
    const targets = equipment_list.map(({ ref_num, num }) => {
      const device =
        devices.find(
          (device) =>
            device.ref_num === ref_num &&
            device.equipment_act.some((fn) => fn.is_set === 1 && String(fn.num) === String(num)),
        ) ?? refuse('设备不存在')
      const fn = addressedFunction(device, { num, is_set: 1 })
      checkValue(fn, value)
      return { device, fn }
    })
    // Offline devices are dropped without a refusal. If none is left, nothing is set or pushed.
    const reached = targets.filter(({ device }) => isReachable(device))

    // Three lamps addressed by number 1 and one by number 2 give two messages, the first with
    // three entries in its groupsList.
    for (const num of new Set(reached.map(({ fn }) => fn.num))) {
      const together = reached.filter(({ fn }) => fn.num === num)
      for (const { fn } of together) fn.value = value
      const groupsList = together.map(({ device }) => ({
        info_id: device.equipment_id,
        ref_num: device.ref_num,
      }))
      world.push(home, 'control_groups', { num }, { value, groupsList })
    }
    // A device that does more than take the value, as a curtain does, reports the rest by itself.
    for (const { device, fn } of reached)
      if (device.traits.onCommand) carryOut(world, home, device, fn, value)
  },
})
