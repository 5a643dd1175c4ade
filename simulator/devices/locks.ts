import { defineFamily, device, level, raw, toggle } from '../kit'

const lock = () => [
  raw('远程开门'),
  raw('动态密钥'),
  raw('试错报警', '0'),
  raw('门铃报警', '0'),
  raw('开门记录'),
  level('电量', 0, 100, 78),
  toggle('告警推送', true),
]

export default defineFamily({
  wifi: [device('入户门锁', '玄关', 42, lock())],
  knx: [device('公寓门锁', '客厅', 42, lock())],
})
