import { onScopeDispose } from 'vue'
import { useAppEvent } from '@/composables/useAppEvent'
import { useTimers } from '@/composables/useTimers'
import { cancelQuestions } from '@/platform/feedback'
import { pageParameters, quitApp, usePage } from '@/platform/pageStack'
import { settings } from '@/settings'
import { signallingAddress, type Call } from '@/utils/calls/signals'
import { log } from '@/utils/log'
import { hasNextCall, storedClientId } from '@/utils/notifications'
import { session } from '@/utils/session'
import { asText, asWholeNumber } from '@/utils/values'
import { wsRTC } from '@/utils/websocketUntil'

const NOTICE_TIME = 1500
const END_AFTER_NOTICE = 2000

/** What the three call pages share: whose call it is, and how the page ends. */
export function useCallPage() {
  const { rid, inviteID, exit } = pageParameters<{ rid: string; inviteID: string; exit: string }>()
  const call: Call = { rid: asText(rid), inviteID: asText(inviteID), uid: storedClientId() }
  const isExit = asWholeNumber(exit) === 0
  const page = usePage()
  const timers = useTimers()
  let isOver = false
  onScopeDispose(() => (isOver = true))

  /** Ends the page once, however often it is asked to. */
  function doOver() {
    if (isOver) return
    isOver = true
    // A question about this call must not outlive it.
    if (page.isFront.value) cancelQuestions()
    // An alarm over the call has yet to be seen, and a visitor who rang meanwhile to be heard.
    const quits = isExit && page.isFront.value && !hasNextCall()
    log(quits ? '退出App' : '返回上一页')
    if (quits) void quitApp()
    else if (page.isFirst.value) void page.replace(session.mainFrame)
    else page.close()
  }

  return {
    call,
    doOver,
    /** Says why the call is over, then ends the page; `before` runs just ahead of that. */
    endWithNotice(text: string, before?: () => void) {
      page.toast(text, { duration: NOTICE_TIME, mask: true })
      timers.after(END_AFTER_NOTICE, () => {
        before?.()
        doOver()
      })
    },
    /** Puts another call page in this one's place, to end the way this one would have. */
    handOver: (route: string) =>
      page.replace(
        route,
        { rid: call.rid, inviteID: call.inviteID, exit: isExit ? '0' : '1' },
        { animation: 'slide-in-bottom' },
      ),
    async confirmDoor(open: () => void) {
      log('打开门禁')
      if (await page.showModal({ title: '提示', content: '是否确认打开门禁?' })) open()
    },
  }
}

/** Holds the app's signalling socket for as long as the page lives. After a drop, signals may have been missed. */
export function useSignalling({ uid }: Call, handleSignal: (text: string) => void, onReturn?: () => void) {
  wsRTC.init(signallingAddress(settings.signallingUrl, uid), onReturn)
  useAppEvent('webrtcdata', handleSignal)
  onScopeDispose(wsRTC.completeClose)
}
