import { reactive } from 'vue'

export const gallery = reactive({
  /** What the widgets have reported, such as "level changed 50". */
  heard: [] as string[],
  level: 20,
  lampIsOn: true,
  metres: 2.3,
  seconds: 20,
  name: '',
  rooms: ['客厅', '卧室', '厨房', '书房'],
})

export const hear = (...words: unknown[]) => gallery.heard.push(words.join(' '))

declare global {
  interface Window {
    gallery: typeof gallery
  }
}
