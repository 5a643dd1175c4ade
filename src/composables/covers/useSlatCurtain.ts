import { computed, ref, type MaybeRefOrGetter } from 'vue'
import type { Equipment } from '@/types/records'
import { CURTAIN_TAGS, type Wiring } from '@/utils/covers/wiring'
import { CONTROL, optionNamed } from '@/utils/deviceFunctions'
import { asWholeNumber } from '@/utils/values'
import { refinedControls, useCover, type CoverButton } from './useCover'
import { useCoverFunction, useMotor } from './useMotor'
import { useRun } from './useRun'

const wiring: Wiring = { takes: 'last', among: CONTROL, tags: CURTAIN_TAGS }

interface SlatOptions {
  highlights?: boolean
  /** A pause after a turn stops the curtain as well. */
  pauseAlwaysStops?: boolean
}

/** A curtain that turns its slats as well as it moves. A pause is meant for whichever was tapped last. */
function useSlatCurtain(device: MaybeRefOrGetter<Equipment>, angleName: string, options: SlatOptions) {
  const sheet = useRun()
  const angle = useCoverFunction(device, angleName, wiring)
  const turnedLast = ref(false)
  const cover = useCover(device, useMotor(device, wiring), sheet, {
    highlightsAt: options.highlights ? 'reply' : undefined,
    switchPlaces: true,
    pauseStops: () => options.pauseAlwaysStops || !turnedLast.value,
  })

  function press(button: CoverButton) {
    if (button !== 'pause') turnedLast.value = false
    return cover.press(button)
  }

  function turn(option: string) {
    turnedLast.value = true
    return angle.choose(option, { tag: CURTAIN_TAGS.switch })
  }

  return { cover, sheet, angle, turnedLast, press, turn }
}

/** A blind of horizontal slats. The device doesn't tell their angle, so they start shut. */
export function useShutterCurtain(
  device: MaybeRefOrGetter<Equipment>,
  options: SlatOptions & { widestTilt: number },
) {
  const slats = useSlatCurtain(device, '角度调节', options)
  const tilt = useRun()

  async function press(button: CoverButton) {
    if ((await slats.press(button)) && button === 'pause' && slats.turnedLast.value) tilt.stop()
  }

  async function turn(option: string) {
    if (await slats.turn(option)) tilt.runTo(option === '角度上' ? options.widestTilt : 0)
  }

  const cover = refinedControls(
    () => slats.cover,
    () => ({ press }),
  )
  return { cover, sheet: slats.sheet, tilt, turn }
}

/** The side to which vanes turn for a value of "左右调光暗". */
const sideOf = (value: number | undefined) => (value === undefined || value === -1 ? 0 : value === 1 ? 1 : -1)

/** A curtain of vertical vanes. With `swings` they keep swinging after a turn, until a button is tapped. */
export function useDreamsCurtain(
  device: MaybeRefOrGetter<Equipment>,
  options: SlatOptions & { swings?: boolean },
) {
  const { angle, ...vanes } = useSlatCurtain(device, '左右调光暗', options)
  const swing = ref(0)
  const side = computed(() => sideOf(options.swings && angle.number ? 1 : angle.number))

  function press(button: CoverButton) {
    swing.value = 0
    return vanes.press(button)
  }

  async function turn(option: string) {
    if (!(await vanes.turn(option)) || !options.swings) return
    swing.value = sideOf(asWholeNumber(optionNamed(angle.record, option)?.value) ?? 0)
  }

  const cover = refinedControls(
    () => vanes.cover,
    () => ({ press }),
  )
  return { cover, sheet: vanes.sheet, side, swing, turn }
}
