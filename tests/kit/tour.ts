/*
 * Runs one walk with a browser and a simulator of its own, outside the test runner. Errors thrown
 * by the walk and problems noted by the apps end in one list, which is printed once everything is
 * closed and decides the exit code.
 */
import { currentBuild } from '../../scripts/builds'
import { startSimulator, type Control } from '../../simulator'
import { launchBrowser } from './browser'
import { appsOn, type Start } from './stage'

export { doubleTap, fingerOn, swipe, tapAt, touchTap } from './finger'
export { drag, longPress } from './gestures'

/** Walks through the app outside a test, to look at it. What goes wrong is printed. */
export async function tour(walk: (kit: { start: Start; control: Control }) => Promise<void>) {
  const build = await currentBuild('test')
  const [browser, simulator] = await Promise.all([launchBrowser(), startSimulator()])
  const { apps, start, close } = appsOn({ browser, build, simulator })
  const problems: string[] = []
  try {
    await walk({ start, control: simulator.control })
  } catch (error) {
    problems.push(String(error))
    // The picture has to be taken before close() ends the apps. A walk that failed before its
    // first start has no app to show.
    await apps.at(-1)?.shot('failed/tour').then(console.error, console.error)
  }
  problems.push(...(await close()))
  await Promise.all([browser.close(), simulator.close()])
  for (const problem of problems) console.error(problem)
  if (problems.length > 0) process.exitCode = 1
}
