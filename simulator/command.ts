// `npm run sim -- alarm`: works a running simulator. SIMULATOR_URL names one that is not on the usual port.
import { defaultSettings } from '../src/settings'

const [word = 'help', ...words] = process.argv.slice(2)
const simulator = process.env.SIMULATOR_URL ?? defaultSettings.cloudUrl
if (!URL.canParse(simulator)) throw new Error('SIMULATOR_URL must be like http://127.0.0.1:8170')
const address = new URL(`/control/${encodeURIComponent(word)}`, simulator)

const { result, error }: { result?: unknown; error?: string } = await fetch(address, {
  method: 'PUT',
  body: JSON.stringify(words),
}).then(
  (response) => response.json(),
  () => ({ error: `No simulator answers at ${address.origin}. Run npm start, or set SIMULATOR_URL.` }),
)

if (error) {
  console.error(error)
  process.exitCode = 1
} else {
  console.log(typeof result === 'object' ? JSON.stringify(result, null, 2) : (result ?? 'Done.'))
}
