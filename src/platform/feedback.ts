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
import { frontPage } from './pageStack/pages'

export type { ToastOptions }
export { cancelDialogs } from './feedback/state'

let lastId = 0
let toastTimer: ReturnType<typeof setTimeout> | undefined

/** Shows a short text in place of the last one. With `mask`, nothing can be tapped while it shows. */
export function toast(text: string, { duration = 2000, ...look }: ToastOptions = {}) {
  if (!text) return
  clearTimeout(toastTimer)
  shownToast.value = { id: ++lastId, text, ...look }
  toastTimer = setTimeout(() => (shownToast.value = undefined), duration)
}

/** Blocks taps until the returned function is called. The mask stays while anybody else still needs it. */
export function showLoading(text = '') {
  const loading = { text, pageId: frontPage.value?.id ?? 0 }
  loadings.value = [...loadings.value, loading]
  return () => {
    loadings.value = loadings.value.filter((other) => other !== loading)
  }
}

/** Ends every loading mask. */
export function hideLoading() {
  loadings.value = []
}

/** For the platform's own facilities. Gives what the dialog's view answers. */
export function openDialog(request: DialogRequest) {
  return new Promise<unknown>((resolve) => {
    const id = ++lastId
    const answer = (value?: unknown) => {
      dialogs.value = dialogs.value.filter((other) => other.id !== id)
      resolve(value)
    }
    dialogs.value = [...dialogs.value, { ...request, id, answer }]
  })
}

/** True when the user confirms. */
export async function showModal(options: ModalOptions) {
  return (await openDialog({ kind: 'modal', options })) === true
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
