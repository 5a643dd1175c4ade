import type { ContentOf, FieldsOf, OperationName } from '../../src/types/operations'
import type { Id } from '../../src/types/records'
import { mayUseRoom } from './homes'
import { MALFORMED, refuse } from './refusal'
import type { Account, Home } from './state'
import { readToken } from './tokens'
import type { Gateway, ServerName, World } from './world'

/** Who asks, and what is theirs. Reading what they don't have refuses the request. */
export class Call {
  private readonly bearer

  constructor(
    readonly world: World,
    readonly server: ServerName,
    token: unknown,
    gateway?: Gateway,
  ) {
    this.bearer = readToken(world, token, gateway)
  }

  get isSignedIn() {
    return this.bearer !== undefined
  }

  get account(): Account {
    return this.bearer?.account ?? refuse('登录已失效，请重新登录', -1)
  }

  /** The token's home, for operations that also serve an account without one. */
  get homeIfAny() {
    return this.bearer?.home
  }

  get home(): Home {
    return this.homeIfAny ?? refuse('请先创建或绑定一个家庭')
  }

  /** The home, for its administrator or an engineer. */
  get managedHome(): Home {
    const mayManage = this.home.adminId === this.account.user_id || this.account.role !== 1
    return mayManage ? this.home : refuse('您没有此权限')
  }

  mayUse = ({ room_id }: { room_id: Id }) => mayUseRoom(this.home, this.account, room_id)

  /** The devices in the rooms that the caller may use. */
  get devices() {
    return this.home.devices.filter(this.mayUse)
  }

  device = (id: Id) => this.devices.find(({ equipment_id }) => equipment_id === id) ?? refuse('设备不存在')

  deviceByRefNum = (refNum: string) =>
    this.devices.find(({ ref_num }) => ref_num === refNum && refNum !== '') ?? refuse('设备不存在')

  room = (id: Id) =>
    this.home.rooms.find((room) => room.room_id === id && this.mayUse(room)) ?? refuse('房间不存在')
}

/** Each gets fields that have passed their schema, and returns the reply's `content` or calls `refuse`. */
export type Operations = {
  [Name in OperationName]: (fields: FieldsOf<Name>, call: Call) => ContentOf<Name>
}

export const defineOperations = (operations: Partial<Operations>) => operations

/** Refuses a request whose copy of a record's field, where it sends one, is not the record's. */
export function checkCopies<Record extends object>(
  record: Record,
  sent: Partial<Record>,
  ...names: (keyof Record)[]
) {
  for (const name of names) {
    if (sent[name] !== undefined && sent[name] !== record[name])
      refuse(`参数错误: ${String(name)} 与记录不符`, MALFORMED)
  }
}
