import { defineState } from '../kit'

/** Both homes before the move: rooms, and nothing in them. */
export default defineState(({ state }) => {
  for (const home of state.homes) Object.assign(home, { devices: [], scenes: [], favourites: [] })
})
