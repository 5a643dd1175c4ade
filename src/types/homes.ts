import type { HomeContextReply, Id, Room } from './records'

export interface LoginReply extends HomeContextReply {
  user_id: Id
  logo: string
}

export interface HomeItem {
  home_id: Id
  /** The home's key. */
  home: string
  home_name: string
  /** The user's role in that home: 3 for its administrator. */
  home_role: number
  project_id: Id
}

/** Twenty homes a page. */
export interface HomePage {
  /** The number of matching homes on all pages. */
  count: number
  /** The current home. */
  home_id: Id
  list: HomeItem[]
}

export interface Project {
  project_id: Id
  project_name: string
}

/** A member of the current home. */
export interface SubAccount {
  id: Id
  user_id: Id
  phone: string
}

export interface SubAccountRoom extends Pick<Room, 'room_id' | 'room_name' | 'floor_id'> {
  /** Other than 0 when the member may use the room. */
  id: Id
}
