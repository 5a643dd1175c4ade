/** Seeded random numbers, so that a fault can be reproduced. */
export function randomOf(seed: string) {
  let state = [...seed].reduce((hash, letter) => Math.imul(hash ^ letter.charCodeAt(0), 16777619), 2166136261)

  function next() {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), state | 1)
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61)
    // `>>> 0` makes the number unsigned, so the quotient runs from 0 to just below 1 and `oneOf`
    // stays inside its list.
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }

  // Both draw from one state, so an added draw shifts all later ones.
  return {
    chance: (share: number) => next() < share,
    oneOf: <Item>(items: readonly Item[]) => items[Math.floor(next() * items.length)] as Item,
  }
}

export type Random = ReturnType<typeof randomOf>
