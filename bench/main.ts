// Measures the figures of bench/figures/, or of those files whose names hold one of the arguments.
import { readdirSync } from 'node:fs'
import { currentBuild } from '../scripts/builds'
import { startSimulator } from '../simulator'
import { launchBrowser } from '../tests/kit/browser'
import { appsOn } from '../tests/kit/stage'
import type { Figure } from './kit'

const wanted = process.argv.slice(2)
const folder = new URL('figures/', import.meta.url)
/**
 * Without arguments all the `.ts` files are taken; with `home` and `rooms`, those whose names hold
 * either word.
 */
const files = readdirSync(folder).filter(
  (file) => file.endsWith('.ts') && (wanted.length === 0 || wanted.some((part) => file.includes(part))),
)
if (files.length === 0) throw new Error(`No file of bench/figures/ is named like ${wanted.join(' or ')}`)

const builds = { shipped: await currentBuild('production'), hooked: await currentBuild('bench') }
const browser = await launchBrowser()

async function measureOnce(figure: Figure) {
  const simulator = await startSimulator()
  const { apps, start, prepare, close } = appsOn({ browser, simulator, build: builds.hooked })
  // A figure's own options are spread after these and so can override them.
  const asInLife = { clock: false, motion: true }
  try {
    const value = await figure.measure({
      simulator,
      start: (options) => start({ ...asInLife, ...options }),
      prepare: (options, build = 'shipped') => prepare({ ...asInLife, ...options }, builds[build]),
    })
    // A run that returned a value still fails if one of its apps noted a problem, so no figure
    // rests on a broken page.
    const problems = apps.flatMap((app) => app.problems)
    if (problems.length > 0) throw new Error(problems.join('\n'))
    return value
  } finally {
    // Runs after a failure too, and closes the apps while their simulator is still there.
    await close()
    await simulator.close()
  }
}

async function medianOf(figure: Figure) {
  const values: number[] = []
  while (values.length < (figure.runs ?? 5)) values.push(await measureOnce(figure))
  // Five sorted values give the one at index 2, and a single run gives itself. Zero runs leave
  // nothing to pick, hence NaN.
  return values.sort((one, other) => one - other)[Math.floor(values.length / 2)] ?? NaN
}

for (const file of files) {
  const { default: figures }: { default: Figure[] } = await import(new URL(file, folder).href)
  for (const figure of figures) {
    // A failed figure is reported and becomes NaN. As no comparison with NaN holds, it counts as
    // missed, and the remaining figures are still measured.
    const median = await medianOf(figure).catch((error: Error) => {
      console.error(error.message)
      return NaN
    })
    const isMet = median <= figure.limit
    const value = Number.isNaN(median) ? 'no value' : `${Number(median.toFixed(1))} ${figure.unit}`
    const limit = `(at most ${figure.limit} ${figure.unit})`
    console.log(`${isMet ? 'ok    ' : 'MISSED'} ${value.padStart(12)}  ${limit.padEnd(22)} ${figure.name}`)
    // Setting the code, rather than exiting, lets the loop go on and the browser be closed.
    if (!isMet) process.exitCode = 1
  }
}
await browser.close()
