// The control over HTTP: PUT /control/<command> with a JSON list of texts.
import type { IncomingMessage } from 'node:http'
import type { Control } from './control'
import type { Parts } from './parts'

export async function serveControl(
  { control, parts }: { control: Control; parts: Parts },
  request: IncomingMessage,
  word: string,
  words: unknown,
) {
  // A browser names its origin with every PUT and the bridge relays none, so no page or phone can use it.
  if (request.method !== 'PUT' || request.headers.origin !== undefined) return { error: 'Not allowed' }
  if (!Object.hasOwn(parts.commands, word)) {
    const help = Object.entries(parts.commands).map(([name, { help }]) => `  ${name} ${help}`)
    return { [word === 'help' ? 'result' : 'error']: ['npm run sim -- …', ...help].join('\n') }
  }
  try {
    return {
      result: await parts.commands[word]?.run(control, ...(Array.isArray(words) ? words.map(String) : [])),
    }
  } catch (error) {
    return { error: error instanceof Error ? error.message : String(error) }
  }
}
