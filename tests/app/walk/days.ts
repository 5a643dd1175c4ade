// The "bad days": scenarios in which the server fails or sends odd data. Each visits the same places as a
// normal walk.
import type { Control } from '../../../simulator'
import type { TestStart } from '../../../src/testHook'
import { isRecord } from '../../../src/utils/values'
import { randomOf, type Random } from './random'

export interface Day {
  begin(control: Control, seed: string): unknown
  /** What the day does to the records that a page is opened with. */
  damage?(start: TestStart, seed: string): TestStart
  /** What the user must be told when a request fails. */
  message?: RegExp
}

/** Returns a field's replacement; `undefined` removes the field. */
type Harm = (field: string, value: unknown, random: Random) => unknown

function harmed(value: unknown, harm: Harm, random: Random): unknown {
  if (Array.isArray(value)) return value.map((entry) => harmed(entry, harm, random))
  if (!isRecord(value)) return value
  const fields = Object.entries(value)
  return Object.fromEntries(
    fields.map(([field, old]) => [field, harm(field, harmed(old, harm, random), random)]),
  )
}

function damaging(harm: Harm): Day {
  // An opener always knows which device it opens, and of which kind.
  const harmOpened: Harm = (field, ...rest) =>
    /^(equipment|category)_id$/.test(field) ? rest[0] : harm(field, ...rest)
  const opened = (record: unknown, seed: string) => harmed(record, harmOpened, randomOf(seed))

  return {
    begin: (control, seed) =>
      control.alterAlways('*', (reply, path) =>
        isRecord(reply) ? { ...reply, content: harmed(reply.content, harm, randomOf(seed + path)) } : reply,
      ),
    damage(start, seed) {
      if ('device' in start) return { device: opened(start.device, seed) }
      if ('scene' in start) return start
      const parameters = Object.entries(start.parameters).map(([name, value]) => [name, opened(value, seed)])
      return { ...start, parameters: Object.fromEntries(parameters) }
    },
  }
}

const AWKWARD = `100% "引号" '单' <img data-markup src=x onerror=alert(1)> &amp; %E4%zz {{1}} 😀👨‍👩‍👧 ${'W'.repeat(60)}`
export const longName = (name: string) =>
  [...`${name} ${AWKWARD}${'很长的名字'.repeat(40)}`].slice(0, 200).join('')

const BROKEN_RANGES = ['[{"name":"开",', 'no json', '', '{}', '7', 'null', '[null,1,"开",{}]']

export const days = {
  refused: {
    begin: (control) => control.replyAlways('*', { code: 500, msg: '服务器繁忙' }),
    message: /^服务器繁忙$/,
  },
  // The managers of rooms and panels show the failure's own text.
  unanswered: {
    begin: (control) => control.dropAlways('*'),
    message: /^(请求超时[！!]|连接服务器失败，请检查网络)$/,
  },
  missingFields: damaging((field, value, { chance, oneOf }) =>
    field !== 'list' && chance(0.25) ? oneOf([undefined, null]) : value,
  ),
  brokenRanges: damaging((field, value, { oneOf }) =>
    field === 'value_range' ? oneOf(BROKEN_RANGES) : value,
  ),
  emptyLists: damaging((field, value) =>
    Array.isArray(value) ? [] : field === 'value_range' ? '[]' : value,
  ),
  // The fixed names of functions and kinds are keys, and not what anybody has typed.
  longNames: damaging((field, value) =>
    /name$/.test(field) && !/^(act|category)_/.test(field) && typeof value === 'string'
      ? longName(value)
      : value,
  ),
} satisfies Record<string, Day>

export type DayName = keyof typeof days
