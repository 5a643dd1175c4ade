// The room temperature and humidity beside a panel's picture.
import type { Equipment } from '@/types/records'
import { HVAC_GATEWAY } from '@/utils/categories'
import { NO_READING } from '@/utils/readings'
import { CONTROL, lastFunction } from '@/utils/deviceFunctions'
import { asNumber } from '@/utils/values'

export interface PanelReading {
  label: string
  value: string
}

const readings = (read: (name: string) => PanelReading | undefined) => ({
  temperature: read('室温'),
  humidity: read('湿度'),
})

/** Numbers get one decimal; anything else is shown as it came. */
export const phoneReadings = (panel: Equipment) =>
  readings((label) => {
    const fn = panel.category_id === HVAC_GATEWAY ? undefined : lastFunction(panel, label, CONTROL)
    return fn && { label, value: asNumber(fn.value)?.toFixed(1) ?? (fn.value || NO_READING) }
  })

export const padReadings = (panel: Equipment) =>
  readings((name) => {
    const fn = lastFunction(panel, name)
    return fn && { label: fn.show_name, value: fn.value || NO_READING }
  })
