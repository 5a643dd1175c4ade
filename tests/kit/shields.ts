import type { Page } from 'playwright-core'

/** Lets the moment pass in which the app shields a new question, or what a tap has changed. The clock stays. */
export function outwaitShields(page: Page) {
  return page.evaluate(() => {
    for (const shield of document.querySelectorAll('.tap-shield'))
      for (const animation of shield.getAnimations()) animation.finish()
  })
}

/** A locator's action stands for a user who has looked first. Playwright would wait by itself, but for longer. */
export function skipShields(page: Page) {
  const shield = page.locator('.tap-shield:not([hidden])').first()
  return page.addLocatorHandler(shield, () => outwaitShields(page).catch(() => {}), { noWaitAfter: true })
}
