import { mkdirSync, mkdtempSync, readdirSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { keep } from '../../../bridge/household/keptFiles'

test('a file that could not be kept leaves no draft, which would hold the same secrets', () => {
  const folder = mkdtempSync(join(tmpdir(), 'kept-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const file = join(folder, 'secret')
  mkdirSync(file)
  expect(() => keep(file, 'text')).toThrow(`${file} can't be written`)
  expect(readdirSync(folder)).toEqual(['secret'])
})
