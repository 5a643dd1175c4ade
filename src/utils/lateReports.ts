// One rule for devices that report late: a record holds the newest accepted command that may still be reported;
// without one, whatever was accepted, reported or read last.
import { toRaw } from 'vue'
import type { Equipment, EquipmentAct } from '@/types/records'
import { tellEach } from './appEvents'
import { takeValue } from './cardState'
import { isSameFunction } from './deviceFunctions'
import { asNumber, sameValue } from './values'

/** How long the slowest devices take to report a command. */
const REPORT_DELAY_MS = 10_000

/** A function in one of its device's records. */
export interface Place {
  device: Equipment
  fn: EquipmentAct
}

interface Command {
  value: string
  isAccepted?: boolean
  /** Whether another function has told the device's state since it was sent, as a curtain's position does. */
  isOutspoken?: boolean
}

/** A function that may still report what it was sent, and the record from which that was. */
interface Unreported extends Place {
  /** Oldest first. */
  commands: Command[]
  /** What was reported or read meanwhile. It shows once the commands' time is up. */
  waiting?: { value: string; isReport: boolean }
  timer?: ReturnType<typeof setTimeout>
}

const everyUnreported = new Set<Unreported>()
const holders = new Set<() => readonly Equipment[]>()
const reportListeners = new Set<(report: Place) => void>()

/** Keeps these records in step with what their devices accept, whichever record it was sent from. */
export function holdRecords(devices: () => readonly Equipment[]) {
  holders.add(devices)
  return () => void holders.delete(devices)
}

/** Calls back with each value that a device reports, also one that repeats the last. The record has it by then. */
export function onReport(listener: (report: Place) => void) {
  reportListeners.add(listener)
  return () => void reportListeners.delete(listener)
}

/** A device may write "19.0" for the 19 that it was sent. */
const isSame = (one: string, other: string) => one === other || (asNumber(one) ?? NaN) === asNumber(other)

const isSameDevice = (one: Equipment, other: Equipment) =>
  sameValue(toRaw(one).equipment_id, toRaw(other).equipment_id)

const find = (device: Equipment, fn: EquipmentAct) =>
  [...everyUnreported].find((each) => isSameDevice(each.device, device) && isSameFunction(each.fn, toRaw(fn)))

/** The same function in those of these records that are its device's. */
const placesAmong = (devices: readonly Equipment[], { device, fn }: Place): Place[] =>
  devices
    .filter((each) => isSameDevice(each, device))
    .flatMap((each) => each.equipment_act.map((other) => ({ device: each, fn: other })))
    .filter((place) => isSameFunction(place.fn, fn))

const everyPlace = (unreported: Unreported) => [
  unreported,
  ...[...holders].flatMap((devices) => placesAmong(devices(), unreported)),
]

const newestAccepted = ({ commands }: Unreported) => commands.filter(({ isAccepted }) => isAccepted).pop()

function goOnWith(unreported: Unreported, commands: Command[]) {
  unreported.commands = commands
  if (commands.length > 0) return
  clearTimeout(unreported.timer)
  everyUnreported.delete(unreported)
}

function showWaiting(unreported: Unreported) {
  const { waiting } = unreported
  unreported.waiting = undefined
  if (!waiting) return
  for (const place of everyPlace(unreported)) {
    takeValue(place.device, place.fn, waiting.value, 'reading')
    if (waiting.isReport) tellEach(reportListeners, place)
  }
}

function showCommand({ value, isOutspoken }: Command, places: readonly Place[]) {
  for (const { device, fn } of places) takeValue(device, fn, value, isOutspoken ? 'reading' : 'command')
}

function lapse(unreported: Unreported) {
  const accepted = newestAccepted(unreported)
  if (!accepted) return
  goOnWith(unreported, unreported.commands.slice(unreported.commands.indexOf(accepted) + 1))
  showWaiting(unreported)
}

/** Notes a value that is being sent. Tell the returned function whether the device has accepted it. */
export function expectReport(device: Equipment, fn: EquipmentAct, value: string) {
  const unreported: Unreported = Object.assign(find(device, fn) ?? { commands: [] }, { device, fn })
  everyUnreported.add(unreported)
  const command: Command = { value }
  unreported.commands.push(command)

  return function conclude(isAccepted: boolean) {
    const { commands } = unreported
    // Otherwise a report has decided meanwhile.
    if (!commands.includes(command)) return
    if (!isAccepted) {
      goOnWith(
        unreported,
        commands.filter((each) => each !== command),
      )
      if (unreported.commands.length === 0) showWaiting(unreported)
      return
    }
    command.isAccepted = true
    if (newestAccepted(unreported) !== command) return
    clearTimeout(unreported.timer)
    unreported.timer = setTimeout(lapse, REPORT_DELAY_MS, unreported)
    showCommand(command, everyPlace(unreported))
  }
}

/** Writes what a device reports into its record, unless that only repeats a command which a newer one has overtaken. */
export function takeReport(device: Equipment, fn: EquipmentAct, value: string) {
  const unreported = find(device, fn)
  if (unreported) {
    // Reports come in the order of the commands, so those before this one are done.
    const at = unreported.commands.findIndex((command) => isSame(command.value, value))
    const since = at < 0 ? [] : unreported.commands.slice(at)
    const isOvertaken = since.some((command) => !isSame(command.value, value))
    goOnWith(unreported, isOvertaken ? since : [])
    if (isOvertaken) {
      unreported.waiting = { value, isReport: true }
      return
    }
  }
  const tellsState = takeValue(device, fn, value)
  for (const other of everyUnreported) {
    if (!tellsState || !isSameDevice(other.device, device)) continue
    for (const command of other.commands) command.isOutspoken = true
  }
  tellEach(reportListeners, { device, fn })
}

/** For records that were just read: the server knows nothing of a command until the device has reported it. */
export function takeReading(devices: readonly Equipment[]) {
  for (const unreported of everyUnreported) {
    const accepted = newestAccepted(unreported)
    if (!accepted) continue
    const places = placesAmong(devices, unreported)
    for (const { fn } of places) unreported.waiting = { value: fn.value, isReport: false }
    showCommand(accepted, places)
  }
}
