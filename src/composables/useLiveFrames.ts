import { computed, onScopeDispose, toValue, type MaybeRefOrGetter } from 'vue'
import { onPageShow, usePage } from '@/platform/pageStack'
import type { Equipment } from '@/types/records'
import { isOvertaken } from '@/utils/deviceCommand'
import { applyFrame, deviceIndex, reportsOf, type FrameOptions, type Report } from '@/utils/deviceFrames'
import { liveFrames, type FrameHandler } from '@/utils/liveFrames'
import { asText } from '@/utils/values'

/**
 * Makes the screen the owner of the live-update frames: when it is created and whenever its page comes to the
 * front.
 */
export function useLiveFrames(handler: FrameHandler) {
  let release: (() => void) | undefined
  const claim = () => (release = liveFrames.claim(handler))
  // A screen that mounts late on a covered page must not take the frames from the one in front.
  if (usePage().isFront.value) claim()
  onPageShow(claim)
  onScopeDispose(() => release?.())
}

/** Receives every frame, whoever owns them, for as long as the screen is mounted. */
export function useFrameListener(handler: FrameHandler) {
  onScopeDispose(liveFrames.join(handler))
}

/** A frame handler that keeps these records current: `useLiveFrames(writeFramesInto(devices))`. */
export function writeFramesInto(
  devices: MaybeRefOrGetter<readonly Equipment[]>,
  options?: FrameOptions,
): FrameHandler {
  const index = computed(() => deviceIndex(toValue(devices)))
  return (frame) => void applyFrame(index.value, frame, options)
}

/**
 * Calls back with each value that a device reports, also one that repeats the last. The record has it by then;
 * what `takeReport` keeps out of the record is left out here too.
 */
export function useDeviceReports(
  device: MaybeRefOrGetter<Equipment>,
  listener: (fn: Report['fn'], value: string) => void,
  options?: FrameOptions,
) {
  const index = computed(() => deviceIndex([toValue(device)]))
  useFrameListener((frame) => {
    const value = asText(frame.payload.value)
    for (const { fn } of reportsOf(index.value, frame, options))
      if (!isOvertaken(fn, value)) listener(fn, value)
  })
}
