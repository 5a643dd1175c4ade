/*
 * Runs command-line scripts as child processes with a wrong argument or environment variable and
 * checks that each ends with code 1 and a single line on stderr.
 */
import { execFile } from 'node:child_process'
import { promisify } from 'node:util'
import { expect, test } from 'vitest'
import { projectRoot } from '../../scripts/builds'

// Starting a program takes long on a busy machine.
test.each([
  ['scripts/start.ts --hots', {}, /^Write "npm start"/],
  ['scripts/dev.ts', { PORT: 'none' }, /^PORT must be a number/],
  ['scripts/walk.ts --help', {}, /^Unknown option '--help'\. There are --size, .*README/],
  ['scripts/shot.ts --window small', {}, /^small is not like 320x568/],
  ['simulator/command.ts alarm', { SIMULATOR_URL: 'here' }, /^SIMULATOR_URL must be like/],
])('%s %o says in one line what is wrong', { timeout: 100_000 }, async (command, variables, complaint) => {
  // Splitting at spaces is enough because no argument in the table contains one.
  const ended = promisify(execFile)(process.execPath, ['scripts/launch.mjs', ...command.split(' ')], {
    cwd: projectRoot,
    env: { ...process.env, ...variables },
  })
  // execFile rejects when the exit code is not 0, and the error carries the code and stderr. A run
  // that succeeds has to fail the test here.
  const { code, stderr } = await ended.then(
    () => expect.unreachable('It should have failed'),
    (error) => error,
  )
  expect(code).toBe(1)
  expect(stderr).toMatch(complaint)
  expect(stderr.trim().split('\n')).toHaveLength(1)
})
