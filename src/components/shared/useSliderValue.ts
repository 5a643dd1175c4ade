import { computed, ref, watch } from 'vue'
import { usePointerDrag, type DragPoint } from '@/composables/usePointerDrag'
import { valueAfterKey, type SliderScale } from '@/utils/sliderScale'

interface Slider {
  value: () => number
  scale: () => SliderScale
  enabled: () => boolean
  valueAt: (point: DragPoint) => number
  onChanging: (value: number) => void
  onChanged: (value: number) => void
  onCancel: () => void
}

/** What a slider shows: the host's value, except while a finger or a key holds it. */
export function useSliderValue(slider: Slider) {
  const hostValue = () => (Number.isFinite(slider.value()) ? slider.value() : slider.scale().min)
  const shown = ref(hostValue())
  const isKeyHeld = ref(false)
  /** The host's value before the press, or the last one since that wasn't the gesture's own echo. */
  let reported = shown.value
  let missedReport = false

  function show(value: number) {
    shown.value = value
    slider.onChanging(value)
  }

  function finish() {
    missedReport = false
    slider.onChanged(shown.value)
  }

  const drag = usePointerDrag({
    axis: 'x',
    enabled: slider.enabled,
    onStart(point) {
      reported = hostValue()
      show(slider.valueAt(point))
    },
    onMove: (point) => show(slider.valueAt(point)),
    onEnd: finish,
    onCancel() {
      missedReport = false
      show(reported)
      slider.onCancel()
    },
  })
  const isHeld = computed(() => drag.isDragging.value || isKeyHeld.value)

  function reset() {
    missedReport = isHeld.value
    if (!isHeld.value) shown.value = hostValue()
  }

  watch(hostValue, (value) => {
    if (value !== shown.value) reported = value
    reset()
  })
  // Shows a report that was held back while a finger only scrolled past.
  watch(isHeld, () => missedReport && reset())

  function keydown(event: KeyboardEvent) {
    const value = slider.enabled() ? valueAfterKey(event.key, shown.value, slider.scale()) : undefined
    if (value === undefined) return
    event.preventDefault()
    if (value === shown.value) return
    isKeyHeld.value = true
    show(value)
  }

  function releaseKey() {
    if (!isKeyHeld.value) return
    isKeyHeld.value = false
    finish()
  }

  return {
    shown,
    isHeld,
    reset,
    listeners: { ...drag.listeners, keydown, keyup: releaseKey, blur: releaseKey },
  }
}
