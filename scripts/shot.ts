// Saves pictures of routes and control screens into screenshots/; tests/README.md tells how.
import type { AppOptions } from '../tests/kit/app'
import { tour } from '../tests/kit/tour'
import { sizes, viewportOf, type Size } from '../tests/kit/window'
import { readOptions } from './options'

const flag = { type: 'boolean' } as const
const text = { type: 'string' } as const
const { values, positionals } = readOptions({
  phone: flag,
  pad: flag,
  upright: flag,
  'signed-out': flag,
  theme: { ...text, multiple: true },
  tap: { ...text, multiple: true },
  window: text,
  params: text,
  storage: text,
  account: text,
  home: text,
  state: text,
})

const targets = positionals.length > 0 ? positionals : ['main']
/**
 * The order is that of the table of sizes, not of the flags. With no flag the list is empty, and
 * the loop below takes phone alone.
 */
const chosenSizes = (Object.keys(sizes) as Size[]).filter((size) => values[size])
/**
 * Without --theme the list holds one undefined, so the loop still runs once for each size.
 */
const { tap: taps = [], theme: themes = [undefined] } = values

const viewport = values.window === undefined ? undefined : viewportOf(values.window)

/**
 * A word of digits alone becomes a number, so 12 gives device 12, while any other word stays a
 * string. The parameters of --params count only for a route.
 */
function placeOf(target: string): AppOptions {
  if (target === 'main') return {}
  if (/^\/?pages\//.test(target)) return { route: target, parameters: JSON.parse(values.params ?? '{}') }
  return { device: /^\d+$/.test(target) ? Number(target) : target }
}

/**
 * The JSON of --storage is spread after the theme, so a theme key in it wins over --theme.
 */
function optionsOf(target: string, size: Size, theme: string | undefined) {
  return {
    ...placeOf(target),
    size,
    viewport,
    account: values.account,
    home: values.home,
    state: values.state,
    signedOut: values['signed-out'],
    storage: {
      [size === 'phone' ? 'phoneTheme' : 'mainTheme']: theme,
      ...JSON.parse(values.storage ?? '{}'),
    },
  } as AppOptions
}

await tour(async ({ start }) => {
  async function shoot(target: string, size: Size, theme: string | undefined) {
    const app = await start(optionsOf(target, size, theme))
    for (const name of taps) {
      await app.settle()
      await app.tap(name)
    }
    // The route pages/user/alarmPage on a phone with the theme dark gives alarmPage-phone-dark.
    // Letters of any script stay, so Chinese tap names remain readable.
    const name = [target.split('/').at(-1), ...taps, size, values.window, theme].filter(Boolean).join('-')
    console.log(await app.shot(name.replace(/[^\p{L}\p{N}_]+/gu, '-')))
    await app.close()
  }

  for (const target of targets) {
    for (const size of chosenSizes.length > 0 ? chosenSizes : (['phone'] as const)) {
      for (const theme of themes) {
        // A picture that fails is reported and the others are still taken; the exit code tells of
        // it at the end.
        await shoot(target, size, theme).catch((error: Error) => {
          console.error(`${target} (${size}): ${error.message}`)
          process.exitCode = 1
        })
      }
    }
  }
})
