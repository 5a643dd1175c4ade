/*
 * Builds the route table that is handed to the page stack at start. Each entry joins a path with
 * its window settings and the function that loads the screen at that path. The window presets
 * spread one another, so a change to `layer` also reaches `call` and `overlay`, and a later key
 * wins over an earlier one. The table is built while the module is evaluated, so its paths are
 * checked before the app mounts.
 */
import type { Component } from 'vue'
import type { PageRoute } from './platform/pageStack'

type PageWindow = PageRoute['window']

const light: PageWindow = { title: 'velmora', statusBarText: 'black' }
const dark: PageWindow = { title: 'velmora', statusBarText: 'white' }
const mainFrame: PageWindow = { ...dark, animation: 'fade-in', duration: 500 }
const layer: PageWindow = { transparent: true, swipeBack: false }
/**
 * Built without `light` or `dark`, so it sets neither a title nor a status bar text.
 */
const call: PageWindow = { ...layer, urgent: true }
/**
 * Takes title and black status bar text from `light`, transparency and the disabled swipe back
 * from `layer`; alpha 0 leaves the background clear.
 */
const overlay: PageWindow = { ...light, ...layer, animation: 'fade-in', background: 'rgba(0,0,0,0)' }

/** A route's path is also its screen's file. */
const screens = import.meta.glob<{ default: Component }>('./pages/**/*.vue')

function page(path: string, window: PageWindow, meta?: PageRoute['meta']): PageRoute {
  // The key must have the form the glob gives: 'pages/login/login' is looked up as
  // './pages/login/login.vue'. What is found is an import function, so the screen's module loads
  // only when that is called.
  const load = screens[`./${path}.vue`]
  // A mistyped path or a moved file fails here at start, not when somebody opens the page.
  if (!load) throw new Error(`The route ${path} has no file`)
  return { path, window, meta, load }
}

/** The first is the entry page. */
export const pages = [
  page('pages/login/login', dark, { quit: true }),
  page('pages/login/regist', { ...light, title: '注册' }),
  page('pages/login/forget', { ...light, title: '忘记密码' }),
  page('pages/index/index', mainFrame),
  page('pages/index/pad_index', mainFrame),
  page('pages/home/pad_panelManage', light),
  page('pages/scene/pad_EditorScene', light),
  page('pages/scene/pad_SceneEditor', light),
  page('pages/home/pad_searchPage', light),
  page('pages/home/pad_deviceAggregation', light),
  page('pages/scene/KNX_TimerTaskPage', light),
  page('pages/home/deviceDetail', dark),
  page('pages/user/userDetail', light),
  page('pages/home/deviceSetting', light),
  page('pages/home/deviceAdd', light),
  page('pages/home/deviceManual', light),
  page('pages/home/deviceConnectMethod', light),
  page('pages/home/pad_videoMonitoring', light),
  page('pages/home/panelManage', light),
  page('pages/home/panelDetail', dark),
  page('pages/home/updatePage', { ...dark, swipeBack: false }),
  page('pages/home/deviceHidePage', { ...dark, swipeBack: false }),
  page('pages/home/areaDeviceManage', light),
  page('pages/home/groupDeviceEditor', light),
  page('pages/home/manageDetail', light),
  page('pages/scene/sceneEditor', light),
  page('pages/scene/deviceOption', light),
  page('pages/scene/funcEditor', light),
  page('pages/settings/settings', light),
  page('pages/home/videoMonitoring', light),
  page('pages/home/webrtc/webRTCView', call),
  page('pages/home/webrtc/iOSWebRTCView', call, { native: true }),
  page('pages/home/webrtc/answerPhone', call),
  page('pages/user/alarmPage', { ...overlay, urgent: true }),
  page('pages/home/alertPage', overlay),
  page('pages/user/video_income', light),
  page('pages/found/foundDetail', light),
  page('pages/home/pad_deviceDetail/pad_deviceDetail', { ...overlay, statusBarText: 'white' }),
  page('pages/user/sync_scene', light),
  page('pages/home/searchPage', light),
  page('pages/home/deviceAggregation', light),
  page('pages/home/aggregationPage', light),
  page('pages/home/constantSystemPage', light),
  page('pages/home/pad_constantSystemPage', { ...light, background: 'black' }),
  page('pages/home/pad_deviceManual', { ...dark, background: 'black' }),
]
