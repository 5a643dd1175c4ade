// What the device settings work on: placeholders, and lamps with parameters that a knob can dim.
import { choice, defineFamily, device, level, power, rangeOf, setting, type FunctionPlan } from '../kit'

/** The same control with the mark by which it can be hidden from the scene editors. */
const hideable = (fn: FunctionPlan): FunctionPlan => ({
  ...fn,
  value_range: JSON.stringify([
    ...rangeOf({ value_range: fn.value_range ?? [] }),
    { name: 'is_show', value: '0' },
  ]),
})

const light = () => [power(), level('亮度', 0, 100, 50), level('色温', 2700, 6500, 4000)]
const tunable = () => [
  ...light().map(hideable),
  setting(choice('上电状态', ['关灯', '开灯', '断电前状态'], '断电前状态')),
  setting(level('渐变时间', 0, 5, 1)),
  setting(level('最低亮度', 10, 60, 10)),
]
const DIMMABLE = { category_name: '灯光;色温调光' }
const PLACEHOLDER = { ref_num: '', unlisted: true }

export default defineFamily({
  wifi: [
    device('餐边柜灯', '餐厅', 28, tunable(), DIMMABLE),
    device('吧台灯', '厨房', 28, tunable(), DIMMABLE),
    device('预留壁灯', '餐厅', 28, light(), PLACEHOLDER),
    device('预留插座', '书房', 19, [power()], PLACEHOLDER),
  ],
})
