import { defineState } from '../kit'

/** Both homes with their rooms, and no devices. */
export default defineState(({ state }) => {
  for (const home of state.homes) Object.assign(home, { devices: [], scenes: [], favourites: [] })
})
