/*
 * Exercises the door lock pages: opening by slide and password, visitor passwords, members with
 * their IDs, and the records and alarms. The tests act on the page and then look at the
 * simulator's lock, asking it whether a shown password would be admitted or reading its member
 * list directly. Much depends on timing, so replies are held, dropped or replaced by a bare
 * success, and the page's clock is wound or set by hand. Where a frame must be ignored, a later
 * report with a visible effect usually shows that its turn has passed.
 */
import type { Control } from '../../simulator'
import { admitsVisitor, lockMembersOf, OPENING_PASSWORD } from '../../simulator/core/doorLock'
import { functionNamed } from '../../simulator/kit'
import { drag, expect, test, type App } from '../kit'

/**
 * The two locks get their visitor passwords differently. For this one the app makes them from the
 * lock's key without sending a command; the other has to be asked through controlDevice and
 * answers with a report.
 */
const KEYED = '入户门锁'
const ASKED = '公寓门锁'
const SIZES = ['phone', 'pad'] as const

const shownPassword = (app: App) => app.role('status', '动态密码')

/** What a second lock of the same make would report. */
function pushOfAnotherLock(control: Control, name: string, value: string) {
  const fn = functionNamed(control.device(ASKED), name)
  // The value goes out once as a command number and once as a state number. Apart from the topic's
  // number, 'another', the frames look like those of the tested lock, so an app that compares only
  // num would fall for them.
  for (const [action, num] of Object.entries({ push_equipment: fn.num, push_knx_value: fn.state_num })) {
    control.pushFrame({ action, topic: { number: 'another', num }, payload: { value } })
  }
}

async function askPassword(app: App, size: 'phone' | 'pad') {
  // The phone needs an extra tap before the button is there. The pattern that follows fits both
  // labels, 点击获取 and the pad's longer 点击获取远程动态密码.
  if (size === 'phone') await app.tap('远程动态密码')
  await app.tap(/^点击获取/)
}

test.for(SIZES)(
  '%s: the door opens only after the whole slide and the right password',
  async (size, { start, control }) => {
    const app = await start({ size, device: ASKED })
    const knob = app.role('slider', '滑动开门')
    const password = app.page.getByPlaceholder('请输入开门密码').last()
    // Stopping short must send the knob back to 0 and ask for no password. The full way is longer
    // on the pad, hence the two distances further down.
    await drag(knob, { to: { x: 2 } })
    await expect(knob).toHaveAttribute('aria-valuenow', '0')
    await expect(password).toBeHidden()

    await drag(knob, { to: { x: size === 'phone' ? 3.3 : 5 } })
    await expect(password).toHaveAttribute('type', 'password')
    await app.tap('确定')
    await app.expectToast('输入的密码不能为空！')
    await password.fill('1111')
    await app.tap('确定')
    await app.expectToast('开门密码错误')
    await expect(password).toHaveValue('1111')

    // A bare success means that the command was accepted, not that the door is open. No report
    // from the lock follows it, so the page has to go on waiting.
    control.replyNext('controlDevice', { code: 200 })
    await password.fill(OPENING_PASSWORD)
    await app.tap('确定')
    await expect(app.text('远程开锁中...')).toBeVisible()
    expect(control.requests('controlDevice').map(({ fields }) => fields)).toMatchObject([
      { value: '1111' },
      { value: OPENING_PASSWORD, num: '1' },
    ])

    const number = control.device(ASKED).ref_num
    // This frame names the right lock but carries the command's number as a KNX state, so it isn't
    // the lock's answer either.
    control.pushFrame({ action: 'push_knx_value', topic: { number, num: '1' }, payload: { value: '1' } })
    pushOfAnotherLock(control, '远程开门', '1')
    // The battery report comes after the misleading frames. Once 41% is visible they have been
    // received, and the waiting text must still stand without any message of success.
    control.report(ASKED, '电量', 41)
    await expect(app.text(/41%/)).toBeVisible()
    await expect(app.text('远程开锁中...')).toBeVisible()
    expect((await app.toasts()).join()).not.toContain('成功')
    control.report(ASKED, '远程开门', 1)
    await app.expectToast(size === 'phone' ? '开锁成功!' : '开门成功!')
    await expect(app.text('远程开锁中...')).toBeHidden()

    await app.role('switch', '告警推送').click()
    await expect(app.role('switch', '告警推送')).not.toBeChecked()
    expect(control.requests('controlSet')).toMatchObject([{ fields: { value: '0' } }])
    // The End key counts as a whole slide, and the password typed last time must not be there
    // again.
    await knob.press('End')
    await expect(password).toHaveValue('')

    // The lock's report arrives before the reply: there is nothing left to wait for.
    const reply = control.holdNext('controlDevice')
    await password.fill(OPENING_PASSWORD)
    await app.tap('确定')
    // The pattern covers both wordings, 开锁成功! on the phone and 开门成功! on the pad.
    await app.expectToast(/^开.成功!$/)
    reply()
    await expect(password).toBeHidden()
    await expect(app.text('远程开锁中...')).toBeHidden()
  },
)

test.for(SIZES)(
  '%s: a key switched on in the settings gives passwords that the lock takes',
  async (size, { start, control }) => {
    const lock = control.device(KEYED)
    const app = await start(size === 'phone' ? { device: KEYED } : { size })
    const logged: string[] = []
    app.page.on('console', (line) => logged.push(line.text()))
    if (size === 'pad') await app.tapEach('玄关', new RegExp(KEYED))
    await expect(app.button('报警消息')).toBeVisible()
    await expect(app.button(/远程动态密码/)).toBeHidden()
    await app.tapEach('设备设置', /^动态密钥/)
    await app.expectToast('请求成功!')
    await app.tap(size === 'phone' ? '返回' : '设备控制')

    await askPassword(app, size)
    const first = await shownPassword(app).innerText()
    expect(admitsVisitor(lock, first)).toBe(true)
    // The app must have made the password itself, because the lock was sent no command.
    expect(control.requests('controlDevice')).toEqual([])

    const key = functionNamed(lock, '动态密钥')
    const firstKey = key.value.slice(0, 32)
    // The first 32 characters are the part that must stay hidden: 0a and thirty sevens here, with
    // four more behind them. The simulated lock and the pushed frame get the same new key,
    // otherwise the app and the lock would disagree about the password.
    key.value = `0a${'7'.repeat(30)}012c`
    control.pushFrame({
      action: 'push_equipment',
      topic: { number: lock.ref_num, num: key.num },
      payload: { value: key.value },
    })
    await expect.poll(async () => admitsVisitor(lock, await shownPassword(app).innerText())).toBe(true)

    await app.wind(900_000)
    // The page's clock is now 15 minutes further on, so the lock has to judge the password by the
    // page's time.
    const later = await app.page.evaluate(() => Date.now())
    await expect.poll(async () => admitsVisitor(lock, await shownPassword(app).innerText(), later)).toBe(true)
    // Neither the old nor the new key may turn up in the page's markup, in its local storage or in
    // the collected console lines.
    const traces = await app.page.evaluate(() => document.body.innerHTML + JSON.stringify(localStorage))
    for (const secret of [firstKey, key.value.slice(0, 32)])
      expect(traces + logged.join()).not.toContain(secret)
  },
)

test('phone: digits that only roll are no password; the lock’s answer is, and can be copied', async ({
  start,
  control,
}) => {
  const app = await start({ device: ASKED })
  control.refuseNext('controlDevice', '设备正忙')
  await askPassword(app, 'phone')
  await app.expectToast('设备正忙')
  // After the refusal there is no answer from the lock, so whatever digits were rolling must not
  // be copied.
  await expect(app.button('点击复制')).toBeDisabled()
  await app.tap('取消')

  await askPassword(app, 'phone')
  const digits = await shownPassword(app).innerText()
  expect(admitsVisitor(control.device(ASKED), digits)).toBe(true)
  await app.page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  await app.tap('点击复制')
  await expect.poll(() => app.page.evaluate(() => navigator.clipboard.readText())).toBe(digits)
  const answeredAt = await app.page.evaluate(() => Date.now())
  // From here the page's time moves only when the test moves it. The password must still stand
  // after 290 s.
  await app.stopClock()
  await app.wind(290_000)
  await expect(shownPassword(app)).toHaveText(digits)
  // The phone sleeps: the clock goes on, its timers don't.
  await app.page.clock.setSystemTime(answeredAt + 3_600_000)
  // Overwriting the clipboard shows whether the tap on the expired password copies the old digits
  // once more.
  await app.page.evaluate(() => navigator.clipboard.writeText(''))
  await app.button('点击复制').click()
  await expect(app.button('点击获取')).toBeVisible()
  expect(await app.page.evaluate(() => navigator.clipboard.readText())).toBe('')

  // The phone falls asleep before the lock has answered, and gets the answer an hour later.
  control.replyNext('controlDevice', { code: 200 })
  await app.tap('点击获取')
  // This is the third command: the first was refused and the second gave the copied password.
  await control.waitForRequest('controlDevice', 3)
  await app.page.clock.setSystemTime(answeredAt + 7_200_000)
  control.report(ASKED, '动态密钥', '13579024')
  await expect(app.button('点击获取')).toBeVisible()

  await app.tap('点击获取')
  await expect(app.button('点击复制')).toBeEnabled()
  // The clock jumps back two hours. A password must not gain time from that, so it is withdrawn
  // within a second.
  await app.page.clock.setSystemTime(answeredAt)
  await app.wind(1000)
  await expect(app.button('点击获取')).toBeVisible()
})

test('pad: a silent lock leaves no digits, and an answer that beats its reply stays', async ({
  start,
  control,
}) => {
  const app = await start({ size: 'pad', device: ASKED })
  control.replyNext('controlDevice', { code: 200 })
  await askPassword(app, 'pad')
  // Neither the other lock's password nor the battery report may end the waiting, so copying stays
  // disabled until 20 s have passed and the request is given up.
  pushOfAnotherLock(control, '动态密钥', '135790')
  control.report(ASKED, '电量', 41)
  await expect(app.text(/41%/)).toBeVisible()
  await expect(app.button('点击复制')).toBeDisabled()
  await app.wind(20_200)
  await app.expectToast('请求超时!')

  const reply = control.holdNext('controlDevice')
  await app.tap('点击获取远程动态密码')
  await expect(shownPassword(app)).toBeVisible()
  // The lock's password is already on the page when the reply comes, and the reply must not clear
  // it or start the waiting again.
  reply()
  await app.settle()
  const password = control.value(ASKED, '动态密钥')
  await expect(shownPassword(app)).toHaveText(password)

  // A second request that is refused leaves the first password, and the time at which it ends.
  await app.wind(290_000)
  control.refuseNext('controlDevice', '设备正忙')
  await shownPassword(app).click()
  await app.expectToast('设备正忙')
  await expect(shownPassword(app)).toHaveText(password)
  // 290 s and 11 s make 301 s since the first password, just over five minutes. Had the refused
  // request restarted the time, the password would still be visible.
  await app.wind(11_000)
  await expect(shownPassword(app)).toBeHidden()
})

test('phone: a member is added, renamed, given an ID and deleted', async ({ start, control }) => {
  // This is the simulator's own list, not a copy, so the checks further down see the member appear
  // at index 3 and disappear again.
  const members = lockMembersOf(control.device(ASKED))
  const app = await start({ device: ASKED })
  await app.tapEach('成员管理', '新增成员')
  await app.field('请输入成员名称').fill('阿姨')
  await app.tapEach('确定', '修改名称 阿姨')
  await app.field('请输入成员名称').fill('王阿姨')
  await app.tap('确定')
  await expect(app.button('修改名称 王阿姨')).toBeVisible()

  const cards = app.within(app.role('group', '卡片解锁'))
  await cards.button('添加').click()
  await app.tap('确定')
  await app.expectToast('输入的编号不能为空!')
  // The field drops the letter and the leading zero, which turns 02x1 into 21, a number already in
  // use. The refusal must keep it there for correction.
  await app.field('请输入').fill('02x1')
  await app.tap('确定')
  await app.expectToast('该编号已被使用')
  await expect(app.field('请输入')).toHaveValue('21')
  await app.field('请输入').fill('22')
  await app.role('switch', '设置为劫持卡片解锁').click()
  const reply = control.holdNext('addLockID')
  // The reply is held so that the second click falls while the first request is still open. Two
  // requests in all, one for 21 and one for 22, mean that the double click sent just one.
  await app.button('确定').dblclick()
  reply()
  await cards.button('解锁ID 22').click()
  expect(control.requests('addLockID')).toHaveLength(2)
  await expect(app.role('switch', '设置为劫持卡片解锁')).toBeChecked()
  await app.field('请输入').fill('23')
  await app.tap('确定')
  await expect(cards.button('解锁ID 23')).toBeVisible()
  expect(members[3]).toMatchObject({
    user_info: '王阿姨',
    lock_list: [{ types: 3, info: '23', is_notice: 1 }],
  })

  await app.tap('删除 23')
  await app.declineThenConfirm('deleteLockID', '删除 23')
  await expect(cards.button('解锁ID 23')).toBeHidden()
  await app.tap('删除')
  await app.declineThenConfirm('deleteMember', '删除')
  await expect(app.button('奶奶')).toBeVisible()
  await expect(app.button('王阿姨')).toBeHidden()
  expect(members).toHaveLength(3)

  const added = control.holdNext('addNewMember')
  await app.tap('新增成员')
  await app.field('请输入成员名称').fill('叔叔')
  await app.tap('确定')
  // While nothing seems to happen, nobody adds him again.
  await expect(app.mask).toContainText('loading...')
  // The user leaves before the member is confirmed. The late reply must not open the new member's
  // page over the one now shown.
  await app.back()
  added()
  await app.settle()
  await expect(app.button('修改名称 叔叔')).toBeHidden()
})

test('pad: a member and an ID whose adding was never answered are listed', async ({ start, control }) => {
  const app = await start({ size: 'pad' })
  await app.tapEach('玄关', new RegExp(KEYED))
  async function loseReply(operation: 'addNewMember' | 'addLockID') {
    // The returned function is dropped, so the reply never comes although the simulator does add
    // the entry. After 5 s the mask must be gone, while the request itself is still open.
    control.holdNext(operation)
    await app.tap('确定')
    await control.waitForRequest(operation)
    await app.wind(5000)
    await expect(app.mask).toHaveCount(0)
  }
  async function giveUp() {
    // With the 5 s already wound in loseReply this makes 60 s, when the request is finally
    // reported as timed out.
    await app.wind(55_000)
    await app.expectToast('请求超时！')
  }
  await app.tapEach('成员管理', '新增成员')
  await app.field('请输入成员名称').fill('阿姨')
  await loseReply('addNewMember')
  await expect(app.button('阿姨')).toBeVisible()
  await giveUp()
  await app.tapEach('阿姨', '添加')
  await app.field('请输入').fill('22')
  await loseReply('addLockID')
  await giveUp()
  await app.tap('返回')
  await expect(app.button('指纹解锁 22')).toBeVisible()

  // Whoever closes the lock doesn't wait for the answer.
  await app.tapEach('返回', '新增成员')
  control.holdNext('addNewMember')
  await app.tap('确定')
  await expect(app.mask).toBeVisible()
  await app.back()
  await app.back()
  await expect(app.mask).toHaveCount(0)
})

test('pad: IDs go under their tab’s type, and each step back is one page', async ({ start, control }) => {
  const app = await start({ size: 'pad', device: KEYED })
  await app.tapEach('成员管理', '爸爸', '指纹解锁 2')
  await expect(app.text('劫持提醒')).toBeHidden()
  // Confirming the ID unchanged still sends an edit, and it must carry the same info and its
  // is_notice of 1. The new ID below keeps its leading zero, unlike the card number on the phone.
  await app.tap('确定')
  await app.role('tab', '钥匙解锁').click()
  await app.tap('添加')
  await app.field('请输入').fill('012')
  await app.tap('确定')
  await expect(app.button('钥匙解锁 012')).toBeVisible()
  expect(control.requests('editorLockID')[0]?.fields).toEqual({
    id: expect.any(Number),
    info: '2',
    is_notice: 1,
  })
  expect(control.requests('addLockID')).toMatchObject([{ fields: { types: 5, info: '012', is_notice: 0 } }])
  expect(control.requests('getMemberList')).toHaveLength(1)

  await app.back()
  await expect(app.button('妈妈')).toBeVisible()
  // The list was fetched once for all the steps inside the member, and going back to it fetches it
  // again, so the new ID is included.
  expect(control.requests('getMemberList')).toHaveLength(2)
  await app.tapEach('返回', '开门记录')
  await expect(app.role('region', '开门记录').getByRole('listitem')).toHaveCount(120)
  expect(control.requests('getDeviceHistory')[0]?.fields).not.toHaveProperty('page')

  const lock = control.device(KEYED)
  const topic = { number: lock.ref_num, num: functionNamed(lock, '开门记录').num }
  const payload = { page: 3, count: 120, historyList: [{ time: 1, value: '1' }] }
  control.pushFrame({ action: 'push_history', topic, payload })
  // The history frame belongs to a page nobody asked for, as the pad gets its 120 records at once.
  // The opening report serves as a marker: after its toast the frame has been received and must
  // have added no row.
  control.report(KEYED, '远程开门', 1)
  await app.expectToast('开门成功!')
  await expect(app.role('region', '开门记录').getByRole('listitem')).toHaveCount(120)
})

test('phone: records page on and get their names late; each alarm option keeps its own rows', async ({
  start,
  control,
}) => {
  const app = await start({ device: ASKED })
  const sendNames = control.holdNext('getAllMemberData')
  await app.tap('开门记录')
  const records = app.role('region', '开门记录')
  const rows = records.getByRole('listitem')
  // While the names are held back, a row shows just its time and 开门. When they arrive, the rows
  // already listed must be completed with the member and the kind of ID.
  await expect(rows.first()).toHaveText(/^[\d:]+ 开门$/)
  sendNames()
  await expect(rows.first()).toHaveText(/^爸爸.*指纹解锁$/)
  // Scrolling to the end loads the next page. The second time brings just 20 rows, because the
  // records end at 120.
  for (const count of [100, 120]) {
    await records.evaluate((list) => list.scrollTo(0, list.scrollHeight))
    await expect(rows).toHaveCount(count)
  }

  await app.tapEach('返回', '报警消息')
  const alarms = app.role('region', '报警消息').getByRole('listitem')
  await expect(alarms).toHaveCount(50)
  await app.tap('门铃报警')
  await expect(alarms).toHaveCount(7)
  const lock = control.device(ASKED)
  const topic = { number: lock.ref_num, num: functionNamed(lock, '试错报警').num }
  // A new row for 试错报警 arrives while 门铃报警 is chosen, so the seven rows on screen must stay as they
  // are.
  control.pushFrame({ action: 'push_history', topic, payload: { historyList: [{ time: 1, value: '0' }] } })
  await app.settle()
  await expect(alarms).toHaveCount(7)
  await app.tapEach('返回', '报警消息')
  await expect(alarms.first()).toContainText('门铃')
})

test('phone: a member gets no entries, and an unread battery no figure', async ({ start, control }) => {
  Object.assign(control.device(KEYED), { room_id: control.device('背景音乐').room_id })
  control.report(KEYED, '电量', '')
  const app = await start({ device: KEYED, account: 'member' })
  // The slider has to be there first, because a check for something hidden also passes on a page
  // not yet drawn. An unread battery must show no percent sign at all, not even one without a
  // figure.
  await expect(app.role('slider', '滑动开门')).toBeVisible()
  await expect(app.button('成员管理')).toBeHidden()
  await expect(app.text(/%/)).toBeHidden()
})

test('pad: the mask of the records ends with the reply, though no rows come', async ({ start, control }) => {
  const app = await start({ size: 'pad', device: ASKED })
  await app.button('开门记录').waitFor()
  // The page needs its timers until the button is there, so the clock stops only now. After that
  // the mask can't run out by itself, and the reply without rows has to lift it.
  await app.stopClock()
  control.replyNext('getDeviceHistory', { code: 200, content: {} })
  await app.tap('开门记录')
  await control.waitForRequest('getDeviceHistory')
  await app.settle()
  await expect(app.mask).toBeHidden()
})
