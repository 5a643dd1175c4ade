// The tests of this folder are one to a file, so that they run side by side.
import { test, type Size } from '../../kit'
import { viewportOf } from '../../kit/window'
import { days, type DayName } from './days'
import { placesOf } from './places'
import { EVERYTHING, type Trail } from './trail'
import { walkerOf } from './walker'

/** A walk waits for nothing, so its time is that of the machine. */
export const LONG = { timeout: 900_000 }

/** The smallest phone, and two common ones on either side of the width at which layouts change. */
const SMALL_PHONES = ['320x568', '360x640', '375x667'].map(viewportOf)

export function testGoodDay(size: Size) {
  test(`${size}: every place is in order`, LONG, async ({ start, control }) => {
    const walker = await walkerOf(await start({ size, entry: 'blank' }), control, {
      viewports: size === 'phone' ? SMALL_PHONES : [],
    })
    for (const trail of placesOf(control, size === 'phone' ? 'phone' : 'pad')) await walker.walk(trail)
    await walker.finish()
  })
}

function withControlsWorked(trails: Trail[]) {
  const screens = new Map(trails.filter(({ start }) => 'device' in start).map((each) => [each.name, each]))
  const worked = [...screens.values()].filter(({ isPlain }) => !isPlain)
  return [
    ...trails.filter(({ start, taps }) => !('device' in start) || taps.length > 0),
    ...worked.map((each) => ({ ...each, taps: [EVERYTHING] })),
  ]
}

export function testBadDay(name: DayName) {
  test.for(['phone', 'pad'] as const)(
    `%s: every place stands the day ${name}`,
    LONG,
    async (size, { start, control }) => {
      control.world.pace = 0
      const walker = await walkerOf(await start({ size, entry: 'blank' }), control, { day: days[name] })
      for (const trail of withControlsWorked(placesOf(control, size, { kindsOnly: true })))
        await walker.walk(trail)
      await walker.finish()
    },
  )
}
