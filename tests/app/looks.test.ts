// What a picture, a colour or a place on the screen tells must be true.
import type { Locator } from 'playwright-core'
import { expect, test } from '../kit'

const SIZES = ['phone', 'pad'] as const

/**
 * A DOMRect keeps its numbers in getters on its prototype, which are lost when evaluate hands a
 * result from the page to the test. toJSON turns it into a plain object that survives the
 * crossing.
 */
const boxOf = (locator: Locator) =>
  locator.evaluate((element) => element.getBoundingClientRect().toJSON() as DOMRect)

test('the buttons for a whole family stand with its title, and look alike', async ({ start }) => {
  const app = await start()
  await app.tapEach('设备', /^照明/)
  const buttons = app.css('header').getByRole('group', { name: '全部灯光' }).getByRole('button')
  await expect(buttons).toHaveCount(2)
  // The styles are turned into plain strings inside the page, because a computed style is a live
  // object of the browser. Each button gives one list of three values, so toEqual names the
  // property that differs.
  const [on, off] = await buttons.evaluateAll((all) =>
    all
      .map((each) => getComputedStyle(each))
      .map((style) => [style.color, style.background, style.boxShadow]),
  )
  expect(on).toEqual(off)
})

// On the phone the picture is whole from the start (contain), while the pad fills its frame and
// may crop it (cover). In full screen both must come to contain, so only the pad row sees a
// change.
test.for([
  ['phone', 'videoMonitoring', 'contain'],
  ['pad', 'pad_videoMonitoring', 'cover'],
] as const)(
  '%s: a camera keeps its shape, and is whole in full screen',
  async ([size, route, fit], { start, simulator }) => {
    const app = await start({ size, entry: 'blank' })
    // The storage key of the camera list ends in the home's id, which is taken from the app's own
    // login record. Starting blank leaves time to store the list before the video page opens.
    const { home } = (await app.stored('loginInfo')) as { home: string }
    await app.store(`video_info${home}`, [{ name: '花园', video_url: `${simulator.url}/camera/garden.mp4` }])
    await app.open(`/pages/home/${route}`)
    await expect(app.css('video')).toHaveCSS('object-fit', fit)
    await app.tap('全屏')
    await expect(app.button('退出全屏')).toBeVisible()
    await expect(app.css('video')).toHaveCSS('object-fit', 'contain')
  },
)

test.for(SIZES)("%s: a sensor's picture follows its state", async (size, { start, control }) => {
  const app = await start({ size, entry: 'blank' })
  // The two devices report under different function names, so each name is paired with its own.
  // Both run in one app, which is restarted blank between them.
  for (const [name, fn] of Object.entries({ 厨房烟感: '报警开关', 总水阀: '开关' })) {
    control.report(name, fn, '关')
    await app.openDevice(name)
    await expect(app.text('监控记录')).toBeVisible()
    // The raised picture must be absent first. Otherwise its appearance below wouldn't prove that
    // the second report brought it.
    await expect(app.picture('-raised')).toHaveCount(0)
    await app.settle()
    control.report(name, fn, '开')
    await expect(app.picture('-raised')).toBeVisible()
    await app.restart('blank')
  }
})

test("pad: an air conditioner blows in its mode's colour", async ({ start, control }) => {
  const app = await start({ size: 'pad', device: '客厅空调' })
  await expect(app.picture('c_air_cold_on')).toBeVisible()
  await app.settle()
  control.report('客厅空调', '模式', '制热')
  await expect(app.picture('c_air_hot_on')).toBeVisible()
  // Off outranks the mode: the last reported mode is still 制热, yet the picture must be the one for
  // off.
  control.report('客厅空调', '开关', '关')
  await expect(app.picture('c_air_off')).toBeVisible()
})

test('the light falls through the vanes to the side that they are turned to', async ({ start }) => {
  const app = await start({ device: '餐厅梦幻帘' })
  // In a 2D matrix x' = a·x + c·y + e, so c tells how far a point shifts sideways as it lies
  // lower. With c = 0.5, a point 100 px down moves 50 px to the right. The sign alone is compared,
  // so the exact angle is free to change, and an untransformed element gives 0 and matches neither
  // side.
  const slant = () =>
    app
      .css('.sunlight__rays')
      .evaluate((rays) => Math.sign(new DOMMatrix(getComputedStyle(rays).transform).c))
  await app.tap('右调光')
  await expect.poll(slant).toBe(1)
  await app.tap('左调光')
  await expect.poll(slant).toBe(-1)
})

test('pad: every tile has a picture, which shows no state where the tile knows none', async ({
  start,
  control,
}) => {
  // Changed before the start, so the app's first reading of the drawer already has this category,
  // for which the general picture is expected.
  control.device('电动抽屉').category_id = 999
  const app = await start({ size: 'pad', viewport: { width: 1280, height: 4000 } })
  const pictureOf = (name: string) => app.role('article', name).locator('.picture')
  await expect(pictureOf('电动抽屉')).toHaveAttribute('src', /anyDevice/)
  await expect(pictureOf('顶面毛细管')).toHaveAttribute('src', /capillarytube_on/)
  await expect(pictureOf('主卧双层帘')).toHaveAttribute('src', /curtain-img/)
  await expect(pictureOf('全屋安防')).toHaveAttribute('src', /CCSecurity_off/)
  // This counts tiles without a picture, so it also covers the devices that aren't named above.
  await expect(app.css('article:not(:has(.picture))')).toHaveCount(0)
})

test('all ten saved colours are in sight on a phone', async ({ start }) => {
  // The hues run from 0 to 270 in steps of 30, which makes ten different colours.
  const localFavoriteColor = Array.from({ length: 10 }, (_, index) => ({
    name: '',
    color: { h: index * 30, s: 80, b: 100 },
    isEnble: true,
  }))
  const app = await start({ device: '星空氛围灯', storage: { localFavoriteColor } })
  const swatches = app.role('radio', /^收藏的颜色/)
  await expect(swatches).toHaveCount(10)
  const boxes = await Promise.all((await swatches.all()).map(boxOf))
  // A swatch stays in the list if it ends beyond 390 px or is narrower than 44 px. Comparing the
  // list with an empty one, instead of counting, prints the offending boxes on failure.
  expect(boxes.filter(({ right, width }) => right > 390 || width < 44)).toEqual([])
})

test("pad: a lamp's sliders are grey while it is off", async ({ start }) => {
  const app = await start({ size: 'pad', device: '沙发射灯' })
  await expect(app.role('slider', '色温')).toHaveCSS('filter', 'grayscale(1)')
  await app.tap('开关')
  await expect(app.role('slider', '色温')).toHaveCSS('filter', 'none')
})

test('in high contrast, a switch still shows whether it is on', async ({ start }) => {
  const app = await start()
  const track = app.role('switch', '客厅吊灯').locator('> span')
  // In forced colours a browser replaces background colours with system ones unless the element
  // opts out. The colour is therefore measured before the mode is switched on and must be the same
  // afterwards.
  const colour = await track.evaluate((element) => getComputedStyle(element).backgroundColor)
  await app.page.emulateMedia({ forcedColors: 'active' })
  await expect(track).toHaveCSS('background-color', colour)
})

test.for([true, false])(
  'pad: pictures and panels slide in: %s, as the user asks',
  async (motion, { start }) => {
    const app = await start({ size: 'pad', entry: 'blank', motion })
    await app.page.evaluate(() => {
      // An animation may be over before the test can look, so the name of each one that starts is
      // kept as a class on the body. The listener must be there before the first device opens.
      addEventListener('animationstart', ({ animationName }) => document.body.classList.add(animationName))
    })
    await app.openDevice('电视插座')
    await expect(app.button('开启')).toBeVisible()
    await app.openDevice('入户门锁')
    await app.tap('成员管理')
    await app.settle()
    // A class is held once however often its animation ran, so the list has no repeats. It is
    // sorted because the order in which the animations began doesn't matter, and match gives null
    // when nothing ran.
    const slides = await app.page.evaluate(() => document.body.className.match(/descend|slide-in/g) ?? [])
    expect(slides.sort()).toEqual(motion ? ['descend', 'slide-in'] : [])
  },
)
