import { computed, onScopeDispose, toRaw, toValue, type MaybeRefOrGetter } from 'vue'
import { onPageShow, usePage } from '@/platform/pageStack'
import type { Equipment, EquipmentAct } from '@/types/records'
import { applyFrame, deviceIndex, type FrameOptions } from '@/utils/deviceFrames'
import { holdRecords, onReport } from '@/utils/lateReports'
import { liveFrames, type FrameHandler } from '@/utils/liveFrames'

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

/** Keeps these records in step with commands that were sent from others of the same devices. */
export function useAcceptedValues(devices: MaybeRefOrGetter<readonly Equipment[]>) {
  onScopeDispose(holdRecords(() => toValue(devices)))
}

/** Calls back with each value that the device reports, also one that repeats the last. The record has it by then. */
export function useDeviceReports(device: MaybeRefOrGetter<Equipment>, listener: (fn: EquipmentAct) => void) {
  onScopeDispose(onReport((report) => toRaw(report.device) === toRaw(toValue(device)) && listener(report.fn)))
}
