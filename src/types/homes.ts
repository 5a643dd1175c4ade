import type { HomeContextReply, Room } from './records'

export interface LoginReply extends HomeContextReply {
  user_id: number
  logo: string
}

export interface HomeItem {
  home_id: number
  /** The home's key. */
  home: string
  home_name: string
  /** The user's role in that home: 3 for its administrator. */
  home_role: number
  project_id: number
}

/** Twenty homes a page. */
export interface HomePage {
  /** The number of matching homes on all pages. */
  count: number
  /** The current home. */
  home_id: number
  list: HomeItem[]
}

export interface Project {
  project_id: number
  project_name: string
}

/** A member of the current home. */
export interface SubAccount {
  id: number
  user_id: number
  phone: string
}

export interface SubAccountRoom extends Pick<Room, 'room_id' | 'room_name' | 'floor_id'> {
  /** Other than 0 when the member may use the room. */
  id: number
}
