/*
 * Simulates firmware upgrades. The modules with their present and new versions come from
 * firmwareOf, and the progress from upgradeOf. A request to upgrade sets the progress to 0 and
 * starts a chain of timed steps that each push their percentage, and the last one writes the new
 * versions. Queries read the same progress meanwhile, and a cancel breaks the chain.
 */
import type { VersionEntry } from '../../src/types/deviceRecords'
import {
  defineOperations,
  defineStore,
  GATEWAY_CLASS,
  isReachable,
  MALFORMED,
  refuse,
  type Device,
} from '../kit'

/** A device's firmware modules. A panel starts with one that is out of date and one that is not. */
export const firmwareOf = defineStore((device: Device): VersionEntry[] =>
  device.traits.panel
    ? [
        { ver_id: 1, name: '主控模块', types: 'mcu', ver: '1203', new_ver: '1300' },
        { ver_id: 2, name: '通信模块', types: 'radio', ver: '2101', new_ver: '2101' },
      ]
    : [],
)

const WHOLE_DEVICE = 'websocketWirelServer025'
const STEP = 10
const STEP_TIME = 400

/** An idle device reports 100. With `isHeld`, an upgrade starts and then waits for a test's own frames. */
export const upgradeOf = defineStore<Device, { percent: number; isHeld?: boolean; stop?(): void }>(
  (device) => ({
    // Reads and writes pass through to the device, so there is no second copy of the progress that
    // could drift from it.
    get percent() {
      return device.upgrade
    },
    set percent(percent) {
      device.upgrade = percent
    },
  }),
)

export default defineOperations({
  getDeviceVersion: ({ equipment_id }, call) => ({ list: firmwareOf(call.device(equipment_id)) }),

  gatewayVerInfoGet(_, { home }) {
    const gateway =
      home.devices.find(({ classif }) => classif === GATEWAY_CLASS) ?? refuse('该家庭没有可升级的网关')
    const { equipment_id, category_id, ref_num } = gateway
    return { equipment_id, category_id, ref_num, list: firmwareOf(gateway) }
  },

  versionUpgradeGet: ({ equipment_id }, call) => ({ upgrade: upgradeOf(call.device(equipment_id)).percent }),

  updateDeviceVersion({ equipment_id, ver_id, types }, call) {
    const { world, home } = call
    const device = call.device(equipment_id)
    const [modules, upgrade] = [firmwareOf(device), upgradeOf(device)]
    const named = modules.find((entry) => entry.types === types && entry.ver_id === ver_id)
    if (!named) refuse('参数错误: 没有这个固件', MALFORMED)
    if (!isReachable(device)) refuse('设备不在线')
    if (upgrade.percent < 100) refuse('设备正在升级')

    const topic = { number: device.ref_num }
    // A module that is up to date gets just this message. The progress stays at 100, so the device
    // remains idle.
    if (named.ver === named.new_ver) return world.push(home, 'err_progress', topic, { value: '200' })
    // One module of the WHOLE_DEVICE type is enough to make the upgrade cover all modules,
    // whichever was named.
    const upgraded = modules.some((entry) => entry.types === WHOLE_DEVICE) ? modules : [named]

    // Each step books the next and stores its stop function, so a cancel reaches the step that is
    // pending. From 0 by STEP of 10, the tenth step arrives at 100 and finishes.
    function advance() {
      upgrade.percent += STEP
      world.push(home, 'equipment_progress', topic, { value: String(upgrade.percent) })
      if (upgrade.percent < 100) return void (upgrade.stop = world.after(STEP_TIME, advance))
      for (const entry of upgraded) entry.ver = entry.new_ver
      world.push(home, 'push_version', topic, { versionList: upgraded })
    }
    upgrade.percent = 0
    if (!upgrade.isHeld) upgrade.stop = world.after(STEP_TIME, advance)
  },

  cancelPanelUpdate({ equipment_id }, call) {
    const upgrade = upgradeOf(call.device(equipment_id))
    upgrade.stop?.()
    // Back at 100 the device counts as idle and accepts a new upgrade. The versions are unchanged,
    // since only the final step writes them.
    upgrade.percent = 100
  },
})
