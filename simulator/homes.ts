/*
 * Describes the two simulated homes and the project list as plain data. In a plan, a member with
 * an empty room list still belongs to the home, unlike one who is left out.
 */
import type { AccountName } from './accounts'

export interface HomePlan {
  name: string
  gwid: string
  /** The rooms of each floor. */
  floors: Record<string, string[]>
  /** Each member's rooms; the administrator is not listed. */
  members: Partial<Record<AccountName, string[] | 'all'>>
}

/**
 * With `satisfies` the plans are checked but keep their own keys, so HomeKind is 'wifi' | 'knx'.
 * An annotation would widen it to string.
 */
export const homePlans = {
  wifi: {
    name: '湖畔小院',
    gwid: 'A4C1380000A1',
    floors: {
      一楼: ['客厅', '餐厅', '厨房', '玄关', '卫生间', '设备间'],
      二楼: ['主卧', '次卧', '书房', '影音室', '阳台'],
    },
    members: { member: ['客厅', '餐厅', '次卧'], guest: [], engineer: 'all', installer: 'all' },
  },
  knx: {
    name: '云顶公寓',
    gwid: 'A4C1380000B2',
    floors: { 一楼: ['客厅', '餐厅', '主卧', '书房'] },
    members: { guest: ['客厅'], engineer: 'all' },
  },
} satisfies Record<string, HomePlan>

export type HomeKind = keyof typeof homePlans

export const projects = [
  { project_id: 1, project_name: '湖畔花园一期' },
  { project_id: 2, project_name: '云顶样板间' },
]
