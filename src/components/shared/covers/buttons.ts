import type { CoverButton } from '@/composables/covers/useCover'

export interface ButtonFace {
  button: CoverButton
  label: string
  src: string
  /** In place of `src` while it is highlighted. */
  highlightedSrc?: string
}

/** Open, pause and close, with their pictures in that order. */
export const threeButtons = (open: string, pause: string, close: string): ButtonFace[] => [
  { button: 'open', label: '打开', src: open },
  { button: 'pause', label: '暂停', src: pause },
  { button: 'close', label: '关闭', src: close },
]

/** A button whose pictures end in "on.png" and "off.png". */
export const twoFaced = (button: CoverButton, label: string, stem: string): ButtonFace => ({
  button,
  label,
  src: `${stem}off.png`,
  highlightedSrc: `${stem}on.png`,
})

export const CURTAIN_BUTTONS = threeButtons(
  '/static/curtainImgs/c-open-01.png',
  '/static/curtainImgs/c-pause-01.png',
  '/static/curtainImgs/c-close-01.png',
)
