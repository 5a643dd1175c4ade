import { computed, shallowRef, toValue, type MaybeRefOrGetter } from 'vue'
import { useLatest } from '@/composables/useLatest'
import type { VersionEntry } from '@/types/deviceRecords'
import type { Equipment } from '@/types/records'
import { askList } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { isInEngineerMode } from '@/utils/rights'
import { session } from '@/utils/session'

/** A device's firmware modules as the server lists them. Nothing is asked before `load`. */
export function useFirmwareModules(device: MaybeRefOrGetter<Pick<Equipment, 'equipment_id'>>) {
  const modules = shallowRef<VersionEntry[]>([])
  const begin = useLatest()
  /** Firmware is for engineers and the engineer mode, and only the cloud has any. */
  const isDebug = computed(() => session.user.online && isInEngineerMode())

  async function load() {
    const isCurrent = begin()
    const { equipment_id } = toValue(device)
    const list = await askList(cloudApi.getDeviceVersion, { equipment_id }, { tag: '[获取设备版本]' })
    if (list && isCurrent()) modules.value = list
  }

  return { modules, isDebug, load }
}
