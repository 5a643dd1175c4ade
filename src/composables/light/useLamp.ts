/*
 * Puts together a lamp's controls, all on the same device and with the same `takes`. Switch and
 * levels come from their own composables, while colour is adapted here: its packed value is
 * unpacked for display and packed again before it is held or sent.
 */
import { computed, reactive, type MaybeRefOrGetter } from 'vue'
import type { Equipment } from '@/types/records'
import type { Hsb } from '@/utils/colours'
import { colorHS16, readHS16, type Decode } from '@/utils/colourValues'
import { useLampFunction } from './useLampFunction'
import { useLampLevel } from './useLampLevel'
import { useLampPower, type PowerOptions } from './useLampPower'

interface LampOptions extends PowerOptions {
  /** Brings what the lamp reports within its functions' bounds. */
  clamps?: boolean
  /**
   * Affects only how a colour is read; `colorHS16` packs what is sent without it.
   */
  decode?: Decode
}

/** A lamp with whichever it has of switch, brightness, colour temperature and colour. */
export function useLamp(device: MaybeRefOrGetter<Equipment>, { clamps, decode, ...options }: LampOptions) {
  const { takes } = options
  const packed = useLampFunction(device, '颜色', { tag: '[灯光颜色]', takes })

  // `clamps` also decides how a colour temperature of 0 is read: with bounds of 1 and 100, a
  // reported 0 shows as 100 instead of 1.
  return {
    power: useLampPower(device, options),
    brightness: useLampLevel(device, '亮度', { clamps, takes }),
    temperature: useLampLevel(device, '色温', { tag: '[灯光色温]', clamps, takes, reportsMaxAsZero: clamps }),
    colour: reactive({
      exists: computed(() => packed.record !== undefined),
      isShown: computed(() => packed.isShown),
      value: computed(() => packed.value),
      hsb: computed(() => readHS16(packed.value, decode)),
      hold: (colour: Hsb) => packed.hold(colorHS16(colour)),
      letGo: packed.letGo,
      send: (colour: Hsb) => packed.send(colorHS16(colour)),
    }),
  }
}
