/*
 * Plays through the ways of bringing a gateway onto the Wi-Fi: handover over Bluetooth, reading
 * the current network, and the smart-config broadcast. startPhone starts the core with a mocked
 * radio that records each call and answers from a table, while tell sends radio events. The tests
 * move the time on with pass and answer server requests by hand, so they can place a late reply or
 * a departure between any two steps.
 */
import { describe, expect, test, vi } from 'vitest'
import { pass, SIGNED_IN, startCore } from '../core/startCore'

const [FIRST, SECOND] = [{ deviceId: 'one' }, { deviceId: 'two' }]
const FAILED = '配网失败，请检查后重试!'

/** The core with radios whose answers the test gives; a screen is an effect scope. */
async function startPhone(platform: 'ios' | 'android' = 'ios', stored: object = {}) {
  const calls: [string, Record<string, unknown>][] = []
  // Keyed by the listener, so that unsubscribing needs nothing but the function itself.
  const listeners = new Map<(result: unknown) => void, string>()
  // The copy keeps the round steady when a listener subscribes or unsubscribes while it is being
  // called.
  const tell = (event: string, result: unknown) =>
    [...listeners].forEach(([listener, name]) => name === event && listener(result))
  // A gateway's answer arrives as bytes in a valueChange event, not as the result of a call.
  const reply = (deviceId: unknown, text: string) =>
    tell('valueChange', { deviceId, value: [...Buffer.from(text)] })
  // These answers let everything succeed. They are looked up at each call, so a test can replace
  // one even after mounting, and a call without an entry resolves to undefined.
  const answers: Record<string, (fields: Record<string, unknown>) => unknown> = {
    getNetworkType: () => 'wifi',
    checkLocationPermission: () => 0,
    readWifi: () => ({ code: 1, ssid: 'Home', bssid: 'b' }),
    startSmartConfig: () => ({ code: 1 }),
    getServices: () => ({ services: ['a', 'b', 'c'].map((uuid) => ({ uuid, isPrimary: uuid !== 'c' })) }),
    getCharacteristics: () => ({ characteristics: [{ uuid: 'x' }, { uuid: 'y' }] }),
    read: ({ deviceId }) => reply(deviceId, deviceId === 'one' ? '{"mac":"M1","key":"secret"}' : '{}'),
  }
  // doMock isn't hoisted and affects only later imports, so it has to come before the core and the
  // composables are imported below.
  vi.doMock('@/platform/radio', () => ({
    hasRadio: true,
    async callRadio(name: string, fields = {}) {
      calls.push([name, fields])
      return answers[name]?.(fields)
    },
    onRadioEvent(name: string, listener: (result: unknown) => void) {
      listeners.set(listener, name)
      return () => listeners.delete(listener)
    },
  }))
  const core = await startCore({ ...SIGNED_IN, ...stored })
  ;(await import('@/platform/system')).system.platform = platform
  const { createApp, effectScope } = await import('vue')
  const screen = effectScope()
  return {
    ...core,
    ...(await import('@/platform/feedback/state')),
    ...(await import('@/composables/onboarding/useBluetoothHandover')),
    ...(await import('@/composables/onboarding/useCurrentWifi')),
    ...(await import('@/composables/onboarding/useSmartConfig')),
    answers,
    tell,
    reply,
    called: (name: string) => calls.filter(([each]) => each === name).map(([, fields]) => fields),
    leave: () => screen.stop(),
    async mount<Result>(use: () => Result) {
      // runWithContext lets a composable inject what the app provides, and the scope collects its
      // effects and cleanup for leave to stop.
      const composable = createApp({}).runWithContext(() => screen.run(use)) as Result
      await pass()
      return composable
    },
  }
}

describe('over Bluetooth', () => {
  async function open(platform?: 'android', options = {}) {
    const phone = await startPhone(platform)
    const composable = await phone.mount(() =>
      phone.useBluetoothHandover({ scanTime: 25_000, giveUpAfter: 30_000, ...options }),
    )
    return { ...phone, ...composable }
  }

  test('gateways are listed once, and a refresh waits for the end of the scan', async () => {
    // Opening the screen already starts the first scan.
    const phone = await open()
    const found = { ...FIRST, name: 'x', localName: 'velmora1', RSSI: -80 }
    for (const devices of [
      [],
      [
        { ...SECOND, name: 'VELMORA' },
        { ...SECOND, name: 'velmora' },
      ],
      [found],
      [{ ...found, RSSI: -1 }],
    ])
      phone.tell('deviceFound', { devices })
    await phone.refresh()
    // The refresh during the scan changed nothing. The pair of devices isn't listed, and the
    // second sighting of the same gateway, with another RSSI, doesn't replace the first.
    expect(phone.gateways.value).toEqual([found])
    await pass(25_000)
    await phone.refresh()
    expect(phone.gateways.value).toEqual([])
    expect(phone.called('startDiscovery')).toHaveLength(2)
  })

  // The counts fit polls that begin after 12 s and repeat every 2 s: 12, 14, 16 and 18 s make four
  // within 20 s, and the ninth falls at 28 s.
  test.for([
    [30_000, 9],
    [20_000, 4],
  ] as const)(
    'giving up after %i ms takes %i polls; a late success is said once',
    async ([giveUpAfter, polls]) => {
      const phone = await open(undefined, { giveUpAfter })
      // choose isn't awaited, because it can only go on while pass moves the time.
      void phone.choose(FIRST)
      await pass(3300 + giveUpAfter)
      // Services a and b are primary, and the write goes to the last of them, on its first
      // characteristic.
      expect(phone.called('write')).toMatchObject([{ serviceId: 'b', characteristicId: 'x' }])
      expect(phone.fakes.requests.map(({ data }) => data)).toEqual(Array(polls).fill({ ref_num: 'M1' }))
      expect([phone.toastText(), phone.maskTexts()]).toEqual([FAILED, []])
      await phone.request(0).reply({ code: 200 })
      expect(phone.toastText()).toBe('配网成功!')
      // The first message has to be gone by now, or a repeated one couldn't be told from it.
      await pass(5000)
      await phone.request(1).reply({ code: 200 })
      expect(phone.toastText()).toBeUndefined()
      // The gateway's reply carries a key beside its number, and that must not reach the log.
      expect(JSON.stringify(phone.fakes.logged)).not.toContain('secret')
    },
  )

  test('a second gateway inherits neither the number, the timers nor the success of the first', async () => {
    const phone = await open()
    void phone.choose(FIRST)
    await pass(3300 + 14_000)
    await phone.request(0).fail()
    expect([phone.toastText(), phone.maskTexts()]).toEqual(['请求超时！', []])
    void phone.choose(SECOND)
    await pass(3300 + 14_000)
    // This answers a poll for the first gateway, which must not count as success for the second,
    // whose mask has to stay.
    await phone.request(1).reply({ code: 200 })
    // The first two requests belong to the first gateway. The second one's reply has no number, so
    // its polls name the home instead of M1.
    expect(phone.fakes.requests.slice(2).map(({ data }) => data)).toEqual([{ home: 'H1' }, { home: 'H1' }])
    expect([phone.toastText(), phone.maskTexts()]).toEqual([undefined, ['蓝牙连接成功,正在等待网关注册...']])
  })

  // A failed connection has a message of its own; the later steps show the errMsg that the radio
  // gave.
  test.for([
    ['connect', '蓝牙连接失败!'],
    ['getServices', 'broken'],
    ['getCharacteristics', 'broken'],
    ['write', 'broken'],
  ] as const)('a failed %s ends the attempt with one word', async ([call, word]) => {
    const phone = await open()
    phone.answers[call] = () => Promise.reject({ errMsg: 'broken' })
    void phone.choose(FIRST)
    // The write and the reading of characteristics come later in the sequence, so they need more
    // time to fail.
    await pass(call === 'connect' || call === 'getServices' ? 1000 : 3000)
    expect([phone.toastText(), phone.maskTexts(), phone.called('disconnect')]).toEqual([word, [], [FIRST]])
    await pass(3000)
    // A timer left over could still report a second failure.
    expect(vi.getTimerCount()).toBe(0)
  })

  test('an unreadable reply runs into the guard', async () => {
    const phone = await open()
    // The NUL after the braces makes the text invalid JSON, so no number arrives and only the time
    // limit ends the wait.
    phone.answers.read = () => phone.reply('one', '{}\0')
    void phone.choose(FIRST)
    await pass(30_000)
    expect([phone.toastText(), phone.maskTexts()]).toEqual(['蓝牙连接失败!', []])
  })

  test.for([
    ['{"mac":"M9"}', { ref_num: 'M9' }],
    ['{}', { home: 'H1' }],
  ] as const)('Android, notified of %s, polls for %j', async ([reply, fields]) => {
    const phone = await open('android')
    // read would answer with M1, so polling for M9 shows that the notified reply is the one used.
    phone.answers.enableNotifications = () => phone.reply('one', reply)
    void phone.choose(FIRST)
    await pass(6000 + 12_000)
    expect(phone.fakes.requests.map(({ data }) => data)).toEqual([fields])
  })

  // The times fall into different steps; by 20 s the first poll is already out.
  test.for([0, 2000, 4000, 20_000])('leaving after %i ms leaves nothing behind', async (time) => {
    const phone = await open('android')
    void phone.choose(FIRST)
    await pass(time)
    phone.leave()
    await pass()
    // Earlier departures have sent no request, hence the question mark; after 20 s the late
    // success must stay unsaid.
    await phone.fakes.requests[0]?.reply({ code: 200 })
    expect([phone.toastText(), phone.maskTexts(), phone.called('disconnect'), vi.getTimerCount()]).toEqual([
      undefined,
      [],
      [FIRST],
      0,
    ])
  })
})

describe('the current Wi-Fi', () => {
  // Each row spoils one answer. Mobile data ends the reading silently, while a refused permission
  // or an unreadable network opens a dialog.
  test.for([
    ['getNetworkType', '4g', undefined],
    ['checkLocationPermission', -1, '需要您授权定位权限'],
    ['checkLocationPermission', -2, '需要您开启定位权限'],
    ['readWifi', { code: 0 }, '未检测到wifi'],
  ] as const)('is not filled in when %s gives %j', async ([call, answer, said]) => {
    const phone = await startPhone('android')
    phone.answers[call] = () => answer
    const { form } = await phone.mount(phone.useCurrentWifi)
    expect(form.wifiName).toBe('')
    expect(phone.dialogs.value).toMatchObject(
      said ? [{ options: { content: expect.stringContaining(said) } }] : [],
    )
  })

  // The stored password is filled in only if its network's name matches exactly, including case.
  // It leaves the storage either way, and the name stays.
  test.for([
    ['Home', 'old'],
    ['home', ''],
  ] as const)('a password stored beside %s leaves the storage', async ([name, filled]) => {
    const phone = await startPhone('ios', { WiFiInfo: { name, password: 'old' } })
    const { form } = await phone.mount(() => phone.useCurrentWifi({ fillsPassword: true }))
    await vi.waitFor(() => expect(form).toMatchObject({ wifiName: 'Home', wifiPassword: filled }))
    expect(phone.storage.get('WiFiInfo')).toEqual({ name })
  })
})

test('smart-config broadcasts the network that was read, and fails at the eighth refusal', async () => {
  const phone = await startPhone()
  const { form, configWifi, isBroadcasting } = await phone.mount(phone.useSmartConfig)
  // The broadcast below uses the name and bssid read from the phone, so of these two only the
  // password matters.
  Object.assign(form, { wifiName: 'typed', wifiPassword: 'pw' })
  void configWifi()
  await phone.request().reply({ code: 200 })
  expect(isBroadcasting.value).toBe(true)
  expect(phone.called('startSmartConfig')).toMatchObject([
    { ssid: 'Home', bssid: 'b', password: 'pw', customData: '{"userHome":"H1"}' },
  ])
  await pass(16_010)
  // A poll that fails outright isn't counted: it still takes eight refusals after it to end the
  // attempt.
  await phone.request().fail()
  for (let poll = 0; poll < 8; poll++) {
    // Checked before each reply, so the mask must still stand when only seven refusals have come
    // in.
    expect(phone.maskTexts()).toEqual(['网关联网中,请稍后...'])
    await pass(6000)
    await phone.request().reply({ code: 500 })
  }
  expect([phone.toastText(), phone.maskTexts(), isBroadcasting.value]).toEqual(['配网绑定失败', [], false])
  phone.leave()
  // One cancel in all, although the attempt had failed before the screen was left.
  expect(phone.called('cancelSmartConfig')).toHaveLength(1)
})
