/*
 * Splits a mixed list into devices and scenes by the id key an item carries, keeping the order.
 */
import type { Equipment, Id } from '@/types/records'

export interface SortedScene {
  groups_func_id: Id
  groups_func_name: string
  room_id: Id
  room_name?: string
}

/** What a list manager is handed. */
export type ManagedItem = Equipment | SortedScene

/**
 * The key's presence decides, even if its value is undefined.
 */
export const devicesAmong = (items: readonly ManagedItem[]) =>
  items.filter((item): item is Equipment => 'equipment_id' in item)

export const scenesAmong = (items: readonly ManagedItem[]) =>
  items.filter((item): item is SortedScene => 'groups_func_id' in item)
