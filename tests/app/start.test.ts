import { spawn } from 'node:child_process'
import type { Page } from 'playwright-core'
import { onTestFinished } from 'vitest'
import { projectRoot } from '../../scripts/builds'
import type { Simulator } from '../../simulator'
import { expect, test } from '../kit'

/** Runs a program against the test's simulator as its real cloud, and gives the address that it prints. */
async function serve(script: string, simulator: Simulator) {
  const program = spawn(process.execPath, ['scripts/launch.mjs', script], {
    cwd: projectRoot,
    env: { ...process.env, PORT: '0', APP_CLOUD_URL: simulator.settings.cloudUrl },
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  onTestFinished(() => void program.kill())
  let printed = ''
  program.stdout.on('data', (text) => (printed += text))
  await expect.poll(() => printed, { timeout: 100_000 }).toContain('Ctrl+C')
  expect(printed).not.toContain('simulated')
  return /http:\S+/.exec(printed)?.[0] ?? ''
}

async function signIn(page: Page, url: string, simulator: Simulator) {
  onTestFinished(() => page.close())
  await page.goto(url)
  await page.getByPlaceholder('请输入手机号').fill(simulator.accounts.admin.phone)
  await page.getByPlaceholder('请输入登录密码').fill(simulator.accounts.admin.password)
  await page.getByRole('button', { name: '登录', exact: true }).click()
  await expect(page.locator('[data-front]')).toHaveAttribute('data-route', '/pages/index/index')
  await simulator.control.waitForSocket()
}

const viewport = { width: 390, height: 844 }

test('npm start serves the shipped build against the cloud of the settings', async ({
  browser,
  simulator,
}) => {
  const page = await browser.newPage({ viewport })
  await signIn(page, await serve('scripts/start.ts', simulator), simulator)
  expect(await page.evaluate(() => window.testHook)).toBeUndefined()
})

test("npm run dev serves the sources, with the bridge's lines beside the hot reload's", async ({
  browser,
  simulator,
}) => {
  const page = await browser.newPage({ viewport })
  const messages: string[] = []
  page.on('console', (message) => messages.push(message.text()))
  page.setDefaultTimeout(90_000)
  await signIn(page, await serve('scripts/dev.ts', simulator), simulator)
  expect(messages).toContain('[vite] connected.')
})
