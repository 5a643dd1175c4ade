import { onScopeDispose, ref, watch } from 'vue'
import { cancelQuestions } from '@/platform/feedback'
import { onBackPress, onPageShow, preloadPage, usePage } from '@/platform/pageStack'
import { openAppSettings, requestPermission } from '@/platform/permissions'
import { storage } from '@/platform/storage'
import { system } from '@/platform/system'
import { endOfRinging, readSignal, signalsOf } from '@/utils/calls/signals'
import { wsRTC } from '@/utils/websocketUntil'
import { useCallPage, useSignalling } from './useCallPage'

const LONGEST_DECLINE = 3000
/** The room of the last call that the user has answered or declined. */
const SETTLED_CALL = 'settledCall'

/** A door station rings, until the user decides or the service says that it is over. */
export function useIncomingCall() {
  const { call, doOver, endWithNotice, handOver } = useCallPage()
  const { isFront, showModal } = usePage()
  const signals = signalsOf(call, wsRTC)
  const isRinging = ref(true)
  const callRoute = `/pages/home/webrtc/${system.platform === 'ios' ? 'iOSWebRTCView' : 'webRTCView'}`
  let isDeclining = false
  let isGone = false

  // A dialog of the page below would lie over the buttons.
  cancelQuestions()
  function handleSignal(text: string) {
    const signal = readSignal(text)
    const notice = signal && endOfRinging(signal)
    if (!notice || !isRinging.value) return
    isRinging.value = false
    endWithNotice(notice)
  }
  useSignalling(call, handleSignal, signals.askStatus)
  signals.askStatus()
  // Between the answer and the call page no listener would notice that the visitor has left.
  void preloadPage(callRoute)
  onScopeDispose(() => {
    isGone = true
    isRinging.value = false
  })

  // All windows of this browser ring, and are one phone to the service: declining here would end a call there.
  watch(
    () => storage.get(SETTLED_CALL) === call.rid,
    (isSettled) => {
      if (!isSettled || !isRinging.value) return
      isRinging.value = false
      doOver()
    },
  )

  function settle() {
    isRinging.value = false
    storage.set(SETTLED_CALL, call.rid)
  }

  async function rejectCall() {
    if (!isRinging.value) return
    settle()
    isDeclining = true
    signals.reject()
    await wsRTC.whenSent(LONGEST_DECLINE)
    doOver()
  }
  // Leaving now would close the socket before the refusal is sent.
  onBackPress(() => isDeclining)

  async function acceptanceCall() {
    if (!isRinging.value) return
    settle()
    await handOver(callRoute)
    // Still here when the call page could not be loaded: the user may try again or decline.
    isRinging.value = !isGone
  }

  async function checkCameraPermission() {
    const isAllowed = (await requestPermission('CAMERA')) && (await requestPermission('RECORD_AUDIO'))
    if (isAllowed || !isRinging.value) return
    const allows = await showModal({
      title: '提示',
      content: '音视频通话需要先设置允许摄像头和麦克风权限。',
      cancelText: '不允许',
      confirmText: '允许',
    })
    if (allows) openAppSettings()
    // An alarm that opens dismisses the question unanswered; it is asked again afterwards.
    else if (isFront.value) await rejectCall()
  }

  // The system's own question hides and shows the page.
  let check: Promise<unknown> | undefined
  onPageShow(() => {
    if (system.platform === 'android') check ??= checkCameraPermission().finally(() => (check = undefined))
  })

  return { isRinging, rejectCall, acceptanceCall }
}
