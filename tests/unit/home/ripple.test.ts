/*
 * Checks that useRipple spreads a change of many cards over several pictures. The mocked
 * afterNextPaint only collects its callbacks, and drawPicture runs them, so the test decides when
 * a picture is done.
 */
import { expect, test, vi } from 'vitest'
import { effectScope, nextTick, ref } from 'vue'
import { useRipple } from '@/composables/home/useRipple'

/**
 * vi.mock is moved above the imports, so the list that its factory uses must be hoisted as well.
 */
const afterPicture = vi.hoisted((): (() => void)[] => [])
vi.mock('@/platform/drawing', () => ({ afterNextPaint: (action: () => void) => afterPicture.push(action) }))
/**
 * splice empties the list first, so callbacks added meanwhile wait for the next picture.
 */
const drawPicture = () => afterPicture.splice(0).forEach((action) => action())

test('cards that change together follow a few in each picture, each to its newest state', async () => {
  const cards = Array.from({ length: 10 }, () => {
    const [state, scope] = [ref('a'), effectScope()]
    return { state, scope, shown: scope.run(() => useRipple(() => state.value))! }
  })
  const shown = () => cards.map((card) => card.shown.value).join('')
  async function change(some: typeof cards, state: string) {
    for (const card of some) card.state.value = state
    await nextTick()
  }

  await change(cards, 'b')
  expect(shown()).toBe('bbbbaaaaaa')

  await change(cards.slice(3), 'c')
  cards[4]!.scope.stop()
  drawPicture()
  // Cards 5 to 8 skip b. Stopped card 4 takes up none of the four places, and card 3, already
  // shown as b, waits again behind card 9.
  expect(shown()).toBe('bbbbacccca')
  drawPicture()
  expect(shown()).toBe('bbbcaccccc')

  drawPicture()
  expect(afterPicture).toEqual([])
  await change(cards.slice(0, 1), 'd')
  expect(shown()).toBe('dbbcaccccc')
})
