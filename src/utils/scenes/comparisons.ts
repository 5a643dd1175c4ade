import { AIR_BOX, ANDROID_GATEWAY, MUSIC_PLAYER } from '@/utils/categories'
import { sameValue } from '@/utils/values'
import type { Comparison } from './itemValues'

const READINGS = ['室温', '湿度', '电量']
const namesWithoutSync = { phone: READINGS, pad: [...READINGS, 'PM2.5', '二氧化碳', 'TVOC'] }
const CATEGORIES_WITHOUT_SYNC = [AIR_BOX, MUSIC_PLAYER, ANDROID_GATEWAY]

const withholdsSync = (actName: string, category: unknown, size: 'phone' | 'pad') =>
  namesWithoutSync[size].includes(actName) || CATEGORIES_WITHOUT_SYNC.some((id) => sameValue(id, category))

/** How a number of an automation can be compared. */
export function comparisonChoices(
  actName: string,
  category: unknown,
  isAction: boolean,
  size: 'phone' | 'pad',
) {
  const choices: Comparison[] = isAction ? ['同步', '等于'] : ['同步', '小于', '等于', '大于']
  return choices.slice(withholdsSync(actName, category, size) ? 1 : 0)
}

/** The pad's value setter offers the same with "同步" last, and to every action. */
export function setterComparisons(actName: string, category: unknown, isAction: boolean): Comparison[] {
  if (isAction) return ['等于', '同步']
  return withholdsSync(actName, category, 'pad') ? ['小于', '等于', '大于'] : ['小于', '等于', '大于', '同步']
}
