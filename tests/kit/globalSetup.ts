/*
 * Hands the test build's folder to the tests as `buildFolder`, before the first run and again on
 * each rerun.
 */
import type { TestProject } from 'vitest/node'
import { currentBuild } from '../../scripts/builds'

declare module 'vitest' {
  interface ProvidedContext {
    buildFolder: string
  }
}

export default async function setup(project: TestProject) {
  const build = async () => project.provide('buildFolder', await currentBuild('test'))
  project.onTestsRerun(build)
  await build()
}
