import type { VersionEntry } from '../../src/types/records'
import { defineOperations, defineStore, type Device } from '../kit'

/** A device's firmware modules. A panel starts with one that is out of date and one that is not. */
export const firmwareOf = defineStore((device: Device): VersionEntry[] =>
  device.traits.panel
    ? [
        { ver_id: 1, name: '主控模块', types: 'mcu', ver: '1203', new_ver: '1300' },
        { ver_id: 2, name: '通信模块', types: 'radio', ver: '2101', new_ver: '2101' },
      ]
    : [],
)

export default defineOperations({
  getDeviceVersion: ({ equipment_id }, call) => ({ list: firmwareOf(call.device(equipment_id)) }),
})
