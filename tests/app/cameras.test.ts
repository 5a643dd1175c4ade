/*
 * Plays cameras from the app's address book and lets the browser's video elements tell whether a
 * picture really runs. Playback tests write the book into storage under bookKey and then open a
 * monitoring page, so the entries are there when the page starts. The editing test goes the other
 * way: it types into the form and reads the stored list back.
 */
import { expect, test, type App } from '../kit'
import { serve } from '../unit/bridge/kit'
import { picturesIn } from './video'

async function bookKey(app: App) {
  // The book belongs to a home: its key ends in the home of the stored login, so a login has to be
  // there first.
  return `video_info${((await app.stored('loginInfo')) as { home: string }).home}`
}

test.for([
  ['phone', 'videoMonitoring', [3, 3, 1]],
  ['pad', 'pad_videoMonitoring', [6, 1]],
] as const)('%s: seven cameras play page by page', async ([size, route, counts], { start, simulator }) => {
  const app = await start({ size, entry: 'blank' })
  // A fragment without its header can't be played.
  const files = ['garden.mp4', 'garden.m3u8', ...Array<string>(5).fill('garden.m4s')]
  const cameras = files.map((file, index) => ({
    name: `摄像头${index}`,
    video_url: `${simulator.url}/camera/${file}`,
  }))
  await app.store(await bookKey(app), cameras)
  await app.open(`/pages/home/${route}`)

  const players = app.css('video')
  // The first four letters of the source tell how a video is fed: the plain file keeps its 'http'
  // address, the playlist runs from a 'blob'.
  const playing = () =>
    players.evaluateAll((videos: HTMLVideoElement[]) =>
      videos
        .filter((video) => video.played.length > 0 && video.videoWidth > 0)
        .map((video) => video.src.slice(0, 4)),
    )
  await expect.poll(playing, { timeout: 20_000 }).toEqual(['http', 'blob'])
  await app.button('全屏').first().click()
  await app.button('退出全屏').click()
  await expect(app.button('上一页')).toBeDisabled()

  // With [3, 3, 1] the second round taps 下一页 once, then expects "2/3" and three players.
  for (const [index, count] of counts.entries()) {
    if (index > 0) await app.button('下一页').click()
    await expect(app.text(`${index + 1}/${counts.length}`)).toBeVisible()
    await expect(players).toHaveCount(count)
  }
  await expect(app.text('摄像头6')).toBeVisible()
  await expect(app.button('下一页')).toBeDisabled()
  await app.back()
  await expect(app.mask).toBeHidden()
})

test('a tap on a camera edits it, and "添加地址" always adds one', async ({ start }) => {
  const app = await start({ route: '/pages/user/video_income' })
  const key = await bookKey(app)
  const row = (name: string) => app.button(new RegExp(`名称: ${name}`))
  async function type(name: string, address: string) {
    await app.field('请输入名称').fill(name)
    await app.field('请输入播放地址').fill(address)
  }

  await app.tap('添加地址')
  // Blanks alone count as empty. The name is complained about first, and the address only once the
  // name is filled in.
  await type(' ', ' ')
  await app.tap('保存')
  await app.expectToast('名称不能为空!')
  await app.field('请输入名称').fill('大门')
  await app.tap('保存')
  await app.expectToast('地址不能为空!')
  await app.field('请输入播放地址').fill('a')
  await app.tap('保存')

  await row('大门').click()
  // Escape must drop these entries: the next new form opens empty, and 大门 still has its address
  // 'a'.
  await type('写错了', '')
  await app.page.keyboard.press('Escape')
  await app.tap('添加地址')
  await expect(app.field('请输入名称')).toHaveValue('')
  await type('车库', 'b')
  await app.tap('保存')

  await row('大门').click()
  await expect(app.field('请输入播放地址')).toHaveValue('a')
  await type('前门', ' c ')
  await app.tap('保存')
  // The edited camera keeps its place in the list, and its address is stored with the blanks
  // around it.
  expect(await app.stored(key)).toEqual([
    { name: '前门', video_url: ' c ' },
    { name: '车库', video_url: 'b' },
  ])
  await app.tap('删除前门')
  expect(await app.stored(key)).toEqual([{ name: '车库', video_url: 'b' }])
})

// A browser sends no login that stands in an address.
test('a camera plays with the password in its address', async ({ start, simulator }) => {
  const app = await start({ entry: 'blank' })
  const video_url = `${simulator.url.replace('//', '//admin:home1234@')}/camera/locked.mp4`
  await app.store(await bookKey(app), [{ name: '大门', video_url }])
  await app.open('/pages/home/videoMonitoring')
  await expect.poll(() => picturesIn(app.css('video')), { timeout: 20_000 }).toBeGreaterThan(3)
})

test('a live camera that goes away leaves no picture behind, and plays again once it is back', async ({
  start,
  simulator,
}) => {
  // Serves as the playlist's sequence number and as a query on its single segment, so raising it
  // makes the same film count as new.
  let part = 1
  let isAway = false
  const { host } = await serve(({ url }, response) => {
    response.setHeader('access-control-allow-origin', '*')
    // While away, the streams break in three ways: 'fails' gets a 503, 'ends' gets an end mark,
    // and 'stops' keeps offering the old segment.
    if (isAway && url === '/fails.m3u8') return response.writeHead(503).end()
    const lines = ['#EXTM3U', '#EXT-X-VERSION:7', '#EXT-X-TARGETDURATION:4', `#EXT-X-MEDIA-SEQUENCE:${part}`]
    const film = `${simulator.url}/camera`
    lines.push(`#EXT-X-MAP:URI="${film}/header.mp4"`, '#EXTINF:4,', `${film}/garden.m4s?${part}`)
    if (isAway && url === '/ends.m3u8') lines.push('#EXT-X-ENDLIST')
    return response.end(lines.join('\n'))
  })
  const app = await start({ size: 'pad', entry: 'blank' })
  const names = ['stops', 'fails', 'ends']
  await app.store(
    await bookKey(app),
    names.map((name) => ({ name, video_url: `http://${host}/${name}.m3u8` })),
  )
  await app.open('/pages/home/pad_videoMonitoring')
  const shown = () =>
    app
      .css('video')
      .evaluateAll((videos: HTMLVideoElement[]) => videos.map(({ readyState }) => readyState > 1))
  const all = (isShown: boolean) => expect.poll(shown, { timeout: 20_000 }).toEqual(names.map(() => isShown))

  await all(true)
  isAway = true
  await all(false)
  // It is tried again, and nothing old is shown.
  await app.wind(6000)
  await all(false)
  // Without a higher number the playlists would come back with the segment that was already
  // played.
  part++
  isAway = false
  await all(true)
})
