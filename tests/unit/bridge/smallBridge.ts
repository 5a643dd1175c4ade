// A bridge for phones in a process of its own, which a flood may end: smallBridge.ts FOLDER
import { startBridge } from '../../../bridge'
import { openHousehold } from '../../../bridge/household'
import { projectRoot as root } from '../../../scripts/builds'
import { defaultSettings } from '../../../src/settings'

const [folder = ''] = process.argv.slice(2)
const household = await openHousehold({ root, folder, address: '127.0.0.1', tell: console.error })
await startBridge({ root, settings: defaultSettings, entrance: household.entrance })
process.send?.(household.pairingUrl().href)
