/*
 * Signs in, sets up a gateway's wifi and opens a door lock, typing a secret at each step, then
 * searches what the app let out. `shown` gathers console texts, addresses and history states;
 * `stored` gathers both web storages and the cookies. The page is noted after each step, once the
 * request has come and the app has settled, and the search follows at the end.
 */
import { accounts } from '../../../simulator/accounts'
import { OPENING_PASSWORD } from '../../../simulator/core/doorLock'
import { HOME_WIFI } from '../../../simulator/services/unpackedGateway'
import { expect, test } from '../../kit'
import { secretsIn } from './faults'

// The walks look for secrets at every place, but type none.
test.for(['phone', 'pad'] as const)(
  '%s: what is typed in secret is shown nowhere',
  async (size, { start, control }) => {
    control.world.pace = 0
    const app = await start({ size, signedOut: true })
    const shown: string[] = []
    const stored: string[] = []
    app.page.on('console', (message) => shown.push(message.text()))

    async function noteAfter(operation: Parameters<typeof control.waitForRequest>[0], count = 1) {
      await control.waitForRequest(operation, count)
      await app.settle()
      shown.push(await app.page.evaluate(() => location.href + JSON.stringify(history.state)))
      stored.push(
        await app.page.evaluate(() => JSON.stringify([localStorage, sessionStorage, document.cookie])),
      )
    }

    await app.field('请输入手机号').fill(accounts.admin.phone)
    await app.field('请输入登录密码').fill(accounts.admin.password)
    await app.field('请输入登录密码').press('Enter')
    await noteAfter('getDeviceList')

    await app.tapEach('我的', size === 'phone' ? '蓝牙配置' : '蓝牙配网')
    await app.field('请输入wifi密码').fill(HOME_WIFI.password)
    await app.tap('velmora_gw_00C3')
    await expect.poll(() => app.wind(1000).then(app.toasts)).toContain('配网成功!')
    await noteAfter('isOnlineGateway')

    await app.openDevice('入户门锁')
    await app.tapEach('设备设置', /^动态密钥/)
    await app.expectToast('请求成功!')
    await app.tap(size === 'phone' ? '返回' : '设备控制')
    await app.role('slider', '滑动开门').press('End')
    await app.css('input[type=password]').last().fill(OPENING_PASSWORD)
    // Forgets earlier requests, so that the wait below is for the one this tap sends.
    control.clearRequests()
    await app.tap('确定')
    await noteAfter('controlDevice')

    expect(control.value('入户门锁', '动态密钥')).toMatch(/^(?!0{32})/)
    // Proves that console texts were gathered at all; an empty list would pass the search below.
    expect(shown.join()).toContain('[登录]')
    expect(secretsIn(shown.join('\n'), control)).toEqual([])
    // Tokens may stay in storage, though not in the console, the address or the history.
    expect(secretsIn(stored.join('\n'), control, { withTokens: false })).toEqual([])
  },
)
