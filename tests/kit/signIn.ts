import type { AccountName, Control, HomeKind } from '../../simulator'
import type { Equipment, LoginRecord } from '../../src/types/records'

/** A device's name, a category of which the first device is taken, or a record. */
export type DeviceChoice = string | number | Equipment

export interface SignInOptions {
  account?: AccountName
  /** By default the home of the device to open, else the account's own. */
  home?: HomeKind
  /** Changes to the login record. */
  user?: Partial<LoginRecord>
}

const HOMES: HomeKind[] = ['wifi', 'knx']

/** A copy of the record as the app receives it, and the home in which it was found. */
export function findDevice(control: Control, choice: DeviceChoice, within?: HomeKind) {
  if (typeof choice === 'object') return { record: choice, home: within }
  for (const home of within ? [within] : HOMES) {
    const found = control
      .home(home)
      .devices.find((device) => device.equipment_name === choice || device.category_id === choice)
    if (found) return { record: control.record(found.equipment_name), home }
  }
  throw new Error(`The simulator has no device ${choice}${within ? ` in the ${within} home` : ''}`)
}

/** The keys that a login stores. The simulator's list of requests stays empty for the test. */
export function signIn(control: Control, options: SignInOptions & { device?: DeviceChoice }) {
  const { account, device, user } = options
  const home = device === undefined ? options.home : findDevice(control, device, options.home).home
  const { token, loginInfo } = control.signIn(account, home)
  return { 'request-token': token, loginInfo: { ...loginInfo, ...user } }
}
