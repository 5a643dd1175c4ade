import { computed } from 'vue'
import { credentials } from '@/platform/credentials'
import { showLoading } from '@/platform/feedback'
import { relaunch } from '@/platform/pageStack'
import { storage } from '@/platform/storage'
import { system } from '@/platform/system'
import type { HomeContextReply, LoginRecord } from '@/types/records'
import { asId } from './ids'
import { administers } from './roles'
import { gatewayAddresses, serverChoice, socketAddress, storedToken, type CloudChoice } from './serverChoice'
import { HOME_CHANGES, WAYS_OUT, type HomeChange, type WayOut } from './sessionRules'
import { asNumber, asRecord, asText } from './values'
import { liveSocket } from './websocket/websocket'

const REMEMBERED_PASSWORD = 'login-password'
const ENGINEER_ROLES = [10, 99]
/** Nobody is held up for long by a bridge that is out of reach, or by a browser that can't ask its push service. */
const LONGEST_FAREWELL = 2000

export type LoginReply = HomeContextReply & Pick<LoginRecord, 'user_id' | 'logo'>

const user = computed((): Readonly<LoginRecord> => {
  const stored = asRecord(storage.get('loginInfo'))
  return {
    user: asText(stored.user),
    online: stored.online !== false,
    role: asNumber(stored.role) ?? 1,
    gwType: asText(stored.gwType),
    home_role: asNumber(stored.home_role) ?? 1,
    user_id: asId(stored.user_id) ?? 0,
    logo: asText(stored.logo),
    home: asText(stored.home),
    debugging: stored.debugging === true,
  }
})

const gatewayFamily = (gwType: unknown) => (asNumber(gwType) === 1 ? 'knx' : 'wifi')
const isEngineerRole = (role: unknown) => ENGINEER_ROLES.includes(asNumber(role) ?? 1)

/** Whoever sees the login form may close the app at once, and must get no more of the home's alarms and rings. */
async function endNotifications() {
  const hideMask = showLoading()
  const push = import('@/platform/webPush')
  const inTime = (work: Promise<unknown>) =>
    Promise.race([work.catch(() => {}), new Promise((end) => setTimeout(end, LONGEST_FAREWELL))])
  const isTold = await inTime(push.then(({ tellListening }) => tellListening(undefined)))
  if (!isTold) await inTime(push.then(({ unsubscribe }) => unsubscribe()))
  hideMask()
}

/** Who is signed in, to which home and on which server. Its fields are reactive. */
export const session = {
  get token() {
    return storedToken()
  },
  get isLogin() {
    return storedToken() !== ''
  },
  /** The login record. Change it with `patch`; never keep a copy to write back. */
  get user() {
    return user.value
  },
  get isAdmin() {
    return administers(user.value)
  },
  get isEngineer() {
    return isEngineerRole(user.value.role)
  },
  get isKnx() {
    return user.value.gwType === 'knx'
  },
  get urlType() {
    return serverChoice()
  },
  get mainFrame() {
    return system.isPad ? '/pages/index/pad_index' : '/pages/index/index'
  },

  rememberedPassword: () => credentials.get(REMEMBERED_PASSWORD),

  /** An account has a new password. If it is the last one that signed in here, the login form offers it. */
  takeNewPassword(phone: string, password: string) {
    if (phone === user.value.user) void credentials.set(REMEMBERED_PASSWORD, password)
  },

  /** For a reply that changes the session: the check it returns is true while the token is unchanged. */
  watchSignIn() {
    const token = storedToken()
    return () => token !== '' && token === storedToken()
  },

  patch(fields: Partial<LoginRecord>) {
    storage.set('loginInfo', { ...asRecord(storage.get('loginInfo')), ...fields })
  },

  /** Stores an accepted login and returns whether its reply held a token. The caller connects. */
  signIn(phone: string, password: string, reply: Partial<LoginReply>) {
    if (asText(reply.token) === '') return false
    storage.set('request-token', asText(reply.token))
    storage.set('loginInfo', {
      user: phone,
      online: true,
      role: reply.role,
      gwType: gatewayFamily(reply.gw_type),
      home_role: reply.home_role,
      user_id: reply.user_id,
      logo: reply.logo,
      home: asText(reply.home),
      debugging: isEngineerRole(reply.role),
    })
    void credentials.set(REMEMBERED_PASSWORD, password)
    return true
  },

  /** Opens the live-update socket anew, by the stored choice and with the stored token. */
  connect() {
    liveSocket.close()
    if (session.isLogin && user.value.home !== '') liveSocket.connect(socketAddress())
  },

  /**
   * Points the app at the home that a reply names, and returns whether it did. `askedWith` is the
   * token that sent the request: a reply that outlived its sign-in must not bring it back.
   */
  applyHomeContext(change: HomeChange, reply: Partial<HomeContextReply>, askedWith: string) {
    if (askedWith === '' || askedWith !== storedToken() || asText(reply.token) === '') return false
    const rule = HOME_CHANGES[change][system.isPad ? 'pad' : 'phone']
    storage.set('request-token', asText(reply.token))
    session.patch({
      home: asText(reply.home),
      home_role: reply[rule.homeRoleFrom ?? 'home_role'],
      ...(!rule.keepsGwType && { gwType: gatewayFamily(reply.gw_type) }),
      ...(rule.takesRole && reply.role !== undefined && { role: reply.role }),
    })
    for (const key of rule.forgets ?? []) storage.remove(key)
    session.connect()
    return true
  },

  /** A gateway has acknowledged its connection: from now on everything goes there. */
  goOffline(gateway: { id: string; address: string; type: string }) {
    const { localUrl, localUrlCon } = gatewayAddresses(gateway)
    storage.set('localUrl', localUrl)
    storage.set('localUrlCon', localUrlCon)
    storage.set('urlType', 'local')
    storage.set('isOnline', 'offline')
    session.patch({ online: false, gwType: gateway.type, debugging: false })
  },

  /** The production cloud has acknowledged its connection. Others than engineers verify again. */
  goOnline(gwtype: unknown) {
    storage.set('urlType', 'default')
    storage.set('isOnline', 'online')
    session.patch({ online: true, gwType: gatewayFamily(gwtype), debugging: session.isEngineer })
  },

  /** Ends the sign-in and shows the login form, which then talks to `cloud`. */
  async end(way: WayOut, cloud: CloudChoice = 'default') {
    const rule = WAYS_OUT[way]
    liveSocket.close()
    for (const key of ['request-token', ...rule.forgets]) storage.remove(key)
    storage.set('urlType', cloud)
    if (rule.goesOnline) storage.set('isOnline', 'online')
    if (rule.forgetsPassword) void credentials.remove(REMEMBERED_PASSWORD)
    await endNotifications()
    await relaunch('/pages/login/login', rule.parameters)
  },
}
