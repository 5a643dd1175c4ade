// `npm run sim -- alarm`: works a running simulator. SIMULATOR_URL names one that is not on the usual port.
import { defaultSettings } from '../src/settings'

const [word = 'help', ...words] = process.argv.slice(2)
const address = new URL(
  `/control/${encodeURIComponent(word)}`,
  process.env.SIMULATOR_URL ?? defaultSettings.cloudUrl,
)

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
