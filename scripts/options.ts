import { parseArgs, type ParseArgsConfig } from 'node:util'

/** The command's options and its other words. An option that it doesn't have gets a list of those that it has. */
export function readOptions<const Options extends NonNullable<ParseArgsConfig['options']>>(options: Options) {
  try {
    return parseArgs({ allowPositionals: true, options })
  } catch (error) {
    const [fault] = (error as Error).message.split('. ')
    const names = Object.keys(options).map((name) => `--${name}`)
    throw new Error(`${fault}. There are ${names.join(', ')}; tests/README.md tells how.`)
  }
}
