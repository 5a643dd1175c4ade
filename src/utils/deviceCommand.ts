import { toRaw } from 'vue'
import type { SocketMessage } from '@/types/frames'
import type { Equipment, EquipmentAct } from '@/types/records'
import { tellEach } from './appEvents'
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
/** When each function's value was last decided, by a report or by the sending of an accepted command. */
const decidedAt = new WeakMap<EquipmentAct, number>()

/** How long the slowest devices take to report a command. */
const REPORT_DELAY_MS = 10_000
/** The values that were sent to a function and aren't reported yet, oldest first. */
const unreported = new WeakMap<EquipmentAct, { value: string; sentAt: number }[]>()
const heldBack = new WeakMap<EquipmentAct, ReturnType<typeof setTimeout>>()

/** Returns how to take it back when the command is refused: no report will follow it. */
function noteSending(fn: EquipmentAct, value: string) {
  const now = performance.now()
  const command = { value, sentAt: now }
  const recent = (unreported.get(fn) ?? []).filter(({ sentAt }) => now - sentAt < REPORT_DELAY_MS)
  unreported.set(fn, [...recent, command])
  return () => {
    const others = (unreported.get(fn) ?? []).filter((each) => each !== command)
    unreported.set(fn, others)
  }
}

/** A device may write "19.0" for the 19 that it was sent. */
const isSame = (one: string, other: string) => one === other || (asNumber(one) ?? NaN) === asNumber(other)

/** Reports come in the order of the commands, so of two alike the older one's comes first. */
function noteReport(fn: EquipmentAct, value: string) {
  const sent = unreported.get(fn) ?? []
  const at = sent.findIndex((command) => isSame(command.value, value))
  unreported.set(fn, at < 0 ? [] : sent.slice(at + 1))
}

/** For how long the report of a newer command may still follow this one. */
function overtakenFor(fn: EquipmentAct, value: string) {
  const sent = unreported.get(fn) ?? []
  const newest = sent[sent.length - 1]
  const isOlder =
    newest && !isSame(newest.value, value) && sent.some((command) => isSame(command.value, value))
  return isOlder ? newest.sentAt + REPORT_DELAY_MS - performance.now() : 0
}

/**
 * A record that is read anew knows nothing of a command until the device has reported it. What the record before it
 * showed is newer.
 */
export function keepUnreported(before: Equipment, now: Equipment) {
  for (const fn of now.equipment_act) {
    const shown = before.equipment_act.find((each) => isSameFunction(each, fn))
    const sent = (shown && unreported.get(toRaw(shown))) ?? []
    if (!shown || !sent.some(({ sentAt }) => performance.now() - sentAt < REPORT_DELAY_MS)) continue
    unreported.set(toRaw(fn), sent)
    takeValue(now, fn, shown.value)
  }
}

/** A function to which its device gave a value. */
export interface Report {
  device: Equipment
  fn: EquipmentAct
}

const reportListeners = new Set<(report: Report) => void>()
/** Two lists may hold one record, and a frame counts once. */
const lastFrame = new WeakMap<EquipmentAct, SocketMessage>()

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
  clearTimeout(heldBack.get(fn))
  const delay = overtakenFor(fn, value)
  if (delay > 0) return void heldBack.set(fn, setTimeout(takeReport, delay, report, frame))
  if (lastFrame.get(fn) === frame) return
  lastFrame.set(fn, frame)
  noteReport(fn, value)
  decidedAt.set(fn, ++clock)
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

  const sentAt = ++clock
  const isKept = options.keep !== false
  const takeBack = isKept ? noteSending(toRaw(fn), fields.value) : undefined
  if (!(await ask(cloudApi[name] as Operation<typeof fields, unknown>, fields, options))) {
    takeBack?.()
    return false
  }
  if (isKept && sentAt > (decidedAt.get(toRaw(fn)) ?? 0)) {
    decidedAt.set(toRaw(fn), sentAt)
    takeValue(device, fn, fields.value)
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
