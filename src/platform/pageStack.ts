// The stack of open pages, drawn by `PageStack.vue`. Routes are named as '/pages/home/deviceDetail'.
// Every change returns a promise that settles once the page has opened and never rejects: an unknown route or a
// failed load leaves things as they are.
export type { PageAnimation, PageRoute } from './pageStack/pages'
export {
  canPressBack,
  frontRoute,
  goBack,
  openPage,
  openRoutes,
  preloadPage,
  pressBack,
  quitApp,
  relaunch,
  relaunchBelow,
  replacePage,
  startPageStack,
} from './pageStack/navigation'
export { isInterrupted } from './pageStack/pages'
export { onBackPress, onPageHide, onPageShow, pageParameters, usePage } from './pageStack/hooks'
