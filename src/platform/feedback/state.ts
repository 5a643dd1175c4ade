import { computed, shallowRef } from 'vue'
import { frontPage, isInterrupted } from '@/platform/pageStack/pages'

export interface ToastOptions {
  duration?: number
  mask?: boolean
  icon?: 'success' | 'error'
  /** A picture in place of the icon. */
  image?: string
  position?: 'center' | 'bottom' | 'top'
}

export interface ModalOptions {
  title?: string
  content?: string
  /** True unless said otherwise. */
  showCancel?: boolean
  confirmText?: string
  cancelText?: string
}

export interface InputOptions extends ModalOptions {
  title: string
  placeholder?: string
  maxLength?: number
  value?: string
}

export type DialogRequest =
  | { kind: 'modal'; options: ModalOptions }
  | { kind: 'input'; options: InputOptions; typed?: string }
  | { kind: 'sheet'; labels: readonly string[]; title?: string }
  | { kind: 'scanner'; album: boolean }
  | { kind: 'images'; urls: readonly string[]; index: number }

/** `answer` closes the dialog; without a value it cancels. */
export type Dialog = DialogRequest & { id: number; pageId?: number; answer(value?: unknown): void }

export const shownToast = shallowRef<ToastOptions & { id: number; text: string; pageId?: number }>()
export const loadings = shallowRef<{ text: string; pageId?: number }[]>([])
export const dialogs = shallowRef<Dialog[]>([])

/** The first that isn't below a call or an alarm. The others wait their turn. */
export const shownDialog = computed(() =>
  dialogs.value.find(({ pageId }) => !isInterrupted.value || pageId === frontPage.value?.id),
)

export function cancelDialogs(isMeant: (dialog: Dialog) => boolean = () => true) {
  for (const dialog of dialogs.value.filter(isMeant)) dialog.answer()
}

/** Makes way for a call or an alarm. A text that is being typed isn't lost: its dialog waits below. */
export const cancelQuestions = () => cancelDialogs(({ kind }) => kind !== 'input')
