import { computed, ref, toValue, type MaybeRefOrGetter } from 'vue'
import type { Equipment } from '@/types/records'

/** The home screen's lists, which it keeps live. Given as a getter, they are followed through its reloads. */
export type SearchedLists = MaybeRefOrGetter<Equipment[][]>

/**
 * Finds devices by a part of their name, exactly as it was typed. Typing alone doesn't search. `floorName` is given
 * when the lists are only that floor's.
 */
export function useDeviceSearch(lists: SearchedLists = [], floorName = '') {
  const devices = computed(() => toValue(lists).flat())
  const searchContent = ref('')
  const sought = ref('')
  /** Counts the searches, so that each can start at the top of its list. */
  const round = ref(0)

  const found = computed(() =>
    sought.value === '' ? [] : devices.value.filter((each) => each.equipment_name.includes(sought.value)),
  )
  const emptyText = computed(() => (sought.value === '' ? '按名称查找设备' : `${floorName}没有找到相关设备`))

  function search() {
    sought.value = searchContent.value
    round.value++
  }

  return { devices, searchContent, found, emptyText, round, search }
}
