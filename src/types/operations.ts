import type { InferInput } from 'valibot'
import type {
  DimmingGroupLamp,
  GatewayVersions,
  KeyConfiguration,
  LockIdOwner,
  LockMember,
  LockMemberDetail,
  VersionEntry,
} from './deviceRecords'
import type { operationFields } from './fields'
import type { HomePage, LoginReply, Project, SubAccount, SubAccountRoom } from './homes'
import type { Equipment, Floor, HomeContextReply, Id, Room } from './records'
import type { FavouriteScene, GroupsFunc, GroupsFuncDetail } from './scenes'

export type OperationName = keyof typeof operationFields

export type FieldsOf<Name extends OperationName> = InferInput<(typeof operationFields)[Name]>

/** The `content` of an operation's reply; `unknown` where only `code` and `msg` are read. */
export type ContentOf<Name extends OperationName> = Name extends keyof Contents ? Contents[Name] : unknown

export interface ListOf<Item> {
  list: Item[]
}

interface Contents {
  login: LoginReply
  homeListPage: HomePage
  creatHome: HomeContextReply
  /** Here `role` is the user's role in the home, not the account's. */
  changeHome: Omit<HomeContextReply, 'home_role'>
  deleteHome: HomeContextReply
  handOverHome: Partial<HomeContextReply>
  getDefaultHome: HomeContextReply
  qrcodeAPI: HomeContextReply
  getSubAccountList: ListOf<SubAccount>
  getSubAccountRoom: ListOf<SubAccountRoom>
  getProjectList: ListOf<Project>
  getFloorList: ListOf<Floor>
  getRoomList: ListOf<Room>

  getDeviceList: ListOf<Equipment>
  getAllDevicesData: ListOf<Equipment>
  getPanelList: ListOf<Equipment>
  getZhGatewaySubDevice: ListOf<Equipment>
  getDeviceDetail: Equipment
  getSomeDeviceState: ListOf<Equipment>
  invisibleDevicesGet: ListOf<Equipment>
  getGroupsByDimming: ListOf<DimmingGroupLamp>
  getDeviceVersion: ListOf<VersionEntry>
  versionUpgradeGet: { upgrade: number }
  gatewayVerInfoGet: GatewayVersions
  infraredCustomButtonGet: ListOf<string>
  getValueRangeDetail: KeyConfiguration

  getSceneList: ListOf<GroupsFunc>
  getSceneDetail: GroupsFuncDetail
  creatCustomScene: { groups_func_id: Id }
  /** Seconds since 1970 as text; empty when there is no backup. */
  getBackupData: { time: string }
  getUsedSceneData: ListOf<FavouriteScene>

  getMemberList: ListOf<LockMember>
  getAllMemberData: ListOf<LockIdOwner>
  getMemberInfo: LockMemberDetail
  addNewMember: { equipment_user_id: Id }
}
