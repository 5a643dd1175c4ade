import { reactive, toRaw } from 'vue'
import type { SocketMessage } from '@/types/frames'
import type { Equipment } from '@/types/records'
import { takeValue } from './cardState'
import { CONTROL, SETTING } from './deviceFunctions'
import { takeReading, takeReport, type Place } from './lateReports'
import { asNumber, asRecords, asText, isScalar, sameValue } from './values'

export interface FrameOptions {
  /** Takes a KNX value only when the frame names this very device, not just its status object. */
  ownKnxValuesOnly?: boolean
}

/** Finds the devices that a frame names without walking the home. Make it anew when the list changes. */
export function deviceIndex(devices: readonly Equipment[]) {
  type KeysOf = (device: Equipment) => unknown[]
  const build = (keysOf: KeysOf) => {
    const index = new Map<string, Equipment[]>()
    for (const device of devices) {
      for (const key of keysOf(toRaw(device))) {
        const others = index.get(asText(key))
        if (!others) index.set(asText(key), [device])
        else if (others[others.length - 1] !== device) others.push(device)
      }
    }
    index.delete('')
    return index
  }
  // Nearly every frame names a hardware number. The other two are built by the first that needs them.
  const refNums = build((device) => [device.ref_num])
  const indexBy = (keysOf: KeysOf) => {
    let index: ReturnType<typeof build> | undefined
    return (key: unknown) => (index ??= build(keysOf)).get(asText(key)) ?? []
  }
  return {
    byId: indexBy((device) => [device.equipment_id]),
    byRefNum: (key: unknown) => refNums.get(asText(key)) ?? [],
    byStateNum: indexBy((device) => device.equipment_act.map((fn) => fn.state_num)),
  }
}

type DeviceIndex = ReturnType<typeof deviceIndex>

/** Whether a frame names this device by its hardware number. */
export function isFrameOf(frame: SocketMessage, device: Equipment) {
  return device.ref_num !== '' && sameValue(frame.topic.number, device.ref_num)
}

/** The functions to which a frame brings a value. */
function reportsOf(index: DeviceIndex, frame: SocketMessage, options: FrameOptions): Place[] {
  const { action, topic, payload } = frame
  if (!isScalar(payload.value)) return []

  const among = (devices: Equipment[], isSet: number, field: 'num' | 'state_num' = 'num') =>
    [...new Set(devices)].flatMap((device) =>
      // Searched in the bare record: going through the reactive one would wrap every function of it.
      toRaw(device)
        .equipment_act.filter((fn) => fn.is_set === isSet && sameValue(fn[field], topic.num))
        .map((fn) => ({ device, fn: reactive(fn) })),
    )
  // Virtual devices share their panel's hardware number, so an id says more where there is one.
  const named = (id: unknown, refNum: unknown) => {
    const byId = index.byId(id)
    return byId.length > 0 ? byId : index.byRefNum(refNum)
  }

  switch (action) {
    case 'push_equipment':
      return among(index.byRefNum(topic.number), CONTROL)
    case 'push_value':
      return among(named(topic.info_id, topic.number), SETTING)
    case 'push_knx_value': {
      const listening = index.byStateNum(topic.num)
      const own = options.ownKnxValuesOnly
        ? listening.filter((device) => isFrameOf(frame, device))
        : listening
      return among(own, CONTROL, 'state_num')
    }
    case 'control_groups':
      return among(
        asRecords(payload.groupsList).flatMap((member) => named(member.info_id, member.ref_num)),
        CONTROL,
      )
    default:
      return []
  }
}

/** Writes what a frame reports into the records it names. */
export function applyFrame(
  index: DeviceIndex,
  frame: SocketMessage,
  options: FrameOptions = {},
  take: typeof takeReport = takeReport,
) {
  const status = frame.action === 'equipment_status' ? asNumber(frame.payload.status) : undefined
  if (status !== undefined) for (const device of index.byRefNum(frame.topic.number)) device.status = status
  for (const { device, fn } of reportsOf(index, frame, options)) take(device, fn, asText(frame.payload.value))
}

/** Completes records that were just read by the frames since the request, which other records have taken already. */
export function takeReply(
  devices: readonly Equipment[],
  frames: readonly SocketMessage[],
  index = deviceIndex(devices),
) {
  for (const frame of frames) applyFrame(index, frame, {}, takeValue)
  takeReading(devices)
}
