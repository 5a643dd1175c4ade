// A gateway fresh from its box: its hotspot, and what it does with a Wi-Fi that it is handed.
import * as v from 'valibot'
import { defineService, defineStore, MALFORMED, refuse, type State, type World } from '../kit'

export const HOME_WIFI = { ssid: '湖畔小院-2.4G', bssid: '5c:02:14:7a:31:e0', password: 'home1234' }
export const UNPACKED_GWID = 'A4C1380000C3'

const JOIN_TIME = 5000

interface Handed {
  ssid: string
  password: string
  /** The home's key. */
  home: string
}

export const unpackedOf = defineStore<State, { handed: Handed[]; onlineIn?: string; stopJoining?(): void }>(
  () => ({ handed: [] }),
)

/** The gateway tries the network. Without a name it uses its cable; with a wrong password it stays offline. */
export function handOver(world: World, handed: Handed) {
  const gateway = unpackedOf(world.state)
  gateway.handed.push(handed)
  gateway.onlineIn = undefined
  gateway.stopJoining?.()

  const { ssid, password } = handed
  const home = world.state.homes.find(({ home }) => home === handed.home)
  if (!home || (ssid !== '' && (ssid !== HOME_WIFI.ssid || password !== HOME_WIFI.password))) return
  gateway.stopJoining = world.after(JOIN_TIME, () => {
    gateway.onlineIn = home.home
    home.gateway.gwid ||= UNPACKED_GWID
  })
}

const HotspotRequest = v.variant('action', [
  v.strictObject({ action: v.literal('smartconfig'), home: v.string(), ssid: v.string(), psk: v.string() }),
  v.strictObject({ action: v.literal('successful') }),
])

export default defineService({
  routes: {
    'POST /smartconfig'({ world, body }) {
      if (!v.is(HotspotRequest, body)) refuse('参数错误: 不是配网请求', MALFORMED)
      if (body.action === 'successful') return { action: 'successful' }
      handOver(world, { ssid: body.ssid, password: body.psk, home: body.home })
      return { action: 'smartconfig', gwid: UNPACKED_GWID }
    },
  },
})
