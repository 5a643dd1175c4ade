// When automations fire: on a device's change, and by the clock.
import type { EquipmentAct } from '../../src/types/records'
import type { GroupsFuncDetail, SceneFuncItem } from '../../src/types/scenes'
import { AUTOMATION, runScene, SYNC, targetOf } from './scenes'
import type { Home } from './state'
import type { World } from './world'

const DAY = 24 * 60
const MINUTE_MS = 60_000
/** A gateway's time to react, which also keeps automations that fire each other from stalling the simulator. */
const REACTION_TIME = 100

/** Hours go past 23: a timer's midnight is 24, and a period that ends the next day counts on. */
function minutesOf(time = '') {
  const [hours = NaN, minutes = NaN] = time.split(':').map(Number)
  return hours * 60 + minutes
}

const minuteOfDay = (now: Date) => now.getHours() * 60 + now.getMinutes()
const weekday = (now: Date, daysAgo = 0) => (now.getDay() + 7 - daysAgo) % 7 || 7

function isEffective({ info: { timerange } }: GroupsFuncDetail, now: Date) {
  const [start, end] = timerange?.time ?? []
  if (!timerange || !start || !end) return true
  return [0, 1].some((daysAgo) => {
    const minute = minuteOfDay(now) + daysAgo * DAY
    const isItsDay = timerange.weekly.length === 0 || timerange.weekly.includes(weekday(now, daysAgo))
    return isItsDay && minute >= minutesOf(start) && minute < minutesOf(end)
  })
}

/** A timer without weekdays rings once, on its date. Its hour 24 is the midnight at the end of its day. */
function isDue({ time, weekly, date }: GroupsFuncDetail['info']['timer'][number], now: Date) {
  const daysAgo = Math.floor(minutesOf(time) / DAY)
  const day = new Date(now.getFullYear(), now.getMonth(), now.getDate() - daysAgo)
  const isItsDay =
    weekly.length > 0
      ? weekly.includes(weekday(day))
      : date?.match(/\d+/g)?.map(Number).join() ===
        [day.getFullYear(), day.getMonth() + 1, day.getDate()].join()
  return isItsDay && minutesOf(time) % DAY === minuteOfDay(now)
}

function holds({ gle, value: wanted }: SceneFuncItem, value: string | undefined) {
  if (value === undefined) return false
  if (gle === '>') return Number(value) > Number(wanted)
  if (gle === '<') return Number(value) < Number(wanted)
  return gle === SYNC || value === String(wanted)
}

/** The automations that may fire now if one of their conditions comes true. */
function readyIn(home: Home, now: Date) {
  const allHold = ({ condition, info }: GroupsFuncDetail) =>
    condition.every((item) => holds(item, targetOf(home, item).fn?.value)) &&
    (info.timer.length === 0 || info.timer.some((timer) => isDue(timer, now)))
  return home.scenes
    .filter((scene) => scene.types === AUTOMATION && scene.value === 1 && isEffective(scene, now))
    .filter((automation) => automation.info.logic !== 'and' || allHold(automation))
}

/** A condition fires as it comes true, not for as long as it holds; one that syncs fires on every change. */
export function fireOnChange(world: World, home: Home, fn: EquipmentAct, before: string) {
  for (const automation of readyIn(home, new Date())) {
    const met = automation.condition
      .filter((item) => targetOf(home, item).fn === fn)
      .filter((item) => item.gle === SYNC || (holds(item, fn.value) && !holds(item, before)))
    const passedOn = met.some(({ gle }) => gle === SYNC) ? fn.value : undefined
    if (met.length > 0) world.after(REACTION_TIME, () => runScene(world, home, automation, { passedOn }))
  }
}

/** Fires the automations that have a timer for that minute. */
export function fireTimers(world: World, now: Date) {
  for (const home of world.state.homes) {
    for (const automation of readyIn(home, now)) {
      if (automation.info.timer.some((timer) => isDue(timer, now)))
        world.after(REACTION_TIME, () => runScene(world, home, automation))
    }
  }
}

/** Looks at the timers once in every new minute. Returns a function that stops it. */
export function keepTime(world: World) {
  const thisMinute = () => Math.floor(Date.now() / MINUTE_MS)
  let last = thisMinute()
  const clock = setInterval(() => {
    if (thisMinute() === last) return
    last = thisMinute()
    fireTimers(world, new Date())
  }, 1000)
  return () => clearInterval(clock)
}
