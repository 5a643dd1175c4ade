import { shallowRef } from 'vue'
import { isInterrupted } from '@/platform/pageStack'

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

/** True on "确定" alone: the mask, the back key, a change of page, a call or alarm in front and a newer question mean no. */
export function askConfirm(text: string, options: ConfirmOptions = {}) {
  openQuestion.value?.answer(false)
  if (isInterrupted.value) return Promise.resolve(false)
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
