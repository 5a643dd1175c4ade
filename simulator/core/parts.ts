// Finds the files of the four open folders, so that adding one touches no other file.
import { readdir } from 'node:fs/promises'
import { fileURLToPath, pathToFileURL } from 'node:url'
import { dirname, join } from 'node:path'
import { operationFields } from '../../src/types/fields'
import type { Family } from './devicePlan'
import type { Operations } from './operation'
import type { Service } from './service'
import type { World } from './world'

/** The default exports by file name. A file without one is a helper of the others. */
async function loadFolder<Part>(name: string) {
  const folder = join(dirname(fileURLToPath(import.meta.url)), '..', name)
  const parts = new Map<string, Part>()
  for (const file of (await readdir(folder)).filter((file) => file.endsWith('.ts')).sort()) {
    const module: { default?: Part } = await import(/* @vite-ignore */ pathToFileURL(join(folder, file)).href)
    if (module.default) parts.set(file.replace(/\.ts$/, ''), module.default)
  }
  return parts
}

function joined<Table extends object>(tables: (Table | undefined)[]) {
  const all = {} as Table
  for (const table of tables) {
    const twice = Object.keys(table ?? {}).find((name) => name in all)
    if (twice) throw new Error(`Two files of the simulator define ${twice}`)
    Object.assign(all, table)
  }
  return all
}

/** The simulator doesn't start while the app has an operation that it can't answer. */
export function allOperations(tables: Partial<Operations>[]) {
  const operations = joined(tables)
  const missing = Object.keys(operationFields).filter((name) => !(name in operations))
  if (missing.length > 0) throw new Error(`No file of simulator/operations/ defines ${missing.join(', ')}`)
  return operations as Operations
}

export interface Parts extends Required<Service> {
  operations: Operations
  families: Map<string, Family>
  states: Map<string, (world: World) => void>
}

export async function loadParts(): Promise<Parts> {
  const services = [...(await loadFolder<Service>('services')).values()]
  return {
    operations: allOperations([...(await loadFolder<Partial<Operations>>('operations')).values()]),
    families: await loadFolder<Family>('devices'),
    states: await loadFolder<(world: World) => void>('states'),
    routes: joined(services.map(({ routes }) => routes)),
    sockets: joined(services.map(({ sockets }) => sockets)),
    commands: joined(services.map(({ commands }) => commands)),
  }
}
