// Devices that join during a scan, and the question whether a gateway has come online.
import {
  addDevice,
  choice,
  defineOperations,
  defineStore,
  device,
  level,
  onWire,
  power,
  refuse,
  toggle,
  type DevicePlan,
  type Home,
  type World,
} from '../kit'
import { UNPACKED_GWID, unpackedOf } from '../services/unpackedGateway'

/**
 * The wait before each device of a scan joins, the first included.
 */
const JOIN_PERIOD = 2000
const NOT_ONLINE = '网关不在线'

/** `waiting` are the devices in pairing mode; each joins once. */
const scanOf = defineStore<Home, { waiting: DevicePlan[]; stop?(): void }>(() => ({
  waiting: [
    device('新调光灯', '', 28, [power(), level('亮度', 0, 100, 80)]),
    device(
      '新双键面板',
      '',
      3,
      [
        toggle('开关1', false, { show_name: '左键', now_type: 1 }),
        toggle('开关2', false, { show_name: '右键', now_type: 1 }),
      ],
      { panel: true, unlisted: true },
    ),
    device('新门磁', '', 16, [choice('状态', ['关闭', '打开'])]),
  ],
}))

/** A device joins the home, in its first room, and is announced. */
function joinDevice(world: World, home: Home, plan: DevicePlan) {
  // A plan without a room goes to the first room of the home, or keeps an empty room name if there
  // are no rooms.
  const joined = addDevice(world, home, {
    ...plan,
    room_name: plan.room_name || (home.rooms[0]?.room_name ?? ''),
  })
  // Both ids come from the added record, so the device must be in the home before it can be
  // announced.
  const topic = { number: joined.ref_num, info_id: joined.equipment_id }
  world.push(home, plan.panel ? 'add_panel' : 'add_equipment', topic, { display: onWire(joined) })
  world.push(home, 'push_online', {}, { onlineList: { [joined.ref_num]: 1 } })
  return joined
}

/**
 * The unpacked gateway is online just in the home that its own record names. Any other gwid has to
 * equal that of the home's gateway; the empty one is excluded, since a home without a gateway
 * holds it too and would match.
 */
function isOnline(world: World, home: Home, gwid: string) {
  if (gwid === UNPACKED_GWID) return unpackedOf(world.state).onlineIn === home.home
  return gwid !== '' && gwid === home.gateway.gwid
}

export default defineOperations({
  addNewDevice(_, { world, managedHome: home }) {
    if (home.gateway.gwid === '') refuse('该家庭还未绑定网关')
    const scan = scanOf(home)
    // One timer is pending at a time, and its callback sets the next. With three devices waiting
    // they join after 2000, 4000 and 6000; the fourth call finds the list empty and ends the
    // chain.
    function admitNext() {
      scan.stop = world.after(JOIN_PERIOD, () => {
        const plan = scan.waiting.shift()
        if (!plan) return
        joinDevice(world, home, plan)
        admitNext()
      })
    }
    // Cancels the timer of an earlier scan, so that two chains never run side by side. The waiting
    // list is kept, and a repeated scan goes on with the devices that have not joined yet.
    scan.stop?.()
    admitNext()
  },

  // Stops the pending timer but leaves the waiting devices for a later scan.
  stopAddNewDevice: (_, { managedHome }) => scanOf(managedHome).stop?.(),

  gatewayIsOnline(fields, { world, home }) {
    // The home field is optional; if sent, it must name the home of the call.
    if (fields.home !== undefined && fields.home !== home.home) refuse('家庭不存在')
    if (!isOnline(world, home, home.gateway.gwid)) refuse(NOT_ONLINE)
  },

  isOnlineGateway({ ref_num }, { world, home }) {
    // Here ref_num carries the gwid to ask about, which need not be that of the home's own
    // gateway.
    if (!isOnline(world, home, ref_num)) refuse(NOT_ONLINE)
  },
})
