// The simulator refuses an id that doesn't come back as it gave it, which fails the test.
import { functionNamed, roomNamed } from '../../simulator/kit'
import { expect, test } from '../kit'
import { openPanel } from './panelsKit'
import { save, sceneNamed } from './sceneEditing'
import { openSceneTab } from './sceneTab'

const HOMES = { route: '/pages/user/userDetail', parameters: { page: 3 } }

test.for(['digits', 'long', 'words'] as const)(
  'phone: ids in %s go back as they came',
  async (form, { start, control }) => {
    // The form is set before the start, so that the app never sees the ids in another one.
    control.useTextIds(form)
    const app = await openSceneTab(await start())
    await app.tap('常用 客厅全关')
    await expect(app.button('常用 客厅全关')).toHaveAttribute('aria-pressed', 'true')
    await app.tapEach('更多 离家', '编辑场景')
    await app.field('名称').fill('出门')
    await save(app)
    // Only the name was edited. The room must still be found by the id that was sent back with the
    // scene.
    expect(sceneNamed(control, '出门').room_name).toBe('客厅')

    await app.openDevice('电视插座')
    await app.tap('关闭')
    await expect.poll(() => control.value('电视插座', '开关')).toBe('0')
    // Now the other direction: the app has just switched the socket off, and must match the id in
    // this report to show it as on.
    control.report('电视插座', '开关', '开')
    await expect(app.button('开启')).toHaveAttribute('aria-pressed', 'true')

    await app.open(HOMES.route, HOMES.parameters)
    await app.tapEach('云顶公寓', '切换家庭', '确定')
    await expect(app.button('云顶公寓 当前')).toBeVisible()
  },
)

test('pad: a ripple panel keeps rooms whose ids differ only in their last digits', async ({
  start,
  control,
}) => {
  control.useTextIds('long')
  const key = functionNamed(control.device('客厅波纹面板'), '房间配置')
  const [living, dining] = ['客厅', '餐厅'].map((name) => roomNamed(control.home(), name).room_id)
  // The setting is a list of ids stored as JSON text. It starts with the dining room alone, and
  // the living room is ticked later, so the expected order is dining, then living.
  key.value_range = JSON.stringify([dining])
  const app = await openPanel(start, control, 'pad', '客厅波纹面板')
  await app.tapEach('房间配置', '编辑配置')
  await app.role('checkbox', '客厅').click()
  await app.tap('确定')
  await expect(app.role('listitem')).toHaveCount(2)
  await app.tap('确定')
  await expect.poll(() => key.value_range).toBe(JSON.stringify([dining, living]))
})

test('a number too long for JavaScript goes back digit for digit', async ({ start, control }) => {
  // The number is 2^53 + 1, which a JavaScript number rounds to 9007199254740992. The reply is
  // therefore written as text, since an object literal here would already lose the last digit.
  const home = '{"home_id": 9007199254740993, "home_name": "远方", "home_role": 3}'
  control.replyAlways('homeListPage', `{"code": 200, "content": {"count": 1, "list": [${home}]}}`)
  control.refuseNext('changeHome')
  const app = await start({ entry: 'blank' })
  const sent: unknown[] = []
  // The listener is added before the restart, so that it sees the new socket from its first frame.
  // Only the frame is parsed; its `body` is itself a string, so the digits in it stay untouched.
  app.page.on('websocket', (line) =>
    line.on('framesent', ({ payload }) => sent.push(JSON.parse(String(payload)).body)),
  )
  await app.restart()
  await app.open(HOMES.route, HOMES.parameters)
  await app.tapEach('远方', '切换家庭', '确定')
  await expect.poll(() => sent).toContain('{"home_id":9007199254740993}')
})
