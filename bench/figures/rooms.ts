/*
 * Opens the lighting from the devices tab, timing the tap until four cards are drawn, and then
 * measures the longest pause while all its lamps are switched on. The second figure goes through
 * the same opening, so it starts with a muted log and a processor already slowed four times. In
 * both, the target's position and the watcher are ready before the bare click.
 */
import { aimAt, muteLog, slowProcessor, stopwatch, watchLongTasks, type Figure, type Run } from '../kit'

const FIRST_CARDS = 4
const LAMP_OFF = 'article [role="switch"][aria-checked="false"]'

async function openLighting({ start, simulator }: Run) {
  const app = await start({ state: 'large', motion: true })
  await app.role('article').first().waitFor()
  await app.role('tab', '设备').click()
  const card = app.button(/^照明 \d/)
  await card.waitFor()
  await simulator.control.waitForSocket()
  await app.settle()
  await app.page.evaluate(muteLog)
  await slowProcessor(app.page, 4)
  const click = await aimAt(card)
  const time = await stopwatch(app.page, 'article', FIRST_CARDS)
  await click()
  return { app, time: await time() }
}

export default [
  {
    name: 'From a tap on the lighting of 1,000 devices to its first cards',
    unit: 'ms',
    limit: 500,
    measure: async (run) => (await openLighting(run)).time,
  },
  {
    name: 'The longest pause while all those lamps are switched on (0: none above 50 ms)',
    unit: 'ms',
    limit: 50,
    async measure(run) {
      const { app } = await openLighting(run)
      // Fails where no lamp is off, and the figure would be that of doing nothing.
      await app.css(LAMP_OFF).first().waitFor()
      const allOn = app.within(app.role('group', '全部灯光')).button('全开')
      // A trial runs the checks of a click, scrolling included, without clicking. The position
      // read next is then one that the bare click can hit.
      await allOn.click({ trial: true })
      const click = await aimAt(allOn)
      const pauses = await watchLongTasks(app.page)
      await click()
      await app.page.waitForFunction((off) => !document.querySelector(off), LAMP_OFF)
      // The lamps of the rooms out of sight are written last.
      await app.page.waitForTimeout(2000)
      return Math.max(0, ...(await pauses()))
    },
  },
] satisfies Figure[]
