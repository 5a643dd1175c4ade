import type { Equipment, EquipmentAct } from '@/types/records'
import { ask, type AskOptions, type Operation } from './ask'
import { cloudApi } from './cloudApi'
import { optionNamed, SETTING } from './deviceFunctions'
import { expectReport } from './lateReports'
import { isScalar } from './values'

/** Which of the optional fields each command carries unless its caller says otherwise. */
const COMMANDS = {
  controlDevice: { withGateway: true, withTypes: false },
  controlDeviceBack: { withGateway: true, withTypes: true },
  controlSet: { withGateway: true, withTypes: false },
  androidControl: { withGateway: false, withTypes: true },
}

export interface CommandOptions extends AskOptions {
  /** By default a setting goes by `controlSet`, an Android device by `androidControl`, all else by `controlDevice`. */
  operation?: keyof typeof COMMANDS
  withGateway?: boolean
  withTypes?: boolean
  /** Sent in place of the function's own `is_set`. */
  isSet?: number
  /**
   * False leaves the record alone until the device reports: for a value that is only a request, not the
   * device's state.
   */
  keep?: boolean
}

function usualOperation(device: Equipment, fn: EquipmentAct) {
  if (fn.is_set === SETTING) return 'controlSet'
  return device.model.includes('android') ? 'androidControl' : 'controlDevice'
}

/**
 * Sets one function of a device and returns whether that was accepted. An accepted value goes into the
 * device's records. Nothing is sent when the function or the value is missing.
 */
export async function deviceCommand(
  device: Equipment,
  fn: EquipmentAct | undefined,
  value: string | number | undefined,
  options: CommandOptions = {},
) {
  if (!fn || !isScalar(value)) return false
  const name = options.operation ?? usualOperation(device, fn)
  const fields = {
    equipment_id: device.equipment_id,
    ...((options.withGateway ?? COMMANDS[name].withGateway) && { gateway_id: device.gateway_id }),
    is_set: options.isSet ?? fn.is_set,
    ref_num: device.ref_num,
    num: fn.num,
    value: String(value),
    ...((options.withTypes ?? COMMANDS[name].withTypes) && { types: device.types }),
  }

  const conclude = options.keep === false ? undefined : expectReport(device, fn, fields.value)
  const content = await ask(cloudApi[name] as Operation<typeof fields, unknown>, fields, options)
  conclude?.(content !== undefined)
  return content !== undefined
}

/** Sends the option of that name, such as "开". */
export function chooseOption(
  device: Equipment,
  fn: EquipmentAct | undefined,
  name: string,
  options?: CommandOptions,
) {
  return deviceCommand(device, fn, optionNamed(fn, name)?.value, options)
}
