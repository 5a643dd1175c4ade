// For any component inside a page, however late it is mounted. The hooks end with their component.
import { computed, inject, onMounted, onScopeDispose, watch, type InjectionKey, type Ref } from 'vue'
import { showLoading, showModal, toast, type ModalOptions, type ToastOptions } from '@/platform/feedback'
import { isAppInFront } from '@/platform/system'
import { close, replace, stayingPage, type OpenOptions } from './navigation'
import { appBackHandlers, frontPage, pages, type BackHandler, type Page } from './pages'

export const pageKey: InjectionKey<Page> = Symbol('page')

const ownPage = () => inject(pageKey, undefined)

/** What the page was opened with: the same objects, not copies. */
export const pageParameters = <Parameters>() => (ownPage()?.parameters ?? {}) as Partial<Parameters>

/** The component's own page. Its methods act on it alone, also when another lies above it. */
export function usePage() {
  const page = ownPage()
  const isFront: Readonly<Ref<boolean>> = computed(() => !page || page === frontPage.value)
  return {
    isFront,
    /** True when no page lies below to go back to. */
    isFirst: computed(() => !page || page === pages.value[0]),
    /** True in front, and already while the pages above are closing. */
    staysInFront: () => !page || page === stayingPage(),
    close: (): void => void close(page),
    /** Closes it with the pages below, `count` in all. The first page stays, and so does any above. */
    closePages(count: number) {
      const end = page ? pages.value.indexOf(page) + 1 : 0
      // From the bottom up, so that none of them comes to the front on the way.
      for (const each of pages.value.slice(Math.max(end - count, 1), end)) void close(each)
    },
    replace: (path: string, parameters?: object, options?: OpenOptions) =>
      replace(page, path, parameters, options),
    showLoading: (text?: string) => showLoading(text, page?.id),
    showModal: (options: ModalOptions) => showModal(options, page?.id),
    toast: (text: string, options?: ToastOptions) => toast(text, options, page?.id),
  }
}

/** Runs on mounting in the front page, on each return to the page, and when the app comes back to it. */
export function onPageShow(handler: () => unknown) {
  const { isFront } = usePage()
  onMounted(() => isFront.value && handler())
  watch(
    () => isFront.value && isAppInFront.value,
    (isShown) => isShown && handler(),
    { flush: 'post' },
  )
}

/** Runs when another page covers this one or the app goes to the back; not when the page closes. */
export function onPageHide(handler: () => unknown) {
  const { isFront } = usePage()
  watch(
    () => isFront.value && isAppInFront.value,
    (isShown) => isShown || handler(),
  )
}

/** Handles the back key and Escape while the page is in front; outside any page, always and first. */
export function onBackPress(handler: BackHandler) {
  const handlers = ownPage()?.backHandlers ?? appBackHandlers
  handlers.push(handler)
  onScopeDispose(() => handlers.splice(handlers.lastIndexOf(handler), 1))
}
