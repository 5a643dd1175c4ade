import { storage } from '@/platform/storage'
import { isBlank } from '@/utils/names'
import { session } from '@/utils/session'
import { asRecords, asText } from '@/utils/values'

export interface CameraEntry {
  name: string
  video_url: string
}

const storageKey = () => `video_info${session.user.home}`

/** The current home's camera address book, which lives on this device alone. */
export const cameraList = {
  /** Reactive. */
  get entries(): CameraEntry[] {
    return asRecords(storage.get(storageKey())).map((entry) => ({
      name: asText(entry.name),
      video_url: asText(entry.video_url),
    }))
  },

  store: (entries: CameraEntry[]) => storage.set(storageKey(), entries),

  /** Puts an entry in the place of the one at `index`, or else at the end. */
  save(entry: CameraEntry, index = -1) {
    const { entries } = cameraList
    entries[index in entries ? index : entries.length] = { ...entry }
    cameraList.store(entries)
  },

  remove: (index: number): void =>
    void cameraList.store(cameraList.entries.filter((_, other) => other !== index)),

  /** Why an entry can't be saved, or nothing when it can. */
  complaintAbout({ name, video_url }: CameraEntry) {
    if (isBlank(name)) return '名称不能为空!'
    return isBlank(video_url) ? '地址不能为空!' : undefined
  },
}
