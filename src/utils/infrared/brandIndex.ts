import { infraredCodeListGet } from './infraredCodes'

export interface IrBrandRow {
  name: string
  /** A code, a range, or a comma list of both; empty for a brand without codes. */
  code: string
}

export interface Brand extends IrBrandRow {
  codeList: string[]
}

export interface LetterGroup {
  letter: string
  list: Brand[]
}

const pinyinOrder = new Intl.Collator('zh-Hans-CN-u-co-pinyin')

/** The character with which each letter begins in the collator's order. No syllable begins with I, U or V. */
const FIRST_CHARACTERS = [...'吖八嚓咑妸发旮哈丌咔垃呣拏喔妑七呥仨他穵夕丫帀']
const LETTERS = 'ABCDEFGHJKLMNOPQRSTWXYZ'

/** Brands read these otherwise than the collator does. */
const OTHER_READINGS: Record<string, string> = { 长: 'C', 重: 'C', 厦: 'X' }

/** The first letter of a leading Chinese character's pinyin; any other leading character stands for itself. */
export function firstLetterOf(text: string) {
  const [first = ''] = text
  if (!/\p{Script=Han}/u.test(first)) return first.toUpperCase()
  const passed = FIRST_CHARACTERS.filter((start) => pinyinOrder.compare(start, first) <= 0).length
  return OTHER_READINGS[first] ?? LETTERS.charAt(Math.max(passed - 1, 0))
}

export function groupByLetter(rows: IrBrandRow[]): LetterGroup[] {
  const groups = new Map<string, Brand[]>()
  for (const row of rows) {
    const letter = firstLetterOf(row.name)
    const brand = { ...row, codeList: infraredCodeListGet(row.code).sort() }
    groups.set(letter, [...(groups.get(letter) ?? []), brand])
  }
  return [...groups]
    .map(([letter, list]) => ({ letter, list }))
    .sort((one, other) => one.letter.localeCompare(other.letter, 'en'))
}

export const brandsOf = (groups: LetterGroup[]) => groups.flatMap((group) => group.list)

/** The first brand that is called so without its Latin name: "格力" finds "格力(Gree)". */
export function brandByShortName(groups: LetterGroup[], shortName: string) {
  return brandsOf(groups).find(({ name }) => name.replace(/\(.*?\)/, '').trim() === shortName)
}

/** The first brand that has a code of this value, and the code as its table writes it. */
export function brandByCode(groups: LetterGroup[], value: number) {
  for (const brand of brandsOf(groups)) {
    const code = brand.codeList.find((entry) => Number(entry) === value)
    if (code !== undefined) return { brand, code }
  }
  return undefined
}

/** The group of the text's first letter, if one of its brands holds the text. */
export function searchGroup(groups: LetterGroup[], text: string) {
  const letter = firstLetterOf(text)
  return groups.find((group) => group.letter === letter && group.list.some(({ name }) => name.includes(text)))
}

/** The brand of any group that holds the text, whatever its case. One that is called just so comes first. */
export function searchBrand(groups: LetterGroup[], text: string) {
  const wanted = text.trim().toLowerCase()
  const hits = brandsOf(groups).filter(({ name }) => wanted && name.toLowerCase().includes(wanted))
  return (
    hits.find(({ name }) =>
      name
        .toLowerCase()
        .split(/\s*[()]\s*/)
        .includes(wanted),
    ) ?? hits[0]
  )
}

export const UNKNOWN_BRAND = '暂未收录您输入的品牌'
