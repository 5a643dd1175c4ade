/*
 * Manages an account's homes: listing, creating, switching, editing, copying, handing over,
 * joining and leaving them. Most requests name a home by id, which is looked up among the caller's
 * own homes; copying and handing over also demand that the caller is its admin. Joining by QR code
 * is the exception and searches the homes of the whole world. Where the caller's set of homes or
 * choice of home changes, the reply is often a home context, built after the change so that it
 * describes the new state.
 */
import type { Id } from '../../src/types/records'
import { projects } from '../homes'
import {
  addDevice,
  addFloor,
  addHome,
  addMember,
  belongsTo,
  defineOperations,
  homeContext,
  homesOf,
  planOf,
  refuse,
  removeWhere,
  roleIn,
  type Call,
  type Home,
} from '../kit'
import { registered } from './accounts'

const PAGE_SIZE = 20

/**
 * An id that exists but belongs to other people's homes gets the same refusal as an unknown one.
 */
const ownHome = ({ world, account }: Call, id: Id) =>
  homesOf(world, account).find(({ home_id }) => home_id === id) ?? refuse('家庭不存在')

function administeredHome(call: Call, id: Id) {
  const home = ownHome(call, id)
  return home.adminId === call.account.user_id ? home : refuse('您没有此权限')
}

function checkHome({ home_name, project_id }: Pick<Home, 'home_name' | 'project_id'>) {
  if (home_name.trim() === '') refuse('家庭名称不能为空')
  // Project 0 passes without a lookup; another id must be in the project list.
  if (project_id !== 0 && !projects.some((project) => project.project_id === project_id)) refuse('项目不存在')
}

/** The context after the caller has lost a home: the token's own while that is still theirs. */
function remainingContext({ world, account, homeIfAny }: Call) {
  // When the home of the token is gone from the list, find yields undefined and homeContext picks
  // as it does for getDefaultHome.
  return homeContext(
    world,
    account,
    homesOf(world, account).find((home) => home === homeIfAny),
  )
}

export default defineOperations({
  homeListPage({ search, page }, { world, account, homeIfAny }) {
    if (page < 1) refuse('页码应从 1 开始')
    const homes = homesOf(world, account).filter(({ home_name }) => home_name.includes(search))
    // Pages count from 1: page 2 takes the matches from index 20 up to 39. A page past the end
    // gives an empty list, while count still tells the number of matches.
    const list = homes.slice((page - 1) * PAGE_SIZE, page * PAGE_SIZE).map((home) => ({
      home_id: home.home_id,
      home: home.home,
      home_name: home.home_name,
      home_role: roleIn(home, account),
      project_id: home.project_id,
    }))
    return { count: homes.length, home_id: homeIfAny?.home_id ?? 0, list }
  },

  getDefaultHome: (_, { world, account }) => homeContext(world, account),

  creatHome(fields, { world, account }) {
    checkHome(fields)
    const home = addHome(world, fields.home_name, account)
    home.project_id = fields.project_id
    addFloor(world, home, '一楼', ['客厅'])
    // The reply speaks of the new home, but only a first home becomes the current one.
    const { currentHomeId } = account
    const context = homeContext(world, account, home)
    // The value was read after addHome, so a change made there survives, and one made by
    // homeContext is undone.
    account.currentHomeId = currentHomeId
    return context
  },

  changeHome({ home_id }, call) {
    // The same context goes out with home_role renamed to role.
    const { home_role, ...context } = homeContext(call.world, call.account, ownHome(call, home_id))
    return { ...context, role: home_role }
  },

  updateHome(fields, call) {
    // Role 99 may edit without being the admin, but the home must still be among the account's
    // own.
    const home =
      call.account.role === 99 ? ownHome(call, fields.home_id) : administeredHome(call, fields.home_id)
    checkHome(fields)
    Object.assign(home, fields)
  },

  /** A member who deletes a home only leaves it. */
  deleteHome({ home_id }, call) {
    const home = ownHome(call, home_id)
    // The admin's deletion removes the home itself, and with it every member's access.
    if (home.adminId === call.account.user_id) removeWhere(call.world.state.homes, (other) => other === home)
    else removeWhere(home.members, ({ user_id }) => user_id === call.account.user_id)
    // This has to follow the removal, since it looks for the current home among those that are
    // left.
    return remainingContext(call)
  },

  /** The copy has the same rooms, and placeholders for the devices: hardware can't be copied. */
  homeCopy({ home_id }, call) {
    const { world, account } = call
    const source = administeredHome(call, home_id)
    const copy = addHome(world, `${source.home_name}(副本)`, account, source.kind)
    for (const { floor_id, floor_name } of source.floors) {
      const rooms = source.rooms.filter((room) => room.floor_id === floor_id)
      addFloor(
        world,
        copy,
        floor_name,
        rooms.map(({ room_name }) => room_name),
      )
    }
    // Virtual devices and those with a parent are left out, so devices generated from panel keys
    // and infrared sub-devices are not copied.
    for (const device of source.devices.filter(({ traits }) => !traits.virtual && !traits.parentId)) {
      addDevice(world, copy, { ...planOf(world, device), ref_num: '' })
    }
  },

  handOverHome({ phone, home_id }, call) {
    const home = administeredHome(call, home_id)
    const heir = registered(call.world, phone)
    if (heir === call.account) refuse('不能移交给自己')
    // The admin is held in adminId and not in the member list, so the heir's entry goes. The
    // former admin gets no entry in return, unlike in moveHomer.
    removeWhere(home.members, ({ user_id }) => user_id === heir.user_id)
    home.adminId = heir.user_id
    return home === call.homeIfAny ? remainingContext(call) : {}
  },

  qrcodeAPI({ home_id }, { world, account }) {
    // The code may carry either the numeric id or the home string, so both are compared as
    // strings.
    const home =
      world.state.homes.find((home) => [String(home.home_id), home.home].includes(String(home_id))) ??
      refuse('家庭不存在')
    // Someone who already belongs keeps the rooms they had; a newcomer gets all present rooms.
    if (!belongsTo(home, account))
      addMember(
        world,
        home,
        account,
        home.rooms.map(({ room_id }) => room_id),
      )
    return homeContext(world, account, home)
  },

  getProjectList: (_, { account }) => (account.role === 99 ? { list: projects } : refuse('您没有此权限')),
})
