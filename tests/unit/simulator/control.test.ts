/*
 * Tries the means of steering a simulator from outside the app: mishaps queued for coming
 * requests, named states, shutdown, and alarms raised by a command in another process. It also
 * covers the join code, the weather service and the update package. A typical test prepares
 * something through `control`, sends what the app would send, and compares the reply with the
 * state that `control` reports.
 */
import { execFile } from 'node:child_process'
import { promisify } from 'node:util'
import { expect, test, vi } from 'vitest'
import { aesCodec } from '@/utils/aesCodec'
import { allOperations, loadParts } from '../../../simulator/core/parts'
import { client, commandFor, listenTo, simulator } from './client'

test('mishaps hit one request each, in order, and only a held one is carried out', async () => {
  const { settings, control } = await simulator()
  const admin = client(settings.cloudUrl, control.signIn().token)
  const switchTo = (value: string) =>
    admin.send('controlDevice', commandFor(control.device('玄关灯'), '开关', value))

  // Three mishaps now wait for the same operation, and each `controlDevice` request takes the next
  // one. `holdNext` returns the function that lets the held reply go.
  control.refuseNext('controlDevice', '太忙')
  control.dropNext('controlDevice')
  const release = control.holdNext('controlDevice')
  // A request for another operation uses up none of the mishaps.
  await admin.ask('getDeviceList', {})
  expect(await switchTo('1')).toEqual({ code: 500, msg: '太忙' })
  await expect(switchTo('1')).rejects.toThrow()
  expect(control.value('玄关灯', '开关')).toBe('0')

  // Not awaited yet, because the reply comes only after `release`.
  const held = switchTo('1')
  // The refused and the dropped request count too, which makes the held one the third. Its command
  // is carried out at once; only the reply waits.
  const request = await control.waitForRequest('controlDevice', 3)
  expect(control.value('玄关灯', '开关')).toBe('1')
  expect(await switchTo('0')).toMatchObject({ code: 200 })
  expect(request.reply).toBeUndefined()
  release()
  expect(await held).toMatchObject({ code: 200 })
})

test('every operation has a handler, and the simulator does not start without one', async () => {
  // Handing the missing operation back as a second part shows that handlers may be spread over
  // several parts.
  const { addNewDevice, ...others } = (await loadParts()).operations
  expect(() => allOperations([others, { addNewDevice }])).not.toThrow()
  expect(() => allOperations([others])).toThrow(/defines addNewDevice$/)
})

test("the gateway's versions are those of its device, and a home without one is refused", async () => {
  const { settings, control } = await simulator()
  const admin = client(settings.cloudUrl, control.signIn().token)
  const { equipment_id, list } = await admin.ask('gatewayVerInfoGet', {})
  expect(equipment_id).toBe(control.device('家庭网关').equipment_id)

  const { ver_id, types, ver, new_ver } = list[0]!
  // If both versions were equal, the poll below would pass without any update.
  expect(ver).not.toBe(new_ver)
  await admin.ask('updateDeviceVersion', { equipment_id, ver_id: ver_id!, types })
  await expect.poll(async () => (await admin.ask('gatewayVerInfoGet', {})).list[0]?.ver).toBe(new_ver)

  control.setState('empty')
  expect(await admin.send('gatewayVerInfoGet', {})).toMatchObject({ code: 500 })
})

test('closing ends swallowed requests, sockets and timers', async () => {
  const { settings, control, close } = await simulator({ pace: 1 })
  const { token } = control.signIn()
  await listenTo(settings.cloudSocketUrl, token)
  control.swallowNext('getRoomList')
  // The rejection arrives while the simulator closes, before this promise is awaited. Catching it
  // here keeps it from counting as unhandled.
  const swallowed = client(settings.cloudUrl, token)
    .send('getRoomList', {})
    .catch(() => 'cut')
  // The request must have arrived before the simulator closes, or there would be nothing to cut.
  await control.waitForRequest('getRoomList')

  const late = vi.fn()
  // Faked only now, so that the set-up above ran on real timers. The fake clock lets the 1000 ms
  // pass at once.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  control.world.after(1000, late)
  // Not awaited on purpose: `close` must have cancelled the timer before its first pause, because
  // `runAllTimers` fires whatever is still pending. Real timers are back before the rest of the
  // shutdown is awaited.
  const closed = close()
  vi.runAllTimers()
  vi.useRealTimers()
  await closed
  expect(late).not.toHaveBeenCalled()
  expect(await swallowed).toBe('cut')
  await expect.poll(control.sockets).toEqual([])
})

// Starting two programs takes long on a busy machine.
test('the command raises an alarm, which a web page may not', { timeout: 60_000 }, async () => {
  const { settings, control, url } = await simulator()
  const frames = await listenTo(settings.cloudSocketUrl, control.signIn().token)
  // The origin marks this request as one from a web page. It must raise nothing, which the list of
  // exactly one alarm at the end confirms.
  await fetch(`${url}/control/alarm`, { method: 'PUT', headers: { origin: 'https://example.org' } })

  // Runs the command as a process of its own, pointed at this simulator by SIMULATOR_URL. When it
  // exits with an error, the rejection's message includes what it wrote to stderr, and the checks
  // below read that.
  const sim = (...words: string[]) =>
    promisify(execFile)(process.execPath, ['--import', 'tsx', 'simulator/command.ts', ...words], {
      env: { ...process.env, SIMULATOR_URL: url },
    })
  await expect(sim('alarm', '没有的')).rejects.toThrow('There is no device')
  control.report('厨房水浸', '告警推送', '关')
  await expect(sim('alarm')).rejects.toThrow('"告警推送" is off')
  await sim('alarm', '厨房烟感')
  await expect
    .poll(() => frames.filter(({ action }) => action === 'push_alarmInfo'))
    .toMatchObject([
      { payload: { alarm_info: { equipment_name: '厨房烟感', room_name: '厨房', value: '1' } } },
    ])
})

test('the app can read the join code, and it admits a newcomer', async () => {
  const { settings, control } = await simulator()
  // The decrypted code names both the path to post to and the home to join, so the newcomer needs
  // nothing else.
  const { page, data } = JSON.parse(aesCodec.aes_decrypt(control.joinCode()))
  const reply = await client(settings.cloudUrl, control.signIn('newcomer').token).post(page, {
    home_id: data.home,
  })
  expect(reply.content).toMatchObject({ home: control.home().home, home_role: 1 })
})

test("the weather service takes the app's token and no other", async () => {
  const { settings } = await simulator()
  const time = 1_700_000_000_000
  // The time travels twice, in the open and inside the encrypted token together with the key. A
  // city without weather is no error: its `data` is an empty list instead of an object.
  const ask = (city: string, key = settings.weatherKey) =>
    client(settings.weatherUrl).post('?s=/serverapi/weathernew/getWethernow', {
      city,
      district: '',
      time,
      token: aesCodec.aes_encrypt(`t=${time}&k=${key}`),
    })
  expect(await ask('北京')).toMatchObject({ data: { now: { weather: '晴' } } })
  expect(await ask('三沙')).toEqual({ data: [] })
  expect(await ask('北京', 'another')).toMatchObject({ code: 400 })
})

test('the version file leads to a whole package', async () => {
  const { settings } = await simulator()
  const { url } = await (await fetch(settings.updateUrl)).json()
  const download = await fetch(url)
  expect(download.status).toBe(200)
  // A missing header would read as 0 and so fail for any package with content.
  expect((await download.arrayBuffer()).byteLength).toBe(Number(download.headers.get('content-length')))
})
