import type { VersionEntry } from '@/types/deviceRecords'
import { asText } from '@/utils/values'
import { hasNewerVersion, hasVersionId, versionText } from './versions'

const WHOLE_DEVICE = 'websocketWirelServer025'
const LISTED_LAST = 'websocketWirelServer'

/** A module as the update page shows it; the versions are display texts. */
export interface ModuleRow extends VersionEntry {
  ver_id: string | number
  isUpdatable: boolean
}

export const upgradesAsWhole = (entries: readonly VersionEntry[]) =>
  entries.some(({ types }) => types === WHOLE_DEVICE)

/** In the order in which they are shown and upgraded. */
export function moduleRows(entries: readonly VersionEntry[]) {
  const rows = entries.map((entry): ModuleRow => ({
    ...entry,
    ver_id: entry.ver_id ?? '',
    name: asText(entry.name),
    ver: versionText(entry.ver),
    new_ver: versionText(entry.new_ver),
    isUpdatable: hasVersionId(entry) && hasNewerVersion(entry),
  }))
  const isLast = ({ types }: ModuleRow) => types === LISTED_LAST
  return [...rows.filter((row) => !isLast(row)).reverse(), ...rows.filter(isLast)]
}
