import { callRadio, onRadioEvent } from './radio'

export interface FoundDevice {
  deviceId: string
  name?: string
  localName?: string
  /** In dBm. */
  RSSI?: number
}

export interface Characteristic {
  deviceId: string
  serviceId: string
  characteristicId: string
}

/** The phone as a Bluetooth LE central. A failure is a record whose `errMsg` says why. */
export const bluetooth = {
  openAdapter: () => callRadio('openAdapter'),
  getAdapterState: () => callRadio<{ available: boolean; discovering: boolean }>('getAdapterState'),

  startDiscovery: () => callRadio('startDiscovery'),
  stopDiscovery: () => callRadio('stopDiscovery'),
  onDeviceFound: (handler: (event: { devices: FoundDevice[] }) => void) =>
    onRadioEvent('deviceFound', handler),

  /** Has no time-out of its own. */
  connect: (deviceId: string) => callRadio('connect', { deviceId }),
  disconnect: (deviceId: string) => callRadio('disconnect', { deviceId }),

  getServices: (deviceId: string) =>
    callRadio<{ services: { uuid: string; isPrimary: boolean }[] }>('getServices', { deviceId }),
  getCharacteristics: (deviceId: string, serviceId: string) =>
    callRadio<{ characteristics: { uuid: string }[] }>('getCharacteristics', { deviceId, serviceId }),

  /** The other side receives the bytes as one value, however many they are. */
  write: (target: Characteristic, value: Uint8Array) => callRadio('write', { ...target, value: [...value] }),
  /** The value arrives at `onValueChange`, perhaps before the call has completed. */
  read: (target: Characteristic) => callRadio('read', target),
  enableNotifications: (target: Characteristic) => callRadio('enableNotifications', target),
  onValueChange: (handler: (event: { deviceId: string; value: Uint8Array }) => void) =>
    onRadioEvent<{ deviceId: string; value: number[] }>('valueChange', ({ deviceId, value }) =>
      handler({ deviceId, value: Uint8Array.from(value) }),
    ),
}
