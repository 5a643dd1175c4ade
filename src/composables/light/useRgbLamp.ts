import type { MaybeRefOrGetter } from 'vue'
import type { Equipment } from '@/types/records'
import type { Hsb } from '@/utils/colours'
import { WHITE_CHANNEL } from '@/utils/light/favouriteColours'
import { useFavouriteColours } from './useFavouriteColours'
import { useLampLevel } from './useLampLevel'
import { useLampPower, type PowerOptions } from './useLampPower'
import { useRgbColour } from './useRgbColour'

interface RgbLampOptions extends PowerOptions {
  /** Brings what the lamp reports within its functions' bounds. */
  clamps?: boolean
  /** Which colour becomes a favourite: the last from the wheel, or the last favourite, unless the lamp reported since. */
  saves: 'lastPicked' | 'lastChosen'
}

/** An RGBW lamp: its colour with favourites, its white channel, and what any lamp may have. */
export function useRgbLamp(
  device: MaybeRefOrGetter<Equipment>,
  { clamps, saves, ...options }: RgbLampOptions,
) {
  const { takes } = options
  const power = useLampPower(device, options)
  const colour = useRgbColour(device, { takes })
  const white = useLampLevel(device, '白光', { tag: '[灯光白光]', clamps, takes })

  const favourites = useFavouriteColours({
    hasWhite: () => white.record !== undefined,
    colourToSave: colour[saves],
    onChoose(entry) {
      if (!power.isOn) return
      void (entry.name === WHITE_CHANNEL.name ? white.send(white.value) : colour.chooseFavourite(entry.color))
    },
  })

  function pickColour(picked: Hsb) {
    favourites.unselect()
    void colour.pick(picked)
  }

  return {
    power,
    brightness: useLampLevel(device, '亮度', { clamps, takes }),
    temperature: useLampLevel(device, '色温', { tag: '[灯光色温]', clamps, takes }),
    colour,
    white,
    favourites,
    pickColour,
  }
}
