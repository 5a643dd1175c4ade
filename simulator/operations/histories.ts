import { defineOperations, historyOf, MALFORMED, refuse } from '../kit'

const PAGE_SIZE = 50

export default defineOperations({
  // The reply only accepts; the rows follow as a frame. Without `page` that is the whole history.
  getDeviceHistory({ ref_num, num, page }, { world, home, deviceByRefNum }) {
    const fn =
      deviceByRefNum(ref_num).equipment_act.find((each) => String(each.num) === String(num)) ??
      refuse('功能不存在', MALFORMED)
    if (page !== undefined && page < 1) refuse('参数错误: page', MALFORMED)

    const rows = historyOf(fn)
    const payload =
      page === undefined
        ? { historyList: rows }
        : { page, count: rows.length, historyList: rows.slice((page - 1) * PAGE_SIZE, page * PAGE_SIZE) }
    world.push(home, 'push_history', { number: ref_num, num: fn.num }, payload)
  },
})
