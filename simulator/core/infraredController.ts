// What an infrared controller keeps beside its record.
import { decimalToHexadecimal } from '../../src/utils/infrared/infraredCodes'
import { defineStore, type Device, type Home } from './state'
import type { World } from './world'

interface Controller {
  /** The `brand_num` last matched, by `ir_types`. */
  codes: Record<string, string>
  /** The slots that hold a signal, whether or not an appliance has been saved with them. */
  learned: Set<string>
  /** What the next signal is wanted for. */
  awaits?: { slot: string } | { ir_types: string }
  /** Whether somebody points a remote at it shortly after it begins to listen. Else `pointRemote` does. */
  isAttended: boolean
}

export const controllerOf = defineStore<Device, Controller>(() => ({
  codes: {},
  learned: new Set(),
  isAttended: true,
}))

/** The `brand_num` with which an appliance was saved. */
export const savedCodeOf = defineStore<Device, { brand_num?: string }>(() => ({}))

/** Every brand table has this code. */
const USUAL_CODE = 26

/** Somebody presses a key of a remote with this library code in front of the controller. */
export function pointRemote(world: World, home: Home, hub: Device, code = USUAL_CODE) {
  const controller = controllerOf(hub)
  const { awaits } = controller
  controller.awaits = undefined
  if (!awaits) return
  if ('slot' in awaits) {
    controller.learned.add(awaits.slot)
    world.push(home, 'ir_button_num', { number: hub.ref_num, num: awaits.slot }, { value: 1 })
  } else {
    world.push(home, 'add_handset_fit', { number: hub.ref_num }, { ir_code: decimalToHexadecimal(code, 4) })
  }
}

export function listen(world: World, home: Home, hub: Device, awaits: Controller['awaits']) {
  const controller = controllerOf(hub)
  controller.awaits = awaits
  if (controller.isAttended)
    world.after(2500, () => controller.awaits === awaits && pointRemote(world, home, hub))
}
