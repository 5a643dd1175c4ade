// Making homes, and who may use what in them.
import { createHash } from 'node:crypto'
import type { Id } from '../../src/types/records'
import type { HomeKind } from '../homes'
import type { Account, Home } from './state'
import type { World } from './world'

export const ADMINISTRATOR = 3
export const MEMBER = 1

export function addAccount(world: World, given: Pick<Account, 'user_id' | 'phone' | 'password' | 'role'>) {
  const account: Account = { ...given, currentHomeId: 0, onTestCloud: false, cids: new Set() }
  world.state.accounts.push(account)
  return account
}

/**
 * The administrator is recorded by `adminId` alone and gets no row in `members`, so membership
 * checks must test for both.
 */
export function addHome(world: World, home_name: string, admin: Account, kind: HomeKind = 'wifi') {
  const home_id = world.nextId()
  const home: Home = {
    home_id,
    home: createHash('sha256').update(`home ${home_id}`).digest('hex').slice(0, 16),
    home_name,
    project_id: 0,
    kind,
    adminId: admin.user_id,
    gateway: { gateway_id: world.nextId(), gwid: '', debugLog: false },
    members: [],
    floors: [],
    rooms: [],
    devices: [],
    scenes: [],
    favourites: [],
  }
  world.state.homes.push(home)
  // Only an account whose current home is still 0 takes this one; a later home doesn't displace
  // the first.
  admin.currentHomeId ||= home_id
  return home
}

export function addRoom(world: World, home: Home, room_name: string, floor_id: Id) {
  // One above the highest sort, so gaps stay unfilled: 1 and 4 give 5. The 0 makes the first room
  // 1, where an empty `Math.max` would give -Infinity.
  const sort = Math.max(0, ...home.rooms.map((room) => room.sort)) + 1
  const room = { room_id: world.nextId(), room_name, floor_id, home_id: home.home_id, sort }
  home.rooms.push(room)
  return room
}

export function addFloor(world: World, home: Home, floor_name: string, roomNames: string[]) {
  const floor_id = world.nextId()
  home.floors.push({ floor_id, floor_name })
  for (const name of roomNames) addRoom(world, home, name, floor_id)
}

/**
 * Without `roomIds` the member belongs to the home but `mayUseRoom` refuses every room.
 */
export function addMember(world: World, home: Home, account: Account, roomIds: Id[] = []) {
  home.members.push({ id: world.nextId(), user_id: account.user_id, roomIds })
  account.currentHomeId ||= home.home_id
}

export const membershipOf = (home: Home, userId: Id) => home.members.find(({ user_id }) => user_id === userId)

export const belongsTo = (home: Home, { user_id }: Account) =>
  home.adminId === user_id || membershipOf(home, user_id) !== undefined

/**
 * Anybody but the administrator counts as a member here, even an outsider; `belongsTo` tells those
 * apart.
 */
export const roleIn = (home: Home, account: Account) =>
  home.adminId === account.user_id ? ADMINISTRATOR : MEMBER

export const homesOf = (world: World, account: Account) =>
  world.state.homes.filter((home) => belongsTo(home, account))

/** The home that the account used last, or its first when that one is no longer its own. */
export function currentHome(world: World, account: Account) {
  const homes = homesOf(world, account)
  // Gives undefined for an account without homes. A fallback to the first home isn't written back
  // to `currentHomeId`.
  return homes.find(({ home_id }) => home_id === account.currentHomeId) ?? homes[0]
}

/**
 * The administrator passes for any room ID, without a look at the home's rooms. An account with no
 * membership gets false.
 */
export const mayUseRoom = (home: Home, account: Account, roomId: Id) =>
  home.adminId === account.user_id || (membershipOf(home, account.user_id)?.roomIds.includes(roomId) ?? false)

/**
 * No home at all counts as 2, just like a wifi home.
 */
export const gatewayType = (home: Home | undefined) => (home?.kind === 'knx' ? 1 : 2)
