import { storage } from '@/platform/storage'
import { asRecord, isRecord, sameValue } from './values'

const KEY = 'equipment_online'

/** Which devices the server can reach, by `ref_num`. The live-update socket alone writes it. */
export const onlineMap = {
  isStored: () => isRecord(storage.get(KEY)),

  /** A device that the map doesn't know counts as online. */
  isOnline: (refNum: string) => !sameValue(asRecord(storage.get(KEY))[refNum], 0),

  merge(onlineList: unknown) {
    if (isRecord(onlineList)) storage.set(KEY, { ...asRecord(storage.get(KEY)), ...onlineList })
  },
}
