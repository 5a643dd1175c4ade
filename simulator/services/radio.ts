// The phone's Bluetooth, Wi-Fi and location, as src/platform/radio.ts calls them.
import * as v from 'valibot'
import type { FoundDevice } from '../../src/platform/bluetooth'
import { defineService, defineStore, refuse, type State, type World } from '../kit'
import { handOver, HOME_WIFI, UNPACKED_GWID } from './unpackedGateway'

const GATEWAY: FoundDevice = { deviceId: 'A4:C1:38:00:00:C3', name: 'velmora_gw_00C3', RSSI: -58 }
const SERVICES = [
  { uuid: '00001800-0000-1000-8000-00805F9B34FB', isPrimary: true },
  { uuid: '0000FFF0-0000-1000-8000-00805F9B34FB', isPrimary: true },
] as const
const WIFI_SERVICE = SERVICES[1].uuid
const WIFI_CHARACTERISTIC = '0000FFF1-0000-1000-8000-00805F9B34FB'

/**
 * A function rather than a constant, so that every call builds new arrays and a new record, and a
 * change to one set doesn't show in another.
 */
const usualRadios = () => ({
  networkType: 'wifi',
  /** The network that the phone is on; empty when it can't be read. */
  ssid: HOME_WIFI.ssid,
  locationPermission: 0,
  /** Only the first of them is a gateway that answers. */
  nearby: [GATEWAY, { deviceId: '7C:2A:DB:11:40:9E', name: '运动手环', RSSI: -74 }] as FoundDevice[],
  /** What the gateway gives back after a write. */
  reply: JSON.stringify({ mac: UNPACKED_GWID }),
  /** The calls that fail, each with its error text. */
  failing: {} as Record<string, string>,
  /** The names of all calls so far. */
  calls: [] as string[],
})

/** What the radios find; tests change it. */
export const radiosOf = defineStore<State, ReturnType<typeof usualRadios>>(usualRadios)

/**
 * The envelope of one request. Its `id` comes back in the answer, so the caller can match answers
 * that arrive out of order.
 */
const Call = v.object({ id: v.number(), call: v.string(), fields: v.record(v.string(), v.unknown()) })
const HandoverRecord = v.strictObject({ ssid: v.string(), wifiPD: v.string(), userHome: v.string() })
const SmartConfig = v.object({ ssid: v.optional(v.string()), password: v.string(), customData: v.string() })

type Calls = Record<string, (fields: Record<string, unknown>) => unknown>
type Tell = (event: string, result: object) => void

/**
 * The adapter, the running discovery and the link live in this closure, and the function runs once
 * per socket, so two clients don't share a connection. What the radios find comes from the store
 * of the world's state instead.
 */
function bluetoothCalls(world: World, tell: Tell): Calls {
  const { deviceId } = GATEWAY
  let isOpen = false
  let finding: (() => void)[] | undefined
  let link: { value: string; notifies: boolean } | undefined

  const needAdapter = () => isOpen || refuse('蓝牙未初始化')
  // Gives out the live link object, not a copy, so `write` and `enableNotifications` change the
  // connection itself.
  const linkTo: (fields: Record<string, unknown>) => NonNullable<typeof link> = (fields) =>
    (fields.deviceId === deviceId && link) || refuse('蓝牙未连接')
  function characteristic(fields: Record<string, unknown>) {
    const isKnown = fields.serviceId === WIFI_SERVICE && fields.characteristicId === WIFI_CHARACTERISTIC
    return isKnown ? linkTo(fields) : refuse('没有找到指定特征值')
  }
  // JSON has no binary type, so the bytes travel as numbers: a reply that starts with `{"` starts
  // with 123, 34.
  const tellValue = (value: string) => tell('valueChange', { deviceId, value: [...Buffer.from(value)] })

  return {
    openAdapter: () => void (isOpen = true),
    getAdapterState: () => ({ available: needAdapter(), discovering: !!finding }),
    startDiscovery() {
      needAdapter()
      // A second start drops the timers of the first, or the same devices would be announced
      // twice.
      finding?.forEach((cancel) => cancel())
      // The devices turn up one by one, the first after 600 ms and the second after 1,200 ms. The
      // timers' cancel functions are kept for `stopDiscovery`.
      finding = radiosOf(world.state).nearby.map((device, at) =>
        world.after(600 * (at + 1), () => tell('deviceFound', { devices: [device] })),
      )
    },
    stopDiscovery() {
      needAdapter()
      finding?.forEach((cancel) => cancel())
      finding = undefined
    },
    connect(fields) {
      needAdapter()
      // There is one link at a time: connecting again is refused until `disconnect` has cleared
      // it, even for the same gateway.
      if (fields.deviceId !== deviceId || link) refuse('连接失败')
      link = { value: '', notifies: false }
    },
    disconnect(fields) {
      linkTo(fields)
      link = undefined
    },
    getServices: (fields) => linkTo(fields) && { services: SERVICES },
    getCharacteristics: (fields) =>
      linkTo(fields) && {
        characteristics: fields.serviceId === WIFI_SERVICE ? [{ uuid: WIFI_CHARACTERISTIC }] : [],
      },
    write(fields) {
      const own = characteristic(fields)
      // Bytes become text, then JSON, then a strict record. A failure at any of these steps throws
      // before the gateway is handed anything.
      const text = Buffer.from(v.parse(v.array(v.number()), fields.value)).toString()
      const { ssid, wifiPD, userHome } = v.parse(HandoverRecord, JSON.parse(text))
      handOver(world, { ssid, password: wifiPD, home: userHome })
      // What can be read afterwards is the gateway's reply, not the text just written.
      own.value = radiosOf(world.state).reply
      if (own.notifies) tellValue(own.value)
    },
    // The value goes out as a `valueChange` event, before the answer to the call itself, which
    // carries no value.
    read: (fields) => tellValue(characteristic(fields).value),
    enableNotifications(fields) {
      const own = characteristic(fields)
      own.notifies = true
      // A client that subscribes only after its write still gets the waiting reply. Comparing the
      // objects drops it if the link was cut or replaced within the 300 ms.
      if (own.value !== '') world.after(300, () => link === own && tellValue(own.value))
    },
  }
}

function wifiCalls(world: World): Calls {
  const radios = () => radiosOf(world.state)
  let endBroadcast: (() => void) | undefined

  return {
    getNetworkType: () => radios().networkType,
    readWifi: () =>
      radios().ssid === '' ? { code: 0 } : { code: 1, ssid: radios().ssid, bssid: HOME_WIFI.bssid },
    getLocation: () =>
      radios().locationPermission < 0 ? refuse('没有定位权限') : { latitude: 30.25, longitude: 120.15 },
    checkLocationPermission: () => radios().locationPermission,
    // The simulated user agrees whenever the system may still ask.
    requestLocationPermission() {
      // Only -1 turns into 0; another negative value stays, and the request yields false.
      if (radios().locationPermission === -1) radios().locationPermission = 0
      return radios().locationPermission === 0
    },
    startSmartConfig(fields) {
      const { ssid, password, customData } = v.parse(SmartConfig, fields)
      return new Promise((resolve) => {
        // Without an `ssid` nothing is handed over, yet the call still ends with code 1 after
        // three seconds.
        const cancel = world.after(3000, () => {
          if (ssid) handOver(world, { ssid, password, home: String(JSON.parse(customData).userHome) })
          resolve({ code: 1 })
        })
        // Stopping the timer alone would leave the call unanswered for good, so the promise is
        // resolved as well. Once the broadcast has ended by itself, this changes nothing, since a
        // promise settles once.
        endBroadcast = () => {
          cancel()
          resolve({ code: -1 })
        }
      })
    },
    cancelSmartConfig: () => endBroadcast?.(),
  }
}

export default defineService({
  sockets: {
    '/radio'(socket, { world }) {
      const send = (message: object) => socket.send(JSON.stringify(message))
      const tell: Tell = (event, result) => send({ event, result })
      const calls = new Map(Object.entries({ ...bluetoothCalls(world, tell), ...wifiCalls(world) }))

      async function answer({ id, call, fields }: v.InferOutput<typeof Call>) {
        const radios = radiosOf(world.state)
        // Noted before anything can fail, so refused and unknown calls are in the list too.
        radios.calls.push(call)
        try {
          const failure = radios.failing[call]
          if (failure) refuse(failure)
          // Waiting here holds up only this answer: other messages are handled while a broadcast
          // runs.
          send({ id, result: await (calls.get(call) ?? refuse(`未知的调用: ${call}`))(fields) })
        } catch (error) {
          send({ id, errMsg: (error as Error).message })
        }
      }

      socket.on('message', (data) => {
        const message = v.safeParse(v.pipe(v.string(), v.parseJson(), Call), String(data))
        if (message.success) void answer(message.output)
        else socket.close(1008, 'Not a call')
      })
    },
  },
})
