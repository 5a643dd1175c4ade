import { shallowRef } from 'vue'
import { useReconnection } from '@/composables/useAppEvent'
import { useLatest } from '@/composables/useLatest'
import { useTimers } from '@/composables/useTimers'
import { toast } from '@/platform/feedback'
import { onPageShow } from '@/platform/pageStack'
import { storage } from '@/platform/storage'
import { isAppInFront } from '@/platform/system'
import { fetchWeather, readPlace, type Place, type Weather } from '@/utils/home/weather'
import { log } from '@/utils/log'

const KEY = 'positionLocal'
/** The devices come first. */
const START_DELAY = 1000
const TOAST_MS = 1500
const GOOD_FOR_MS = 30 * 60_000
const LOOK_PERIOD = 10 * 60_000

/** Outlives the screen, so that the header isn't blank after each visit to another tab. */
const weather = shallowRef<Weather>()
let answeredAt = 0

/** The weather of the chosen place. A place is kept only once the service has known it. */
export function useWeather() {
  const storedPlace = () => readPlace(storage.get(KEY))
  const place = shallowRef(weather.value && storedPlace())
  const timers = useTimers()
  const begin = useLatest()

  async function choosePlace(chosen: Place, isRenewal = false) {
    const isCurrent = begin()
    timers.cancelAll()
    place.value = chosen
    const answer = await fetchWeather(chosen).catch((error: unknown) => log('weather request fail', error))
    if (!answer || !isCurrent()) return
    if (answer === 'unknownPlace' && isRenewal) {
      place.value = storedPlace()
    } else if (answer === 'unknownPlace') {
      toast('未获取到当前城市的天气信息!', { duration: TOAST_MS })
      timers.after(TOAST_MS, () => (place.value = storedPlace()))
    } else {
      weather.value = answer
      answeredAt = Date.now()
      storage.set(KEY, chosen)
    }
  }

  /** A phone that wakes may show yesterday's weather, and at first has no network to ask over. */
  function renew() {
    if (place.value && Date.now() - answeredAt > GOOD_FOR_MS) void choosePlace(place.value, true)
  }

  timers.after(START_DELAY, () => choosePlace(storedPlace()))
  onPageShow(renew)
  useReconnection(renew)
  // A phone on its stand is lit for hours.
  useTimers().every(LOOK_PERIOD, () => isAppInFront.value && renew())
  return { weather, place, choosePlace }
}
