import { computed, reactive, toValue, watch, type MaybeRefOrGetter } from 'vue'
import { useFoundFunction } from '@/composables/useFunction'
import { useDeviceReports } from '@/composables/useLiveFrames'
import type { Equipment } from '@/types/records'
import { switchState } from '@/utils/cardState'
import { readPosition } from '@/utils/covers/positions'
import { wiredFunction, type CoverAction, type Wiring } from '@/utils/covers/wiring'
import { CONTROL, optionNamed } from '@/utils/deviceFunctions'

export type MotorReport = 'switch' | 'position' | 'other'

/** One control of a cover. Its commands are those of a control, whatever its record says. */
export function useCoverFunction(device: MaybeRefOrGetter<Equipment>, name: string, wiring: Wiring) {
  return useFoundFunction(device, () => wiredFunction(toValue(device), name, wiring), {
    operation: 'controlDevice',
    isSet: CONTROL,
  })
}

/** A cover's motor: its commands, and what it reports. It knows nothing of pictures. */
export function useMotor(device: MaybeRefOrGetter<Equipment>, wiring: Wiring) {
  const { layer = '', switchName = `${layer}开关`, tags } = wiring
  const power = useCoverFunction(device, switchName, wiring)
  const pause = useCoverFunction(device, `${layer}暂停`, wiring)
  const place = useCoverFunction(device, `${layer}位置`, wiring)

  function entryOf(action: CoverAction) {
    if (action !== 'pause') return optionNamed(power.record, action === 'open' ? '开' : '关')
    return wiring.pausesByFirstEntry ? pause.options[0] : optionNamed(pause.record, '暂停')
  }

  function onReport(listener: (report: MotorReport) => void) {
    let lastReported: string | undefined
    useDeviceReports(device, (fn) => {
      if (fn === place.record) lastReported = place.value
      if (fn.is_set !== CONTROL) return
      listener(fn === place.record ? 'position' : fn === power.record ? 'switch' : 'other')
    })
    // A position that was missed while the socket was down comes into the record without a frame.
    watch([() => place.record, () => place.value], ([record, value], [recordBefore]) => {
      if (record === recordBefore && value !== lastReported) listener('position')
      lastReported = undefined
    })
  }

  return reactive({
    hasPosition: computed(() => place.exists),
    /** As last reported: a position that was sent is pending until then. */
    position: computed(() => readPosition(place.value)),
    bounds: computed(() => place.bounds),
    isOpen: computed(() => switchState(power.record)),
    isSwitchKnown: computed(() => power.option !== undefined),
    can: (action: CoverAction) => entryOf(action) !== undefined,
    send: (action: CoverAction) =>
      action === 'pause'
        ? pause.send(entryOf(action)?.value, { tag: tags.pause, keep: false })
        : power.send(entryOf(action)?.value, { tag: tags.switch }),
    sendPosition: (position: number) => place.send(position, { tag: tags.position, keep: false }),
    onReport,
  })
}

export type Motor = ReturnType<typeof useMotor>
