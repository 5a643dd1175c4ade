/*
 * Checks how a PM2.5 value becomes a grade, a weather text a picture path, and a server's reply
 * the fields to show.
 */
import { expect, test } from 'vitest'
import { airGrade, readWeather, weatherPicture } from '@/utils/home/weather'

// A fraction doesn't lift a value into the next grade: 35.9 is graded like 35, and 36 starts the
// next.
test.each([
  ['35', '优'],
  ['35.9', '优'],
  ['36', '良'],
  ['250', '很差'],
  ['251', '极差'],
  ['', ''],
])('a PM2.5 of "%s" is %s', (value, grade) => expect(airGrade(value)).toBe(grade))

// 雨夹雪 has its own picture although it contains 雨, and an empty text counts as sunny.
test.each([
  ['小雨', 'rain'],
  ['雨夹雪', 'rainsnow'],
  ['晴转多云', 'sunny'],
  ['扬沙', 'sandstorm'],
  ['', 'sunny'],
])('"%s" shows the picture %s', (text, name) => {
  expect(weatherPicture(text)).toBe(`/static/weatherImgs/weather-${name}.png`)
})

test('unheard-of weather has no picture', () => expect(weatherPicture('浮尘')).toBe(''))

// Empty data means an unknown place, unusable data gives undefined. Numbers turn into text, null
// and absent fields into empty text.
test.each([
  [{ data: [] }, 'unknownPlace'],
  [{ data: '' }, 'unknownPlace'],
  [{ data: { now: [] } }, undefined],
  [{}, undefined],
  [null, undefined],
  [
    { data: { now: { temp: 21, SD: '40%', weather: null } } },
    { temp: '21', SD: '40%', aqi_pm25: '', weather: '' },
  ],
])('the reply %j reads as %j', (body, weather) => expect(readWeather(body)).toEqual(weather))
