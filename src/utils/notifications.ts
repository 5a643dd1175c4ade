import { watch } from 'vue'
import { openPage, openRoutes, relaunch } from '@/platform/pageStack'
import { push } from '@/platform/push'
import { storage } from '@/platform/storage'
import { closeLaunchScreen, isAppInFront, onAppShow } from '@/platform/system'
import { isAllowedAlarm, showAlarm } from './alarms'
import { ask, QUIETLY } from './ask'
import { cloudApi } from './cloudApi'
import { log } from './log'
import { session } from './session'
import { asRecord, asText } from './values'

const ANSWER_PAGE = '/pages/home/webrtc/answerPhone'
const CALL_PAGES = '/pages/home/webrtc/'
const CLIENT_ID_RETRY = 1500
/** A tap may have started the app; the splash must be over before the alarm page can stay. */
const TAPPED_ALARM_DELAY = 5000
/** The first room has the phone to itself. */
const AWAY_DELAY = 3000

export const storedClientId = () => asText(storage.get('userclientid'))

/** Tells the cloud where to send this phone's notifications. */
export function sendNotifyUserCID() {
  const cid = storedClientId()
  if (cid !== '') void ask(cloudApi.sendUserCID, { cid }, { tag: '[用户CID发送]', ...QUIETLY })
}

export async function getClientId() {
  const cid = await push.getClientId()
  log('当前设备ID', cid)
  if (cid === 'null') return void setTimeout(getClientId, CLIENT_ID_RETRY)
  storage.set('userclientid', cid)
  if (session.isLogin && session.user.online) sendNotifyUserCID()
}

function handlePushMessage(alarm: Record<string, unknown>) {
  log('[推送消息]', alarm)
  if (isAllowedAlarm(alarm)) setTimeout(() => showAlarm(alarm, true), TAPPED_ALARM_DELAY)
}

/** An alarm may lie over a call, which still holds the one signalling socket. */
const isInCall = () => openRoutes().some((route) => route.startsWith(CALL_PAGES))

/** The room of the last call that was shown. */
let shownRoom = ''
/** A call that came during another one, such as when an impatient visitor rings twice. */
let nextCall: { rid: string; inviteID: string } | undefined
export const hasNextCall = () => nextCall !== undefined

function showNextCall() {
  if (isInCall() || !nextCall) return
  shownRoom = nextCall.rid
  void openPage(ANSWER_PAGE, { ...nextCall, exit: '1' }, { animation: 'slide-in-bottom' })
  nextCall = undefined
}

function receivePushMessage(type: 'click' | 'receive', payload: Record<string, unknown>) {
  const { room, inviteID } = asRecord(payload.alarm_info)
  const call = { rid: asText(room), inviteID: asText(inviteID) }
  if (payload.action !== 'push_webrtc' || call.rid === '' || call.inviteID === '') return
  if (isInCall() && call.rid === shownRoom) return

  if (type === 'click' && !isInCall()) {
    shownRoom = call.rid
    void relaunch(ANSWER_PAGE, { ...call, exit: '0' })
  } else {
    nextCall = call
    showNextCall()
  }
}

export function clearNotifications() {
  void push.clear()
  push.setBadge(0)
}

function payloadOf(tag: string, notification: { payload?: unknown }) {
  log(tag, notification)
  // A covered app gets rings, too, and its user has yet to see the alarms.
  if (isAppInFront.value) clearNotifications()
  return asRecord(notification.payload)
}

/** Answers alarm and door-station notifications for as long as the app lives. */
export function listenToNotifications() {
  push.onClick((notification) => {
    closeLaunchScreen()
    const payload = payloadOf('离线消息', notification)
    if (payload.action === 'push_alarmInfo') handlePushMessage(payload)
    else receivePushMessage('click', payload)
  })
  // A running app gets alarms on the live-update socket, so only calls count here.
  push.onReceive((notification) => receivePushMessage('receive', payloadOf('在线消息', notification)))
  watch(isInCall, showNextCall)
  onAppShow(clearNotifications)
}

let isPreparing = false

/** Call it once a room or the login form stands. No screen needs what listens for a phone that is put away, so it is loaded last. */
export function prepareToBeAway() {
  if (isPreparing) return
  isPreparing = true
  setTimeout(() => {
    import('./whileAway').then(({ listenWhileAway }) => listenWhileAway()).catch(() => (isPreparing = false))
  }, AWAY_DELAY)
}
