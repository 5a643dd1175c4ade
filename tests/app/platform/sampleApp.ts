// The platform under a few plain pages, so that its tests depend on no screen.
import { createApp, defineComponent, h, ref } from 'vue'
import { credentials } from '@/platform/credentials'
import * as feedback from '@/platform/feedback'
import * as stack from '@/platform/pageStack'
import PageStack from '@/platform/PageStack.vue'
import '@/styles/index.css'
import { installThemes } from '@/utils/themes'

/**
 * A test reaches all of this through the window: the functions of both platform modules, the
 * `received` log that the pages append to, and `closers`, which keeps one close function per route
 * path.
 */
const sample = {
  ...stack,
  ...feedback,
  credentials,
  received: [] as string[],
  closers: new Map<string, () => void>(),
}

declare global {
  interface Window {
    sample: typeof sample
  }
}
window.sample = sample

const Popup = defineComponent({
  emits: ['close'],
  setup(_props, { emit }) {
    stack.onPageShow(() => sample.received.push('show popup'))
    stack.onBackPress(() => {
      emit('close')
      return true
    })
    return () => h('aside', 'popup')
  },
})

/**
 * Builds a page that logs its path whenever it is shown or hidden, so a test can read the order of
 * page changes from `received`.
 */
function route(path: string, window: stack.PageRoute['window'] = {}): stack.PageRoute {
  const screen = defineComponent(() => {
    const { name = '' } = stack.pageParameters<{ name: string }>()
    const hasPopup = ref(false)
    // Keyed by path, so a second page opened on the same path replaces the closer of the first.
    sample.closers.set(path, stack.usePage().close)
    stack.onPageShow(() => sample.received.push(`show ${path}`))
    stack.onPageHide(() => sample.received.push(`hide ${path}`))
    // The fixed height makes the page taller than a usual screen, so that it can be scrolled.
    return () =>
      h('main', { style: 'height: 3000px' }, [
        h('h1', path + name),
        h('button', { onClick: () => (hasPopup.value = true) }, 'more'),
        hasPopup.value && h(Popup, { onClose: () => (hasPopup.value = false) }),
      ])
  })
  // The title stands before the spread, so a title in the given `window` wins over the path.
  return { path, window: { title: path, ...window }, load: async () => ({ default: screen }) }
}

installThemes()
void stack.startPageStack([
  { ...route('entry'), meta: { quit: true } },
  route('list'),
  route('detail'),
  route('alarm', { transparent: true, urgent: true, animation: 'fade-in' }),
])
createApp(PageStack).mount('#app')
