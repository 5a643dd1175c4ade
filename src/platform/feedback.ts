// Toasts, masks and dialogs. `feedback/FeedbackLayer.vue` draws them above the pages.
import {
  dialogs,
  loadings,
  shownToast,
  type DialogRequest,
  type InputOptions,
  type ModalOptions,
  type ToastOptions,
} from './feedback/state'
import { frontPage, isInterrupted, lastOf, pages } from './pageStack/pages'

export type { ModalOptions, ToastOptions }
export { cancelQuestions } from './feedback/state'

let lastId = 0
let toastTimer: ReturnType<typeof setTimeout> | undefined

/** A call or an alarm opens by itself, so feedback that names no page came from the page below it. */
const workedPageId = () => lastOf(pages.value.filter(({ route }) => !route.window.urgent))?.id

/** Shows a short text in place of the last one. With `mask` it blocks taps, but on no other page's call or alarm. */
export function toast(
  text: string,
  { duration = 2000, ...look }: ToastOptions = {},
  pageId = workedPageId(),
) {
  if (!text) return
  clearTimeout(toastTimer)
  shownToast.value = { id: ++lastId, text, pageId, ...look }
  toastTimer = setTimeout(() => (shownToast.value = undefined), duration)
}

/**
 * Blocks one page, and no other, until the returned function is called. The mask stays while anybody else
 * still needs it. A screen that may be covered by then raises it through `usePage`.
 */
export function showLoading(text = '', pageId = workedPageId()) {
  const loading = { text, pageId }
  loadings.value = [...loadings.value, loading]
  return () => {
    loadings.value = loadings.value.filter((other) => other !== loading)
  }
}

/** Ends every loading mask. */
export function hideLoading() {
  loadings.value = []
}

/** For the platform's own facilities. Returns what the dialog's view answers. */
export function openDialog(request: DialogRequest, pageId = workedPageId()) {
  return new Promise<unknown>((resolve) => {
    if (isInterrupted.value && pageId !== frontPage.value?.id) return resolve(undefined)
    const id = ++lastId
    const answer = (value?: unknown) => {
      dialogs.value = dialogs.value.filter((other) => other.id !== id)
      resolve(value)
    }
    dialogs.value = [...dialogs.value, { ...request, id, pageId, answer }]
  })
}

/** True when the user confirms. A call has to ask through `usePage`. */
export async function showModal(options: ModalOptions, pageId?: number) {
  return (await openDialog({ kind: 'modal', options }, pageId)) === true
}

/** The text as it was typed, or nothing when the user cancels. */
export async function showInput(options: InputOptions) {
  const text = await openDialog({ kind: 'input', options })
  return typeof text === 'string' ? text : undefined
}

/** The index of the chosen label, or nothing when the user cancels. */
export async function showActionSheet(labels: readonly string[], title?: string) {
  const index = await openDialog({ kind: 'sheet', labels, title })
  return typeof index === 'number' ? index : undefined
}

/** Shows pictures over the whole window, to swipe through and zoom into. */
export function previewImage(urls: readonly string[], index = 0) {
  if (urls.length > 0) void openDialog({ kind: 'images', urls, index })
}
