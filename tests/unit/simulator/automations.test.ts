/*
 * Checks what makes an automation in the simulated home act: a condition coming true, several
 * joined by "and", a passed-on value, or a timer. Each test adds one scene to a fresh simulator,
 * causes something through `control` or `fireTimers`, and reads the devices back. Nothing here
 * goes through a request of the app.
 */
import { setTimeout as sleep } from 'node:timers/promises'
import { expect, test } from 'vitest'
import { fireTimers } from '../../../simulator/core/automations'
import { addScene, AUTOMATION, type ScenePlan } from '../../../simulator/kit'
import { simulator } from './client'

/** An automation that switches 玄关灯 on; `fires` tells whether something made it do so. */
async function automation(plan: Partial<ScenePlan>) {
  const { control } = await simulator()
  addScene(control.world, control.home(), '试验', '客厅', {
    types: AUTOMATION,
    actions: [['玄关灯', '开关', '开']],
    ...plan,
  })
  async function fires(cause: () => void) {
    // The lamp goes off before each cause, so a '1' read afterwards stems from this cause and not
    // from an earlier one.
    control.report('玄关灯', '开关', '关')
    cause()
    // At pace 0 a reaction is a timer that was set before this one.
    await sleep(1)
    return control.value('玄关灯', '开关') === '1'
  }
  const firesAt = (brightness: number) => fires(() => control.report('书房台灯', '亮度', brightness))
  return { control, fires, firesAt }
}

const BRIGHT: ScenePlan['when'] = [['书房台灯', '亮度', 95, { gle: '>' }]]

test('a condition fires as it comes true, and not while the automation is off', async () => {
  const { control, firesAt } = await automation({ when: BRIGHT })
  const fired = []
  // The order matters, since each result depends on the brightness before it: 95 is not above 95,
  // 96 fires, 100 finds the condition already true, 9 ends it, and so the next 100 fires again.
  for (const brightness of [95, 96, 100, 9, 100, 9]) fired.push(await firesAt(brightness))
  expect(fired).toEqual([false, true, false, false, true, false])
  // The scene added last is the automation under test. Brightness stands at 9 by now, so 100 would
  // fire it if it were on.
  control.home().scenes.at(-1)!.value = 0
  expect(await firesAt(100)).toBe(false)
})

test('"and" waits for all conditions', async () => {
  const { control, fires, firesAt } = await automation({
    when: [...BRIGHT, ['床头灯', '亮度', 2, { gle: '<' }]],
    info: { logic: 'and' },
  })
  expect(await firesAt(100)).toBe(false)
  expect(await fires(() => control.report('床头灯', '亮度', 1))).toBe(true)
})

test('a sync passes the value on', async () => {
  const { control, firesAt } = await automation({
    when: [['书房台灯', '亮度', '~', { gle: '~' }]],
    actions: [['床头灯', '亮度', '~', { gle: '~' }]],
  })
  // The result is of no use here: the plan's own actions replace the default ones, so 玄关灯 is not
  // switched.
  await firesAt(37)
  expect(control.value('床头灯', '亮度')).toBe('37')
})

// 6 May 2024 is a Monday.
test.each([
  ['07:31', [1], '', undefined, '2024-05-06T07:31', true],
  ['07:31', [1], '', undefined, '2024-05-06T07:32', false],
  ['07:31', [7], '', undefined, '2024-05-06T07:31', false],
  ['24:30', [7], '', undefined, '2024-05-06T00:30', true],
  ['24:30', [], '2024-05-06', undefined, '2024-05-07T00:30', true],
  ['07:31', [], '2024-05-06', undefined, '2024-05-06T07:31', true],
  ['07:31', [], '2024-05-06', undefined, '2024-05-07T07:31', false],
  ['06:00', [1], '', { time: ['22:00', '30:30'], weekly: [7] }, '2024-05-06T06:00', true],
  ['06:00', [1], '', { time: ['22:00', '30:30'], weekly: [1] }, '2024-05-06T06:00', false],
])('a timer for %s on %j %s within %j, at %s: %s', async (time, weekly, date, timerange, now, expected) => {
  // Hours may run past 24 and still count for the day they began on: 24:30 on weekday 7 is 00:30
  // on Monday. Likewise Sunday's range from 22:00 to 30:30 covers Monday 06:00, while Monday's own
  // range has not begun by then.
  const info = { timer: [{ timerType: '定时', time, weekly, date }], ...(timerange && { timerange }) }
  const { control, fires } = await automation({ info: info as ScenePlan['info'] })
  expect(await fires(() => fireTimers(control.world, new Date(now)))).toBe(expected)
})
