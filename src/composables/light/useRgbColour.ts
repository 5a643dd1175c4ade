import { computed, reactive, shallowRef, watch, type MaybeRefOrGetter } from 'vue'
import { useFunction, type Lookup } from '@/composables/useFunction'
import { useDeviceReports } from '@/composables/useLiveFrames'
import type { Equipment } from '@/types/records'
import { pureHue, type Hsb } from '@/utils/colours'
import { colorHSB24, readHSB24 } from '@/utils/colourValues'
import { isHidden } from '@/utils/deviceFunctions'
import { LAMP_COMMAND } from './useLampFunction'

/** The colour of an RGBW lamp: a hue and saturation from the wheel or a favourite, and its level. */
export function useRgbColour(device: MaybeRefOrGetter<Equipment>, { takes }: Lookup) {
  const fn = useFunction(device, '颜色', {
    ...LAMP_COMMAND,
    takes,
    operation: 'controlDeviceBack',
    tag: '[灯光颜色]',
  })
  /** What the wheel shows, with the level as its brightness. */
  const shown = shallowRef(pureHue(0))
  const heldLevel = shallowRef<number>()
  /** The last colour read from the lamp, picked on the wheel or scaled by the level slider. */
  let saveHSB = pureHue(0)
  /** The last favourite chosen or, since the lamp last reported, the same object as `saveHSB`. */
  let resultHSB = saveHSB
  let unanswered = 0
  let lastSent: string | undefined

  function readLamp() {
    if (!fn.exists) return
    lastSent = undefined
    shown.value = readHSB24(fn.value)
    saveHSB = resultHSB = { ...shown.value, b: 100 }
  }

  watch(() => fn.record, readLamp, { immediate: true })
  // A host that loads its list again brings values without a report.
  watch(
    () => fn.value,
    (value) => unanswered === 0 && value !== lastSent && readLamp(),
  )
  useDeviceReports(device, (reported) => {
    // Until a colour is answered the record holds the one before it, and the knob would jump back.
    if (reported === fn.record || unanswered === 0) readLamp()
  })

  async function send(colour: Hsb, level = 100) {
    shown.value = { ...colour, b: level }
    unanswered++
    lastSent = String(colorHSB24(colour))
    await fn.send(lastSent)
    unanswered--
  }

  function pick(colour: Hsb) {
    saveHSB = { ...colour }
    return send(colour)
  }

  function chooseFavourite(colour: Hsb) {
    resultHSB = colour
    return send(colour)
  }

  function setLevel(level: number) {
    heldLevel.value = undefined
    // The wheel may show a favourite that the lamp hasn't reported yet.
    const { h, s } = shown.value
    Object.assign(saveHSB, { h, s, b: level })
    return send(saveHSB, level)
  }

  return reactive({
    isShown: computed(() => fn.exists && !isHidden(fn.record)),
    full: computed(() => ({ ...shown.value, b: 100 })),
    level: computed(() => heldLevel.value ?? shown.value.b),
    holdLevel: (level?: number) => void (heldLevel.value = level),
    lastPicked: () => ({ ...saveHSB }),
    lastChosen: () => ({ ...resultHSB }),
    pick,
    chooseFavourite,
    setLevel,
  })
}

export type RgbColour = ReturnType<typeof useRgbColour>
