/*
 * Joins the fixed swatches and the stored colours into one list and keeps the selection as an
 * index into it. The fixed ones come first, which is what lets `deleteSelected` work out a stored
 * colour's own position. What a chosen entry does to the lamp is left to `onChoose`.
 */
import { computed, reactive, ref } from 'vue'
import { toast } from '@/platform/feedback'
import type { Hsb } from '@/utils/colours'
import {
  forgetColour,
  PRIMARIES,
  saveColour,
  savedColours,
  WHITE_CHANNEL,
  type FavoriteColorEntry,
} from '@/utils/light/favouriteColours'

const NONE = -1

interface FavouriteOptions {
  hasWhite: () => boolean
  colourToSave: () => Hsb
  onChoose: (entry: FavoriteColorEntry) => void
}

/** The row of swatches of an RGBW lamp: R, G, B, W where the lamp has it, then the user's own. */
export function useFavouriteColours({ hasWhite, colourToSave, onChoose }: FavouriteOptions) {
  const fixed = computed(() => (hasWhite() ? [...PRIMARIES, WHITE_CHANNEL] : PRIMARIES))
  const entries = computed(() => [...fixed.value, ...savedColours()])
  const selected = ref(NONE)
  // With nothing selected the lookup at -1 finds no entry, so this is false.
  const canDelete = computed(() => entries.value[selected.value]?.isEnble === true)

  const unselect = () => void (selected.value = NONE)

  function choose(entry: FavoriteColorEntry, index: number) {
    selected.value = index
    onChoose(entry)
  }

  function add() {
    if (!saveColour(colourToSave())) toast('已保存到最大限度!')
  }

  function deleteSelected() {
    if (!canDelete.value) return
    // With four fixed swatches, index 5 in the row is stored colour 1.
    forgetColour(selected.value - fixed.value.length)
    // Otherwise the index would stay on whichever entry moves into the gap.
    unselect()
  }

  return reactive({ entries, selected, canDelete, choose, unselect, add, deleteSelected })
}

export type FavouriteColours = ReturnType<typeof useFavouriteColours>
