// The pictures that the user has chosen for devices, kept on this phone.
import { storage } from '@/platform/storage'
import type { Equipment, Id } from '@/types/records'
import { deviceTypeCatalog } from '@/utils/deviceTypeCatalog'
import { asRecords, asText, sameValue } from '@/utils/values'

const KEY = 'deviceImgSource'

const entries = () => asRecords(storage.get(KEY))
const entryOf = (equipmentId: Id) => entries().find(({ id }) => sameValue(id, equipmentId))

export const devicePictures = {
  /** The chosen picture's path; '' when there is none. */
  of: (equipmentId: Id) => asText(entryOf(equipmentId)?.imgUrl),

  /** The name of the kind that stands for the device. It is guessed only while nothing at all was chosen. */
  kindOf(device: Equipment) {
    const stored = entryOf(device.equipment_id)
    const fits = (name: string) =>
      entries().length > 0 ? name === stored?.name : device.category_name.includes(name)
    return deviceTypeCatalog.getDeviceType().find(({ name }) => fits(name))?.name
  },

  choose(equipmentId: Id, { name, imgUrl }: { name: string; imgUrl: string }) {
    const old = entryOf(equipmentId)
    const entry = { id: equipmentId, name, imgUrl }
    storage.set(KEY, old ? entries().map((each) => (each === old ? entry : each)) : [...entries(), entry])
  },

  forget(equipmentId: Id) {
    const old = entryOf(equipmentId)
    if (old)
      storage.set(
        KEY,
        entries().filter((each) => each !== old),
      )
  },
}
