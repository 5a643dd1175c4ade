import { storage } from '@/platform/storage'
import type { Id } from '@/types/records'
import { asRecords, asText, sameValue } from './values'

// A scene's background and icon exist only on this phone or pad.
const key = 'sceneImgs'

export const defaultPictures = {
  phone: { img: '/static/sceneImgs/s-back-1.png', icon: '/static/sceneImgs/s-icon-1.png' },
  pad: {
    img: '/static/padGroupImgs/autoEditorImgs/sceneBackImg13.png',
    icon: '/static/sceneImgs/s-icon-1.png',
  },
}

const entries = () => asRecords(storage.get(key))

export function scenePictures(id: Id, size: 'phone' | 'pad') {
  const entry = entries().find((stored) => sameValue(stored.id, id))
  return {
    img: asText(entry?.img) || defaultPictures[size].img,
    icon: asText(entry?.icon) || defaultPictures[size].icon,
  }
}

/** Replaces the scene's entry: without an `icon`, one that was stored is dropped. */
export function storeScenePictures(id: Id, pictures: { img: string; icon?: string }) {
  const list = entries()
  const place = list.findIndex((stored) => sameValue(stored.id, id))
  list[place < 0 ? list.length : place] = { id, ...pictures }
  storage.set(key, list)
}

export function forgetScenePictures(id: Id) {
  const others = entries().filter((stored) => !sameValue(stored.id, id))
  if (others.length < entries().length) storage.set(key, others)
}
