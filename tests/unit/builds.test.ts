import { existsSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { cachedBuild, earlierBuilds, keepWhileServed } from '../../scripts/builds'

function newCache() {
  const cacheFolder = mkdtempSync(join(tmpdir(), 'builds-'))
  onTestFinished(() => rmSync(cacheFolder, { recursive: true }))
  const make = vi.fn(async (folder: string) => {
    mkdirSync(join(folder, 'assets'), { recursive: true })
    writeFileSync(join(folder, 'index.html'), 'page')
    writeFileSync(join(folder, 'assets/start.js'), 'script')
  })
  return { cacheFolder, make, build: (state: string) => cachedBuild(cacheFolder, state, make) }
}

test('sources are built once, and the build before them is kept', async () => {
  const { make, build } = newCache()
  const first = await build('a')
  expect(await build('a')).toBe(first)
  expect(make).toHaveBeenCalledOnce()
  expect(earlierBuilds(await build('b'))).toEqual([first])
})

test('a build that is served outlives any number of later ones', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  onTestFinished(() => void vi.useRealTimers())
  const { build } = newCache()
  const served = await build('a')
  keepWhileServed(served)
  for (const state of ['b', 'c', 'd', 'e']) {
    vi.advanceTimersByTime(60_000)
    await build(state)
  }
  expect(existsSync(served)).toBe(true)
})

test('a program whose disk can no longer be written runs on', () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  onTestFinished(() => void vi.useRealTimers())
  // Exists on Linux, where nobody may change it.
  keepWhileServed('/proc/self')
  vi.advanceTimersByTime(60_000)
})

test.each<[string, (script: string) => void]>([
  ['lost', (script) => rmSync(script)],
  ['emptied', (script) => writeFileSync(script, '')],
  ['changed', (script) => writeFileSync(script, 'scrip\0')],
])('a build with a %s file is made anew', async (_, damage) => {
  const { cacheFolder, build } = newCache()
  damage(join(await build('a'), 'assets/start.js'))
  expect(readFileSync(join(await build('a'), 'assets/start.js'), 'utf8')).toBe('script')
  expect(readdirSync(cacheFolder)).toHaveLength(1)
})
