import type { MaybeRefOrGetter } from 'vue'
import type { Equipment } from '@/types/records'
import { CURTAIN_TAGS } from '@/utils/covers/wiring'
import { log } from '@/utils/log'
import { refinedControls, useCover, type CoverButton } from './useCover'
import { useMotor } from './useMotor'
import { useRun } from './useRun'

const tags = { ...CURTAIN_TAGS, pause: CURTAIN_TAGS.switch }

/** A curtain whose halves part from the middle. Its picture waits for the reply and jumps to each report. */
export function usePhoneCurtain(device: MaybeRefOrGetter<Equipment>) {
  const cloth = useRun()
  const cover = useCover(device, useMotor(device, { takes: 'last', tags }), cloth, {
    whileHeld: 'waits',
    highlightsAt: 'reply',
    reportsHighlight: true,
    reportsStop: true,
  })
  return { cover, cloth }
}

/** The same curtain with a picture that starts moving at the tap and animates to each report. */
export function usePadCurtain(device: MaybeRefOrGetter<Equipment>) {
  const cloth = useRun()
  const motor = useMotor(device, { takes: 'first', pausesByFirstEntry: true, tags })
  const curtain = useCover(device, motor, cloth, {
    ownBounds: true,
    movesAtTap: true,
    whileHeld: 'trails',
    showReported: cloth.runTo,
  })

  function press(button: CoverButton) {
    log(tags.switch, button === 'open' ? '打开' : button === 'close' ? '关闭' : '暂停')
    return curtain.press(button)
  }

  const cover = refinedControls(
    () => curtain,
    () => ({ press }),
  )
  return { cover, cloth }
}
