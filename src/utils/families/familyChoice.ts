/*
 * Holds which family cards each user wants, stored as a list of ids under a key that ends in
 * `session.user.user`. A flip rebuilds that list from the current options, stores it and only then
 * emits `aggregation`.
 */
import { storage } from '@/platform/storage'
import { appEvents } from '@/utils/appEvents'
import { session } from '@/utils/session'
import { asList, sameValue } from '@/utils/values'

/**
 * The index in this list is the id that gets stored, so reordering the names would reassign saved
 * choices.
 */
const NAMES = ['灯光聚合', '窗帘聚合', '地暖聚合', '空调聚合']

const storageKey = () => `device_aggregation${session.user.user}`

/** The families that this user wants as cards. */
export const familyChoice = {
  /** Reactive. */
  get options() {
    const chosen = asList(storage.get(storageKey()))
    return NAMES.map((name, id) => ({ id, name, status: chosen.some((each) => sameValue(each, id)) }))
  },

  flip(flipped: number) {
    const chosen = familyChoice.options.filter(({ id, status }) => (id === flipped ? !status : status))
    storage.set(
      storageKey(),
      chosen.map(({ id }) => id),
    )
    appEvents.emit('aggregation')
  },
}
