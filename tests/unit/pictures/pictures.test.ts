/*
 * Checks that the drawn pictures and the committed files under static together cover the paths the
 * app names, and that drawing writes, replaces and deletes the right files. The first group runs
 * on the real project and shares one awaited result of collectPictures. The second builds a small
 * project in a temporary folder for each test, so its output stays out of the real one.
 */
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { describe, expect, onTestFinished, test } from 'vitest'
import { deviceTypeCatalog as catalog } from '@/utils/deviceTypeCatalog'
import { collectPictures, filesBelow, projectRoot } from '../../../pictures/collect'
import { drawPictures } from '../../../pictures/draw'
import { folder, onOff, type Recipe, rect, svg, times } from '../../../pictures/kit'

const { pictures, clashes } = await collectPictures()
const drawn = new Set([...pictures.keys(), ...filesBelow(join(projectRoot, 'static'))])
const isMissing = (path: string) => !drawn.has(path.replace('/static/', ''))

describe('the pictures of the app', () => {
  test('no path is drawn twice', () => {
    expect(clashes).toEqual([])
  })

  test('every file that the code names is drawn', () => {
    const named = filesBelow(join(projectRoot, 'src')).flatMap((file) => {
      const code = readFileSync(join(projectRoot, 'src', file), 'utf8')
      // Only literal paths are found. A path with a placeholder before its extension escapes this
      // pattern; the next test reaches those of the device catalogue by calling its setters.
      return (code.match(/\/static\/[\w/.-]+\.\w{3,4}\b/g) ?? []).map((path) => ({ file, path }))
    })
    expect(named.filter(({ path }) => isMissing(path))).toEqual([])
  })

  test('every picture of the device catalogue is drawn', () => {
    const setters = Object.entries(catalog).filter(([name]) => name.startsWith('set'))
    // A setter returns a whole .png path, a stem that stands for an on and an off picture, or an
    // empty text for no picture.
    const paths = times(100, (category) => setters.map(([, setter]) => String(setter(category))))
      .flat()
      .filter((path) => path !== '')
      .flatMap((path) => (path.endsWith('.png') ? path : [`${path}on.png`, `${path}off.png`]))
    // Keeps the check below from passing on an empty list, and shows that stems were completed.
    expect(paths).toContain('/static/padGroupImgs/deviceImgs/pad_lamp_off.png')
    expect(paths.filter(isMissing)).toEqual([])
  })
})

describe('drawing', () => {
  const square = (colour: string) => svg(2, 2, rect(0, 0, 2, 2, 0, colour))

  function project(recipes: Record<string, Recipe>) {
    const root = mkdtempSync(join(tmpdir(), 'pictures-'))
    onTestFinished(() => rmSync(root, { recursive: true }))
    const put = (path: string, content: string) => {
      mkdirSync(dirname(join(root, path)), { recursive: true })
      writeFileSync(join(root, path), content)
    }
    for (const [name, recipe] of Object.entries(recipes)) {
      // The recipe becomes source code through JSON, so it has to be plain data without functions.
      put(`pictures/recipes/${name}`, `export default ${JSON.stringify([recipe])}`)
    }
    return { root, put, output: join(root, 'public/static') }
  }

  test('writes only what changed, lets committed files win and clears what nobody draws', async () => {
    const { root, put, output } = project({
      'keys.ts': folder('keys', { 'power-*': onOff((on) => square(on ? 'red' : 'grey')) }),
    })
    expect((await drawPictures(root)).written).toEqual(['keys/power-on.png', 'keys/power-off.png'])
    // Read as latin1, each byte is one character, so the dot matches the non-ASCII byte that opens
    // the PNG signature.
    expect(readFileSync(join(output, 'keys/power-on.png'), 'latin1')).toMatch(/^.PNG/)
    expect((await drawPictures(root)).written).toEqual([])

    // One run has to deal with three changes: a committed file for a drawn path, a file that no
    // recipe draws, and a missing picture.
    put('static/keys/power-on.png', 'a real drawing')
    put('public/static/old.png', 'left over')
    rmSync(join(output, 'keys/power-off.png'))
    await drawPictures(root)
    expect(readFileSync(join(output, 'keys/power-on.png'), 'utf8')).toBe('a real drawing')
    expect(filesBelow(output)).toEqual(['keys/power-off.png', 'keys/power-on.png'])
  })

  test('names both recipes of a path that is drawn twice', async () => {
    const recipe = folder('keys', { power: square('red') })
    const { root } = project({ 'one.ts': recipe, 'two.ts': recipe })
    expect((await drawPictures(root)).clashes).toEqual([
      '/static/keys/power.png is drawn by both one.ts and two.ts.',
    ])
  })
})
