/*
 * Answers queries about devices from those that the call offers. The list operations differ in the
 * filter they hand to listOf, which puts the matches into wire form. Online and off-grid states go
 * another way: they are pushed to the home as messages, and the operation returns nothing.
 */
import { defineOperations, onWire, type Call, type Device } from '../kit'

/** An account without a home has no devices, which is no fault. */
const listOf = (call: Call, belongs: (device: Device) => unknown) => ({
  list: call.homeIfAny ? call.devices.filter(belongs).map(onWire) : [],
})

export default defineOperations({
  getDeviceList: (_, call) =>
    listOf(call, (device) => !device.traits.unlisted && device.equipment_show === 1),
  getAllDevicesData: (_, call) => listOf(call, (device) => device.classif !== 1),
  getPanelList: (_, call) => listOf(call, ({ traits }) => traits.panel),
  invisibleDevicesGet: (_, call) => listOf(call, ({ traits }) => !traits.virtual && !traits.unlisted),
  getDeviceDetail: ({ equipment_id }, call) => onWire(call.device(equipment_id)),

  getZhGatewaySubDevice({ equipment_id }, call) {
    const host = call.device(equipment_id)
    return listOf(call, ({ traits }) => traits.parentId === host.equipment_id)
  },

  getSomeDeviceState({ str }, call) {
    // '12,15' becomes the numbers 12 and 15, since includes compares without converting and text
    // would match no numeric id.
    const ids: unknown[] = str.split(',').map(Number)
    return listOf(call, ({ equipment_id }) => ids.includes(equipment_id))
  },

  getDeviceIsOnline({ ref_num }, call) {
    const asked = ref_num === '' ? call.devices : [call.deviceByRefNum(ref_num)]
    // Where devices share a hardware number, the first is the hardware.
    const states = asked.filter((device) => device.ref_num !== '').reverse()
    // A later entry overwrites an earlier one with the same key, which is why the list was
    // reversed: with the first device online and the second not, 0 is written and then 1.
    const onlineList = Object.fromEntries(
      states.map((device) => [device.ref_num, Number(device.traits.online)]),
    )
    call.world.push(call.home, 'push_online', {}, { onlineList })
  },

  getOffGridState({ ref_num }, { world, home, deviceByRefNum }) {
    world.push(home, 'equipment_status', { number: ref_num }, { status: deviceByRefNum(ref_num).status })
  },
})
