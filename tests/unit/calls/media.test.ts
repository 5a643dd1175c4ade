import { afterEach, expect, test, vi } from 'vitest'
import { captureMedia } from '@/platform/camera'
import { defaultSettings } from '@/settings'
import { iceServers, startCallPeer } from '@/utils/calls/callPeer'
import { signalsOf } from '@/utils/calls/signals'
import { getVideoSizeByUrl } from '@/utils/cameras/videoSize'

afterEach(() => void vi.unstubAllGlobals())

function cameraFacing(facingMode?: string) {
  const track = { stop: vi.fn(), getSettings: () => ({ facingMode }) }
  return { track, stream: { getTracks: () => [track], getVideoTracks: () => [track] } }
}

test.for([
  [undefined, true],
  ['environment', false],
] as const)('a camera that faces %s is taken for the front one: %s', async ([facing, isTaken]) => {
  const { track, stream } = cameraFacing(facing)
  const getUserMedia = vi
    .fn()
    .mockRejectedValueOnce({ name: 'OverconstrainedError' })
    .mockResolvedValue(stream)
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia } })
  const captured = await captureMedia({ video: { facingMode: { exact: 'user' } } }).catch(() => undefined)
  expect(captured).toBe(isTaken ? stream : undefined)
  expect(track.stop).toHaveBeenCalledTimes(isTaken ? 0 : 1)
})

test('a camera that opens after the call has ended is put out, and no room is joined', async () => {
  const { track, stream } = cameraFacing('user')
  const send = vi.fn()
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia: async () => stream } })
  const signals = signalsOf({ rid: 'r', inviteID: 'd', uid: 'u' }, { send, sendNow: send })
  startCallPeer(signals, { onStream: vi.fn(), onFailure: vi.fn() }).close()
  await expect.poll(() => track.stop).toHaveBeenCalled()
  expect(send).not.toHaveBeenCalled()
})

test('the relay comes from the settings', () => {
  expect(iceServers(defaultSettings)).toEqual([])
  expect(iceServers({ ...defaultSettings, turnHost: 'r', turnUser: 'u', turnCredential: 'c' })).toEqual([
    { urls: ['turn:r:3478?transport=udp', 'turn:r:3478?transport=tcp'], username: 'u', credential: 'c' },
    { urls: 'stun:r:3478' },
  ])
})

test.for([
  [{ 'content-type': 'image/png' }, '该URL指向图片而非视频'],
  [{ 'content-type': 'video/mp4', width: '640', height: '360' }, '视频宽度为640px，高度为360px'],
  [{ 'content-type': 'video/webm', width: '640' }, '未能成功获取到视频的尺寸信息'],
  [{}, '无法确定该URL所指向的文件类型'],
] as const)('the size probe reads %j', async ([headers, words]) => {
  vi.stubGlobal('fetch', async () => new Response(null, { headers }))
  expect(await getVideoSizeByUrl('http://camera')).toBe(words)
})
