import { PRESENCE_RADAR } from '@/utils/categories'
import { sameValue } from '@/utils/values'

const screens = [
  'phoneRow',
  'padRow', // also the rows of a KNX timer task
  'padSetter',
  'functionList', // the function editors of phone and pad
  'phoneValue',
  'optionList', // the function list of the option pages
  'optionValue', // their value editors
] as const

type UnitScreen = (typeof screens)[number]

const everywhere = (unit: string) => screens.map(() => unit)

/** The first row whose pattern fits the function's name holds. The screens differ, and people know them so. */
// prettier-ignore
const units: [RegExp, string[]][] = [
  [/^色温$/,                  everywhere('K')],
  [/^(亮度|位置|湿度|电量)$/,  everywhere('%')],
  [/^(室温|温度)$/,           everywhere('℃')],
  [/^甲醛$/,                  everywhere('mg/m3')],
  //                 phoneRow  padRow   padSetter functionList phoneValue optionList optionValue
  [/位置|^音量$/,    ['%',      '%',     '%',      '%',         '%',       '',        '%'  ]],
  [/^设置温度$/,     ['℃',      '℃',     '℃',      '℃',         '℃',       '',        ''   ]],
  [/温度/,           ['℃',      '℃',     '',       '℃',         '℃',       '',        ''   ]],
  [/^CO2$/,          ['ppm',    'ppm',   'ppm',    'ppm',       'ppm',     'ppm',     'ppm']],
  [/^二氧化碳$/,     ['ppm',    'ppm',   '',       'ppm',       '',        '',        ''   ]],
  [/^TVOC$/,         ['mg/m3',  'mg/m3', 'ppm',    'mg/m3',     'ppm',     'ppm',     'ppm']],
  [/^PM2\.5$/,       ['ug/m³',  'ug/m³', '',       'ug/m³',     '',        '',        ''   ]],
  [/CO2/,            ['ppm']],
  [/PM2\.5|PM10/,    ['ug/m³']],
  [/^VOC$/,          ['ppb']],
  [/^AQI level$/,    [' Level']],
]

/** The unit behind a function's number on a screen. Where a radar's "亮度" is told apart, it is a light level. */
export function unitOf(screen: UnitScreen, actName: string, category?: unknown) {
  const knowsLux = screen === 'functionList' || screen === 'phoneValue'
  if (knowsLux && actName === '亮度' && sameValue(category, PRESENCE_RADAR)) return 'Lux'
  return units.find(([pattern]) => pattern.test(actName))?.[1][screens.indexOf(screen)] ?? ''
}
