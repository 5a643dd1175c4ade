// A token names its account and home and is signed with the password: it outlives a restart of the
// simulator, as a real one would, and ends with a change of password.
import { createHmac, randomBytes } from 'node:crypto'
import type { HomeContextReply } from '../../src/types/records'
import { belongsTo, currentHome, gatewayType, MEMBER, roleIn } from './homes'
import type { Account } from './state'
import type { Gateway, World } from './world'

const signature = (account: Account, claim: string) =>
  createHmac('sha256', account.password).update(claim).digest('hex')

/** Makes the home the account's current one, and returns a new token for it. */
export function homeContext(
  world: World,
  account: Account,
  home = currentHome(world, account),
): HomeContextReply {
  account.currentHomeId = home?.home_id ?? 0
  const claim = `${account.user_id}-${account.currentHomeId}-${randomBytes(4).toString('hex')}`
  return {
    token: `${claim}.${signature(account, claim)}`,
    home: home?.home ?? '',
    home_role: home ? roleIn(home, account) : MEMBER,
    gw_type: gatewayType(home),
    role: account.role,
  }
}

/** Whose token it is, and its home while the account belongs to it. A gateway knows its own home only. */
export function readToken(world: World, token: unknown, gateway?: Gateway) {
  const [claim = '', signed] = String(token).split('.')
  const [userId, homeId] = claim.split('-').map(Number)
  const account = world.state.accounts.find(({ user_id }) => user_id === userId)
  if (!account || signed !== signature(account, claim)) return undefined

  const home = world.state.homes.find((home) =>
    gateway ? home.gateway.gwid === gateway.gwid : home.home_id === homeId,
  )
  return { account, home: home && belongsTo(home, account) ? home : undefined }
}
