import { ref, toValue, watch, type MaybeRefOrGetter } from 'vue'
import type { Equipment } from '@/types/records'
import { readPosition } from '@/utils/covers/positions'
import { CURTAIN_TAGS } from '@/utils/covers/wiring'
import { lastFunction } from '@/utils/deviceFunctions'
import { refinedControls, useCover, type CoverOptions } from './useCover'
import { useMotor } from './useMotor'
import { together, useRun } from './useRun'

const LAYERS = ['双帘', '布帘', '纱帘'] as const
export const LAYER_CHOICES = LAYERS.map((layer) => ({ value: layer, label: layer }))

/** Cloth and gauze, each with a motor, and a third set of functions that works both. */
export function useDoubleCurtain(device: MaybeRefOrGetter<Equipment>) {
  const layer = ref<(typeof LAYERS)[number]>('双帘')
  const [cloth, gauze] = [useRun(), useRun()]
  const motorOf = (layer: string) => useMotor(device, { layer, takes: 'last', tags: CURTAIN_TAGS })
  const motors = { 双帘: motorOf('双帘'), 布帘: motorOf('布帘'), 纱帘: motorOf('纱帘') }
  // The layers also move apart, and then the pair's position is that of neither.
  const pair = Object.assign(together(cloth, gauze), {
    place(position: number | undefined) {
      cloth.place(motors.布帘.position ?? position)
      gauze.place(motors.纱帘.position ?? position)
    },
  })
  const pictures = { 双帘: pair, 布帘: cloth, 纱帘: gauze }

  function showChosen() {
    const { position } = motors[layer.value]
    if (position !== undefined) pictures[layer.value].place(position)
  }

  const usual: CoverOptions = { whileHeld: 'waits' }
  const covers = {
    双帘: useCover(device, motors.双帘, pair, usual),
    布帘: useCover(device, motors.布帘, cloth, usual),
    纱帘: useCover(device, motors.纱帘, gauze, usual),
  }
  // After the covers, which have each read the record: the chosen one wins.
  watch(() => toValue(device), showChosen, { immediate: true, flush: 'post' })
  watch(layer, (chosen) => chosen === '双帘' || pictures[chosen].isRunning || showChosen())

  /** A pair without a position of its own shows that of the layer that is listed last. */
  function figure() {
    const shown = covers[layer.value]
    if (layer.value !== '双帘' || shown.hasPosition || shown.isHeld) return shown.figure
    return readPosition(lastFunction(toValue(device), ['布帘位置', '纱帘位置'])?.value) ?? shown.figure
  }

  const cover = refinedControls(
    () => covers[layer.value],
    () => ({ figure: figure(), hasPosition: LAYERS.some((each) => motors[each].hasPosition) }),
  )
  return { cover, layer, cloth, gauze }
}
