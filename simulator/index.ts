import { defaultSettings, type Settings } from '../src/settings'
import { accounts } from './accounts'
import { fireOnChange, keepTime } from './core/automations'
import { createControl } from './core/control'
import { serveControl } from './core/controlChannel'
import { closeAll, startGateways } from './core/gateways'
import { loadParts } from './core/parts'
import { seed } from './core/seed'
import { listen, type Site } from './core/server'
import { switchboardOf } from './core/switchboard'
import { Traffic } from './core/traffic'
import { World, type ServerName } from './core/world'

export { accounts, VERIFICATION_CODE, type AccountName } from './accounts'
export type { Control } from './core/control'
export type { HomeKind } from './homes'

export interface SimulatorOptions {
  /** The name of a file of `states/`. */
  state?: string
  /** The production cloud's port, with the test cloud on the next. Free ones are taken otherwise. */
  port?: number
  /** Lets the gateways answer the search. Its ports are shared by the whole machine, so it is off by default. */
  search?: boolean
  /** How long the devices take: 1 as in life, 0 no time at all. */
  pace?: number
  /** Lets timer automations fire by this machine's clock. Off by default: no test may depend on the hour. */
  clock?: boolean
  /** Lets the picture and sound of a door call cross the home's network. All servers stay on loopback. */
  callsToPhones?: boolean
}

export type Simulator = Awaited<ReturnType<typeof startSimulator>>

/** The default settings, moved to the ports that this simulator got. */
function settingsFor(cloudPort: number, testCloudPort: number) {
  const ports = new Map([
    [new URL(defaultSettings.cloudUrl).port, cloudPort],
    [new URL(defaultSettings.testCloudUrl).port, testCloudPort],
  ])
  const moved = JSON.stringify(defaultSettings).replace(
    /(?<=127\.0\.0\.1:)\d+/g,
    (port) => `${ports.get(port) ?? port}`,
  )
  return JSON.parse(moved) as Settings
}

/** Starts two clouds, two gateways and the services around them, all on loopback. */
export async function startSimulator({
  state = 'usual',
  port,
  search = false,
  pace = 1,
  clock = false,
  callsToPhones = false,
}: SimulatorOptions = {}) {
  const parts = await loadParts()
  const world = new World({ ...defaultSettings }, pace)
  seed(world, parts, state)
  world.onChange = (...change) => fireOnChange(world, ...change)
  switchboardOf(world).reachesPhones = callsToPhones
  const stopClock = clock ? keepTime(world) : undefined

  const site: Site = {
    world,
    parts,
    traffic: new Traffic(world.settings.joinPaths[0] ?? ''),
    refusesSockets: false,
    searchAnswers: {},
    serveControl: (...request) => serveControl({ control, parts }, ...request),
  }
  const control = createControl(site)

  const startCloud = (name: ServerName, wanted = 0) =>
    listen(site, { name }, '127.0.0.1', wanted).catch(() => listen(site, { name }, '127.0.0.1', 0))
  const cloud = await startCloud('cloud', port)
  const testCloud = await startCloud('testCloud', port && port + 1)
  Object.assign(world.settings, settingsFor(cloud.port, testCloud.port))
  const servers = [cloud, testCloud, ...(await startGateways(site, search))]

  return {
    /** Where `npm run sim` finds it. */
    url: `http://127.0.0.1:${cloud.port}`,
    /** The app's settings that point at this simulator. */
    settings: world.settings,
    accounts,
    gateways: world.gateways,
    control,
    async close() {
      stopClock?.()
      world.clear()
      await closeAll(servers.splice(0))
    },
  }
}
