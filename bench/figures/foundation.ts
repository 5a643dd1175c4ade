/*
 * Measures how much gzipped JavaScript arrives before the login field can be filled, and how long
 * the page takes to show a value that was reported just after its sockets were closed.
 */
import { timeOf, watchScripts, type Figure } from '../kit'

const RETRY_PERIOD = 3000
const BLINK = 300

export default [
  {
    name: 'JavaScript loaded until the login form can be used',
    unit: 'KB',
    limit: 90,
    runs: 1,
    async measure({ prepare }) {
      const app = await prepare({ signedOut: true })
      // Listening starts before the page is opened, or the first scripts would be missed.
      const loaded = watchScripts(app.page)
      await app.page.goto(app.url)
      await app.field('请输入手机号').fill('13800000001')
      return loaded()
    },
  },
  {
    name: 'From a lost socket to live values again, the server being back at once',
    unit: 'ms',
    limit: RETRY_PERIOD + BLINK,
    runs: 3,
    async measure({ start, simulator: { control } }) {
      const app = await start({ device: '电视插座' })
      const pressed = (name: string) => app.button(name).and(app.css('[aria-pressed="true"]'))
      // The card has to show 开 first; were 关闭 pressed already, the wait below would end at once.
      await pressed('开启').waitFor()
      const off = await app.button('关闭').elementHandle()
      await control.waitForSocket()

      return timeOf(async () => {
        control.closeSockets()
        control.report('电视插座', '开关', '关')
        // Checks on every animation frame; a locator would back off between its checks.
        await app.page.waitForFunction((button) => button?.getAttribute('aria-pressed') === 'true', off)
      })
    },
  },
] satisfies Figure[]
