import type { Equipment, Floor, Room } from '../../src/types/records'
import type { GroupsFuncDetail } from '../../src/types/scenes'
import type { HomeKind } from '../homes'
import type { Traits } from './devicePlan'

export interface Account {
  user_id: number
  phone: string
  password: string
  role: number
  /** The home that the next login opens; 0 for none. */
  currentHomeId: number
  onTestCloud: boolean
  /** The push client ids of the account's phones. */
  cids: Set<string>
}

export interface Membership {
  id: number
  user_id: number
  roomIds: number[]
}

/** A device record with what only the server knows of it. `onWire` takes that away. */
export interface Device extends Equipment {
  traits: Traits
}

export interface Favourite {
  user_often_id: number
  user_id: number
  info_id: number
}

export interface Home {
  home_id: number
  /** The home's key. */
  home: string
  home_name: string
  project_id: number
  kind: HomeKind
  adminId: number
  gateway: { gateway_id: number; gwid: string; debugLog: boolean }
  members: Membership[]
  floors: Floor[]
  rooms: Room[]
  devices: Device[]
  scenes: GroupsFuncDetail[]
  favourites: Favourite[]
}

export interface State {
  accounts: Account[]
  homes: Home[]
}

/**
 * State of an area's own, kept beside a home, a device or `world.state`. It is made on first use and
 * goes with its owner: `const membersOf = defineStore((lock: Device) => [] as LockMember[])`.
 */
export function defineStore<Owner extends object, Value>(initial: (owner: Owner) => Value) {
  const values = new WeakMap<Owner, Value>()
  return (owner: Owner) => {
    if (!values.has(owner)) values.set(owner, initial(owner))
    return values.get(owner) as Value
  }
}

export function removeWhere<Item>(list: Item[], isGone: (item: Item) => boolean) {
  list.splice(0, list.length, ...list.filter((item) => !isGone(item)))
}
