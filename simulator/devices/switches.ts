import { defineFamily, device, power } from '../kit'

export default defineFamily({
  wifi: [device('电视插座', '客厅', 19, [power(true)])],
})
