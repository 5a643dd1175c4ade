import { expect, test } from '../../kit'
import { EVERYTHING, trail } from './trail'
import { walkerOf } from './walker'

const FLAWED = `<p>NaN℃</p><img src="data:," width="9" height="9"><i data-markup></i>
  <div style="height: 300px; overflow: auto"><p style="width: 2000px">宽</p></div>`

test('the walk works the controls, and sees each kind of fault', async ({ start, control }) => {
  const app = await start({ entry: 'blank' })
  const socket = trail({ name: 'socket', start: { device: control.record('电视插座') } }, EVERYTHING)

  const walker = await walkerOf(app, control)
  await walker.walk(socket, async (inspect) => {
    await expect.poll(() => control.value('电视插座', '开关')).toBe('0')
    await app.front.evaluate((page, flawed) => {
      page.insertAdjacentHTML('beforeend', flawed)
      localStorage.removeItem('sceneImgs')
      console.log(localStorage.getItem('request-token'))
    }, FLAWED)
    await inspect('flawed')
  })
  const report = await walker.finish().then(String, String)
  for (const fault of ['NaN℃', "doesn't load", 'markup', 'sideways', 'sceneImgs is lost', 'shows a token']) {
    expect(report).toContain(fault)
  }
})
