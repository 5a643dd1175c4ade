/*
 * Sets up the infrared hub of the Wi-Fi home and the appliances that it controls. Key rows come
 * from the app's own tables, get their first values here, and are tied to the hub by its name and
 * hardware number.
 */
import { airKeys, temperatureFunction } from '../../src/utils/infrared/airConditioner'
import { applianceTypes, type ApplianceType } from '../../src/utils/infrared/applianceTypes'
import { plainRow, type IrActRow } from '../../src/utils/infrared/keyTables'
import { defineFamily, device } from '../kit'

/**
 * Taken by position, so the order of applianceTypes decides which type each name gets.
 */
const [air, fan, tv, topBox] = applianceTypes
export const HUB = '红外遥控器'

/** A new air conditioner is at 24 ℃ with everything off. */
const FIRST_VALUES = new Map([
  [temperatureFunction.num, '08'],
  ...[airKeys.power, ...airKeys.functions].map(({ num }) => [num, '01'] as const),
])

/**
 * Copies each row, so the key tables keep their own values. A number missing from FIRST_VALUES
 * starts empty.
 */
export const functionsOf = (rows: IrActRow[]) =>
  rows.map((row) => ({ ...row, value: FIRST_VALUES.get(row.num) ?? '' }))

/** An appliance has its hub's hardware number. */
const ref_num = '00124B00000A0001'
const onHub = (model: string) => ({ parent: HUB, ref_num, model })

/** As the app saves one from a library code. */
const appliance = (name: string, type: ApplianceType) =>
  device(name, '影音室', type.category, functionsOf(type.rows()), onHub(type.model))

/**
 * Slots give the numbers 0000 to 0005; an eleventh key would get five digits, 00010.
 */
const projectorRows = ['电源', '信号源', '菜单', '确认', '音量加', '音量减'].map((name, slot) =>
  plainRow({ name, num: `000${slot}` }, '~'),
)

export default defineFamily({
  wifi: [
    device(HUB, '影音室', 63, [], { ref_num, panel: true, unlisted: true }),
    appliance('影音室空调', air),
    appliance('落地扇', fan),
    appliance('影音室电视', tv),
    appliance('机顶盒', topBox),
    device('投影仪', '影音室', 25, functionsOf(projectorRows), onHub('irprojector_z')),
  ],
})
