/*
 * Answers weather requests whose token matches the one computed here from the request's time and
 * the keys in the settings. The path in the query is checked first, then the fields, then the
 * token, and only then is the city looked up in a fixed table.
 */
import { createCipheriv } from 'node:crypto'
import * as v from 'valibot'
import { checkFields, defineService, MALFORMED, refuse, UNKNOWN_PATH } from '../kit'

const Fields = v.strictObject({
  city: v.string(),
  district: v.string(),
  time: v.pipe(v.number(), v.multipleOf(1000)),
  token: v.string(),
})

const AT_HOME = { temp: '22', SD: '45%', aqi_pm25: '28', weather: '晴' }
const ELSEWHERE = [
  { temp: '18', SD: '62%', aqi_pm25: '54', weather: '多云' },
  { temp: '15', SD: '88%', aqi_pm25: '20', weather: '小雨' },
  { temp: '12', SD: '70%', aqi_pm25: '96', weather: '阴' },
  { temp: '-3', SD: '58%', aqi_pm25: '33', weather: '小雪' },
]

/** 北京 is sunny, 三沙 has no station, and every other city always has the same weather. */
function weatherOf(city: string) {
  if (city === '' || city === '三沙') return []
  // The first character picks the row, so a city keeps its weather: 上 is 19978, and 19978 % 4 = 2
  // gives 上海 12 degrees and 阴.
  return { now: city === '北京' ? AT_HOME : ELSEWHERE[city.charCodeAt(0) % ELSEWHERE.length] }
}

export default defineService({
  routes: {
    'POST /weather'({ world: { settings }, url, body }) {
      if (url.searchParams.get('s') !== '/serverapi/weathernew/getWethernow')
        refuse('未知的天气接口', UNKNOWN_PATH)
      const { city, time, token } = checkFields(Fields, body)

      const cipher = createCipheriv('aes-128-cbc', settings.aesEncryptKey, settings.aesEncryptIv)
      const expected = Buffer.concat([cipher.update(`t=${time}&k=${settings.weatherKey}`), cipher.final()])
      if (token !== expected.toString('base64')) refuse('参数错误: token 不正确', MALFORMED)
      return { data: weatherOf(city) }
    },
  },
})
