/*
 * Plays music on two simulated devices, a KNX player and a box, and compares the keys pressed in
 * the app with the commands that reach the simulator. State flows both ways: a tap sends a
 * command, and the device's report or a pushed frame brings the page its new state. The tests
 * hold, refuse or suppress one of these to see what the page shows in between. Control's record of
 * requests grows through a test, so it is cleared or sliced before a later part of it is compared.
 */
import { songsOf } from '../../simulator/core/musicPlayer'
import { planOf } from '../../simulator/kit'
import { drag, expect, test, type App } from '../kit'
import { takeCommands } from './commands'

const BOX = '背景音乐'
const KNX = '公寓音乐'

/**
 * The expectation retries until the level is there, so a caller can use it straight after a tap or
 * a report.
 */
const expectVolume = (app: App, level: number) =>
  expect(app.role('slider', '音量')).toHaveAttribute('aria-valuenow', String(level))
const expectCurrent = (app: App, song: string) =>
  expect(app.button(song)).toHaveAttribute('aria-current', 'true')

test.for(['phone', 'pad'] as const)(
  '%s: a KNX player plays, skips and goes round its modes and sources',
  async (size, { start, control }) => {
    const app = await start({ size, device: KNX })
    await app.tapEach(
      '播放',
      '下一曲',
      '上一曲',
      '播放模式 列表循环',
      '播放模式 随机播放',
      '播放模式 单曲循环',
    )
    await expect(app.button('暂停')).toBeVisible()
    await expect(app.button('播放模式 列表循环')).toBeVisible()
    // A quick second tap goes on from the source just chosen, though neither reply nor report is there.
    const { traits } = control.device(KNX)
    // The player's own handler is kept aside and put back before the next source tap. Without it
    // the player takes no command and reports nothing, so the page has to count on from what it
    // sent last.
    const obey = traits.onCommand
    traits.onCommand = () => undefined
    const answer = control.holdNext('controlDevice')
    // A source key is labelled with the current source and moves on to the next. The second tap
    // can therefore find 音源 蓝牙 only if the page already shows the first choice. The three source
    // taps send 5=1, 5=2 and 5=0, which ends the round.
    await app.tapEach('音源 本地', '音源 蓝牙')
    answer()
    traits.onCommand = obey
    await app.tapEach('音源 外接', '音量加')
    await expectVolume(app, 45)
    await app.role('switch', '开关').click()
    await expect(app.role('switch', '开关')).not.toBeChecked()
    await expect(app.button('播放')).toBeVisible()

    // The string follows the taps in order: play is 2=1, next and previous are 4=1 and 4=0, three
    // mode taps give 6=1, 6=2 and 6=0, the sources follow, then volume up 7=1 and the switch 1=0.
    // A command sent twice or out of turn would show here.
    const sent = control.requests('controlDevice').map(({ fields }) => fields as Record<string, unknown>)
    expect(sent.map(({ num, value }) => `${num}=${value}`).join(' ')).toBe(
      '2=1 4=1 4=0 6=1 6=2 6=0 5=1 5=2 5=0 7=1 1=0',
    )
    expect(sent[0]).toHaveProperty('types')
    expect(control.requests('getLocalMusicList')).toEqual([])

    control.clearRequests()
    await app.wind(500)
    await app.role('switch', '开关').click()
    await app.tapEach('播放', '暂停', '音量减')
    await app.role('slider', '音量').press('End')
    expect((await takeCommands(app, control)).join(' ')).toBe(
      '开关=开 播放/暂停=播放 播放/暂停=暂停 音量加减=音量- 音量设置=100',
    )
  },
)

// Each row gives the source that the box starts from and the one its source key must ask for next:
// 本地 leads to 离线, and 离线 leads to 蓝牙.
test.for([
  ['phone', '本地', '离线'],
  ['pad', '离线', '蓝牙'],
] as const)(
  '%s: every key of a box sends its own command',
  async ([size, source, next], { start, control }) => {
    control.report(BOX, '音源', source)
    const app = await start({ size, device: BOX })
    await app.tapEach('播放', '下一曲', '上一曲', '暂停', '音量加')
    await app.settle()
    await app.tapEach(
      '音量减',
      '播放模式 顺序播放',
      '播放模式 随机播放',
      '播放模式 单曲循环',
      `音源 ${source}`,
    )
    // On a box, play and pause go out as 开关. Volume is sent as a level and not as a step: 36 and
    // then 35 show that the second tap counts from the first one's result. A mode key names the
    // current mode and sends the next, so 顺序播放 sends 随机播放.
    expect(await takeCommands(app, control, 'controlAndroid')).toEqual([
      ...['开关=开', '切换=下一曲', '切换=上一曲', '开关=关', '音量=36', '音量=35'],
      ...['播放模式=随机播放', '播放模式=单曲循环', '播放模式=顺序播放', `音源=${next}`],
    ])
  },
)

test('phone: a box lists its songs, plays the chosen one and tells its volume', async ({
  start,
  control,
}) => {
  const app = await start({ device: BOX })
  await app.tap('歌曲列表')
  await expectCurrent(app, '湖畔晨光')
  // A refused song must not take the mark: 湖畔晨光 stays the current one until 夜曲 is accepted.
  control.refuseNext('androidControl', '设备正忙')
  await app.tap('晚风')
  await app.expectToast('设备正忙')
  await expectCurrent(app, '湖畔晨光')
  await app.tap('夜曲')
  await expectCurrent(app, '夜曲')
  await app.tap('收起')
  // The answer has a code but no songs, and the frame pushed afterwards names its list 'none'.
  // Together they must end in the text for an empty list.
  control.replyNext('getLocalMusicList', { code: 200 })
  await app.tap('歌曲列表')
  control.pushFrame({ action: 'push_music_list', topic: {}, payload: { list: 'none' } })
  await expect(app.text('暂无歌曲')).toBeVisible()
  await app.tapEach('收起', '暂停')
  await expect(app.button('播放')).toBeVisible()

  // With the clock stopped, time moves only through wind. The volume text can't run out before it
  // has been looked at, and 1500 ms later it must be gone.
  await app.stopClock()
  await app.role('slider', '音量').press('End')
  await expect(app.text('音量：100%')).toBeVisible()
  await app.tap('音量加')
  await app.settle()
  await app.wind(1500)
  await expect(app.text('音量：100%')).toBeHidden()
  const { equipment_id, ref_num } = control.device(BOX)
  // The first three requests are the refused 晚风, then 夜曲 and the pause. What remains must be the
  // one for 100: 音量加 at full volume has nothing to add and sends nothing.
  expect(
    control
      .requests('androidControl')
      .slice(3)
      .map(({ fields }) => fields),
  ).toEqual([{ equipment_id, ref_num, is_set: 1, num: '8', value: '100' }])

  // The phone offers the song list and the play modes at 本地 and hides them once the source has
  // moved on to 离线. The pad does the reverse: there both need 离线.
  await app.tap('音源 本地')
  await expect(app.button('歌曲列表')).toBeHidden()
  await expect(app.button(/^播放模式/)).toBeHidden()
})

test('phone: a box that took a song plays, though it reports that late and is read anew', async ({
  start,
  control,
}) => {
  // The box accepts commands but neither carries them out nor reports, so its record goes on
  // saying that nothing plays.
  control.device(BOX).traits.onCommand = () => undefined
  const app = await start({ device: BOX })
  await app.tapEach('歌曲列表', '夜曲', '收起')
  await expect(app.button('暂停')).toBeVisible()
  // Cleared so that the wait below is met by the reading that follows the lost socket. That
  // reading still has the old state, and the page must keep showing 暂停 in spite of it.
  control.clearRequests()
  control.closeSockets()
  await app.wind(3000)
  await control.waitForRequest('getDeviceDetail')
  await app.settle()
  await expect(app.button('暂停')).toBeVisible()
})

test('pad: a box plays a song only from its offline source, and its bar sends what it shows', async ({
  start,
  control,
}) => {
  const app = await start({ size: 'pad', device: BOX })
  await app.tap('夜曲')
  await app.expectToast('请先切换为离线音源！')
  await expect(app.button(/^播放模式/)).toBeHidden()
  // The page turns the song down by itself. Nothing has gone to the box.
  expect(control.requests('androidControl')).toEqual([])
  await app.tapEach('音源 本地', '夜曲')
  await expectCurrent(app, '夜曲')
  await app.tap('下一曲')
  await expectCurrent(app, '山间小路')
  await expect(app.button('播放模式 顺序播放')).toBeVisible()

  control.clearRequests()
  control.refuseNext('androidControl', '设备正忙')
  // The drag ends at 0.291 of the width, which is rounded to 29. The match on a list of one also
  // shows that the whole drag sent a single request.
  await drag(app.role('slider', '音量'), { to: { x: 0.291 } })
  await app.expectToast('设备正忙')
  expect(control.requests('androidControl')).toMatchObject([{ fields: { value: '29' } }])
  // The slider stays where the user left it although the box refused. The next report, 35, is what
  // moves it.
  await expectVolume(app, 29)
  control.report(BOX, '音量', 35)
  await expectVolume(app, 35)
})

test('a box keeps its songs while another phone opens another box', async ({ start, control }) => {
  const plan = planOf(control.world, control.device(BOX))
  const bedroom = control.addDevice({ ...plan, equipment_name: '主卧音乐' })
  // The song list is changed in place, since it is the very array that the simulator reads. The
  // two boxes now have no song in common.
  songsOf(bedroom).splice(0, Infinity, '摇篮曲')
  const app = await start({ size: 'pad', device: BOX })
  await expect(app.button('夜曲')).toBeVisible()
  await app.wind(5000)

  // A second app in the same home asks for the other box's songs. If the pad took any list that
  // arrives for its own, 夜曲 would give way to 摇篮曲 there.
  const other = await start({ device: '主卧音乐' })
  await other.tap('歌曲列表')
  await expect(other.button('摇篮曲')).toBeVisible()
  await app.settle()
  await expect(app.button('夜曲')).toBeVisible()
  await expect(app.button('摇篮曲')).toHaveCount(0)
})
