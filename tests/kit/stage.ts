import { prepareApp, type App, type AppOptions, type Stage } from './app'

function brokenRequests({ simulator }: Stage) {
  return simulator.control.faults().map(({ path, reply }) => `Broken request to ${path}: ${reply?.msg}`)
}

/** Starts apps on one stage, and keeps them until they are closed together. */
export function appsOn(stage: Stage) {
  const apps: App[] = []

  async function prepare(options?: AppOptions, build = stage.build) {
    const app = await prepareApp({ ...stage, build }, options)
    apps.push(app)
    return app
  }

  return {
    apps,
    prepare,
    async start(options?: AppOptions) {
      const app = await prepare(options)
      await app.launch()
      return app
    },
    /** Returns all that went wrong in them. */
    async close() {
      const problems = new Set([...apps.flatMap((app) => app.problems), ...brokenRequests(stage)])
      await Promise.all(apps.map((app) => app.close()))
      return [...problems]
    },
  }
}

export type Start = ReturnType<typeof appsOn>['start']
