/*
 * Checks the table of Chinese provinces, cities and counties that loadProvinces gives. The table
 * is loaded once, before the tests, and flattened into three lists that they share and only read,
 * so the tests don't depend on their order.
 */
import { expect, test } from 'vitest'
import { loadProvinces } from '@/utils/home/cityTable'

const provinces = await loadProvinces()
const cities = provinces.flatMap((province) => province.parts)
const counties = cities.flatMap((city) => city.parts)
const names = (divisions: { name: string }[]) => divisions.map(({ name }) => name)

test('the table holds every division once and starts in 北京 东城', () => {
  expect([provinces.length, cities.length, counties.length]).toEqual([34, 337, 2844])
  // 北京 stands in the table as a province and again as its own city, which keeps its 16 districts
  // on the third level.
  expect([provinces, cities, counties].map(([first]) => first?.name)).toEqual(['北京', '北京', '东城'])
  expect(cities[0]?.parts).toHaveLength(16)
})

test('only a few divisions end the choice early', () => {
  expect(names(provinces.filter(({ parts }) => parts.length === 0))).toEqual(['台湾省', '香港', '澳门'])
  expect(names(cities.filter(({ parts }) => parts.length === 0))).toEqual(['东莞', '中山', '三沙', '嘉峪关'])
})

test("a county that its province runs directly stands under the province's last city", () => {
  // The exclamation marks rest on the province being there with at least one city; otherwise the
  // test ends in a TypeError.
  const henan = provinces.find(({ name }) => name === '河南省')!
  expect(names(henan.parts[henan.parts.length - 1]!.parts)).toContain('济源')
})

test('names are the short forms that the weather service knows', () => {
  // The names follow no single pattern: 河北省 keeps its 省, while 内蒙古自治 lacks its 区.
  expect(names(provinces)).toEqual(expect.arrayContaining(['河北省', '内蒙古自治', '广西壮族自治']))
  expect(names(cities)).toEqual(expect.arrayContaining(['石家庄', '广州', '苏州']))
  expect(names(counties)).toEqual(expect.arrayContaining(['赵', '河北区', '滨海新区']))
})
