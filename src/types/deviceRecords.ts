import type { Equipment, EquipmentAct, Id } from './records'

export interface LockMember {
  equipment_user_id: Id
  /** The member's name. */
  user_info: string
}

/** One way in which a member opens a lock: a fingerprint, a card, a password … */
export interface LockId {
  id: Id
  /** The unlock kind, 1 to 8. */
  types: number
  /** The unlock number. */
  info: string
  is_notice: number
}

export interface LockMemberDetail extends LockMember {
  lock_list: LockId[]
}

export type LockIdOwner = Pick<LockId, 'info' | 'types'> & Pick<LockMember, 'user_info'>

/** One firmware module. Versions are hexadecimal text. */
export interface VersionEntry {
  /** Null when the module can't be upgraded. */
  ver_id: Id | null
  name: string
  types: string
  ver: string
  new_ver: string
}

export interface GatewayVersions extends Pick<Equipment, 'equipment_id' | 'category_id' | 'ref_num'> {
  list: VersionEntry[]
}

export type DimmingGroupLamp = Pick<Equipment, 'equipment_id' | 'equipment_name' | 'room_name' | 'ref_num'>

/** What a ripple panel's key is bound to; empty when it has no configuration. */
export type KeyConfiguration = Partial<Pick<EquipmentAct, 'equipment_act_id' | 'value_range'>>

export interface HistoryRow {
  /** Seconds since 1970. */
  time: number
  value: string
}

/** A gateway's answer to the search on the local network. */
export interface DiscoveryReply {
  gwid: string
  gwtype: string
  /** "zigbee" marks a Wi-Fi gateway. */
  datatype: string
}
