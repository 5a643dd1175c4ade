/*
 * Fills the Wi-Fi home with copies of its own ordinary devices. The models must be picked before
 * the home is emptied, and the floors added before the members and devices, which both refer to
 * the new rooms.
 */
import { addDevice, addFloor, defineState, planOf, seededHome, type Device } from '../kit'

const DEVICES = 1000
const FLOORS = { 一楼: 14, 二楼: 13, 三楼: 13 }

const isOrdinary = ({ traits, status, category_id }: Device) =>
  traits.online &&
  status !== 2 &&
  !traits.unlisted &&
  !traits.virtual &&
  !traits.parentId &&
  category_id !== 58

/** The Wi-Fi home as a guest house: 1,000 devices in 40 rooms ("101室" …) on 3 floors. */
export default defineState((world) => {
  const home = seededHome(world, 'wifi')
  const models = home.devices.filter(isOrdinary)
  Object.assign(home, { floors: [], rooms: [], devices: [], scenes: [], favourites: [] })

  // `level` counts from 0: the first room of the second floor is (1 + 1) * 100 + 0 + 1, so 201室.
  Object.entries(FLOORS).forEach(([floor, length], level) => {
    addFloor(
      world,
      home,
      floor,
      Array.from({ length }, (_, at) => `${(level + 1) * 100 + at + 1}室`),
    )
  })
  for (const member of home.members) member.roomIds = home.rooms.map(({ room_id }) => room_id)

  // 14 + 13 + 13 = 40 rooms get 25 devices each. With a fraction the loop would round up and
  // exceed the total.
  const perRoom = DEVICES / home.rooms.length
  home.rooms.forEach(({ room_name }, roomIndex) => {
    for (let at = 0; at < perRoom; at++) {
      // Every room starts with the same lamp; the other kinds go round.
      const original = models[at === 0 ? 0 : (roomIndex * perRoom + at) % models.length]
      if (!original) continue
      const equipment_name = `${room_name}${original.category_name.split(';')[0]}${at + 1}`
      addDevice(world, home, { ...planOf(world, original), equipment_name, room_name })
    }
  })
})
