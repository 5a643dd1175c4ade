import type { Control } from '../../simulator'
import { rangeOf } from '../../simulator/kit'
import type { App } from '../kit'

/**
 * The commands since the last call, each as "function=value" with an option by its name: a value alone
 * doesn't tell which function got it. An operation other than the usual one is written in front.
 */
export async function takeCommands(app: App, control: Control, usual = 'controlDirect') {
  await app.settle()
  const devices = [...control.home('wifi').devices, ...control.home('knx').devices]
  const commands = control.requests().flatMap(({ path, fields }) => {
    if (!('num' in fields && 'value' in fields)) return []
    // A limit travels without `is_set`.
    const { equipment_id, num, is_set = 2, value } = fields as Record<string, unknown>
    const fn = devices
      .find((device) => device.equipment_id === equipment_id)
      ?.equipment_act.find((fn) => fn.num === num && fn.is_set === is_set)
    const option = fn?.value_type === 0 ? rangeOf(fn).find((entry) => entry.value === value) : undefined
    const operation = path.split('/').at(-1)
    return `${operation === usual ? '' : `${operation} `}${fn?.act_name}=${option?.name ?? value}`
  })
  control.clearRequests()
  return commands
}
