import { computed, watchEffect } from 'vue'
import { storage } from '@/platform/storage'
import { setPageColour, system } from '@/platform/system'
import { padColours, phoneColours, type ThemeColours } from './themeColours'

export type PadThemeName = keyof typeof padColours

const padThemeLabels: [PadThemeName, string][] = [
  ['light', '淡彩霞光（默认）'],
  ['blue', '云际浮光'],
  ['green', '春的诗篇'],
  ['bluegreen', '复古法翠'],
  ['lightblue', '风之吟唱'],
  ['black', '优雅黑塞'],
  ['deepblue', '夜的乐章'],
  ['brown', '梦醒时分'],
]

/** The pad's themes in the order in which they are offered. */
export const padThemes = padThemeLabels.map(([name, label]) => ({ name, label, colours: padColours[name] }))

export const mainTheme = computed(
  () => padThemes.find(({ name }) => name === storage.get('mainTheme'))?.name ?? 'light',
)

export const phoneTheme = computed(() => (storage.get('phoneTheme') === 'dark' ? 'dark' : 'light'))

export const setMainTheme = (name: PadThemeName) => storage.set('mainTheme', name)

const currentColours = computed<ThemeColours>(() =>
  system.isPad ? padColours[mainTheme.value] : phoneColours[phoneTheme.value],
)

/** Puts the device's measures and the chosen theme on the root, and keeps the theme there. */
export function installThemes() {
  const { classList, style } = document.documentElement
  classList.add(system.isPad ? 'pad' : 'phone')
  style.setProperty('--custom-bar', `calc(var(--status-bar) + ${system.CustomBar - system.StatusBar}px)`)
  watchEffect(() => {
    for (const [name, value] of Object.entries(currentColours.value)) style.setProperty(`--${name}`, value)
    setPageColour(currentColours.value['page-bg'])
  })
}

/** The variables of a pad theme as an element's style, for showing it in a theme of its own. */
export function padThemeStyle(themeName: string | undefined) {
  const colours = padThemes.find(({ name }) => name === themeName)?.colours ?? {}
  return Object.fromEntries(Object.entries<string>(colours).map(([name, value]) => [`--${name}`, value]))
}
