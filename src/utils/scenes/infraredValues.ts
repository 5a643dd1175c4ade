import type { SceneFuncItem } from '@/types/scenes'
import { deviceTypeCatalog } from '@/utils/deviceTypeCatalog'
import { infraredValueToEdit, infraredValueToSave } from '@/utils/infrared/actionValues'
import { SYNC } from './itemValues'

// The actions of infrared appliances travel in hexadecimal. "~" is no code, not even for a temperature.
const isCoded = (item: SceneFuncItem) =>
  deviceTypeCatalog.filterInfraredType(item.category_id) && item.value !== SYNC

/** An action's value as it is sent. */
export const encodedValue = (item: SceneFuncItem) => (isCoded(item) ? infraredValueToSave(item) : item.value)

/** The value with which an action arrived, as it is edited. */
export const decodedValue = (item: SceneFuncItem) => (isCoded(item) ? infraredValueToEdit(item) : item.value)
