// Saves a picture of every place into screenshots/walk/ and prints the faults; tests/README.md tells how.
import { days, type DayName } from '../tests/app/walk/days'
import { placesOf } from '../tests/app/walk/places'
import { placeName } from '../tests/app/walk/trail'
import { walkerOf } from '../tests/app/walk/walker'
import { tour } from '../tests/kit/tour'
import { sizes, viewportOf, type Size } from '../tests/kit/window'
import { readOptions } from './options'

const several = { type: 'string', multiple: true } as const
const { values, positionals } = readOptions({
  size: several,
  theme: several,
  window: { type: 'string' },
  day: { type: 'string' },
  kinds: { type: 'boolean' },
})

/**
 * Turns a word from the command line into a key of the table, or stops with the list of keys it
 * could have been.
 */
function chosen<Name extends string>(name: string, table: Record<Name, unknown>) {
  if (name in table) return name as Name
  throw new Error(`${name} is none of ${Object.keys(table).join(', ')}`)
}

const viewport = values.window === undefined ? undefined : viewportOf(values.window)
/**
 * A window without a size is walked as a phone only; with neither, every size has its turn.
 */
const chosenSizes = (values.size ?? (viewport ? ['phone'] : Object.keys(sizes))).map((size) =>
  chosen<Size>(size, sizes),
)
const day = values.day === undefined ? undefined : days[chosen<DayName>(values.day, days)]
/**
 * Several words are alternatives: "login alarm" becomes /login|alarm/. Without words the pattern
 * is empty and matches every place.
 */
const filter = new RegExp(positionals.join('|'))

await tour(async ({ start, control }) => {
  for (const size of chosenSizes) {
    // Any size but phone counts as pad, both for the list of places and for the storage key of the
    // theme.
    const twin = size === 'phone' ? 'phone' : 'pad'
    // One app serves all themes of a size, so it is closed only after the last of them.
    const app = await start({ size, viewport, entry: 'blank' })
    for (const theme of values.theme ?? [undefined]) {
      // Parts that were not given drop out: phone with the theme dark and no window or day gives
      // walk/phone-dark.
      const folder = `walk/${[size, values.window, theme, values.day].filter(Boolean).join('-')}`
      const walker = await walkerOf(app, control, {
        day,
        storage: { [`${twin === 'phone' ? 'phone' : 'main'}Theme`]: theme },
        onPlace: (name) => app.shot(`${folder}/${name.replace(/[^\p{L}\p{N}_]+/gu, '-')}`),
      })
      const trails = placesOf(control, twin, { kindsOnly: values.kinds })
      for (const trail of trails.filter((each) => filter.test(placeName(each)))) await walker.walk(trail)
      console.log(`screenshots/${folder}/`)
      // A rejection here is printed and sets the exit code, and the next theme or size still
      // follows.
      await walker.finish().catch((error: Error) => {
        console.error(error.message)
        process.exitCode = 1
      })
    }
    await app.close()
  }
})
