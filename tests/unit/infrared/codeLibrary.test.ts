/*
 * Checks the tables of infrared codes and the index built from them. A table row pairs a brand
 * with its codes as one text, which infraredCodeListGet splits into single codes, while
 * groupByLetter files the rows by letter for the searches. Row counts, code spans and repeated
 * codes are fixed here, so a change to a table's data has to be matched in this list.
 */
import { describe, expect, test } from 'vitest'
import { applianceTypes } from '@/utils/infrared/applianceTypes'
import {
  brandByCode,
  brandByShortName,
  firstLetterOf,
  groupByLetter,
  searchBrand,
  searchGroup,
} from '@/utils/infrared/brandIndex'
import { infraredCodeLibrary as library } from '@/utils/infrared/infraredCodeLibrary'
import { brandNumOf } from '@/utils/infrared/infraredCodes'

describe('codes', () => {
  // A range counts upwards whichever end is written first, and the empty piece after a last comma
  // yields no code.
  test.each([
    ['', []],
    ['164', ['164']],
    ['0097-0100', ['0097', '0098', '0099', '0100']],
    ['0008-0007', ['0007', '0008']],
    ['0020-0021,0005,0010-0011,', ['0020', '0021', '0005', '0010', '0011']],
  ])('"%s" names %j', (text, codes) => expect(library.infraredCodeListGet(text)).toEqual(codes))

  test('conversions are filled up but never cut', () => {
    // Decimal codes become at least four hexadecimal digits: 316 is 256 + 60, hence 013c.
    expect(['0000', '0019', '316', '4431'].map(brandNumOf)).toEqual(['0000', '0013', '013c', '114f'])
    // The second argument is a least width, so 300 stays 12c although that takes three digits.
    expect(library.decimalToHexadecimal(300, 2)).toBe('12c')
    expect([library.hexadecimalToDecimal('1A', 4), library.hexadecimalToDecimal('ff', 2)]).toEqual([
      '0026',
      '255',
    ])
  })
})

const MAKER = /^[^()]+\([^()]+\)$/
const RANGE = String.raw`\d{4}-\d{4}`
const PIECE = String.raw`(${RANGE}|\d{4})`

// span gives a table's lowest and highest code, and shared the codes that occur again after their
// first place. The TV pattern ends in an empty alternative, so a TV brand may come without a code.
describe.each([
  { table: 'getInfraredAirCondition', rows: 234, span: [0, 1354], name: MAKER, code: RANGE, shared: [1082] },
  {
    table: 'getInfraredTV',
    rows: 409,
    span: [1, 1563],
    name: MAKER,
    code: `${RANGE}|[1-9]\\d*|`,
    shared: [],
  },
  { table: 'getInfraredFan', rows: 121, span: [1, 352], name: MAKER, code: PIECE, shared: [] },
  {
    table: 'getInfraredProjector',
    rows: 176,
    span: [1, 398],
    name: MAKER,
    code: `${RANGE}|[1-9]\\d*`,
    shared: [],
  },
  {
    table: 'getInfraredTopBox',
    rows: 438,
    span: [1, 4431],
    name: /^[^()]+$/,
    code: `${RANGE}|[1-9]\\d*|${PIECE}(,${PIECE}){1,14}`,
    shared: [],
  },
] as const)('$table', ({ table, rows, span, name, code, shared }) => {
  test('has the form that the wizard relies on', () => {
    const brands = library[table]()
    expect(brands).toHaveLength(rows)
    // Comparing the offending rows with an empty list makes a failure print them.
    expect(brands.filter((row) => !name.test(row.name) || !new RegExp(`^(${code})$`).test(row.code))).toEqual(
      [],
    )

    const lists = brands.map((row) => library.infraredCodeListGet(row.code).map(Number))
    // slice passes over rows without codes, where list[0] would put undefined among the numbers.
    const firstCodes = lists.flatMap((list) => list.slice(0, 1))
    // sort works in place; without the copy the list would be compared with itself and always
    // pass.
    expect(firstCodes).toEqual([...firstCodes].sort((one, other) => one - other))
    const all = lists.flat()
    expect([Math.min(...all), Math.max(...all)]).toEqual(span)
    expect(all.filter((entry, place) => all.indexOf(entry) !== place)).toEqual(shared)
    // A second call must give row objects of its own, so that a caller who changes one doesn't
    // change another's.
    expect(library[table]()[0]).not.toBe(brands[0])
  })
})

describe('the brand index', () => {
  const air = groupByLetter(library.getInfraredAirCondition())
  const fans = groupByLetter(library.getInfraredFan())
  const tvs = groupByLetter(library.getInfraredTV())
  const boxes = groupByLetter(library.getInfraredTopBox())

  test('files names under the first letter of their pinyin', () => {
    const names = [...'奥艾北长重春大鄂飞格海九康乐美南欧派奇日三天万小厦扬中t3']
    expect(names.map(firstLetterOf).join('')).toBe('AABCCCDEFGHJKLMNOPQRSTWXXYZT3')
    expect(fans.slice(0, 3).map((group) => group.letter)).toEqual(['3', 'A', 'B'])
  })

  test('holds every hot brand with a code', () => {
    // index pairs each list with its entry in applianceTypes, so the four must stand in that
    // order: air conditioner, fan, TV, set-top box.
    const missing = [air, fans, tvs, boxes].flatMap((groups, index) =>
      applianceTypes[index]?.hotBrands.filter((hot) => !brandByShortName(groups, hot)?.codeList.length),
    )
    expect(missing).toEqual([])
    const twice = library.getInfraredFan().filter((row) => row.name === '华生(Wahson)')
    // When a name stands in more than one row, the first row is the one found.
    expect(brandByShortName(fans, '华生')?.code).toBe(twice[0]?.code)
  })

  test('finds a code by its value, in the earlier letter when two brands share it', () => {
    // 0x43a is 1082, the code that the air conditioner table holds twice.
    expect(brandByCode(air, 0x43a)).toMatchObject({ brand: { name: '索伊(Soyea)' }, code: '1082' })
    expect(brandByCode(tvs, 26)).toMatchObject({ brand: { name: '爱家乐(Akira)' }, code: '26' })
    expect(brandByCode(air, 0xffff)).toBeUndefined()
  })

  test.each([
    ['格力', 'G'],
    ['Gree', 'G'],
    ['gree', undefined],
    ['没有的', undefined],
  ])('the search for %s leads to %s', (text, letter) => expect(searchGroup(air, text)?.letter).toBe(letter))

  test('every brand is found by its Latin name, whatever the case', () => {
    // The set-top boxes are left out because their names have no bracketed Latin part.
    for (const groups of [air, tvs, fans]) {
      const names = groups.flatMap(({ list }) =>
        list.flatMap(({ name }) => /\((.+?)\)/.exec(name)?.[1] ?? []),
      )
      // The found name is split at its brackets, so the Latin name must equal a whole part; a
      // brand that merely contains it would fail.
      for (const latin of names.map((name) => name.trim().toLowerCase()))
        expect(
          searchBrand(groups, ` ${latin.toUpperCase()} `)
            ?.name.toLowerCase()
            .split(/\s*[()]\s*/),
        ).toContain(latin)
    }
    // Part of a name is enough for a hit, but a blank search finds nothing rather than the first
    // brand.
    expect([searchBrand(air, 'panaso')?.name, searchBrand(air, ' ')]).toEqual(['松下(Panasonic)', undefined])
  })
})
