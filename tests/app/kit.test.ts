// Every other browser test trusts the kit to notice these things.
import { expect, test } from '../kit'

test('uncaught errors, rejections and missing pictures are noticed', async ({ start }) => {
  const app = await start({ entry: 'blank' })
  // None of the three may fail the evaluation itself: the first error is thrown in a microtask,
  // the rejection is not awaited, and the picture loads on its own.
  await app.page.evaluate(() => {
    queueMicrotask(() => JSON.parse('thrown'))
    void Promise.reject(new Error('rejected'))
    new Image().src = '/static/undrawn.png'
  })
  for (const word of ['thrown', 'rejected', '/static/undrawn.png']) {
    await expect.poll(() => app.problems.join()).toContain(word)
  }
  // These problems were wanted, so they are taken off the list once seen.
  app.problems.length = 0
})

test("Vue's warnings are noticed", async ({ start }) => {
  const app = await start({ device: '电视插座' })
  // Vue warns when an app that is already mounted is mounted again.
  await app.page.evaluate(() => {
    const root = document.querySelector<Element & { __vue_app__: { mount(on: string): void } }>('#app')
    root?.__vue_app__.mount('#app')
  })
  await expect.poll(() => app.problems.splice(0).join()).toContain('[Vue warn]')
})

test('a covered page is not seen, and a restart keeps the storage', async ({ start, control }) => {
  const app = await start({ size: 'pad', device: '电视插座', storage: { seeded: 1 } })
  await expect(app.text('开启')).toHaveCount(1)
  // Both pages would show 开启. A count of one proves that text on the covered page is left out.
  await app.openDevice({ ...control.record('电视插座'), equipment_name: '另一个' })
  await expect(app.text(/另一个/)).toBeVisible()
  await expect(app.text('开启')).toHaveCount(1)

  await app.store('seeded', 2)
  // The start stored 1. Finding 2 afterwards shows that a restart does not seed the storage again.
  await app.restart('blank')
  await expect(app.text('开启')).toBeHidden()
  expect(await app.stored('seeded')).toBe(2)
})
