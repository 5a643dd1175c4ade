import { watch } from 'vue'
import { relaunch, relaunchBelow } from '@/platform/pageStack'
import { outsideChanges } from '@/platform/storage'
import { restAddress } from './serverChoice'
import { session } from './session'

/** Whose home the screens show, and from which server. Empty on the login form. */
const standing = () => (session.isLogin ? [session.user.user, session.user.home, restAddress()].join() : '')

/** All windows share one sign-in. Following another's change writes nothing, so no window has to follow back. */
export function followOtherWindows() {
  watch(
    [outsideChanges, standing, () => session.token],
    ([count, now, token], [oldCount, before, oldToken]) => {
      if (count === oldCount || (now === before && token === oldToken)) return
      session.connect()
      if (now !== before)
        void (now ? relaunchBelow(session.mainFrame) : relaunch('/pages/login/login', { exit: 1 }))
    },
  )
}
