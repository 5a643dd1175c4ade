// Which functions of a device can become conditions or actions, and with which range.
import type { Equipment, EquipmentAct, ValueRangeEntry } from '@/types/records'
import { ARMING_UNIT } from '@/utils/categories'
import { hasMasterSwitch } from '@/utils/controllerParts'
import { ALARM_PUSH, controlsOf, findFunction, isHidden, rangeOf, SETTING } from '@/utils/deviceFunctions'
import { deviceTypeCatalog } from '@/utils/deviceTypeCatalog'
import { sameValue } from '@/utils/values'
import { isKeyWithChoice, isSyncEntry, startsWithBound, syncEntry } from './itemValues'

/** What is being added, and to which kind of record. */
export interface Adding {
  isAction: boolean
  inAutomation: boolean
  /** Only a clock starts it, so an action on "同步" would do nothing. */
  isOnlyTimed?: boolean
}

export type OfferedFunction = Omit<EquipmentAct, 'value_range'> & { value_range: ValueRangeEntry[] }

interface FunctionOffer {
  /** The names that are no actions, and those that are no conditions. */
  noActions: string[]
  noConditions: string[]
  /** The names that a pass-through device cannot synchronise. */
  noSync: string[]
  /** Whether the device's kind and settings let it offer the function. */
  allows(fn: EquipmentAct, device: Equipment, isAction: boolean): boolean
  /** The function with the range that it is offered with. */
  ranged(
    fn: OfferedFunction,
    device: Equipment,
    sync: { passesThrough: boolean; keys: boolean },
  ): OfferedFunction
}

/** By a temperature controller's "显示模式": the parts that it doesn't have. */
const missingParts = new Map([
  ['1', /地暖|新风/],
  ['2', /空调|地暖|设置温度/],
  ['3', /空调|新风/],
  ['4', /地暖/],
  ['5', /新风/],
  ['6', /空调/],
])

function isOfMissingPart(fn: EquipmentAct, device: Equipment) {
  if (!hasMasterSwitch(device)) return false
  return !!missingParts.get(findFunction(device, '显示模式', SETTING)?.value ?? '')?.test(fn.act_name)
}

function withSync(fn: OfferedFunction, place: 'first' | 'last'): OfferedFunction {
  const range = rangeOf(fn)
  if (range.some(isSyncEntry)) return fn
  return { ...fn, value_range: place === 'first' ? [syncEntry(), ...range] : [...range, syncEntry()] }
}

const READINGS = ['室温', '湿度', '电量', '天气', '工作状态设置']
const NO_TRIGGERS = ['颜色', '天气', '当前播放', '工作状态设置', '动态密钥', ALARM_PUSH, '时间戳']

const editorOffer = (armingUnitOnlyArms: boolean): FunctionOffer => ({
  noActions: [...READINGS, 'PM2.5', '二氧化碳', 'TVOC'],
  noConditions: [...NO_TRIGGERS, '远程开门'],
  noSync: ['室温', '湿度', '颜色'],

  allows(fn, device, isAction) {
    const onlyArms =
      deviceTypeCatalog.filterSensorType(device.category_id) ||
      (armingUnitOnlyArms && device.category_id === ARMING_UNIT)
    if (sameValue(fn.act_type, 4) || isHidden(fn) || isOfMissingPart(fn, device)) return false
    return !isAction || (fn.value_type !== 2 && (!onlyArms || fn.act_name === ALARM_PUSH))
  },

  ranged(given, device, { passesThrough, keys }) {
    const fn = { ...given, value_range: rangeOf(given).filter((entry) => entry.name !== 'is_show') }
    if (passesThrough) return withSync(fn, fn.value_type === 0 ? 'first' : 'last')
    if (!keys || !isKeyWithChoice(fn) || deviceTypeCatalog.filterInfraredType(device.category_id)) return fn
    // A number is told by its first entry: behind "同步", its bounds would be offered as options.
    return withSync(fn, startsWithBound(fn.value_range) ? 'last' : 'first')
  },
})

export const functionOffers = {
  phone: editorOffer(true),
  pad: editorOffer(false),
  options: {
    noActions: [...READINGS, '颜色'],
    noConditions: NO_TRIGGERS,
    noSync: ['室温', '湿度'],
    allows: () => true,
    ranged: (fn, _, { passesThrough, keys }) =>
      passesThrough || (keys && isKeyWithChoice(fn)) ? withSync(fn, 'last') : fn,
  },
} satisfies Record<string, FunctionOffer>

/** Copies of the device's functions; the record itself is left alone. */
export function offeredFunctions(
  device: Equipment,
  { isAction, inAutomation }: Adding,
  offer: FunctionOffer,
) {
  const leftOut = isAction ? offer.noActions : offer.noConditions
  const canSync = inAutomation && deviceTypeCatalog.passThroughDeviceType(device.category_id)
  return controlsOf(device)
    .filter((fn) => !leftOut.includes(fn.act_name) && offer.allows(fn, device, isAction))
    .map((fn) =>
      offer.ranged({ ...fn, value_range: rangeOf(fn).map((entry) => ({ ...entry })) }, device, {
        passesThrough: canSync && !offer.noSync.includes(fn.act_name),
        keys: inAutomation,
      }),
    )
}
