/*
 * Checks the simulated homes and what accounts may do with them: the contents of the named states,
 * rooms granted to members, registration, copies of homes, scenes and groups. Requests go through
 * clients that each carry one account's token, while `control` looks at the state directly, past
 * any rights. Several tests depend on order, since a token, a role or the current home changes on
 * the way.
 */
import { expect, test } from 'vitest'
import { VERIFICATION_CODE } from '../../../simulator'
import { checkValue, roomNamed } from '../../../simulator/kit'
import { client, commandFor, simulator } from './client'

test('the usual state has every category, unique names and values within their ranges', async () => {
  const { control } = await simulator()
  const devices = control.world.state.homes.flatMap((home) => home.devices)
  // Ids 1 to 67 and 75, without 38 and 46, make 66 categories. Those that no device has are listed
  // by id when the check fails.
  const catalogue = [...Array.from({ length: 67 }, (_, at) => at + 1), 75].filter(
    (id) => id !== 38 && id !== 46,
  )
  expect(catalogue.filter((id) => !devices.some(({ category_id }) => category_id === id))).toEqual([])

  const names = devices.map(({ equipment_name }) => equipment_name)
  // `indexOf` gives a name's first place, so only repeats pass the filter and a failure shows
  // them.
  expect(names.filter((name, at) => names.indexOf(name) !== at)).toEqual([])
  for (const { equipment_name, equipment_act } of devices) {
    // A function is addressed by `num` and `is_set` together, so only the pair has to be unique
    // within a device.
    const addresses = equipment_act.map(({ num, is_set }) => `${num}/${is_set}`)
    expect(new Set(addresses).size, equipment_name).toBe(addresses.length)
  }
  for (const { execute } of control.home().scenes) {
    for (const { value, ...item } of execute) {
      // Infrared codes and "~" are no values of a range.
      if (item.func_type !== 7 && value !== '~') checkValue(item, value)
    }
  }
})

test('a named state replaces the whole state, and a token outlives that', async () => {
  const { settings, control } = await simulator()
  const admin = client(settings.cloudUrl, control.signIn().token)
  control.report('玄关灯', '开关', '开')

  control.setState('large')
  // The token was issued before the state was replaced and must still open the home.
  const lists = await Promise.all(
    (['getDeviceList', 'getRoomList', 'getFloorList'] as const).map((name) => admin.ask(name, {})),
  )
  expect(lists.map(({ list }) => list.length)).toEqual([1000, 40, 3])

  // Without a name the usual state comes back afresh, so the lamp switched on above is off again.
  control.setState()
  expect(control.value('玄关灯', '开关')).toBe('0')
  expect(() => control.setState('nothing')).toThrow('usual')
})

test('a member has the rooms that were granted, and only those', async () => {
  const { settings, control, accounts } = await simulator()
  const admin = client(settings.cloudUrl, control.signIn().token)
  const member = client(settings.cloudUrl, control.signIn('member').token)
  const { user_id } = accounts.member
  // Built from what `control` sees, because the member cannot look the device up yet.
  const switchOn = commandFor(control.device('玄关灯'), '开关', '1')
  const rights = { user_id, room_id: [roomNamed(control.home(), '玄关').room_id] }

  // To the member, a device in a room that was not granted does not exist, and a member cannot
  // grant the room either.
  expect(await member.send('controlDevice', switchOn)).toMatchObject({ msg: '设备不存在' })
  expect(await member.send('updateSubAccountRoomOwner', rights)).toMatchObject({ msg: '您没有此权限' })

  await admin.ask('updateSubAccountRoomOwner', rights)
  // The member's token is still the one from before the grant, so rights are not fixed at sign-in.
  await member.ask('controlDevice', switchOn)
  // The member claims role 3, the owner's, and still gets the granted room only.
  expect((await member.ask('getRoomList', { user_id, home_role: 3 })).list).toMatchObject([
    { room_name: '玄关' },
  ])

  // Ownership moves: the member now has role 3 and the former owner drops to 1.
  await admin.ask('moveHomer', { user_id })
  expect(await admin.ask('getDefaultHome', {})).toMatchObject({ home_role: 1 })
  expect(await member.ask('getDefaultHome', {})).toMatchObject({ home_role: 3 })
})

test('a new account registers, makes homes, loses them, and its token ends with its password', async () => {
  const { settings } = await simulator()
  const stranger = client(settings.cloudUrl)
  const phone = '13900000000'
  const registration = { phone, user_name: phone, code: VERIFICATION_CODE, password: 'first' }
  // The code is the right one but was not requested yet, so it is refused. The same registration
  // succeeds after `getVerCode`.
  expect(await stranger.send('register', registration)).toMatchObject({ msg: '验证码错误' })
  await stranger.ask('getVerCode', { phone })
  await stranger.ask('register', registration)
  const login = await stranger.ask('login', { phone, password: 'first', cid: '' })
  expect(login.home).toBe('')

  const first = await client(settings.cloudUrl, login.token).ask('creatHome', {
    home_name: '甲',
    project_id: 0,
  })
  // Making a home returns a new token, and the calls from here on use that one.
  const owner = client(settings.cloudUrl, first.token)
  const second = await owner.ask('creatHome', { home_name: '乙', project_id: 0 })
  // A second home does not become the current one by being made.
  expect(await owner.ask('getDefaultHome', {})).toMatchObject({ home: first.home })

  const { list } = await owner.ask('homeListPage', { search: '', page: 1 })
  const left = []
  // Deleted one after the other, because each reply names the home that is current afterwards: 乙
  // once 甲 is gone, then none.
  for (const { home_id } of list) left.push((await owner.ask('deleteHome', { home_id })).home)
  expect(left).toEqual([second.home, ''])

  await stranger.ask('getResetCode', { phone })
  await stranger.ask('resetPassword', { phone, code: VERIFICATION_CODE, password: 'second' })
  // The password was reset without this token, and yet the token is refused from then on.
  expect(await owner.send('getDefaultHome', {})).toMatchObject({ code: -1 })
})

test('homes come twenty a page, and a copy has placeholders of its own', async () => {
  const { settings, control } = await simulator({ state: 'manyHomes' })
  const engineer = client(settings.cloudUrl, control.signIn('engineer').token)
  const lastPage = await engineer.ask('homeListPage', { search: '', page: 3 })
  // `count` covers the whole search, not the page: 45 homes fill two pages of 20 and leave 5 for
  // the third.
  expect([lastPage.count, lastPage.list.length]).toEqual([45, 5])

  const admin = client(settings.cloudUrl, control.signIn().token)
  await admin.ask('homeCopy', { home_id: control.home().home_id })
  const [copy] = (await admin.ask('homeListPage', { search: '副本', page: 1 })).list
  // The token from `changeHome` belongs to the copy, so the device list below is the copy's and
  // not the original's.
  const { token, role } = await admin.ask('changeHome', { home_id: copy?.home_id ?? 0 })
  const { list } = await client(settings.cloudUrl, token).ask('getDeviceList', {})
  expect(role).toBe(3)
  // The set reduces the list to its distinct values: all devices of the copy share one
  // placeholder, while the original keeps its own number.
  expect(new Set(list.map(({ ref_num }) => ref_num))).toEqual(new Set(['']))
  expect(control.device('玄关灯').ref_num).not.toBe('')
})

test('a favourite scene moves its devices, the delayed one last', async () => {
  // A pace above 0 keeps the scene's delay long enough to be seen between the reply and the last
  // action.
  const { settings, control } = await simulator({ pace: 1 })
  const admin = client(settings.cloudUrl, control.signIn().token)
  const { list } = await admin.ask('getUsedSceneData', {})
  async function run(name: string) {
    const { info_id, gateway_id, ref_num } = list.find((scene) => scene.groups_func_name === name)!
    await admin.ask('controlScene', { groups_func_id: info_id, gateway_id, ref_num })
  }
  await run('回家')
  expect(control.value('玄关灯', '开关')).toBe('1')
  // Waiting for the curtain lets the first scene finish, so it cannot mix with the next one.
  await expect.poll(() => control.value('客厅窗帘', '位置'), { timeout: 10_000 }).toBe('0')
  await run('离家')
  // Read straight after the reply: one lamp is off already, while the delayed one is still on.
  expect([control.value('客厅吊灯', '开关'), control.value('玄关灯', '开关')]).toEqual(['0', '1'])
  await expect.poll(() => control.value('玄关灯', '开关'), { timeout: 10_000 }).toBe('0')
})

test('a group hands a command to its members, and a device out of reach refuses it', async () => {
  const { settings, control } = await simulator()
  const admin = client(settings.cloudUrl, control.signIn().token)
  control.setOnline('次卧灯', false)
  // `ask` demands code 200, so the group succeeds although one member is out of reach. That member
  // stays off, and a command sent to it directly is refused.
  await admin.ask('controlDevice', commandFor(control.device('二楼夜灯组'), '开关', '1'))
  expect([control.value('主卧吸顶灯', '开关'), control.value('次卧灯', '开关')]).toEqual(['1', '0'])
  expect(await admin.send('controlDevice', commandFor(control.device('次卧灯'), '开关', '1'))).toMatchObject({
    code: 500,
  })
})
