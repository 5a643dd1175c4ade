import { defineFamily, device, level, power } from '../kit'

const brightness = (value: number) => level('亮度', 0, 100, value)

export default defineFamily({
  wifi: [
    device('客厅吊灯', '客厅', 31, [power(true), brightness(80), level('色温', 2700, 6500, 4000)]),
    device('玄关灯', '玄关', 8, [power()]),
  ],
  knx: [device('公寓主灯', '客厅', 28, [power(true), brightness(70)])],
})
