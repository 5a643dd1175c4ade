/*
 * Handles login, registration, password resets and the closing of accounts. Registration and reset
 * each take two calls: the first puts the phone number into a set of sentCodes, and the second
 * takes it out through redeemCode. The sets are separate, so a code requested for one purpose
 * doesn't serve the other. The checks count on refuse to end the call, as the code after them goes
 * on without a branch.
 */
import { VERIFICATION_CODE } from '../accounts'
import {
  addAccount,
  defineOperations,
  defineStore,
  homeContext,
  refuse,
  removeWhere,
  type State,
  type World,
} from '../kit'

/** The phone numbers to which a code has been sent that is not used up yet. */
const sentCodes = defineStore<State, Record<'register' | 'reset', Set<string>>>(() => ({
  register: new Set(),
  reset: new Set(),
}))

const accountOf = (world: World, phone: string) =>
  world.state.accounts.find((account) => account.phone === phone)

export const registered = (world: World, phone: string) => accountOf(world, phone) ?? refuse('该账号未注册')

function authenticated(world: World, fields: { phone: string; password: string }) {
  const account = accountOf(world, fields.phone)
  // An unknown phone gives undefined, which equals no password string, so a missing account and a
  // wrong password end in the same refusal.
  return account?.password === fields.password ? account : refuse('账号或密码错误')
}

function checkNewPhone(world: World, phone: string) {
  if (!/^1\d{10}$/.test(phone)) refuse('手机号格式不正确')
  if (accountOf(world, phone)) refuse('该手机号已注册')
}

function redeemCode(sent: Set<string>, fields: { phone: string; code: string; password: string }) {
  if (fields.password.length < 4) refuse('密码不能少于4位')
  // The order matters: a wrong code stops before the delete, so the phone can try again. The
  // delete gives false for a phone that asked for no code, and otherwise uses the code up. The
  // length check above runs first, so '123' is refused and the same code still works with '1234'.
  if (fields.code !== VERIFICATION_CODE || !sent.delete(fields.phone)) refuse('验证码错误')
}

export default defineOperations({
  login(fields, { world }) {
    const account = authenticated(world, fields)
    if (fields.cid !== '') account.cids.add(fields.cid)
    return { ...homeContext(world, account), user_id: account.user_id, logo: '' }
  },

  getVerCode({ phone }, { world }) {
    checkNewPhone(world, phone)
    sentCodes(world.state).register.add(phone)
  },

  register(fields, { world }) {
    // Checked a second time because the number can have been registered since its code was sent.
    checkNewPhone(world, fields.phone)
    redeemCode(sentCodes(world.state).register, fields)
    addAccount(world, { user_id: world.nextId(), phone: fields.phone, password: fields.password, role: 1 })
  },

  getResetCode({ phone }, { world }) {
    sentCodes(world.state).reset.add(registered(world, phone).phone)
  },

  resetPassword(fields, { world }) {
    const account = registered(world, fields.phone)
    redeemCode(sentCodes(world.state).reset, fields)
    account.password = fields.password
  },

  cancelAccount(_, { world, account }) {
    const { accounts, homes } = world.state
    // Homes that the account administers go as a whole, with their other members. Only the homes
    // that remain need the membership taken out.
    removeWhere(homes, ({ adminId }) => adminId === account.user_id)
    for (const home of homes) removeWhere(home.members, ({ user_id }) => user_id === account.user_id)
    removeWhere(accounts, (other) => other === account)
  },

  userTestOs({ types }, { account }) {
    if (account.role !== 99) refuse('您没有此权限')
    account.onTestCloud = types === 1
  },

  debugPermissionValidation(fields, { world }) {
    if (authenticated(world, fields).role === 1) refuse('该账号不是工程师账号')
  },

  sendUserCID({ cid }, { account }) {
    account.cids.add(cid)
  },

  enablePushNotifications({ status, cid }, { account }) {
    if (status === 1) account.cids.add(cid)
    else account.cids.delete(cid)
  },
})
