// The signalling service: it knows the calls, and passes frames between a door station and the apps.
import { randomUUID } from 'node:crypto'
import * as v from 'valibot'
import type { WebSocket } from 'ws'
import type { World } from './world'

export const STATION_ID = 'door-1'
const STATUS = { answered: 0, ringing: 1, ended: 2 }

const text = v.pipe(v.string(), v.nonEmpty())
const toStation = { fromID: text, userID: v.literal(STATION_ID) }
const frame = <Name extends string, Data extends v.ObjectEntries>(name: Name, data: Data) =>
  v.strictObject({ eventName: v.literal(name), data: v.strictObject(data) })

const AppFrame = v.variant('eventName', [
  frame('__wait_jion_room', { room: text }),
  frame('__reject', { ...toStation, room: text }),
  frame('__join', { userID: text, room: text }),
  frame('__answer', { ...toStation, sdp: text }),
  frame('__ice_candidate', { ...toStation, candidate: text, label: v.number(), id: text }),
  frame('__leave', { ...toStation, room: text }),
  frame('__msg', { door: v.literal('open'), userID: toStation.userID }),
])

const StationFrame = v.variant('eventName', [
  frame('__invite', {}),
  frame('__offer', { sdp: text }),
  frame('__ice_candidate', { candidate: text, label: v.number(), id: text }),
  frame('__leave', {}),
])

interface Frame {
  eventName: string
  data: Record<string, unknown>
}

/** A browser that may not use the camera hides its address behind a name under ".local". */
const HOME_ADDRESS = /^(10\.|192\.168\.|172\.(1[6-9]|2\d|3[01])\.)[\d.]+$|\.local$/

function read<Schema extends v.GenericSchema>(schema: Schema, message: string) {
  try {
    return v.parse(schema, JSON.parse(message))
  } catch {
    return undefined
  }
}

class Switchboard {
  /** The connected apps by their client id. */
  readonly apps = new Map<string, WebSocket>()
  station?: WebSocket
  /** Every well-formed frame of the apps. */
  readonly received: Frame[] = []
  /** Lets calls cross the home's network, to a real phone. Otherwise they stay on this machine. */
  reachesPhones = false
  /** The one station has one call at a time; every earlier room has ended. */
  private call?: { room: string; answeredBy?: string }

  constructor(private readonly world: World) {}

  private mayCarry(candidate: string) {
    const address = candidate.split(' ')[4] ?? ''
    return address === '127.0.0.1' || (this.reachesPhones && HOME_ADDRESS.test(address))
  }

  /** No other candidate gets through, alone or inside a description. */
  private send(socket: WebSocket | undefined, { eventName, data }: Frame) {
    if (typeof data.candidate === 'string' && !this.mayCarry(data.candidate)) return
    const sdp =
      typeof data.sdp === 'string'
        ? data.sdp.replace(/^a=candidate:.*\r?\n/gm, (line) => (this.mayCarry(line) ? line : ''))
        : undefined
    socket?.send(JSON.stringify({ eventName, data: { ...data, sdp } }))
  }

  /** Notifies every phone of a new call, and returns its room. */
  ring(type: 'receive' | 'click' = 'receive') {
    this.hangUp()
    const room = randomUUID()
    this.call = { room }
    const payload = { action: 'push_webrtc', alarm_info: { room, inviteID: STATION_ID } }
    for (const phone of this.world.phones.keys()) phone.send(JSON.stringify({ type, payload }))
    this.send(this.station, { eventName: '__invite', data: { room } })
    return room
  }

  /** The visitor gives up, or ends the talk. */
  hangUp() {
    if (this.call) this.tellApps(this.call.answeredBy ? '__leave' : '__cancel')
    this.call = undefined
  }

  tellApps(eventName: string, data: Frame['data'] = {}, except?: string) {
    for (const [id, socket] of this.apps) if (id !== except) this.send(socket, { eventName, data })
  }

  fromStation(message: string) {
    const frame = read(StationFrame, message)
    if (frame?.eventName === '__invite') this.ring()
    else if (frame?.eventName === '__leave') this.hangUp()
    else if (frame && this.call?.answeredBy) this.send(this.apps.get(this.call.answeredBy), frame)
  }

  fromApp(id: string, message: string) {
    if (message === '"ping"') return
    const reply = (eventName: string, data: Frame['data']) =>
      this.send(this.apps.get(id), { eventName, data })
    const frame = read(AppFrame, message)
    if (!frame) return reply('__error', { msg: '信令格式错误' })
    this.received.push(frame)

    const call = 'room' in frame.data && frame.data.room !== this.call?.room ? undefined : this.call
    const status = !call ? STATUS.ended : call.answeredBy ? STATUS.answered : STATUS.ringing
    switch (frame.eventName) {
      case '__wait_jion_room':
        return reply(frame.eventName, { status })
      case '__join':
        if (!call || call.answeredBy) return reply('__error', { msg: call ? '通话已被接听' : '通话已结束' })
        call.answeredBy = id
        this.tellApps('__wait_jion_room', { status: STATUS.answered }, id)
        return this.send(this.station, frame)
      case '__reject':
      case '__leave':
        if (!call || (call.answeredBy ?? id) !== id) return
        this.call = undefined
        this.tellApps('__wait_jion_room', { status: STATUS.ended }, id)
        return this.send(this.station, frame)
      default:
        // Only who has answered may talk to the station, and open its door.
        if (call?.answeredBy === id) this.send(this.station, frame)
    }
  }
}

const switchboards = new WeakMap<World, Switchboard>()

export function switchboardOf(world: World) {
  const switchboard = switchboards.get(world) ?? new Switchboard(world)
  switchboards.set(world, switchboard)
  return switchboard
}
