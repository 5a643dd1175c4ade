// What the browser tests need from inside the app. Only builds of the mode "test" hold this file.
import { h } from 'vue'
import { pages } from '@/pages'
import { shownToast } from '@/platform/feedback/state'
import { openPage, relaunch, startPageStack, type PageRoute } from '@/platform/pageStack'
import { storage } from '@/platform/storage'
import { system } from '@/platform/system'
import { readDevice } from '@/utils/deviceRecord'
import type { EditorRequest } from '@/utils/scenes/openSceneEditor'
import { session } from '@/utils/session'

/** The app's own entry page, what follows its splash, or an empty page to open others over. */
export type TestEntry = 'splash' | 'afterSplash' | 'blank'

/** What a test can open over the empty page. */
export type TestStart = { route: string; parameters: object } | { device: unknown } | { scene: EditorRequest }

const blankPage: PageRoute = {
  path: 'blank',
  window: { background: 'var(--page-bg)' },
  load: async () => ({ default: () => h('div') }),
}

/** No page of the app draws this screen. */
const smartConfigPage: PageRoute = {
  path: 'smartConfig',
  window: {},
  load: () => import('@/components/Phone-wifiConfig/Phone-wifiConfig.vue'),
}

const testPages = [blankPage, smartConfigPage, ...pages]

function openDevice(sent: unknown) {
  const device = readDevice(sent)
  return system.isPad
    ? openPage('/pages/home/pad_deviceDetail/pad_deviceDetail', { data: device })
    : openPage('/pages/home/deviceDetail', { device })
}

/** Returns whether there is such a route. */
async function open(route: string, parameters: object) {
  await openPage(route, parameters)
  return testPages.some(({ path }) => `/${path}` === route)
}

async function openSceneEditor(request: EditorRequest) {
  await (await import('@/utils/scenes/openSceneEditor')).openSceneEditor(request)
}

async function begin(start: TestStart) {
  if ('device' in start) await openDevice(start.device)
  else if ('scene' in start) await openSceneEditor(start.scene)
  else await openPage(start.route, start.parameters)
}

/** Back to the empty page with this in the storage, in a tenth of the time of a new start. */
async function startOver(stored: Record<string, unknown>) {
  await relaunch('/blank')
  shownToast.value = undefined
  const { token } = session
  const keys = Object.keys({ ...window.localStorage, ...stored })
  for (const key of keys) if (key in stored || !/client-?id$/.test(key)) storage.set(key, stored[key])
  if (session.token !== token) session.connect()
}

const hook = { open, openSceneEditor, openDevice, begin, startOver, storage }

declare global {
  interface Window {
    testEntry?: TestEntry
    testHook?: typeof hook
  }
}

/** Starts the page stack where the test asks, then offers the hook. */
export async function startForTest() {
  const entry = window.testEntry ?? 'splash'
  await startPageStack(entry === 'splash' ? pages : testPages)
  if (entry === 'afterSplash') {
    await (session.isLogin ? relaunch(session.mainFrame) : relaunch('/pages/login/login', { exit: 1 }))
  }
  window.testHook = hook
}
