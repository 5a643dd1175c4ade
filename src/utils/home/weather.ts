import { httpRequest } from '@/platform/http'
import { settings } from '@/settings'
import { asRecord, asText, asWholeNumber, isRecord } from '@/utils/values'

export interface Place {
  cityName: string
  /** Empty for a place without counties. */
  districtName: string
}

export interface Weather {
  temp: string
  /** The humidity, with its unit. */
  SD: string
  aqi_pm25: string
  weather: string
}

/** The first place of the city table. */
const FIRST_PLACE: Place = { cityName: '北京', districtName: '东城' }

export function readPlace(stored: unknown): Place {
  const { cityName, districtName } = asRecord(stored)
  return asText(cityName) ? { cityName: asText(cityName), districtName: asText(districtName) } : FIRST_PLACE
}

export function placeLabel(place: Place | undefined) {
  if (!place) return '切换定位'
  return place.districtName ? `${place.cityName}·${place.districtName}` : place.cityName
}

// The first word that the text holds decides, so sleet comes before rain and snow.
const PICTURES: [word: string, name: string][] = [
  ['晴', 'sunny'],
  ['阴', 'yin'],
  ['多云', 'cloudy'],
  ['雨夹雪', 'rainsnow'],
  ['雨', 'rain'],
  ['雪', 'snow'],
  ['雷', 'ray'],
  ['雾', 'foghaze'],
  ['霾', 'foghaze'],
  ['沙', 'sandstorm'],
]

export function weatherPicture(text: string) {
  const name = PICTURES.find(([word]) => (text || '晴').includes(word))?.[1]
  return name ? `/static/weatherImgs/weather-${name}.png` : ''
}

const AIR_GRADES = [
  { upTo: 35, grade: '优' },
  { upTo: 75, grade: '良' },
  { upTo: 115, grade: '中' },
  { upTo: 150, grade: '差' },
  { upTo: 250, grade: '很差' },
]

/** Empty without a reading: unknown air is not bad air. */
export function airGrade(pm25: string) {
  const value = asWholeNumber(pm25)
  if (value === undefined) return ''
  return AIR_GRADES.find(({ upTo }) => value <= upTo)?.grade ?? '极差'
}

/** The weather in a reply, 'unknownPlace' when the service has none for the place, or nothing. */
export function readWeather(body: unknown): Weather | 'unknownPlace' | undefined {
  const { data } = asRecord(body)
  if (data === '' || (Array.isArray(data) && data.length === 0)) return 'unknownPlace'
  const { now } = asRecord(data)
  if (!isRecord(now)) return undefined
  return {
    temp: asText(now.temp),
    SD: asText(now.SD),
    aqi_pm25: asText(now.aqi_pm25),
    weather: asText(now.weather),
  }
}

/** The weather service is separate from the cloud and never sees the user's token. Rejects without a reply. */
export async function fetchWeather({ cityName, districtName }: Place) {
  // The cipher stays out of the first load: the cards don't wait for the weather.
  const { aesCodec } = await import('@/utils/aesCodec')
  const time = Math.floor(Date.now() / 1000) * 1000
  const token = aesCodec.aes_encrypt(`t=${time}&k=${settings.weatherKey}`)
  const url = `${settings.weatherUrl}?s=/serverapi/weathernew/getWethernow`
  return readWeather(
    await httpRequest({ url, data: { city: cityName, district: districtName, time, token } }),
  )
}
