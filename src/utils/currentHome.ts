// Another phone may delete the home, or change the user's role in it. Only the list of homes tells.
import { ask, QUIETLY } from './ask'
import { cloudApi } from './cloudApi'
import { session } from './session'
import { asNumber, asRecords, asText } from './values'

/** Where the current home stood last: an engineer may have hundreds, and they aren't all read each time. */
let knownPage = 1
let latest = 0

/** The home's row in the list, 'gone' when the whole list has none, or nothing when that can't be told. */
async function findHome(key: string): Promise<Record<string, unknown> | 'gone' | undefined> {
  const start = knownPage
  knownPage = 1
  let seen = 0
  for (let page = start; ; page++) {
    const reply = await ask(cloudApi.homeListPage, { search: '', page }, QUIETLY)
    const rows = asRecords(reply?.list)
    const own = rows.find(({ home }) => asText(home) === key)
    if (own) {
      knownPage = page
      return own
    }
    if (reply && start > 1) return findHome(key)
    seen += rows.filter(({ home }) => asText(home) !== '').length
    if (seen >= (asNumber(reply?.count) ?? Infinity)) return 'gone'
    if (rows.length === 0) return undefined
  }
}

/**
 * Takes the user's role from the list of homes. A home that has gone from it is left for the account's next one, or
 * for none; then it returns true. A gateway is never asked: it knows no other homes.
 */
export async function checkCurrentHome() {
  const { user, token } = session
  if (token === '' || user.home === '' || !user.online) return false
  const own = ++latest
  const isCurrent = () => own === latest && session.token === token && session.user === user

  const found = await findHome(user.home)
  if (!found || !isCurrent()) return false
  if (found !== 'gone') {
    const home_role = asNumber(found.home_role) ?? user.home_role
    if (home_role !== user.home_role) session.patch({ home_role })
    return false
  }

  const next = await ask(cloudApi.getDefaultHome, {}, { tag: '[获取默认家庭信息:]', ...QUIETLY })
  // The list may have changed while it was read, page by page.
  if (!next || next.home === user.home || !isCurrent()) return false
  const hasNext = asText(next.home) !== ''
  return session.applyHomeContext('lost', hasNext ? next : { token, home: '', home_role: 1 }, token)
}
