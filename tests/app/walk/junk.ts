import { isRecord } from '../../../src/utils/values'
import { longName } from './days'
import type { Random } from './random'

const JUNK: unknown[] = [
  ...[
    undefined,
    null,
    true,
    false,
    0,
    -1,
    0.5,
    1e21,
    -99999,
    '',
    ' ',
    '-7',
    '1e9',
    '文字',
    '__proto__',
    '{"a":',
  ],
  ...[[], [null], [[], 1, 'x', {}], {}, { toString: 1, length: 3 }, longName('值')],
]

/** The value with about this share of its parts, at any depth, replaced by something of another type. */
export function withJunk(value: unknown, share: number, random: Random): unknown {
  const spoil = (part: unknown) => (random.chance(share) ? random.oneOf(JUNK) : withJunk(part, share, random))
  if (Array.isArray(value)) return value.map(spoil)
  if (!isRecord(value)) return value
  return Object.fromEntries(Object.entries(value).map(([field, part]) => [field, spoil(part)]))
}
