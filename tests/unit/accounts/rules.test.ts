/*
 * Checks the rules around accounts with tables: what forms complain about, how numbers, datagrams
 * and join codes are read, and what each role is offered. A row holds an input and its exact
 * outcome, order included. The rows on menus and offers name only the fields that differ from the
 * record user() builds, and sealed() makes the codes that readJoinCode has to open.
 */
import { createCipheriv } from 'node:crypto'
import { expect, test } from 'vitest'
import { settings } from '@/settings'
import type { LoginRecord } from '@/types/records'
import { isSafePackageAddress, newestBuild, percentOf } from '@/utils/accounts/appVersions'
import { formRules } from '@/utils/accounts/formRules'
import { readGateway } from '@/utils/accounts/gatewaySearch'
import { padRowOffers, phoneRowOffers, phoneScreenOffers } from '@/utils/accounts/homeOffers'
import { readJoinCode } from '@/utils/accounts/joinCode'
import { padMenu, phoneMenu } from '@/utils/accounts/userMenus'
import { asPhoneNumber } from '@/utils/phoneNumber'

/**
 * The changes are spread last, so they win over the defaults. A row with {} stands for an online
 * wifi user with role 1 and home_role 3.
 */
const user = (changes: Partial<LoginRecord>): LoginRecord => ({
  ...{ user: '1', online: true, role: 1, gwType: 'wifi', home_role: 3 },
  ...{ user_id: 1, logo: '', home: 'h', debugging: false, ...changes },
})

// Where several fields are wrong, the row also fixes which complaint comes first: an empty login
// is told about the name, not the password. Three characters are too few for a password and four
// are enough. The lenient reset accepts a wholly empty form, but wants a valid password once the
// other fields are filled.
test.each<[keyof typeof formRules, string, string, string, string | undefined]>([
  ['login', '', '', '', '用户名不能为空!'],
  ['login', 'x', '123', '', '密码不正确!'],
  ['login', 'x', '1234', '', undefined],
  ['registrationCode', '', '1234', '', '请输入手机号!'],
  ['registrationCode', '1', '', '', '密码不正确!'],
  ['registration', '1', '1234', '', '请输入验证码!'],
  ['resetCode', '1', '', '', '请输入密码!'],
  ['reset', '1', '123', '9', '密码不正确!'],
  ['lenientReset', '', '', '', undefined],
  ['lenientReset', '1', '', '9', '密码不正确!'],
  ['lenientReset', '1', '123', '9', '密码不正确!'],
])('%s with phone %j, password %j and code %j: %s', (rule, phone, password, code, complaint) => {
  expect(formRules[rule]({ phone, password, code })).toBe(complaint)
})

// Eleven digits after +86 lose the prefix, while the ten of +86 10 1234 5678 keep it. Text with
// letters comes back as typed, spaces included.
test.each([
  ['138 0000 0006', '13800000006'],
  ['\u202d+86 138-0000-0006\u202c', '13800000006'],
  ['１３８００００', '1380000'],
  ['+86 10 1234 5678', '+861012345678'],
  ['  ', ''],
  ['anna (flat 2)', 'anna (flat 2)'],
])('the phone number %j is %j', (typed, number) => {
  expect(asPhoneNumber(typed)).toBe(number)
})

// The datatype outweighs the gwtype, and zigbee counts as wifi. With an empty gwid, the id is the
// text from index 5 on and the type is knx.
test.each<[string, object | undefined]>([
  ['{"gwid":"A","gwtype":"knx","datatype":"zigbee"}', { id: 'A', type: 'wifi' }],
  ['{"gwid":"A","gwtype":"wifi","datatype":"knx"}', { id: 'A', type: 'knx' }],
  ['{"gwid":"A","gwtype":"wifi"}', { id: 'A', type: 'wifi' }],
  ['{"gwid":""}', { id: 'd":""}', type: 'knx' }],
  ['{"gwid":', undefined],
  ['"gwid {"', undefined],
  ['{"id":"A"}', undefined],
])('the datagram %s', (text, gateway) => {
  // The datagram is handed over as hex, with the sender's address beside it. The && leaves an
  // expected undefined as it is.
  expect(readGateway(Buffer.from(text).toString('hex'), '10.0.0.2')).toEqual(
    gateway && { ...gateway, address: '10.0.0.2' },
  )
})

/**
 * The cipher takes a key of exactly 16 bytes. The other key used below has that length too, so its
 * row fails when the code is read and not while it is made.
 */
function sealed(plain: string, key = settings.aesDecryptKey) {
  const cipher = createCipheriv('aes-128-cbc', key, Buffer.alloc(16))
  return Buffer.concat([cipher.update(plain), cipher.final()]).toString('base64')
}

const JOIN = '{"page":"/userhome/join","data":{"home":7}}'

// In the first row $& puts each run of 20 characters back, so only line breaks are added. An empty
// object has a meaning of its own, while null, like text that cannot be decrypted, is invalid and
// must not throw.
test.each<[string, string, unknown]>([
  ['broken into lines', sealed(JOIN).replace(/.{20}/g, '$&\r\n'), { page: '/userhome/join', home: 7 }],
  ['of an empty object', sealed('{}'), 'empty'],
  ['of null', sealed('null'), 'invalid'],
  ['for another operation', sealed('{"page":"/home/deleteHome","data":{"home":7}}'), 'invalid'],
  ['without a home', sealed('{"page":"/userhome/join","data":{}}'), 'invalid'],
  ['under another key', sealed(JOIN, 'another-key-0001'), 'invalid'],
  ['that is a web address', 'https://example.com/', 'invalid'],
])('a code %s', (_, scanned, meaning) => expect(readJoinCode(scanned)).toEqual(meaning))

// The phone's ids and the pad's indexes are separate numberings. For home_role 1, role 99 adds 0
// and 1 to the phone's menu on wifi, but 5 and 111 on knx. Being offline empties the phone's menu
// and leaves the pad's whole.
test.each<[Partial<LoginRecord>, number[], number[]]>([
  [{}, [0, 1, 3, 5, 100, 111, 112], [0, 1, 4, 5, 6, 7, 8, 9, 10, 11]],
  [{ home_role: 1 }, [3], [0, 1, 4, 8, 11]],
  [{ home_role: 1, role: 10 }, [3], [0, 1, 4, 8, 11]],
  [{ home_role: 1, role: 99 }, [0, 1, 3], [0, 1, 4, 8, 11]],
  [{ home_role: 1, role: 99, gwType: 'knx' }, [3, 5, 111], [0, 1, 4, 8, 11]],
  [{ online: false }, [], [0, 1, 4, 5, 6, 7, 8, 9, 10, 11]],
])('the menus of %o', (changes, phone, pad) => {
  expect(phoneMenu(user(changes)).map(({ id }) => id)).toEqual(phone)
  expect(padMenu(user(changes)).map(({ index }) => index)).toEqual(pad)
})

const labels = (offers: { label: string }[]) => offers.map(({ label }) => label).join(' ')

// The number is the role in the listed home, not the user's home_role. The first and last rows
// differ only in the latter: 3 adds copying on both devices, and renaming and handing over on the
// pad.
test.each<[Partial<LoginRecord>, number, string, string]>([
  [{}, 1, '切换家庭 复制家庭 删除家庭', '修改名称 复制家庭 移交家庭 删除家庭'],
  [
    { gwType: 'knx', role: 99 },
    3,
    '加入项目 切换家庭 编辑家庭 删除家庭',
    '修改名称 加入项目 复制家庭 移交家庭 删除家庭',
  ],
  [{ home_role: 1, role: 99 }, 3, '加入项目 切换家庭 编辑家庭 删除家庭', '修改名称 删除家庭'],
  [{ home_role: 1 }, 1, '切换家庭 删除家庭', '删除家庭'],
])('%o on a home with role %i', (changes, home_role, phone, pad) => {
  const home = { home_id: 1, home: 'x', home_name: '家', project_id: 0, home_role }
  expect(labels(phoneRowOffers(user(changes), home))).toBe(phone)
  expect(labels(padRowOffers(user(changes), home))).toBe(pad)
})

test('an unknown home role may create a home only when it has none', () => {
  expect(labels(phoneScreenOffers(user({ home_role: 0 }), true))).toBe('')
  expect(labels(phoneScreenOffers(user({ home_role: 0, home: '' }), false))).toBe('创建家庭')
})

test.each([
  ['https://example.com/a.apk', true],
  ['http://127.0.0.1:8170/a.apk', true],
  ['http://example.com/a.apk', false],
  ['http://127.0.0.1.example.com/a.apk', false],
  ['http://127.0.0.1@example.com/a.apk', false],
  ['file:///a.apk', false],
  ['', false],
])('a package from %j: %s', (address, isSafe) => expect(isSafePackageAddress(address)).toBe(isSafe))

// A version for one system says nothing about the other, and text such as '41' becomes a number. A
// share above the whole stops at 100.0, and a total of zero gives no percentage.
test('what is unknown is neither a version nor a percentage', () => {
  expect(newestBuild({ iosversion: 41 }, 'android')).toBeUndefined()
  expect(newestBuild({ iosversion: '41' }, 'ios')?.versionCode).toBe(41)
  expect([percentOf(1, 3), percentOf(9, 3), percentOf(1, 0)]).toEqual(['33.3', '100.0', undefined])
})
