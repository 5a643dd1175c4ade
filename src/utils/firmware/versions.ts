// Firmware versions travel as the hexadecimal text of a 16-bit number.
import type { VersionEntry } from '@/types/deviceRecords'
import { asText } from '@/utils/values'

const numberOf = (version: unknown) => parseInt(asText(version), 16)

/** "1203" reads "1.2.3"; what is no number reads "0.0.0". */
export function versionText(version: unknown) {
  const number = numberOf(version)
  return [(number >> 12) & 15, (number >> 8) & 15, number & 255].join('.')
}

/** Never true when one of the two versions is no number. */
export const hasNewerVersion = (entry: VersionEntry) => numberOf(entry.new_ver) > numberOf(entry.ver)

/** Only a module with a `ver_id` can be sent an upgrade. */
export const hasVersionId = (entry: VersionEntry) => entry.ver_id != null

/** What the settings' firmware row says: how many upgrades wait, or that there is nothing to open. */
export function firmwareSummary(modules: readonly VersionEntry[]) {
  const versionNum = modules.filter((entry) => hasVersionId(entry) && hasNewerVersion(entry)).length
  return { versionNum, isNV: versionNum === 0 && !modules.every(hasVersionId) }
}
