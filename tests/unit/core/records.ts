/**
 * Builds function and device records in the shape of a server reply. A range is a JSON string
 * numbered by position, so range('关', '开') gives 关 the value 0 and 开 the value 1.
 */
const range = (...names: string[]) => JSON.stringify(names.map((name, value) => ({ name, value })))

/** Functions and devices as a server sends them. */
export const sent = {
  power: (value: string, more = {}) => ({
    act_name: '开关',
    is_set: 1,
    num: 1,
    value,
    value_range: range('关', '开'),
    ...more,
  }),
  position: (value: string) => ({ act_name: '位置', is_set: 1, num: 2, value }),
  arming: (value: string) => ({
    act_name: '告警推送',
    is_set: 1,
    num: 3,
    value,
    value_range: range('撤防', '布防'),
  }),
  setting: (value: string, more = {}) => ({ act_name: '延时', is_set: 2, num: 1, value, ...more }),
  // `more` is spread last, so it can override the defaults and even category_id.
  device: (category_id: number, equipment_act: object[], more = {}) => ({
    ...{ equipment_id: 1, gateway_id: 2, ref_num: 'A1', types: 3, status: 1 },
    ...{ category_id, equipment_act, ...more },
  }),
}
