/*
 * Runs the UDP wrapper against a mocked platform. Sending is checked by what reaches udp.send and
 * when; receiving, by calling the reporter that the wrapper handed to udp.bind.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { udp } from '@/platform/udp'
import { udpSocket } from '@/utils/udpSocket'

vi.mock('@/platform/udp')

test('a broadcast goes out three times, half a second apart', () => {
  // Starting the clock at 0 makes each Date.now() the delay itself.
  vi.useFakeTimers({ now: 0 })
  onTestFinished(() => void vi.useRealTimers())
  const sent: unknown[] = []
  vi.mocked(udp.send).mockImplementation((...datagram) => void sent.push([Date.now(), ...datagram]))
  udpSocket.sendBroadcast('get_gateway_id', '255.255.255.255', '9682')
  vi.runAllTimers()
  expect(sent).toEqual([0, 500, 1000].map((time) => [time, 'get_gateway_id', '255.255.255.255', 9682]))
})

test('each part of a result goes to its callback, also to one assigned after binding', () => {
  udpSocket.bindBroadcast('9683')
  const [port, report] = vi.mocked(udp.bind).mock.lastCall!
  const datagram = { text: 'a', hex: '61', address: '10.0.0.2' }
  // No callback has been assigned by this test yet, so this report must pass without throwing and
  // leave nothing in `heard`.
  report({ status: '0', ...datagram })

  const heard: unknown[] = []
  udpSocket.recBroadcastStatus = (status) => heard.push(status)
  udpSocket.recBroadcastMsgCallBack = udpSocket.recBroadcastHexMsgCallBack = (...parts) => heard.push(parts)
  report(datagram)
  report({ status: '1' })
  // Status '1' arrives alone and must not call the text or hex callbacks. The port went in as a
  // string and is bound as a number.
  expect([port, heard]).toEqual([9683, [['a', '10.0.0.2'], ['61', '10.0.0.2'], '1']])
})
