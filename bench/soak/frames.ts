import { rangeOf, type Device } from '../../simulator/kit'

/** A frame about a device, of a kind and with a value that go round with `turn`. */
export function frameAbout({ ref_num, equipment_id, equipment_act }: Device, turn: number) {
  const fn = equipment_act[turn % equipment_act.length]
  const topic = { number: ref_num, num: fn?.num, info_id: equipment_id }
  const values = fn ? rangeOf(fn).filter(({ name }) => name !== 'is_show') : []
  const value = String(values[(turn >> 2) % values.length]?.value ?? fn?.value)
  const rows = Array.from({ length: 5 }, (_, at) => ({ time: 1_700_000_000 + turn * 5 - at, value }))

  const rarer: [string, object][] = [
    ['push_online', { onlineList: { [ref_num]: 0 } }],
    ['push_online', { onlineList: { [ref_num]: 1 } }],
    ['equipment_status', { status: 1 }],
    ['control_groups', { value, groupsList: [{ info_id: equipment_id, ref_num }] }],
    ['push_history', { historyList: rows, count: rows.length, page: 1 }],
    ['push_music_list', { list: [`歌 ${turn}`] }],
    ['equipment_progress', { value: '100' }],
  ]
  const [action, payload] = rarer[turn % 50] ?? [
    fn?.is_set === 2 ? 'push_value' : 'push_equipment',
    { value },
  ]
  // The page counts the frames by this field.
  return { action, topic, payload, soakFrame: turn }
}
