/*
 * Adds matchers for Playwright locators to Vitest's `expect`. Each pairs a way to read a value
 * from the page with a test of that value, and `matcher` repeats the reading through `readUntil`
 * until the test holds or time runs out. They are asynchronous, so an assertion that isn't awaited
 * checks nothing in time.
 */
import type { Locator } from 'playwright-core'
import { expect } from 'vitest'
import { fits, type Text } from './locators'
import { readUntil } from './patience'

interface LocatorMatchers {
  toBeVisible(): Promise<void>
  toBeHidden(): Promise<void>
  toBeEnabled(): Promise<void>
  toBeDisabled(): Promise<void>
  toBeChecked(): Promise<void>
  toBeFocused(): Promise<void>
  /** The whole text of one element; for a list, those of all elements in order. */
  toHaveText(text: Text | Text[]): Promise<void>
  toContainText(text: string): Promise<void>
  toHaveAttribute(name: string, value: Text): Promise<void>
  toHaveValue(value: Text): Promise<void>
  toHaveCSS(property: string, value: Text): Promise<void>
  toHaveCount(count: number): Promise<void>
}

declare module 'vitest' {
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type -- this is how matchers are declared
  interface Assertion extends LocatorMatchers {}
}

/**
 * Text hidden by styles counts too. Runs of white space shrink to one space, so "a\n  b " reads as
 * "a b".
 */
const textsOf = async (locator: Locator) =>
  (await locator.allTextContents()).map((text) => text.replace(/\s+/g, ' ').trim())

/** Reads from the one element. With none or several, the assertion holds neither plain nor negated. */
function ofOne<Args extends unknown[]>(read: (locator: Locator, ...args: Args) => Promise<unknown>) {
  return async (locator: Locator, ...args: Args) => {
    const count = await locator.count()
    // Errors are returned, not thrown: thrown, they would end the polling in `readUntil` at once,
    // though the element may appear a moment later.
    return count === 1
      ? read(locator, ...args).catch((error: Error) => error)
      : new Error(`${count} elements`)
  }
}

function matcher<Args extends unknown[]>(
  expectation: string,
  read: (locator: Locator, ...args: Args) => Promise<unknown>,
  holds: (actual: unknown, ...args: Args) => boolean,
) {
  return async function (this: { isNot: boolean }, locator: Locator, ...args: Args) {
    const isNot = Boolean(this.isNot)
    // With `not`, a value is good when `holds` is false, so the wait is for the negated state
    // itself. An error is good in neither case.
    const isGood = (actual: unknown) => !(actual instanceof Error) && holds(actual, ...args) !== isNot
    const actual = await readUntil(() => read(locator, ...args), isGood)
    const wasGood = isGood(actual)
    const shown = wasGood ? '' : await textOfFront(locator)
    const found = actual instanceof Error ? actual.message : JSON.stringify(actual)
    // Vitest turns `pass` round for `not`, so this turns it beforehand. A negated assertion that
    // ends on an error has wasGood false and isNot true: `pass` is true, and Vitest fails it.
    return {
      pass: wasGood !== isNot,
      message: () =>
        `expected ${locator} ${isNot ? 'not ' : ''}to ${expectation} ${args.join(' ')}, found ${found}\nOn screen: ${shown}`,
    }
  }
}

async function textOfFront(locator: Locator) {
  const text = await locator.page().evaluate(() => document.body.innerText)
  // The end of the text is kept, not its start.
  return text.replace(/\s+/g, ' ').slice(-600)
}

/**
 * Counts, so several visible elements are visible too, and an element that doesn't exist is
 * hidden.
 */
const visibleCount = (locator: Locator) => locator.filter({ visible: true }).count()
const isTrue = (actual: unknown) => actual === true
/**
 * Bounds a read whose element vanishes after it was counted; it then ends as an error, and the
 * next round counts afresh.
 */
const soon = { timeout: 1000 }

expect.extend({
  toBeVisible: matcher('be visible', visibleCount, (count) => count !== 0),
  toBeHidden: matcher('be hidden', visibleCount, (count) => count === 0),
  toBeEnabled: matcher(
    'be enabled',
    ofOne((one) => one.isEnabled(soon)),
    isTrue,
  ),
  toBeDisabled: matcher(
    'be disabled',
    ofOne((one) => one.isDisabled(soon)),
    isTrue,
  ),
  toBeChecked: matcher(
    'be checked',
    ofOne((one) => one.isChecked(soon)),
    isTrue,
  ),
  toBeFocused: matcher(
    'be focused',
    ofOne((one) => one.evaluate((element) => element === document.activeElement, undefined, soon)),
    isTrue,
  ),
  toHaveText: matcher<[Text | Text[]]>('have the text', textsOf, (texts, wanted: Text | Text[]) => {
    // A single text is a list of one, so two elements with that text don't fit it, and an empty
    // list wants no elements. Negated, it also holds when nothing is found.
    const [actual, list] = [texts as string[], [wanted].flat()]
    return actual.length === list.length && list.every((text, index) => fits(actual[index], text))
  }),
  toContainText: matcher<[string]>(
    'contain the text',
    ofOne(async (one) => (await textsOf(one)).join()),
    (text, wanted: string) => String(text).includes(wanted),
  ),
  toHaveAttribute: matcher<[string, Text]>(
    'have the attribute',
    ofOne<[string, Text]>((one, name) => one.getAttribute(name, soon)),
    (actual, _name, wanted) => fits(actual, wanted),
  ),
  toHaveValue: matcher<[Text]>(
    'have the value',
    ofOne((one) => one.inputValue(soon)),
    fits,
  ),
  toHaveCSS: matcher<[string, Text]>(
    'have the style',
    ofOne<[string, Text]>((one, property) =>
      one.evaluate((element, name) => getComputedStyle(element).getPropertyValue(name), property, soon),
    ),
    (actual, _property, wanted) => fits(actual, wanted),
  ),
  toHaveCount: matcher<[number]>(
    'have the count',
    (locator) => locator.count(),
    (count, wanted: number) => count === wanted,
  ),
})
