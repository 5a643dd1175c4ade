/*
 * Plants known faults on live pages to prove that the walk and its search for cut texts report
 * them. The first test drives a whole trail, spoils its last place and reads the report out of the
 * walker's closing error. The others put markup straight into the front page and ask one in-page
 * function for its verdict.
 */
import { expect, test } from '../../kit'
import { findCuts } from './cuts'
import { EVERYTHING, trail } from './trail'
import { walkerOf } from './walker'

const FLAWED = `<p>NaN℃</p><img src="data:," width="9" height="9"><i data-markup></i>
  <div style="height: 300px; overflow: auto"><p style="width: 2000px">宽</p></div>`

test('the walk works the controls, and sees each kind of fault', async ({ start, control }) => {
  const app = await start({ entry: 'blank' })
  // The trail starts with the simulator's own record of the socket, so the page opens on a device
  // that the simulator can answer for.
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
  // `finish` rejects when there are faults, so both outcomes become text. A walk that noticed
  // nothing would give "undefined" and fail the first check below.
  const report = await walker.finish().then(String, String)
  for (const fault of ['NaN℃', "doesn't load", 'markup', 'sideways', 'sceneImgs is lost', 'shows a token']) {
    expect(report).toContain(fault)
  }
})

test('while a card loads, the walk taps no other in its place', async ({ start, control }) => {
  const app = await start({ entry: 'blank' })
  await walkerOf(app, control)
  // The second label contains the wanted name too, so a loose match would pass over the disabled
  // button and tap the wrong card.
  const isTapped = await app.front.evaluate((front) => {
    front.innerHTML = '<button disabled>空调 加载中…</button><button>置顶空调</button>'
    return window.walker.tap('空调')
  })
  expect(isTapped).toBe(false)
})

/**
 * The spare half em leaves the count of whole characters clear. At 7 the box is 7.5em wide: six
 * characters and the ellipsis fit, a seventh does not.
 */
const dots = (text: string, characters: number) =>
  `<p class="ellipsis" style="width: ${characters + 0.5}em">${text}</p>`

const FITS: [markup: string, fault?: string][] = [
  [dots('26.5℃', 2), '"26.5℃" reads'],
  [dots('空调温度上限设定值', 7), 'reads "空调温度上限…"'],
  [dots('卫生间跌倒雷达', 3), 'reads "卫生…"'],
  [dots('二楼走廊尽头的壁灯', 7)],
  ['<p style="width: 1em; overflow: hidden">240</p>', `"240" doesn't fit its box`],
  ['<p style="height: 0.5em; overflow: hidden">上午</p>', `"上午" doesn't fit its box`],
  ['<input placeholder="请输入设备名称" style="width: 3em">', "doesn't fit its field"],
  ['<input style="font-size: 15px">', 'iOS zooms into this field'],
  ['<button style="width: 330px">宽</button>', 'runs off the screen'],
  ['<button style="position: fixed; bottom: -20px; height: 60px">低</button>', 'runs off the screen'],
  ['<div style="overflow: auto"><button style="width: 330px">宽</button></div>'],
]

test('a figure or a label is never cut, and a name only after six characters', async ({ start }) => {
  const { front, page } = await start({ entry: 'blank', viewport: { width: 320, height: 568 } })
  for (const [markup, fault] of FITS) {
    await front.evaluate((front, markup) => (front.innerHTML = `<div>${markup}</div>`), markup)
    // These two are the names that may be cut. The nine characters of the second pass with six
    // showing, while a label of the same length in the same width is a fault.
    const cuts = await page.evaluate(findCuts, ['卫生间跌倒雷达', '二楼走廊尽头的壁灯'])
    expect(cuts, markup).toEqual(fault ? [expect.stringContaining(fault)] : [])
  }
})
