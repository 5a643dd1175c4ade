/*
 * Compares the routes in the text of `src/pages.ts` with those that the phone's and the pad's
 * trails name between them; one missing on either side fails.
 */
import { readFileSync } from 'node:fs'
import { expect, test } from '../../kit'
import { placesOf } from './places'

test('the table of places holds every route', ({ control }) => {
  const routeTable = readFileSync(new URL('../../../src/pages.ts', import.meta.url), 'utf8')
  const routes = [...routeTable.matchAll(/page\(\s*'(pages\/[^']+)'/g)].map(([, path]) => `/${path}`)
  const walked = [...placesOf(control, 'phone'), ...placesOf(control, 'pad')].flatMap((trail) => trail.routes)
  expect([...new Set(walked)].sort()).toEqual(routes.sort())
})
