import type { Equipment, Floor, Id, Room } from '../../src/types/records'
import type { GroupsFuncDetail } from '../../src/types/scenes'
import type { HomeKind } from '../homes'
import type { Traits } from './devicePlan'

export interface Account {
  user_id: Id
  phone: string
  password: string
  role: number
  /** The home that the next login opens; 0 for none. */
  currentHomeId: Id
  onTestCloud: boolean
  /** The push client ids of the account's phones. */
  cids: Set<string>
}

interface Membership {
  id: Id
  user_id: Id
  roomIds: Id[]
}

/** A device record with what only the server knows of it. `onWire` takes that away. */
export interface Device extends Equipment {
  traits: Traits
}

interface Favourite {
  user_often_id: Id
  user_id: Id
  info_id: Id
}

export interface Home {
  home_id: Id
  /** The home's key. */
  home: string
  home_name: string
  project_id: Id
  kind: HomeKind
  adminId: Id
  gateway: { gateway_id: Id; gwid: string; debugLog: boolean }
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
