import { createCipheriv } from 'node:crypto'
import type { LoginRecord } from '../../src/types/records'
import type { AccountName } from '../accounts'
import type { HomeKind } from '../homes'
import { alarmingValue, alarmPayload } from './alarms'
import type { DevicePlan } from './devicePlan'
import { addDevice, deviceNamed, functionNamed, LEFT_NETWORK, onWire, report } from './devices'
import { currentHome } from './homes'
import { accountNamed, seed, seededHome } from './seed'
import type { Site } from './server'
import { withTextIds, type IdForm } from './textIds'
import { homeContext } from './tokens'
import { trafficControl } from './trafficControl'

export type Control = ReturnType<typeof createControl>

/** Controls the simulator, for tests and for `npm run sim`. Devices are named as the app shows them. */
export function createControl(site: Site) {
  const { world, parts } = site
  const home = (kind: HomeKind = 'wifi') => seededHome(world, kind)

  function find(name: string) {
    const owner = world.state.homes.find(({ devices }) =>
      devices.some((device) => device.equipment_name === name),
    )
    if (!owner) throw new Error(`There is no device ${name}`)
    return { home: owner, device: deviceNamed(owner, name) }
  }

  /** Sends a notification to every phone; "click" is one that the user has tapped. */
  function notify(payload: unknown, type: 'receive' | 'click' = 'receive') {
    for (const phone of world.phones.keys()) phone.send(JSON.stringify({ type, payload }))
  }

  return {
    ...trafficControl(site),
    world,
    /** The live records: a change shows in the next reply, and sends no frame. */
    home,
    device: (name: string) => find(name).device,
    /** A copy of a device's record as the app receives it. */
    record: (name: string) => withTextIds(structuredClone(onWire(find(name).device)), world.idForm),
    value: (name: string, fn: string) => functionNamed(find(name).device, fn).value,
    addDevice: (plan: DevicePlan, kind?: HomeKind) => addDevice(world, home(kind), plan),

    /** Starts afresh in the state of a file of `states/`. Tokens and sockets stay good. */
    setState: (name = 'usual') => seed(world, parts, name),

    /** From now on ids travel as text, and must come back so. `requests` still shows the state's numbers. */
    useTextIds: (form: IdForm) => void (world.idForm = form),

    /** The token and the login record that the app would store after a login. */
    signIn(name: AccountName = 'admin', kind?: HomeKind) {
      const account = accountNamed(world, name)
      const context = homeContext(world, account, kind ? home(kind) : currentHome(world, account))
      const loginInfo: LoginRecord = {
        user: account.phone,
        online: true,
        role: account.role,
        gwType: context.gw_type === 1 ? 'knx' : 'wifi',
        home_role: context.home_role,
        user_id: account.user_id,
        logo: '',
        home: context.home,
        debugging: account.role !== 1,
      }
      return { token: context.token, loginInfo: withTextIds(loginInfo, world.idForm) }
    },

    /** The device changes by itself: to a value, or to the option of that name. */
    report(name: string, fn: string, value: string | number) {
      const { home, device } = find(name)
      report(world, home, device, fn, value)
    },

    setOnline(name: string, online: boolean) {
      const { home, device } = find(name)
      device.traits.online = online
      world.push(home, 'push_online', {}, { onlineList: { [device.ref_num]: Number(online) } })
    },

    setInNetwork(name: string, isIn: boolean) {
      const { home, device } = find(name)
      device.status = isIn ? 1 : LEFT_NETWORK
      world.push(home, 'equipment_status', { number: device.ref_num }, { status: device.status })
    },

    /** Sends any frame to every live socket; a text goes as it is. */
    pushFrame: (frame: string | object) =>
      world.pushText(typeof frame === 'string' ? frame : JSON.stringify(frame)),

    notify,

    /** A sensor raises an alarm: on the live socket, or by a notification that the user taps. */
    alarm(name = '厨房水浸', options: { fn?: string; value?: string | number; tapped?: boolean } = {}) {
      const { home, device } = find(name)
      const { fn, value } = alarmingValue(device, options.fn ? functionNamed(device, options.fn) : undefined)
      report(world, home, device, fn, options.value ?? value)
      if (device.equipment_act.some(({ act_name, value }) => act_name === '告警推送' && value === '0')) {
        throw new Error(`${name} changes, but raises no alarm: "告警推送" is off in its settings.`)
      }
      const payload = alarmPayload(home, device, fn)
      if (options.tapped) notify({ action: 'push_alarmInfo', ...payload }, 'click')
      else world.push(home, 'push_alarmInfo', {}, payload)
      return payload
    },

    /** The text of the code that a scan reads to join a home. */
    joinCode(kind?: HomeKind, page = world.settings.joinPaths[0]) {
      const cipher = createCipheriv('aes-128-cbc', world.settings.aesDecryptKey, Buffer.alloc(16))
      const plain = JSON.stringify({ page, data: { home: home(kind).home_id } })
      return Buffer.concat([cipher.update(plain), cipher.final()]).toString('base64')
    },
  }
}
