import { shallowRef } from 'vue'

interface ConfirmOptions {
  title?: string
  cancelText?: string
  confirmText?: string
  /** False when a tap beside the dialog must not dismiss it. */
  maskCloses?: boolean
}

interface Question extends ConfirmOptions {
  text: string
  answer(confirmed: boolean): void
}

/** What ConfirmHost shows. */
export const openQuestion = shallowRef<Question>()

/** True on "确定" alone: the mask, the back key, a change of page and a newer question all mean no. */
export function askConfirm(text: string, options: ConfirmOptions = {}) {
  openQuestion.value?.answer(false)
  return new Promise<boolean>((resolve) => {
    openQuestion.value = {
      ...options,
      text,
      answer(confirmed) {
        openQuestion.value = undefined
        resolve(confirmed)
      },
    }
  })
}
