import type { LockIdOwner } from '@/types/deviceRecords'
import type { Equipment } from '@/types/records'
import { asText, asWholeNumber } from '@/utils/values'
import { isKeyedModel } from './lockModel'

/** A way of opening that can be enrolled for a member. */
export interface UnlockType {
  number: number
  name: string
  /** What its section or tab reads. */
  label: string
  icon: string
}

/** By type number, from 1. The last two are never enrolled and appear only in the records. */
const NAMES = [
  '指纹解锁',
  '密码解锁',
  '卡片解锁',
  '人脸解锁',
  '钥匙解锁',
  '管理员密码解锁',
  '动态密码解锁',
  '远程解锁',
]
const ICONS = ['fingerprint', 'passw', 'card', 'face', 'key', 'manage']
const CARD = 3

const nameOf = (types: unknown) => NAMES[(asWholeNumber(types) ?? 0) - 1] ?? '开门'

export function unlockTypeList(lock: Pick<Equipment, 'model'>, saysSwipeCard = false): UnlockType[] {
  const isKeyed = isKeyedModel(lock)
  return (isKeyed ? [1, 2, 3, 5, 6] : [1, 2, 3, 4]).map((number) => ({
    number,
    name: nameOf(number),
    label: number === CARD && (isKeyed || saysSwipeCard) ? '刷卡解锁' : nameOf(number),
    icon: `/static/smartDoorLockImgs/${ICONS[number - 1]}-img-on.png`,
  }))
}

/** Digits only, without leading zeros. */
export const checkNumber = (typed: string) => typed.replace(/\D/g, '').replace(/^0+(?=\d)/, '')

/** Who opened the door with this unlock ID, and how. */
export function whoOpened(owners: readonly LockIdOwner[], unlockId: string) {
  const id = asWholeNumber(unlockId)
  const owner = id === undefined ? undefined : owners.find(({ info }) => asWholeNumber(info) === id)
  return { name: asText(owner?.user_info), title: nameOf(owner?.types) }
}
