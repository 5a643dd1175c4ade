import * as kind from '@/utils/categories'
import { airRows } from './airConditioner'
import { fanRows, screenRows, topBoxKeys, tvKeys, type IrActRow } from './keyTables'

export interface ApplianceType {
  label: string
  /** The family to which the controller refers a library code or a recognition. */
  ir_types: string
  /** The model of an appliance made from a library code. */
  model: 'irair' | 'irfan' | 'irtv' | 'irsettopbox'
  /** The category under which the server files the appliance. */
  category: number
  hotBrands: string[]
  /** The functions with which an appliance made from a library code is saved. */
  rows: () => IrActRow[]
}

/** The appliances that can be added, in the order of their type index. */
export const applianceTypes = [
  {
    label: '空调',
    ir_types: '01',
    model: 'irair',
    category: kind.INFRARED_AIR_CONDITIONER,
    hotBrands: ['格力', '海尔', '美的', '长虹', '志高', '奥克斯', 'TCL', '海信', '小米'],
    rows: airRows,
  },
  {
    label: '风扇',
    ir_types: '05',
    model: 'irfan',
    category: kind.INFRARED_FAN,
    hotBrands: ['艾美特', '大松', '戴森', '格力', '华生', '海尔', '美的', '荣事达', '先锋'],
    rows: fanRows,
  },
  {
    label: '电视',
    ir_types: '02',
    model: 'irtv',
    category: kind.INFRARED_TV,
    hotBrands: ['华发', '海信', '海尔', '康佳', '三星', '松下', '索尼', 'TCL', '小米'],
    rows: () => screenRows(tvKeys),
  },
  {
    label: '机顶盒',
    ir_types: '03',
    model: 'irsettopbox',
    category: kind.INFRARED_SET_TOP_BOX,
    hotBrands: ['东方有线', '中兴', '九州', '九联', '华为', '广东广电', '康佳', '海信', '神州'],
    rows: () => screenRows(topBoxKeys),
  },
] as const satisfies ApplianceType[]

/** The model of an appliance made of learned buttons. */
export const learnedModelOf = (type: ApplianceType) => `${type.model}_z`

export const isLearnedModel = (model: string) => model.includes('_z')

export const applianceTypeAt = (index: number): ApplianceType => applianceTypes[index] ?? applianceTypes[0]

/** Nothing for a projector, which has learned buttons only. */
export const applianceTypeOf = (category: number): ApplianceType | undefined =>
  applianceTypes.find((type) => type.category === category)
