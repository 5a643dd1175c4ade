/*
 * Checks the wire format between app and simulator: what a login returns, how faulty requests are
 * refused, and which frame reports a changed value. The same small lamp is added to a home where
 * exact ranges matter. Each command is followed through its reply, the stored value and the frames
 * on the sockets.
 */
import { expect, test } from 'vitest'
import { device, functionNamed, level, power, setting } from '../../../simulator/kit'
import { client, commandFor, listenTo, simulator } from './client'

/**
 * The last three numbers of `level` are the lowest, the highest and the starting value, so 亮度 runs
 * from 1 to 100 and starts at 50. Each call makes a new lamp.
 */
const testLamp = () =>
  device('试验灯', '客厅', 28, [power(), level('亮度', 1, 100, 50), setting(level('渐变', 0, 9, 0))])

test('a login gives a token that opens the home, and no other does', async () => {
  const { settings, accounts } = await simulator()
  const { phone, password } = accounts.admin
  const stranger = client(settings.cloudUrl)
  // Two refusals to keep apart: 500 for a wrong password, -1 for a request without a valid token.
  expect(await stranger.send('login', { phone, password: 'wrong', cid: '' })).toMatchObject({ code: 500 })
  expect(await stranger.send('getDeviceList', {})).toMatchObject({ code: -1 })

  const { token, ...context } = await stranger.ask('login', { phone, password, cid: '' })
  expect(context).toMatchObject({ home_role: 3, role: 1, gw_type: 2 })
  const { list } = await client(settings.cloudUrl, token).ask('getDeviceList', {})
  expect(list[0]).not.toHaveProperty('traits')

  // Changes the first character alone. If tokens did not start with 1, nothing would be replaced
  // and the request below would succeed, failing the test.
  const forged = token.replace(/^1/, '2')
  expect(await client(settings.cloudUrl, forged).send('getDeviceList', {})).toMatchObject({ code: -1 })
  await expect(listenTo(settings.cloudSocketUrl, forged)).rejects.toThrow('401')
})

test('a faulty request is refused by name and changes nothing', async () => {
  const { settings, control } = await simulator()
  const admin = client(settings.cloudUrl, control.signIn().token)
  // The cases below each spoil one field of this valid command, so a refusal can be traced to that
  // field. An undefined `num` vanishes in `JSON.stringify` and arrives as a missing field.
  const good = commandFor(control.addDevice(testLamp()), '亮度', '25')
  const cases: [fields: unknown, named: string][] = [
    [{ ...good, value: 25 }, 'value'],
    [{ ...good, num: undefined }, '缺少字段 num'],
    [{ ...good, colour: 'red' }, '多余的字段 colour'],
    [{ ...good, ref_num: 'other' }, 'ref_num'],
    [{ ...good, gateway_id: 1 }, 'gateway_id'],
    [{ ...good, is_set: 2 }, 'is_set'],
    [{ ...good, value: '101' }, '101'],
    [{ ...good, value: 'NaN' }, 'NaN'],
    [{ ...good, value: '' }, '亮度'],
    [[], 'JSON'],
  ]
  for (const [fields, named] of cases) {
    expect(await admin.post('/equipment/controlDirect', fields)).toEqual({
      code: 400,
      msg: expect.stringContaining(named),
    })
  }
  expect(await admin.post('/equipment/nothing', {})).toMatchObject({ code: 404 })
  expect(control.value('试验灯', '亮度')).toBe('50')
  // The ten cases and the unknown path above are all recorded, eleven faults in total.
  expect(control.faults()).toHaveLength(cases.length + 1)
})

// Three ways to report a value: a plain function of the wifi home, one wrapped in `setting`, and
// the knx home, whose frame carries `state_num` instead of `num`.
test.each([
  ['wifi', '亮度', 'push_equipment', 'num'],
  ['wifi', '渐变', 'push_value', 'num'],
  ['knx', '亮度', 'push_knx_value', 'state_num'],
] as const)(
  'in the %s home %s stays set and comes back as %s, to that home alone',
  async (kind, name, action, key) => {
    const { settings, control } = await simulator()
    const lamp = control.addDevice(testLamp(), kind)
    const { token } = control.signIn('admin', kind)
    const frames = await listenTo(settings.cloudSocketUrl, token)
    const elsewhere = await listenTo(
      settings.cloudSocketUrl,
      control.signIn('admin', kind === 'knx' ? 'wifi' : 'knx').token,
    )

    const admin = client(settings.cloudUrl, token)
    await admin.ask('controlDevice', commandFor(lamp, name, '7'))
    const topic = { number: lamp.ref_num, num: functionNamed(lamp, name)[key] }
    await expect
      .poll(() => frames)
      .toMatchObject([{ action: 'login' }, { action, topic, payload: { value: '7' } }])
    const detail = await admin.ask('getDeviceDetail', { equipment_id: lamp.equipment_id })
    expect(functionNamed(detail, name).value).toBe('7')

    // This frame reaches the other home too and serves as a marker: a value sent there by mistake
    // would have arrived before it.
    control.pushFrame({ action: 'gwip' })
    await expect.poll(() => elsewhere.map((frame) => frame.action)).toEqual(['login', 'gwip'])
  },
)
