/*
 * Presses keys on the remotes of saved appliances and compares the controlInfrared requests with
 * the expected key numbers and values. An air conditioner's next value is worked out from its
 * present state, so those tests follow whole sequences, including refused, slow and reordered
 * replies. The other remotes are checked against a table of key numbers, and the television also
 * for fitting its card without scrolling.
 */
import { expect, test, type App } from '../kit'
import { aimAt, type Spot } from '../kit/gestures'
import { sent } from './infraredKit'

const SIZES = ['phone', 'pad'] as const

test.for(SIZES)(
  '%s: an air conditioner goes on from its saved state, by accepted keys only',
  async (size, { start, control }) => {
    // Temperatures are hex steps above 16℃: 0f is 15, shown as 31℃.
    const saved = { 温度: '0f', 模式: '04', 风速: '', 开关: '01', 灯光: '00' }
    for (const [name, value] of Object.entries(saved)) control.report('影音室空调', name, value)
    const app = await start({ size, device: '影音室空调' })
    const temperature = app.role('status', '温度')
    await expect(temperature).toHaveText('31℃')

    control.refuseNext('controlInfrared', '控制器正忙')
    await app.tap('温度＋')
    await app.expectToast('控制器正忙')
    await expect(temperature).toHaveText('31℃')

    for (const key of [
      '温度＋',
      '温度＋',
      '温度－',
      '模式',
      '模式',
      '风速',
      '风速',
      '开关',
      '开关',
      '灯光',
    ]) {
      // Settling after each press lets its reply arrive, so the next value starts from an accepted
      // state.
      await app.tap(key)
      await app.settle()
    }
    await expect(temperature).toHaveText('31℃')
    // The first 0102:10 is the refused press, which left 31℃ in place. The second raises it to
    // 32℃, and the third sends the same value again because 32℃ is the top. 温度－ then sends 0f,
    // back to 31℃.
    expect(
      sent(control, 'controlInfrared')
        .map(({ num, value }) => `${num}:${value}`)
        .join(' '),
    ).toBe('0102:10 0102:10 0102:10 0103:0f 0101:04 0101:00 0104:00 0104:01 0100:00 0100:01 010C:01')
  },
)

test('quick presses build on each other while the air conditioner is slow to answer', async ({
  start,
  control,
}) => {
  const app = await start({ device: '影音室空调' })
  const keys = ['温度＋', '温度＋', '温度－', '温度＋', '开关', '开关', '模式', '模式']
  // One hold for each press, all queued before the first tap, so that no press has been answered
  // when the next one comes.
  const answers = keys.map(() => control.holdNext('controlInfrared'))
  await app.tapEach(...keys)
  // The last reply overtakes the others.
  for (const answer of answers.reverse()) answer()
  await app.settle()
  await expect(app.role('status', '温度')).toHaveText('26℃')
  // These presses show which state was left by the replies in reverse order. The power had last
  // sent 01, so 00 follows; the mode had sent 01, so 02 follows.
  await app.tapEach('开关', '模式')
  await app.settle()
  expect(sent(control, 'controlInfrared').map(({ value }) => value)).toEqual([
    '09',
    '0a',
    '09',
    '0a',
    '00',
    '01',
    '00',
    '01',
    '00',
    '02',
  ])
})

test('pad: a remote that is opened again goes on where it was left', async ({ start, control }) => {
  const app = await start({ size: 'pad' })
  const temperature = app.role('status', '温度')
  await app.tapEach('一楼', '二楼', '影音室', /^影音室空调/, '温度－')
  await expect(temperature).toHaveText('23℃')
  await app.tap('开关')
  await app.settle()
  // The window is closed and the remote opened afresh. The next power press must send 01, since 00
  // went out before; a remote that forgot its state would send 00 again and show 24℃.
  await app.tapEach('关闭窗口', /^影音室空调/)
  await expect(temperature).toHaveText('23℃')
  await app.tap('开关')
  await app.settle()
  expect(sent(control, 'controlInfrared').map(({ value }) => value)).toEqual(['07', '00', '01'])
})

// Stated here, since the simulator makes its appliances from the app's own tables.
const KEYS = {
  影音室空调: `
    开关:0100 模式:0101 风速:0104 自动扫风:0105 上下扫风:0107 左右扫风:0108 强劲:0109 灯光:010C
    辅热:010A 睡眠:010B 换气:010F 静音:010D 节能:010E 健康:0110`,
  落地扇: `
    电源开:0500 电源关:0501 加湿:050F 风速:0504 静音:050E 上下摆风:0517 左右摆风:0503 负离子:0508
    空气净化:0514 自然风:0515 照明:0516 定时＋:0512 定时－:0513`,
  影音室电视: `
    电源开:0200 电源关:0201 首页:0203 菜单:0204 音量＋:0205 音量－:0206 频道＋:0207 频道－:0208
    返回:0209 静音:020A 上:020B 下:020C 左:020D 右:020E OK:020F 1:0210 2:0211 3:0212 4:0213
    5:0214 6:0215 7:0216 8:0217 9:0218 0:0219 -/--:021A 回看:021B 交替:021C 播放/暂停:021D
    暂停:021E 停止:021F 上一首:0220 下一首:0221 快进:0222 快退:0223 录像:0224 电视/直播:0225
    节目表:0226 3D:0227 喜好/收藏:0228 高清:0229 USB:022A 屏显:022B`,
  机顶盒: `
    电源开:0200 电源关:0201 首页:0202 菜单:0203 音量＋:0204 音量－:0205 频道＋:0206 频道－:0207
    返回:0208 静音:0209 上:020A 下:020B 左:020C 右:020D OK:020E 1:020F 2:0210 3:0211 4:0212
    5:0213 6:0214 7:0215 8:0216 9:0217 0:0218 -/--:0219 回看:021A 交替:021B 播放/暂停:021C
    信号源:021D 停止:021E 上一首:021F 下一首:0220 快进:0221 快退:0222 录像:0223 电视/直播:0224
    点播/电影:0225 节目表:0226 喜好/收藏:0227`,
  投影仪: '电源:0000 菜单:0002',
}

/**
 * Places near the four edges of the direction pad, as shares of its height or width.
 */
const QUARTERS: Record<string, Spot> = { 上: { y: 0.15 }, 下: { y: 0.85 }, 左: { x: 0.15 }, 右: { x: 0.85 } }

/** Keys that show no name are found by their place, as a user finds them. */
async function press(app: App, key: string) {
  const remote = app.within(app.css('.remote'))
  // 音量＋ splits into the rocker 音量 and the sign ＋, which aims near the top of that rocker. A key
  // such as 菜单 matches nothing; the empty array then leaves rocker undefined, and the key is
  // clicked by its name unless it is a direction.
  const [, rocker, sign] = /^(音量|频道)(＋|－)$/.exec(key) ?? []
  const spot = rocker ? { y: sign === '＋' ? 0.15 : 0.85 } : QUARTERS[key]
  if (!spot) return remote.button(key).click()
  const area = rocker ? remote.css('.rocker').filter({ hasText: rocker }) : remote.css('.direction-pad')
  const { x, y } = await aimAt(area, spot)
  await app.page.mouse.click(x, y)
}

test.for(SIZES)('%s: every key of each remote sends its own number', async (size, { start, control }) => {
  const app = await start({ size, entry: 'blank' })
  for (const [name, table] of Object.entries(KEYS)) {
    const keys = table.trim().split(/\s+/)
    const { equipment_id, ref_num } = control.device(name)
    // A new air conditioner has everything off, and "00" switches on. A learned button has no value.
    const value = name === '投影仪' ? '' : '00'
    // The count starts again for each remote, so the key at place 2 waits for the third request.
    // Leftovers from the remote before would satisfy that wait too early.
    control.clearRequests()
    await app.openDevice(name)
    for (const [place, [key = '', num]] of keys.map((entry) => entry.split(':')).entries()) {
      await press(app, key)
      // The comparison is exact, so a surplus field fails as well as a wrong number.
      const { fields } = await control.waitForRequest('controlInfrared', place + 1)
      expect(fields, `${name} ${key}`).toEqual({ equipment_id, ref_num, num, value })
    }
    await app.back()
  }

  // Changed only after the loop, which needs the projector's learned keys. Under this model the
  // same appliance shows none.
  control.device('投影仪').model = 'irprojector'
  await app.openDevice('投影仪')
  await expect(app.text('暂无按键')).toBeVisible()
})

test.for([
  ['pad', 1280, 800],
  ['pad', 1024, 768],
  ['upright', 768, 1024],
] as const)('%s %i×%i: a television has all its keys in sight', async ([size, width, height], { start }) => {
  const app = await start({ size, viewport: { width, height }, device: '影音室电视' })
  await expect(app.button('屏显')).toBeVisible()
  // Content taller than the card would have to be scrolled. The wait for 屏显 above makes sure that
  // the keys are drawn before they are measured.
  const isWhole = app.css('.control-frame__body').evaluate((card) => card.scrollHeight <= card.clientHeight)
  expect(await isWhole).toBe(true)
})
