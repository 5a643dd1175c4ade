/*
 * Fills a world with its starting accounts, two homes and their devices, then lets a named state
 * alter the result. `seed` drives it all: accounts come first because `buildHome` looks up
 * administrators and members among them, and devices come after both homes exist. The lookups by
 * account name and home kind search the world's current state, so they throw when used before that
 * part is built.
 */
import { accounts, type AccountName } from '../accounts'
import { homePlans, type HomeKind, type HomePlan } from '../homes'
import { addDevice, roomNamed } from './devices'
import { addAccount, addFloor, addHome, addMember } from './homes'
import type { Parts } from './parts'
import type { World } from './world'

/** These lead each room's list, as in a real home; the other families follow by name. */
const FIRST_FAMILIES = ['lights', 'covers', 'climate', 'switches']

export function accountNamed(world: World, name: AccountName) {
  const account = world.state.accounts.find(({ user_id }) => user_id === accounts[name]?.user_id)
  if (!account) throw new Error(`There is no account ${name}`)
  return account
}

/** One of the two homes that the simulator starts with. */
export function seededHome(world: World, kind: HomeKind) {
  // Homes are told apart by the gateway id of their plan, so this finds a home only once
  // `buildHome` has set that id.
  const home = world.state.homes.find(({ gateway }) => gateway.gwid === homePlans[kind]?.gwid)
  if (!home) throw new Error(`There is no ${kind} home`)
  return home
}

function buildHome(world: World, kind: HomeKind) {
  const plan: HomePlan = homePlans[kind]
  const home = addHome(world, plan.name, accountNamed(world, 'admin'), kind)
  home.gateway.gwid = plan.gwid
  // Floors bring the rooms, so they must precede the members, whose rights name rooms.
  for (const [floor, rooms] of Object.entries(plan.floors)) addFloor(world, home, floor, rooms)
  for (const [name, rights] of Object.entries(plan.members)) {
    const rooms = rights === 'all' ? home.rooms : rights.map((room) => roomNamed(home, room))
    addMember(
      world,
      home,
      accountNamed(world, name as AccountName),
      rooms.map(({ room_id }) => room_id),
    )
  }
  return home
}

/** Builds the usual state afresh and turns it into the named one. */
export function seed(world: World, parts: Parts, stateName: string) {
  // Looked up before `clear`, so a mistyped name throws and leaves the present world as it was.
  const change = parts.states.get(stateName)
  if (!change)
    throw new Error(`There is no state ${stateName}; there are ${[...parts.states.keys()].join(', ')}`)

  world.clear()
  for (const account of Object.values(accounts)) addAccount(world, account)
  const homes = [buildHome(world, 'wifi'), buildHome(world, 'knx')]
  accountNamed(world, 'guest').currentHomeId = seededHome(world, 'knx').home_id

  // A Set keeps first-insertion order and drops repeats: covers, locks and lights come out as
  // lights, covers, locks once the names without a family are dropped.
  const names = new Set([...FIRST_FAMILIES, ...parts.families.keys()])
  const families = [...names].flatMap((name) => parts.families.get(name) ?? [])
  for (const home of homes) {
    // All families' devices are added before the first `setUp`, which can therefore rely on
    // devices of other families.
    for (const plan of families.flatMap((family) => family[home.kind] ?? [])) addDevice(world, home, plan)
    for (const family of families) family.setUp?.(home, world)
  }
  change(world)
}
