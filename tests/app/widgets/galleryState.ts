import { reactive } from 'vue'

const atStart = {
  /** What the widgets have reported, such as "level changed 50". */
  emitted: [] as string[],
  level: 20,
  lampIsOn: true,
  metres: 2.3,
  seconds: 20,
  name: '',
  dragsByHandle: false,
  rooms: ['客厅', '卧室', '厨房', '书房'],
}

export const gallery = reactive(atStart)

export const record = (...words: unknown[]) => gallery.emitted.push(words.join(' '))

declare global {
  interface Window {
    gallery: typeof atStart
  }
}
