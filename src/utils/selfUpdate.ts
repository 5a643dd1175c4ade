import { watch } from 'vue'
import { failedLoads } from '@/platform/codeFiles'
import { isLeftAlone } from '@/platform/leftAlone'
import { openRoutes } from '@/platform/pageStack'
import { isAppInFront, system } from '@/platform/system'
import { newBuild, ownBuild, restartIntoNewBuild } from '@/platform/update'
import { appEvents } from './appEvents'
import { log } from './log'
import { session } from './session'
import { liveSocket } from './websocket/websocket'

const LOOK_PERIOD = 3000
const LOOK_AGAIN_AFTER = 10_000
const LEFT_ALONE_FOR = 10_000
/** On the pad, the forms of "我的" are in the tab itself. */
const PAD_USER_TAB = 3

/** The main frame's tab, which an update brings back. */
export const shownTab = { index: 0 }

/**
 * Takes a new build once the main frame is uncovered and idle. Any page or pop-up may be an edit, a call or
 * an alarm.
 */
export function keepUpToDate() {
  if (!ownBuild) return
  let isWaiting = false
  let retry: ReturnType<typeof setTimeout> | undefined

  function restingTab() {
    // Signed in on the entry page: the main frame could not be loaded.
    const isBare = [session.mainFrame, '/pages/login/login'].includes(openRoutes().join())
    const hasForms = system.isPad && shownTab.index === PAD_USER_TAB
    return session.isLogin && isBare && !hasForms && isLeftAlone(LEFT_ALONE_FOR) ? shownTab.index : undefined
  }

  function lookLater() {
    clearTimeout(retry)
    retry = setTimeout(look, LOOK_AGAIN_AFTER)
  }

  async function look() {
    if (isWaiting) return
    isWaiting = true
    clearTimeout(retry)
    let isAnswered = true
    try {
      while (await newBuild()) {
        do await new Promise((resolve) => setTimeout(resolve, LOOK_PERIOD))
        while (restingTab() === undefined)
        await restartIntoNewBuild(restingTab)
      }
    } catch (error) {
      log('[检查更新失败]', String(error))
      isAnswered = false
    }
    isWaiting = false
    if (!isAnswered || (session.isLogin && liveSocket.state)) lookLater()
  }

  // A new build comes with a restart of the bridge, which every socket notices. One that stays lost may need the
  // new build: it has the cloud's address.
  let isJustLoaded = session.isLogin
  appEvents.on('socketConnect', (isLost) => {
    if (isLost) lookLater()
    else if (!isJustLoaded) void look()
    isJustLoaded = false
  })
  watch([isAppInFront, failedLoads], look)
}
