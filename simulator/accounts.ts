import type { Id } from '../src/types/records'

const account = (user_id: Id, phone: string, role = 1) => ({ user_id, phone, password: 'home1234', role })

/** Who can sign in after a start. Their homes and rights are in `homes.ts`. */
export const accounts = {
  /** Administers both homes and starts in the Wi-Fi home. */
  admin: account(1, '13800000001'),
  /** May use 客厅, 餐厅 and 次卧 of the Wi-Fi home. */
  member: account(2, '13800000002'),
  /** May use 客厅 of the KNX home, where he starts, and no room of the Wi-Fi home. */
  guest: account(3, '13800000003'),
  /** Role 99; a member of both homes with every room. */
  engineer: account(4, '13800000099', 99),
  /** Role 10; a member of the Wi-Fi home with every room. */
  installer: account(5, '13800000010', 10),
  /** Has no home yet. */
  newcomer: account(6, '13800000006'),
}

export type AccountName = keyof typeof accounts

/** The code of every text message that the simulator would send. */
export const VERIFICATION_CODE = '123456'
