// Who is offered what on a home, in the order of the sheets. The cloud decides the rest.
import type { HomeItem } from '@/types/homes'
import type { LoginRecord } from '@/types/records'
import { administers, isChiefEngineer } from '@/utils/roles'

type HomeAction = 'joinProject' | 'switchTo' | 'rename' | 'copy' | 'handOver' | 'remove'

export interface Offer<Action> {
  label: string
  action: Action
}

const offered = <Action>(...table: [label: string, action: Action, isOffered: boolean][]): Offer<Action>[] =>
  table.filter(([, , isOffered]) => isOffered).map(([label, action]) => ({ label, action }))

export const phoneRowOffers = (user: LoginRecord, home: HomeItem) =>
  offered<HomeAction>(
    ['加入项目', 'joinProject', isChiefEngineer(user)],
    ['切换家庭', 'switchTo', true],
    ['编辑家庭', 'rename', administers(home)],
    ['复制家庭', 'copy', administers(user) && user.gwType === 'wifi'],
    ['删除家庭', 'remove', true],
  )

export const padRowOffers = (user: LoginRecord, home: HomeItem) =>
  offered<HomeAction>(
    ['修改名称', 'rename', administers(user) || administers(home)],
    ['加入项目', 'joinProject', administers(user) && isChiefEngineer(user)],
    ['复制家庭', 'copy', administers(user)],
    ['移交家庭', 'handOver', administers(user)],
    ['删除家庭', 'remove', true],
  )

/** An account without a home may always create one, whatever home role the cloud reports for it. */
export const phoneScreenOffers = (user: LoginRecord, knowsCurrentHome: boolean) =>
  offered<'handOver' | 'create'>(
    ['移交家庭', 'handOver', administers(user) && knowsCurrentHome],
    ['创建家庭', 'create', administers(user) || user.home_role === 1 || user.home === ''],
  )
