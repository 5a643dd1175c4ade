import { spawn } from 'node:child_process'
import { onTestFinished } from 'vitest'
import { projectRoot } from '../../scripts/builds'
import { expect, test } from '../kit'

test('npm start serves the shipped build against the cloud of the settings', async ({
  browser,
  simulator,
}) => {
  const program = spawn(process.execPath, ['scripts/launch.mjs', 'scripts/start.ts'], {
    cwd: projectRoot,
    env: { ...process.env, PORT: '0', APP_CLOUD_URL: simulator.settings.cloudUrl },
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  onTestFinished(() => void program.kill())
  let printed = ''
  program.stdout.on('data', (text) => (printed += text))
  await expect.poll(() => printed, { timeout: 100_000 }).toContain('Ctrl+C')
  expect(printed).not.toContain('simulated')

  const page = await browser.newPage({ viewport: { width: 390, height: 844 } })
  onTestFinished(() => page.close())
  await page.goto(/http:\S+/.exec(printed)?.[0] ?? '')
  await page.getByPlaceholder('请输入手机号').fill(simulator.accounts.admin.phone)
  await page.getByPlaceholder('请输入登录密码').fill(simulator.accounts.admin.password)
  await page.getByRole('button', { name: '登录', exact: true }).click()
  await expect(page.locator('[data-front]')).toHaveAttribute('data-route', '/pages/index/index')
  await simulator.control.waitForSocket()
  expect(await page.evaluate(() => window.testHook)).toBeUndefined()
})
