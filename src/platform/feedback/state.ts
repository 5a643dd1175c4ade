import { shallowRef } from 'vue'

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
  | { kind: 'input'; options: InputOptions }
  | { kind: 'sheet'; labels: readonly string[]; title?: string }
  | { kind: 'scanner'; album: boolean }
  | { kind: 'images'; urls: readonly string[]; index: number }

/** `answer` closes the dialog; without a value it cancels. */
export type Dialog = DialogRequest & { id: number; answer(value?: unknown): void }

export const shownToast = shallowRef<ToastOptions & { id: number; text: string; pageId?: number }>()
export const loadings = shallowRef<{ text: string; pageId?: number }[]>([])
/** The first is shown, the others wait their turn. */
export const dialogs = shallowRef<Dialog[]>([])

export function cancelDialogs() {
  for (const dialog of dialogs.value) dialog.answer()
}
