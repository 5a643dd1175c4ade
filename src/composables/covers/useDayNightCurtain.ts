import { ref, type MaybeRefOrGetter } from 'vue'
import type { Equipment } from '@/types/records'
import { CURTAIN_TAGS } from '@/utils/covers/wiring'
import { CONTROL } from '@/utils/deviceFunctions'
import { refinedControls, useCover, type CoverButton } from './useCover'
import { useMotor } from './useMotor'
import { together, useRun } from './useRun'

/** Two layers with a switch each. The pause and the position are the device's, and work both. */
export function useDayNightCurtain(device: MaybeRefOrGetter<Equipment>, { highlights = false } = {}) {
  const isDay = ref(true)
  const highlighted = ref<CoverButton | undefined>(highlights ? 'pause' : undefined)
  const [day, night] = [useRun(), useRun()]
  const motorOf = (switchName: string) =>
    useMotor(device, { switchName, takes: 'last', among: CONTROL, tags: CURTAIN_TAGS })

  const both = useCover(device, motorOf('开关'), together(day, night), { showSwitched: () => undefined })
  // Reported positions come through `both`, which knows when a finger holds the slider.
  const asLayer = { switchPlaces: true, showReported: () => undefined }
  const dayCover = useCover(device, motorOf('日帘开关'), day, asLayer)
  const nightCover = useCover(device, motorOf('夜帘开关'), night, asLayer)

  async function press(button: CoverButton) {
    const worked = button === 'pause' ? both : isDay.value ? dayCover : nightCover
    if ((await worked.press(button)) && highlights) highlighted.value = button
  }

  const cover = refinedControls(
    () => both,
    () => ({ press, highlighted: highlighted.value }),
  )
  return { cover, isDay, day, night }
}
