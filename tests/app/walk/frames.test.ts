/*
 * Walks the places of each window size and pushes frames with randomly spoilt contents at each
 * one. For every trail, `devicesAt` picks the devices concerned, `framesAbout` builds valid frames
 * for one of them, and `withJunk` spoils these before `deliver` sends them. The place is inspected
 * after the ordinary frames and, if there were any, again after the alarms. All trails of a size
 * share one app, one walker and the counter `round`.
 */
import type { Equipment } from '../../../src/types/records'
import { asRecord } from '../../../src/utils/values'
import { expect, test } from '../../kit'
import { withJunk } from './junk'
import { placesOf } from './places'
import { randomOf, type Random } from './random'
import type { Trail } from './trail'
import { walkerOf } from './walker'
import { LONG } from './walkTests'

/**
 * Shared out among the trails and rounded up: 60 trails would get 84 frames each, 5040 in all.
 */
const FRAMES_FOR_EACH_SIZE = 5000

/** A valid frame of every kind, about this device. */
function framesAbout(device: Equipment, { oneOf }: Random) {
  const { ref_num, equipment_id } = device
  // A device may have no functions, hence the cast and each `fn?.` below.
  const fn = oneOf(device.equipment_act) as Equipment['equipment_act'][number] | undefined
  const value = oneOf(['0', '1', '2', '50', '500', fn?.value])
  const row = { time: 1767225600, value }
  // The order matters: the test draws more often from the first three entries.
  const payloads = {
    push_equipment: { value },
    push_knx_value: { value },
    push_value: { value },
    push_online: { onlineList: { [ref_num]: 1 } },
    equipment_status: { status: 1 },
    control_groups: { value, groupsList: [{ info_id: equipment_id, ref_num }] },
    push_history: { historyList: [row, row, row], count: 3, page: 1 },
    push_music_list: { list: ['晴天', '夜曲'] },
    push_alarmInfo: {
      time: '2026-01-05 03:12:45',
      alarm_info: { ...device, ...fn, equipment_act: undefined },
    },
    add_equipment: { display: device },
    add_panel: { display: device },
    add_handset_fit: { ir_code: '0019' },
    ir_button_num: { value },
    equipment_progress: { value },
    push_version: { versionList: [{ types: 1, version: '1.0.0' }] },
    err_progress: { value },
    login: { gwtype: 2 },
    login2: { gwtype: 2 },
    gwip: { gwip: ['192.168.1.2'] },
  }
  return Object.entries(payloads).map(([action, payload]) => ({
    action,
    topic: {
      number: ref_num,
      num: action === 'push_knx_value' ? fn?.state_num : fn?.num,
      info_id: equipment_id,
    },
    payload,
  }))
}

/** The device that the place is about, where its name tells. */
function devicesAt(trail: Trail, devices: Equipment[]) {
  const words = [
    ...trail.name.split(' '),
    ...trail.taps,
    asRecord(asRecord(asRecord(trail.start).parameters).info).equipment_name,
  ]
  // A device matches by its whole name only, so one with a space in its name is found through the
  // taps or the opened record, not the split trail name.
  const named = devices.filter(({ equipment_name }) => words.includes(equipment_name))
  return named.length > 0 ? named : devices
}

test.for(['phone', 'pad'] as const)(
  '%s: every place survives frames with wrong types',
  LONG,
  async (size, { start, control }) => {
    const app = await start({ size, entry: 'blank' })
    const walker = await walkerOf(app, control)
    const trails = placesOf(control, size, { kindsOnly: true }).filter(
      ({ signedOut, account }) => !signedOut && account !== 'newcomer',
    )
    let round = 0

    /** Frames keep their order, so a last one that leaves a trace tells that all were handled. */
    async function deliver(frames: unknown[]) {
      // Each delivery needs a new key, since one left by an earlier round would end the wait at
      // once.
      const trace = `round ${++round}`
      for (const frame of frames) control.pushFrame(JSON.stringify(frame))
      control.pushFrame({ action: 'push_online', payload: { onlineList: { [trace]: 1 } } })
      await expect.poll(() => app.stored('equipment_online'), { interval: 10 }).toHaveProperty([trace])
    }

    for (const trail of trails) {
      // Seeded by the trail itself, so its draws don't depend on the trails walked before.
      const random = randomOf(trail.name + trail.taps)
      const all = control.home(trail.home).devices.map(({ equipment_name }) => control.record(equipment_name))
      const devices = devicesAt(trail, all)
      const frames = Array.from({ length: Math.ceil(FRAMES_FOR_EACH_SIZE / trails.length) }, () => {
        const kinds = framesAbout(random.oneOf(devices), random)
        // The first kinds are those that every screen handles.
        const { action, topic, payload } = random.oneOf(random.chance(0.4) ? kinds.slice(0, 3) : kinds)
        // `action` stays out of `withJunk`, so that alarms can still be told apart below. The
        // payload goes through it twice, the topic only at the lower rate.
        return {
          action,
          ...asRecord(withJunk({ topic, payload: withJunk(payload, 0.4, random) }, 0.05, random)),
        }
      })
      // The alarm page hides the place, so alarms come last.
      const alarms = frames.filter(({ action }) => action === 'push_alarmInfo')
      await walker.walk(trail, async (inspect) => {
        await deliver(frames.filter((frame) => !alarms.includes(frame)))
        await inspect('after frames')
        if (alarms.length === 0) return
        await deliver(alarms)
        await inspect('after alarms')
      })
    }
    await walker.finish()
  },
)
