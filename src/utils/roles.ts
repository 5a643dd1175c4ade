import type { LoginRecord } from '@/types/records'
import { sameValue } from './values'

const ADMINISTRATOR = 3

/** For the login record's current home, or for a row of the home list. */
export const administers = (holder: { home_role: unknown }) => sameValue(holder.home_role, ADMINISTRATOR)

/** The one account role that knows of projects, the test cloud and the gateway's addresses. */
export const isChiefEngineer = (user: LoginRecord) => user.role === 99

export const phoneRoleLabel = (user: LoginRecord) => (administers(user) ? '管理员' : '用户')

export const padRoleLabel = (user: LoginRecord) =>
  user.role !== 1 || administers(user) ? '管理员' : '普通用户'
