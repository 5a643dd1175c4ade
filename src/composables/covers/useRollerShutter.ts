/*
 * Builds a shutter's cover whose slider is held back until the limits are set, with an extra
 * button for the best position. The shared builder checks the limits before a release and before
 * the goTo it returns. Its callers make the run that draws the sheet and pass the options in which
 * phone and pad differ.
 */
import { computed, toValue, type MaybeRefOrGetter } from 'vue'
import { useFoundFunction, useFunction } from '@/composables/useFunction'
import { toast } from '@/platform/feedback'
import type { Equipment } from '@/types/records'
import { wiredFunction, type Wiring } from '@/utils/covers/wiring'
import { sameValue } from '@/utils/values'
import { refinedControls, useCover, type CoverButton, type CoverOptions } from './useCover'
import { useMotor, type Motor } from './useMotor'
import { useRun, type Run } from './useRun'

const PAD_RUN_MS = 20_000

/** A shutter takes positions only once its limits are set, if it reports whether they are. */
function useRollerShutter(
  device: MaybeRefOrGetter<Equipment>,
  sheet: Run,
  takes: Wiring['takes'],
  optionsFor: (motor: Motor, knowsPositions: () => boolean) => CoverOptions,
) {
  const tags = { switch: '[卷帘开关控制]', pause: '[窗帘暂停控制]', position: '[卷帘位置控制]' }
  const wiring: Wiring = { takes, pausesByFirstEntry: true, tags }
  const limits = useFunction(device, '有无限位')
  const best = useFoundFunction(device, () => wiredFunction(toValue(device), '最佳位置', wiring))
  // A device without the limits function counts as ready; with one, any number but 1, or none at
  // all, counts as not ready.
  const knowsPositions = () => !limits.exists || limits.number === 1
  const motor = useMotor(device, wiring)
  const shutter = useCover(device, motor, sheet, {
    highlightsAt: 'tap',
    knowsPositions,
    ...optionsFor(motor, knowsPositions),
  })

  function checkLimits() {
    if (!knowsPositions()) toast('请先设置上、下限位!')
    return knowsPositions()
  }

  function press(button: CoverButton) {
    if (button !== 'best') return shutter.press(button)
    // Marked before anything is sent, so the button lights up even when there is no best position
    // and the press gives false.
    shutter.highlighted = button
    return best.number !== undefined && shutter.goTo(best.number)
  }

  const release = (position: number) => (checkLimits() ? shutter.release(position) : shutter.leave(position))
  const cover = refinedControls(
    () => shutter,
    () => ({ press, release }),
  )
  return { shutter, cover, goTo: (position: number) => checkLimits() && shutter.goTo(position) }
}

/** The number doesn't change during the animation, and then takes its end position. */
export function usePhoneRollerShutter(device: MaybeRefOrGetter<Equipment>) {
  // Called when a run ends or is stopped, with a whole number: a sheet stopped at 42.6 gives 43. A
  // run replaced by another calls nothing.
  const sheet = useRun((position) => {
    shutter.figure = position
    shutter.highlighted = 'pause'
  })
  const { shutter, cover } = useRollerShutter(device, sheet, 'last', (motor) => ({
    reportsHighlight: true,
    reportsStop: true,
    // Without a duration the sheet moves by one each 100 ms, so 0 to 100 takes 10 seconds.
    showSwitched: (end) => motor.isSwitchKnown && sheet.runTo(end),
  }))
  return { cover, sheet }
}

export function usePadRollerShutter(device: MaybeRefOrGetter<Equipment>) {
  const sheet = useRun()
  const style = useFunction(device, '窗帘样式')
  const { cover, goTo } = useRollerShutter(device, sheet, 'first', (_, knowsPositions) => ({
    movesAtTap: true,
    // The same for any distance, so a short way is drawn slower than a long one.
    durationTo: () => PAD_RUN_MS,
    switchPlaces: () => !knowsPositions(),
  }))
  return { cover, sheet, goTo, isTilted: computed(() => sameValue(style.value, 0)) }
}
