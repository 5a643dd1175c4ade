// A wall tablet's month of use, in a few minutes. A first round opens every device once, so that all code is
// loaded; the figures are what the app holds more after the whole soak than after that round.
import { LEFT_NETWORK, type Device, type Home } from '../../simulator/kit'
import { deviceTypeCatalog } from '../../src/utils/deviceTypeCatalog'
import { sizes, type Size } from '../../tests/kit/window'
import { muteLog, type Figure, type Run } from '../kit'
import { soakBridge } from '../soak/bridge'
import { censusOf, type Census } from '../soak/census'
import { frameAbout } from '../soak/frames'
import { equipPage, type Stop } from '../soak/inPage'

const OPENINGS = 500
const OPENINGS_PER_LOST_SOCKET = 5
const FRAMES_PER_OPENING = 200
/** Animations play, since they hold elements and listeners too, but this much faster. */
const ANIMATION_RATE = 50

function stopAt(home: Home, device: Device): Stop {
  const stop = { name: device.equipment_name, record: JSON.stringify({ ...device, traits: undefined }) }
  const room = home.rooms.find(({ room_id }) => room_id === device.room_id)
  const floor = home.floors.find(({ floor_id }) => floor_id === room?.floor_id)
  const controls = device.equipment_act.filter(({ is_set }) => is_set === 1)
  const hasCard =
    !deviceTypeCatalog.filterConstantType(device.category_id) &&
    !device.traits.unlisted &&
    device.equipment_show === 1 &&
    device.status !== LEFT_NETWORK
  return hasCard && controls.length > 1 ? { ...stop, floor: floor?.floor_name, room: room?.room_name } : stop
}

async function soak({ prepare, simulator: { control } }: Run, size: Size): Promise<Census> {
  const app = await prepare({ size }, 'hooked')
  const { page } = app
  await page.addInitScript(equipPage)
  await page.addInitScript(muteLog)
  await app.launch()
  await page.waitForFunction(() => window.soak.received.openings > 0)
  const tools = await page.context().newCDPSession(page)
  await tools.send('Animation.setPlaybackRate', { playbackRate: ANIMATION_RATE })
  // The same layout in fewer pixels: painting them would take most of the time.
  await tools.send('Emulation.setDeviceMetricsOverride', {
    ...sizes[size],
    deviceScaleFactor: 0.25,
    mobile: false,
  })

  const home = control.home()
  const devices = home.devices
    .filter(({ traits }) => !traits.panel)
    .sort((one, other) => Number(one.room_id) - Number(other.room_id))
  const deviceAt = (turn: number) => devices[turn % devices.length]!
  let [frames, losses] = [0, 0]

  async function loseSocket() {
    control.closeSockets()
    await page.evaluate((losses) => window.soak.reconnect(losses), ++losses)
  }

  /** Half of the frames are about the device on the screen, the others about the whole home. */
  async function visit(device: Device, losesSocket = false) {
    await page.evaluate((stop) => window.soak.open(stop), stopAt(home, device))
    if (losesSocket) await loseSocket()
    for (let turn = 0; turn < FRAMES_PER_OPENING / 2; turn++) {
      control.pushFrame(frameAbout(device, turn))
      control.pushFrame(frameAbout(deviceAt(frames + turn), turn + 1 + frames / FRAMES_PER_OPENING))
    }
    frames += FRAMES_PER_OPENING
    await page.evaluate((frames) => window.soak.close(frames), frames)
  }

  /** Each census is taken in the same room, with the home loaded anew. */
  async function round(openings: number) {
    for (let turn = 0; turn < openings; turn++)
      await visit(deviceAt(turn), turn % OPENINGS_PER_LOST_SOCKET === 0)
    await visit(control.device('客厅吊灯'))
    await loseSocket()
    control.clearRequests()
    return censusOf(page)
  }

  const first = await round(devices.length)
  const last = await round(OPENINGS)
  const growth = Object.entries(last).map(([what, count]) => [what, count - first[what as keyof Census]])
  return Object.fromEntries(growth)
}

const GROWTHS: [what: keyof Census, name: string, unit: string, limit: number][] = [
  ['heap', 'growth of the heap', 'MB', 5],
  ['elements', 'more elements and texts', 'nodes', 0],
  ['listeners', 'more listeners', 'listeners', 0],
  ['timers', 'more timers', 'timers', 0],
  ['sockets', 'more sockets in bridge and simulator', 'sockets', 0],
]

/** One soak gives all figures of a size. */
function figuresOf(size: Size): Figure[] {
  let growth: Promise<Census> | undefined
  return GROWTHS.map(([what, name, unit, limit]) => ({
    name: `After 500 screens, 100 lost sockets and 100,000 frames on the ${size}: ${name}`,
    unit,
    limit,
    runs: 1,
    measure: async (run) => (await (growth ??= soak(run, size)))[what],
  }))
}

const bridge: Figure = {
  name: 'After 5,000 requests, 100 lost sockets and 100,000 frames: growth of the heap of bridge and simulator',
  unit: 'MB',
  limit: 5,
  runs: 1,
  measure: ({ simulator }) => soakBridge(simulator),
}

export default [bridge, ...figuresOf('pad'), ...figuresOf('phone')]
