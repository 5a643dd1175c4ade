/*
 * Opens each phone control screen in a 360×640 window and collects the controls whose lower edge
 * lies beyond it. The check runs in the page at each place the walker reports. Its findings go
 * into one list that is asserted after the walk, so one run names them all.
 */
import { expect, test } from '../../kit'
import { placesOf } from './places'
import { walkerOf } from './walker'
import { LONG } from './walkTests'

/** These go on with a list of further keys or settings, below the control that is named. Of the others, all counts. */
const LAST_MAIN_CONTROL: Record<string, string> = {
  'device 影音室电视': 'OK',
  'device 机顶盒': 'OK',
  'device 书房存在雷达': '灯光开关',
}

function controlsBelowTheEdge(last?: string) {
  const controls = [
    ...document.querySelectorAll('[data-front] :is(button, [role=slider], [role=spinbutton])'),
  ]
  const nameOf = (control: Element) => control.ariaLabel ?? control.textContent.trim()
  // A `last` that isn't on the page gives -1 + 1 = 0, so a renamed control is reported rather than
  // passed over; found at index 2, it gives 3 and is itself checked.
  const end = last ? controls.findIndex((control) => nameOf(control) === last) + 1 : controls.length
  if (end === 0) return ['There is no main control']
  return controls
    .slice(0, end)
    .filter((control) => control.getBoundingClientRect().bottom > innerHeight)
    .map(nameOf)
}

test(
  "every control screen's main controls fit at 360×640 without scrolling",
  LONG,
  async ({ start, control }) => {
    const app = await start({ viewport: { width: 360, height: 640 }, entry: 'blank' })
    const hidden: string[] = []
    const walker = await walkerOf(app, control, {
      async onPlace(place) {
        const below = await app.page.evaluate(controlsBelowTheEdge, LAST_MAIN_CONTROL[place])
        if (below.length > 0) hidden.push(`${place}: ${below.join(', ')}`)
      },
    })
    const screens = placesOf(control, 'phone').filter(({ start, isPlain }) => 'device' in start && !isPlain)
    // Keyed by name, so a screen that several trails share is opened once.
    for (const screen of new Map(screens.map((each) => [each.name, each])).values())
      await walker.walk({ ...screen, taps: [] })
    await walker.finish()
    expect(hidden).toEqual([])
  },
)
