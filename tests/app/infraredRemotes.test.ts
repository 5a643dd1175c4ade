import { expect, test } from '../kit'
import { sent } from './infraredKit'

const SIZES = ['phone', 'pad'] as const

test.for(SIZES)(
  '%s: an air conditioner goes on from its saved state, by accepted keys only',
  async (size, { start, control }) => {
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
      await app.tap(key)
      await app.settle()
    }
    await expect(temperature).toHaveText('31℃')
    expect(
      sent(control, 'controlInfrared')
        .map(({ num, value }) => `${num}:${value}`)
        .join(' '),
    ).toBe('0102:10 0102:10 0102:10 0103:0f 0101:04 0101:00 0104:00 0104:01 0100:00 0100:01 010C:01')
  },
)

test('pad: a remote that is opened again goes on where it was left', async ({ start, control }) => {
  const app = await start({ size: 'pad' })
  const temperature = app.role('status', '温度')
  await app.tapEach('一楼', '二楼', '影音室', /^影音室空调/, '温度－')
  await expect(temperature).toHaveText('23℃')
  await app.tap('开关')
  await app.settle()
  await app.tapEach('关闭窗口', /^影音室空调/)
  await expect(temperature).toHaveText('23℃')
  await app.tap('开关')
  await app.settle()
  expect(sent(control, 'controlInfrared').map(({ value }) => value)).toEqual(['07', '00', '01'])
})

const KEYS = [
  ['落地扇', '定时＋', '0512', '00'],
  ['影音室电视', '首页', '0203', '00'],
  ['机顶盒', '左', '020C', '00'],
  ['投影仪', '菜单', '0002', ''],
] as const

test.for(SIZES)('%s: each appliance has the remote of its kind', async (size, { start, control }) => {
  const app = await start({ size, entry: 'blank' })
  for (const [name, key, num, value] of KEYS) {
    control.clearRequests()
    await app.openDevice(name)
    await app.button(key).click()
    await control.waitForRequest('controlInfrared')
    const { equipment_id, ref_num } = control.device(name)
    expect(sent(control, 'controlInfrared')).toEqual([{ equipment_id, ref_num, num, value }])
    await app.back()
  }

  control.device('投影仪').model = 'irprojector'
  await app.openDevice('投影仪')
  await expect(app.text('暂无按键')).toBeVisible()
})
