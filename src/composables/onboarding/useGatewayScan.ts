import { onScopeDispose, ref, shallowRef } from 'vue'
import { useLatest } from '@/composables/useLatest'
import { useTimers } from '@/composables/useTimers'
import { bluetooth, type FoundDevice } from '@/platform/bluetooth'
import { toast } from '@/platform/feedback'
import { log } from '@/utils/log'
import { isGateway } from '@/utils/onboarding/gatewayBluetooth'

/** The gateways within reach of Bluetooth. Each scan lasts `scanTime`; none starts before `start`. */
export function useGatewayScan(scanTime: number) {
  const gateways = shallowRef<FoundDevice[]>([])
  const isScanning = ref(false)
  const timers = useTimers()
  const begin = useLatest()

  function list({ devices: [found] }: { devices: FoundDevice[] }) {
    if (!found || !isGateway(found) || gateways.value.some(({ deviceId }) => deviceId === found.deviceId))
      return
    gateways.value = [...gateways.value, found]
  }

  async function start() {
    const isCurrent = begin()
    try {
      await bluetooth.openAdapter()
      await bluetooth.getAdapterState()
    } catch {
      if (isCurrent()) toast('请先打开蓝牙!')
      return
    }
    if (!isCurrent() || isScanning.value) return
    timers.after(scanTime, stop)
    isScanning.value = true
    await bluetooth.startDiscovery().catch((failure) => log('错误信息:', failure))
  }

  async function stop() {
    timers.cancelAll()
    // Whatever the adapter answers, a new scan must stay possible.
    isScanning.value = false
    await bluetooth.stopDiscovery().then(
      () => log('停止搜索蓝牙设备'),
      () => log('停止搜索蓝牙失败'),
    )
  }

  async function refresh() {
    if (isScanning.value) return
    gateways.value = []
    await start()
  }

  onScopeDispose(bluetooth.onDeviceFound(list))
  onScopeDispose(stop)
  return { gateways, isScanning, start, stop, refresh }
}
