import { onScopeDispose, shallowRef } from 'vue'
import { useReconnection } from '@/composables/useAppEvent'
import { useFrameListener, useLiveFrames, writeFramesInto } from '@/composables/useLiveFrames'
import { useTimers } from '@/composables/useTimers'
import { createQueue } from '@/platform/queue'
import type { SocketMessage } from '@/types/frames'
import type { Equipment } from '@/types/records'
import { ask, askDevices, QUIETLY } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { isEmptyDevice, readDevice } from '@/utils/deviceRecord'
import { session } from '@/utils/session'
import { asText, sameValue } from '@/utils/values'

const SCAN_PERIOD = 40_000

interface DeviceScanOptions {
  /** Listens without claiming the frames, so the screen below keeps them. */
  listensBeside?: boolean
  /** The toast of an unanswered scan command blocks taps. */
  timeOutMasks?: boolean
}

/** Lets the home's gateways accept devices for as long as the screen lives, and lists those that join. */
export function useDeviceScan({ listensBeside, timeOutMasks = false }: DeviceScanOptions = {}) {
  const deviceList = shallowRef<Equipment[]>([])
  const writeValues = writeFramesInto(deviceList)

  /** The devices that are no news: those that the home had when the page opened, and all that were listed. */
  const known = new Set<string>()
  let isHomeKnown = false
  const inTurn = createQueue()

  function add(device: Equipment) {
    const isListed = deviceList.value.some(({ equipment_id }) => sameValue(equipment_id, device.equipment_id))
    if (!isListed && !isEmptyDevice(device)) deviceList.value = [...deviceList.value, device]
    known.add(asText(device.equipment_id))
  }

  function handleFrame(frame: SocketMessage) {
    if (frame.action !== 'add_equipment' && frame.action !== 'add_panel') return writeValues(frame)
    add(readDevice(frame.payload.display))
  }

  /** Lists what has joined unheard. One reading at a time: each tells what the next one finds new. */
  const readHome = () =>
    inTurn(async () => {
      const devices = await askDevices(cloudApi.getAllDevicesData, {}, QUIETLY)
      const news = devices?.filter((device) => !known.has(asText(device.equipment_id))) ?? []
      if (isHomeKnown) news.forEach(add)
      else news.forEach((device) => known.add(asText(device.equipment_id)))
      isHomeKnown ||= !!devices
    })

  function remove(device: Equipment) {
    deviceList.value = deviceList.value.filter((other) => other !== device)
  }

  const scan = () =>
    ask(
      cloudApi.addNewDevice,
      {},
      { tag: '[添加设备]', toast: { mask: false }, unansweredToast: { mask: timeOutMasks } },
    )

  if (listensBeside) useFrameListener(handleFrame)
  else useLiveFrames(handleFrame)
  void readHome()
  useReconnection(readHome)
  void scan()
  useTimers().every(SCAN_PERIOD, scan)
  onScopeDispose(() => session.isLogin && ask(cloudApi.stopAddNewDevice, {}, { tag: '[停止添加设备]' }))

  return { deviceList, remove }
}
