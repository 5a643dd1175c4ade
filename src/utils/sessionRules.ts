const ONLINE_MAP = ['equipment_online']
const ALL_OF_THE_HOME = [...ONLINE_MAP, 'currentFloor', 'currentRoom', 'sceneFloor', 'sceneRoom']

export type HomeChange = 'default' | 'join' | 'create' | 'switch' | 'delete' | 'handOver' | 'lost'

interface HomeChangeRule {
  homeRoleFrom?: 'role'
  keepsGwType?: true
  /** The reply's `role` is the account's own. */
  takesRole?: true
  forgets?: string[]
}

const onBothSizes = (rule: HomeChangeRule) => ({ phone: rule, pad: rule })

/** What each change of home takes from its reply, and which stored keys it forgets. */
export const HOME_CHANGES: Record<HomeChange, { phone: HomeChangeRule; pad: HomeChangeRule }> = {
  default: onBothSizes({}),
  join: onBothSizes({}),
  create: {
    phone: { keepsGwType: true, takesRole: true, forgets: ONLINE_MAP },
    pad: { keepsGwType: true, takesRole: true },
  },
  switch: {
    phone: { homeRoleFrom: 'role', forgets: ALL_OF_THE_HOME },
    pad: { homeRoleFrom: 'role', forgets: ONLINE_MAP },
  },
  delete: { phone: { forgets: ALL_OF_THE_HOME }, pad: { takesRole: true } },
  handOver: onBothSizes({ forgets: ONLINE_MAP }),
  /** Somebody else has deleted it, or has removed the user from it. */
  lost: onBothSizes({ forgets: ALL_OF_THE_HOME }),
}

export type WayOut = 'logout' | 'serverSwitch' | 'passwordChange' | 'cancellation'

interface WayOutRule {
  /** Stored keys that go with the token. */
  forgets: string[]
  goesOnline?: true
  forgetsPassword?: true
  /** The entry page's parameters. */
  parameters: { exit: 1; change?: 1 }
}

export const WAYS_OUT: Record<WayOut, WayOutRule> = {
  logout: { forgets: ONLINE_MAP, goesOnline: true, parameters: { exit: 1 } },
  serverSwitch: { forgets: ONLINE_MAP, parameters: { exit: 1, change: 1 } },
  passwordChange: { forgets: ONLINE_MAP, goesOnline: true, parameters: { exit: 1 } },
  cancellation: { forgets: ['loginInfo'], goesOnline: true, forgetsPassword: true, parameters: { exit: 1 } },
}
