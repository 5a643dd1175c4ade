// The user's own colours: one list for every colour lamp, home and account on this phone.
import { storage } from '@/platform/storage'
import { pureHue, type Hsb } from '@/utils/colours'
import { asNumber, asRecord, asRecords, clamp } from '@/utils/values'

export interface FavoriteColorEntry {
  /** The letter of a fixed entry; empty for the user's own. */
  name: string
  color: Hsb
  /** True for the user's own, which are stored and can be deleted. */
  isEnble: boolean
}

const KEY = 'localFavoriteColor'
const MOST_COLOURS = 10

export const PRIMARIES: FavoriteColorEntry[] = [
  { name: 'R', color: pureHue(0), isEnble: false },
  { name: 'G', color: pureHue(120), isEnble: false },
  { name: 'B', color: pureHue(240), isEnble: false },
]

/** Stands for the lamp's white channel, not for a colour. */
export const WHITE_CHANNEL: FavoriteColorEntry = { name: 'W', color: { h: 0, s: 0, b: 100 }, isEnble: false }

const ownEntry = (color: Hsb): FavoriteColorEntry => ({ name: '', color, isEnble: true })

export function savedColours() {
  return asRecords(storage.get(KEY)).flatMap((entry) => {
    const [h, s, b] = ['h', 's', 'b'].map((part) => asNumber(asRecord(entry.color)[part]))
    if (h === undefined || s === undefined || b === undefined) return []
    return ownEntry({ h: clamp(h, 0, 360), s: clamp(s, 0, 100), b: clamp(b, 0, 100) })
  })
}

/** False when the list is full. */
export function saveColour(color: Hsb) {
  const saved = savedColours()
  if (saved.length >= MOST_COLOURS) return false
  storage.set(KEY, [...saved, ownEntry(color)])
  return true
}

export function forgetColour(index: number) {
  storage.set(
    KEY,
    savedColours().filter((_, other) => other !== index),
  )
}
