/*
 * Turns a push window's travel time in seconds into run lengths, so that the drawn leaf moves at
 * the motor's pace. Both exports share one builder that joins motor, leaf and cover, and they
 * differ in how functions are found, in rounding and in cover options. The phone's variant also
 * lays its own press over the shared cover.
 */
import { computed, toValue, watch, type MaybeRefOrGetter } from 'vue'
import { useFunction } from '@/composables/useFunction'
import type { Equipment } from '@/types/records'
import type { Wiring } from '@/utils/covers/wiring'
import { CONTROL, SETTING } from '@/utils/deviceFunctions'
import { refinedControls, useCover, type CoverButton, type CoverOptions } from './useCover'
import { useMotor } from './useMotor'
import { useRun } from './useRun'

const USUAL_TRAVEL_SECONDS = 30

/** A window opener. Its position is how far the leaf is open, and its settings give hinge and pace. */
function usePushWindow(
  device: MaybeRefOrGetter<Equipment>,
  finding: Pick<Wiring, 'takes' | 'among'>,
  options: CoverOptions & { roundSeconds: (seconds: number) => number },
) {
  const tags = { switch: '[推窗器开关]', pause: '[推窗器暂停]', position: '[推窗器位置]' }
  const motor = useMotor(device, { ...finding, pausesByFirstEntry: true, tags })
  const direction = useFunction(device, '开启方向', { among: SETTING })
  const travel = useFunction(device, '行程长度', { among: SETTING })
  const leaf = useRun()

  const secondsFor = (percent: number) => (Math.max(0, travel.number ?? USUAL_TRAVEL_SECONDS) * percent) / 100
  const timeFromShut = (position: number) => 1000 * Math.round(secondsFor(position))

  let runTime = 0
  // Sets how long a run started by a button lasts. With 25 seconds of travel and a position of 50
  // it gives 12000 ms rounded down, or 13000 rounded to the nearest; at position 0, or without a
  // travel function, it takes the full way.
  function reckonRunTime() {
    const { position = 0 } = motor
    runTime = 1000 * options.roundSeconds(secondsFor(travel.exists && position > 0 ? position : 100))
  }
  // Must run at once, since runTime is 0 until then. A later report on the same device object
  // leaves it as it was.
  watch(() => toValue(device), reckonRunTime, { immediate: true })

  const opener = useCover(device, motor, leaf, {
    ...options,
    openAt: 100,
    pauseStops: () => false,
    // A target of 0 would give no time, so closing is timed by the position being left: from 40,
    // with 30 seconds of travel, 12 seconds.
    durationTo: (target, cause) =>
      cause === 'button' ? runTime : timeFromShut(target || (motor.position ?? 0)),
    // Never slower than the motor, or the leaf would fall ever further behind the reports on the way.
    showReported: (position) =>
      leaf.runTo(
        position,
        Math.min(timeFromShut(position), 1000 * secondsFor(Math.abs(position - leaf.value))),
      ),
  })

  // Without a position, the switch alone tells how far it is open.
  const cover = refinedControls(
    () => opener,
    () => (opener.hasPosition ? {} : { figure: motor.isOpen ? 100 : 0 }),
  )
  const isLeftHinged = computed(() => direction.option !== undefined && direction.option.name !== '右')
  return { opener, cover, leaf, isLeftHinged }
}

export function usePhonePushWindow(device: MaybeRefOrGetter<Equipment>) {
  const options = { reportsHighlight: true, roundSeconds: Math.floor }
  const { opener, cover: usual, ...picture } = usePushWindow(device, { takes: 'last' }, options)

  async function press(button: CoverButton) {
    // The number goes straight to its end value without waiting for the leaf, and stays put when
    // the press fails.
    if ((await opener.press(button)) && button !== 'pause') opener.figure = button === 'open' ? 100 : 0
  }

  const cover = refinedControls(
    () => usual.value,
    () => ({ press }),
  )
  return { cover, ...picture }
}

export function usePadPushWindow(device: MaybeRefOrGetter<Equipment>) {
  const options = { highlightsAt: 'tap', whileHeld: 'waits', roundSeconds: Math.round } as const
  return usePushWindow(device, { takes: 'first', among: CONTROL }, options)
}
