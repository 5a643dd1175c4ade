import { toast } from '@/platform/feedback'

/** Shows a success toast. With `blocksFor`, nothing can be tapped for that many milliseconds. */
export const sayDone = (text: string, blocksFor?: number) =>
  toast(text, { icon: 'success', mask: blocksFor !== undefined, duration: blocksFor })
