import { bluetooth, type Characteristic } from '@/platform/bluetooth'
import { log } from '@/utils/log'
import { gatewayBleReply } from '@/utils/onboarding/gatewayBluetooth'
import { asRecord, asText } from '@/utils/values'
import type { Attempt } from './useAttempts'

const GUARD_TIME = 30_000
const NOT_CONNECTED = '蓝牙连接失败!'

/** An attempt's Bluetooth connection to one gateway. Unless it is closed in time, it fails the attempt. */
export function gatewayLink(attempt: Attempt, deviceId: string) {
  const fail = () => attempt.endWith(NOT_CONNECTED, { icon: 'error' })
  const cancelGuard = attempt.after(GUARD_TIME, fail)
  let stopListening: (() => void) | undefined
  let isOpen = true

  function close() {
    if (!isOpen) return
    isOpen = false
    cancelGuard()
    stopListening?.()
    bluetooth.disconnect(deviceId).then(
      () => log('[断开设备成功]'),
      (failure) => log('[断开设备错误]', failure),
    )
  }
  attempt.onEnd(close)

  const showError = (failure: unknown) =>
    attempt.endWith(asText(asRecord(failure).errMsg) || NOT_CONNECTED, { mask: true })

  /** A step whose failure ends the attempt, so that nothing after it runs. */
  function step<Result>(work: Promise<Result>, [done, failed]: [string, string], onFailure = showError) {
    const watched = attempt.step(work).then(
      (result) => {
        log(done, result)
        return result
      },
      (failure) => {
        log(failed, failure)
        onFailure(failure)
        throw failure
      },
    )
    return attempt.step(watched)
  }

  /** Connects and finds the first characteristic of the last primary service. The pauses let the link settle. */
  async function open(): Promise<Characteristic | undefined> {
    await step(bluetooth.connect(deviceId), ['[蓝牙连接成功!]', '[蓝牙连接错误信息]'], fail)
    await attempt.pause(1000)
    const { services } = await step(bluetooth.getServices(deviceId), [
      '[获取蓝牙所有服务成功]',
      '[获取蓝牙所有服务错误]',
    ])
    const serviceId = services.filter(({ isPrimary }) => isPrimary).pop()?.uuid
    if (!serviceId) return undefined
    await attempt.pause(2000)
    const { characteristics } = await step(bluetooth.getCharacteristics(deviceId, serviceId), [
      '[获取蓝牙特征成功]',
      '[获取蓝牙特征错误]',
    ])
    return { deviceId, serviceId, characteristicId: characteristics[0]?.uuid ?? '' }
  }

  const write = (target: Characteristic, value: Uint8Array) =>
    step(bluetooth.write(target, value), ['[写入蓝牙成功]', '[写入蓝牙错误]'])

  /** Passes on the gateway's readable replies while the link is open. */
  function onReply(handler: (mac: string) => void) {
    stopListening = bluetooth.onValueChange((event) => {
      if (event.deviceId !== deviceId) return
      const reply = gatewayBleReply(event.value)
      // What is read back can be the record that was written, with its password.
      log('蓝牙返回数据为：', { hasMac: !!reply?.mac })
      if (reply) handler(reply.mac)
    })
  }

  return { open, write, onReply, close }
}
