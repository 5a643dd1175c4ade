/*
 * Starts the programs under scripts as child processes, with the simulator as their cloud, and
 * checks what they print and serve. One helper starts a program and has it killed when the test
 * finishes. A second gathers its output until it says that it serves, and a third takes the
 * address from that text. The tests then sign in through a browser, fetch the address, or decode
 * the printed QR code and compare it with the rest of the output.
 */
import { spawn } from 'node:child_process'
import { X509Certificate } from 'node:crypto'
import { once } from 'node:events'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { createServer, type AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import decodeQR from 'qr/decode.js'
import { onTestFinished } from 'vitest'
import { projectRoot } from '../../scripts/builds'
import type { Simulator } from '../../simulator'
import { expect, test } from '../kit'

/** Starts a program against the test's simulator as its real cloud. */
function launch(command: string[], simulator: Simulator, variables = {}) {
  // The variables come last, so a caller can replace PORT. Only stdout is piped: errors go
  // straight to the output of the test run.
  const program = spawn(process.execPath, ['scripts/launch.mjs', ...command], {
    cwd: projectRoot,
    env: { ...process.env, PORT: '0', APP_CLOUD_URL: simulator.settings.cloudUrl, ...variables },
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  // Registered before any waiting begins, so the program is killed also when the wait fails.
  onTestFinished(() => void program.kill())
  return program
}

/** Returns what it prints until it serves. */
async function run(command: string[], simulator: Simulator, variables = {}) {
  let printed = ''
  launch(command, simulator, variables).stdout.on('data', (text) => (printed += text))
  // Text arrives in pieces, so the whole of it is searched each time. What is printed after this
  // point is not in the result.
  await expect.poll(() => printed, { timeout: 100_000 }).toContain('Ctrl+C')
  expect(printed).not.toContain('simulated')
  return printed
}

/**
 * Takes the first plain http address up to the next white space. An https one does not match.
 */
const serve = async (script: string, simulator: Simulator) =>
  /http:\S+/.exec(await run([script], simulator))?.[0] ?? ''

/** Reads the code as a camera sees it on a dark terminal: each character is two squares, and ink is light. */
function codeIn(printed: string) {
  // A match begins at the first block of a line. Spaces after it are kept, as each stands for two
  // dark squares.
  const lines = printed.match(/[█▀▄][█▀▄ ]*/g) ?? []
  // One printed line gives two rows: '▀ ' becomes [true, false] above [false, false].
  const rows = lines.flatMap((line) => ['█▀', '█▄'].map((lit) => [...line].map((mark) => lit.includes(mark))))
  const SCALE = 4
  const [width, height] = [(rows[0]?.length ?? 0) * SCALE, rows.length * SCALE]
  // Three bytes make a pixel, and 4 by 4 pixels a square. With 25 squares a row is 100 pixels
  // wide, so byte 1227 is in pixel 409: pixel row 4, column 9, hence square 2 of row 1.
  const data = Uint8Array.from({ length: width * height * 3 }, (_, at) =>
    rows[Math.floor(at / 3 / width / SCALE)]?.[Math.floor(((at / 3) % width) / SCALE)] ? 255 : 0,
  )
  return decodeQR({ width, height, data })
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
  // The tests' build has this hook, so its absence shows that the shipped one is served.
  expect(await page.evaluate(() => window.testHook)).toBeUndefined()
})

test('npm start serves the app also when nobody reads what it prints', async ({ simulator }) => {
  // Nobody reads the output here, so the port must be known beforehand: the system picks a free
  // one, which is noted and given back.
  const server = createServer().listen(0, '127.0.0.1')
  await once(server, 'listening')
  const { port } = server.address() as AddressInfo
  await once(server.close(), 'close')

  // With the reading end gone, whatever the program prints fails to be written, and it has to
  // serve all the same.
  launch(['scripts/start.ts'], simulator, { PORT: port }).stdout.destroy()
  const visit = () => fetch(`http://127.0.0.1:${port}`).catch(() => undefined)
  await expect.poll(async () => (await visit())?.status, { timeout: 100_000 }).toBe(200)
})

test('with --host it prints an address as a code too, and where the authority is found, with its fingerprint', async ({
  simulator,
}) => {
  const STATE_DIR = mkdtempSync(join(tmpdir(), 'household-'))
  onTestFinished(() => rmSync(STATE_DIR, { recursive: true }))
  // The two TLS variables are set here because the program would otherwise inherit those of the
  // tester's own environment.
  const variables = { STATE_DIR, TLS_CERT: '', TLS_KEY: '' }
  const printed = await run(['scripts/start.ts', '--host', '127.0.0.1'], simulator, variables)

  const code = codeIn(printed)
  // Exactly these two addresses, in this order: the one in the code, then the authority's file at
  // the same origin.
  expect(printed.match(/https?:\S+/g)).toEqual([code, `${new URL(code).origin}/authority.crt`])
  expect(code).toMatch(/^https:\/\/127\.0\.0\.1:\d+\/\?pair=[\w-]{32}$/)
  expect(printed).toContain(
    new X509Certificate(readFileSync(join(STATE_DIR, 'authority.crt'))).fingerprint256,
  )
})

test("npm run dev serves the sources, with the bridge's lines beside the hot reload's", async ({
  browser,
  simulator,
}) => {
  const page = await browser.newPage({ viewport })
  const messages: string[] = []
  // Listening starts before the page is opened, or the first lines would be missed.
  page.on('console', (message) => messages.push(message.text()))
  page.setDefaultTimeout(90_000)
  await signIn(page, await serve('scripts/dev.ts', simulator), simulator)
  expect(messages).toContain('[vite] connected.')
})
