import { accountNamed, addFloor, addHome, defineState } from '../kit'

/** The engineer has 45 homes, which makes three pages. */
export default defineState((world) => {
  for (let number = 1; number <= 43; number++) {
    addFloor(world, addHome(world, `样板间${number}`, accountNamed(world, 'engineer')), '一楼', ['客厅'])
  }
})
