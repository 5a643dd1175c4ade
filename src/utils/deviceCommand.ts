import { toRaw } from 'vue'
import type { SocketMessage } from '@/types/frames'
import type { Equipment, EquipmentAct } from '@/types/records'
import { appEvents, tellEach } from './appEvents'
import { ask, type AskOptions, type Operation } from './ask'
import { takeValue } from './cardState'
import { cloudApi } from './cloudApi'
import { isSameFunction, optionNamed, SETTING } from './deviceFunctions'
import { asNumber, asText, isScalar } from './values'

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

let clock = 0

/** How long the slowest devices take to report a command. */
const REPORT_DELAY_MS = 10_000

interface Command {
  value: string
  sentAt: number
  isAccepted?: boolean
}

/** What was sent to a function. All its records share it: those of a card, of a screen and of a list read anew. */
interface Standing {
  fn: EquipmentAct
  /** When the value was last decided, by a report or by the sending of an accepted command. */
  decidedAt: number
  /** The commands that aren't reported yet, oldest first. */
  unreported: Command[]
}

/** What a record takes unless its device reports something else first. */
const heldBack = new WeakMap<EquipmentAct, ReturnType<typeof setTimeout>>()

/** By device. */
const standings = new Map<string, Standing[]>()
// The reports are lost with the socket, so none could be waited for.
appEvents.on('socketConnect', (isLost) => void (isLost && standings.clear()))

const standingsOf = (device: Equipment) => standings.get(String(toRaw(device).equipment_id)) ?? []
const standingOf = (device: Equipment, fn: EquipmentAct) =>
  standingsOf(device).find((each) => isSameFunction(each.fn, toRaw(fn)))

function beginStanding(device: Equipment, fn: EquipmentAct) {
  const standing: Standing = { fn: toRaw(fn), decidedAt: 0, unreported: [] }
  standings.set(String(device.equipment_id), [...standingsOf(device), standing])
  return standing
}

const isRecent = ({ sentAt }: Command) => performance.now() - sentAt < REPORT_DELAY_MS

/** A device may write "19.0" for the 19 that it was sent. */
const isSame = (one: string, other: string) => one === other || (asNumber(one) ?? NaN) === asNumber(other)

/** Reports come in the order of the commands, so of two alike the older one's comes first. */
function noteReport(standing: Standing, value: string) {
  const at = standing.unreported.findIndex((command) => isSame(command.value, value))
  standing.unreported = at < 0 ? [] : standing.unreported.slice(at + 1)
}

/** For how long the report of a newer command may still follow this one. */
function overtakenFor({ unreported }: Standing, value: string) {
  const newest = unreported[unreported.length - 1]
  const isOlder =
    newest && !isSame(newest.value, value) && unreported.some((command) => isSame(command.value, value))
  return isOlder ? newest.sentAt + REPORT_DELAY_MS - performance.now() : 0
}

/** The functions of these records that don't have the value that their device has accepted and not reported yet. */
function behindCommands(devices: readonly Equipment[]) {
  return devices.flatMap((device) =>
    standingsOf(device).flatMap((standing) => {
      const accepted = standing.unreported.filter((command) => command.isAccepted && isRecent(command)).pop()
      const fn = accepted && device.equipment_act.find((each) => isSameFunction(each, standing.fn))
      return fn && !isSame(fn.value, accepted.value) ? { device, fn, value: accepted.value } : []
    }),
  )
}

/** For records that were just read: the server knows nothing of a command until the device has reported it. */
export function keepUnreported(devices: readonly Equipment[]) {
  for (const { device, fn, value } of behindCommands(devices)) {
    takeUnlessReported(device, fn, fn.value)
    takeValue(device, fn, value)
  }
}

/** A device that doesn't report its commands in time hasn't obeyed them: what the server said holds. */
function takeUnlessReported(device: Equipment, fn: EquipmentAct, value: string) {
  const newest = standingOf(device, fn)?.unreported.filter(isRecent).pop()
  if (!newest) return takeValue(device, fn, value)
  const delay = newest.sentAt + REPORT_DELAY_MS - performance.now()
  clearTimeout(heldBack.get(toRaw(fn)))
  heldBack.set(toRaw(fn), setTimeout(takeUnlessReported, delay, device, fn, value))
}

/** For other records of a device than the one for which the command was sent. */
export function followCommands(devices: readonly Equipment[]) {
  for (const { device, fn, value } of behindCommands(devices)) takeValue(device, fn, value)
}

const acceptanceListeners = new Set<() => void>()

/** Calls back when a device has accepted a value, for `followCommands`. */
export function onAcceptance(listener: () => void) {
  acceptanceListeners.add(listener)
  return () => void acceptanceListeners.delete(listener)
}

/** A function to which its device gave a value. */
export interface Report {
  device: Equipment
  fn: EquipmentAct
}

const reportListeners = new Set<(report: Report) => void>()
/** Two lists may hold one record, and a frame counts once. */
const lastFrame = new WeakMap<EquipmentAct, SocketMessage>()
/** When each frame came. Records that are read later take it again, and it decides nothing anew. */
const arrivedAt = new WeakMap<SocketMessage, number>()

/** Calls back with each value that a device reports, also one that repeats the last. The record has it by then. */
export function onReport(listener: (report: Report) => void) {
  reportListeners.add(listener)
  return () => void reportListeners.delete(listener)
}

/**
 * Writes what a device reports into its record. A report wins over the reply to any pending command, unless it
 * only repeats an older one: of a run of taps, the last must not be undone by the report of the first.
 */
export function takeReport(report: Report, frame: SocketMessage) {
  const fn = toRaw(report.fn)
  const value = asText(frame.payload.value)
  const standing = standingOf(report.device, fn)
  const arrival = arrivedAt.get(frame) ?? ++clock
  arrivedAt.set(frame, arrival)
  clearTimeout(heldBack.get(fn))
  const delay = standing ? overtakenFor(standing, value) : 0
  if (delay > 0) return void heldBack.set(fn, setTimeout(takeReport, delay, report, frame))
  if (lastFrame.get(fn) === frame) return
  lastFrame.set(fn, frame)
  if (standing && arrival > standing.decidedAt) {
    noteReport(standing, value)
    standing.decidedAt = arrival
  }
  takeValue(report.device, report.fn, value)
  tellEach(reportListeners, report)
}

function usualOperation(device: Equipment, fn: EquipmentAct) {
  if (fn.is_set === SETTING) return 'controlSet'
  return device.model.includes('android') ? 'androidControl' : 'controlDevice'
}

/**
 * Sets one function of a device and returns whether that was accepted. An accepted value goes into the
 * record it was sent for. Nothing is sent when the function or the value is missing.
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

  const sending = ask(cloudApi[name] as Operation<typeof fields, unknown>, fields, options)
  if (options.keep === false) return (await sending) !== undefined

  const sentAt = ++clock
  const command: Command = { value: fields.value, sentAt: performance.now() }
  const standing = standingOf(device, fn) ?? beginStanding(device, fn)
  standing.unreported = [...standing.unreported.filter(isRecent), command]
  if (!(await sending)) {
    // No report will follow it.
    standing.unreported = standing.unreported.filter((each) => each !== command)
    return false
  }
  command.isAccepted = true
  if (sentAt > standing.decidedAt) {
    standing.decidedAt = sentAt
    takeValue(device, fn, fields.value)
    tellEach(acceptanceListeners, undefined)
  }
  return true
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
