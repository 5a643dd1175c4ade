/*
 * Checks how commands and the device's own reports together settle the value of a function.
 * withDevice supplies a fresh core, one device, its first function and shortcuts to send a command
 * or play a report, while the tests answer the requests by hand in the order they need. A value
 * changes when its command is accepted, not when it is sent, and a late report must not push it
 * back to an older command.
 */
import { afterEach, describe, expect, test, vi } from 'vitest'
import type { CommandOptions } from '@/utils/deviceCommand'
import { sent } from './records'
import { startCore } from './startCore'

const ACCEPTED = { code: 200 }

async function withDevice(record = sent.device(8, [sent.power('0')])) {
  // The core has to start before these modules are loaded; static imports at the top would load
  // them first.
  const core = await startCore()
  const commands = await import('@/utils/deviceCommand')
  const { applyFrame, deviceIndex } = await import('@/utils/deviceFrames')
  const device = (await import('@/utils/deviceRecord')).readDevice(record)
  const fn = device.equipment_act[0]!
  return {
    ...core,
    ...commands,
    ...(await import('@/utils/lateReports')),
    device,
    fn,
    send: (value: string | number, options?: CommandOptions) =>
      commands.deviceCommand(device, fn, value, options),
    // The report takes the real way through applyFrame and is matched by the number A1 and channel
    // 1, the same pair that a command sends as ref_num and num.
    report: (value: string) =>
      applyFrame(deviceIndex([device]), {
        action: 'push_equipment',
        topic: { number: 'A1', num: 1 },
        payload: { value },
      }),
  }
}

// The kind of function and the model choose the path: the model "androidlight" sends a control to
// controlAndroid, but a setting still goes to controlOnly. A named operation replaces that choice.
// The options can also swap gateway_id for types, as the second case does.
test.each<[string, object, string, CommandOptions, object]>([
  ['controlDirect', sent.power('0'), '', {}, { gateway_id: 2, is_set: 1 }],
  ['controlDirect', sent.power('0'), '', { withTypes: true, withGateway: false }, { types: 3, is_set: 1 }],
  ['controlAndroid', sent.power('0'), 'androidlight', {}, { types: 3, is_set: 1 }],
  ['controlOnly', sent.setting('0'), 'androidlight', {}, { gateway_id: 2, is_set: 2 }],
  [
    'controlBack',
    sent.power('0'),
    '',
    { operation: 'controlDeviceBack' },
    { gateway_id: 2, types: 3, is_set: 1 },
  ],
])('command %#: goes to %s with its value as text', async (path, fn, model, options, fields) => {
  const core = await withDevice(sent.device(8, [fn], { model }))
  void core.send(25, options)
  expect(core.request().url.split('/').pop()).toBe(path)
  // The whole body is compared, so a gateway_id or types that does not belong there fails the case
  // too.
  expect(core.request().data).toEqual({ equipment_id: 1, ref_num: 'A1', num: 1, value: '25', ...fields })
})

test('nothing is sent without a function, an option or a value', async () => {
  const { device, fn, fakes, deviceCommand, chooseOption } = await withDevice()
  // The last try names an option that the range does not have, which counts like a missing value:
  // the answer is false and no request is made.
  const tries = [
    deviceCommand(device, undefined, '1'),
    deviceCommand(device, fn, NaN),
    deviceCommand(device, fn, undefined),
    chooseOption(device, fn, '停'),
  ]
  expect(fakes.requests).toEqual([])
  expect(await Promise.all(tries)).toEqual([false, false, false, false])
})

afterEach(() => vi.useRealTimers())

describe('the record', () => {
  // With keep set to false an accepted command still returns true but leaves the record at "0".
  // The option "开" stands for the value "1".
  test.each<[object, CommandOptions, boolean, string]>([
    [ACCEPTED, {}, true, '1'],
    [ACCEPTED, { keep: false }, true, '0'],
    [{ code: 500, msg: '离线' }, {}, false, '0'],
  ])('after the reply %j with %j', async (reply, options, isAccepted, value) => {
    const core = await withDevice()
    const done = core.chooseOption(core.device, core.fn, '开', options)
    expect(core.fn.value).toBe('0')
    await core.request().reply(reply)
    expect([await done, core.fn.value]).toEqual([isAccepted, value])
  })

  test('takes a report over the reply to an earlier command, but not to a later one', async () => {
    const core = await withDevice()
    void core.send(80)
    // This report arrives between the command 80 and its reply. It is the newer news, so the reply
    // must not write 80 over it. The command 20 is sent after the report, and its reply counts.
    core.report('75')
    await core.request().reply(ACCEPTED)
    expect(core.fn.value).toBe('75')
    void core.send(20)
    await core.request().reply(ACCEPTED)
    expect(core.fn.value).toBe('20')
  })

  test.each([
    [200, '20'],
    [500, '10'],
  ])('keeps the last accepted value when the reply %i overtakes an earlier one', async (code, value) => {
    const core = await withDevice()
    void core.send(10)
    void core.send(20)
    // The newer command is answered first. If it was accepted, the late reply to 10 must not
    // replace 20; if it was refused, 10 is the last accepted value and takes effect.
    await core.request(1).reply({ code })
    await core.request(0).reply(ACCEPTED)
    expect(core.fn.value).toBe(value)
  })

  test('follows plus, minus, plus on a device that reports them late', async () => {
    const core = await withDevice()
    for (const [index, value] of ['21', '20', '21'].entries()) {
      void core.send(value)
      await core.request(index).reply(ACCEPTED)
    }
    // The record already shows 21 when the reports begin. The first three each answer one command,
    // so the 20 among them is only an echo of the second and is not shown. Then the echoes are
    // used up, and another 20 is a real change.
    const shown = ['21', '20', '21', '20'].map((value) => (core.report(value), core.fn.value))
    // The fourth is somebody else's.
    expect(shown).toEqual(['21', '21', '21', '20'])
  })

  test('keeps a newer command while the device still reports an older one, but not for ever', async () => {
    const core = await withDevice()
    vi.useFakeTimers()
    const after = (report: string) => {
      core.report(report)
      core.report(report) // Two lists may hold the record.
      return core.fn.value
    }
    for (const value of [21, 22, 23]) void core.send(value)
    // No command has its reply yet, so the record keeps the value from before them.
    expect(after('21')).toBe('0')
    for (const index of [0, 1, 2]) await core.request(index).reply(ACCEPTED)
    // 22 echoes an older command, so 23 stays. No command asked for 30, so it is a real change and
    // ends the waiting, after which even 22 is shown.
    expect([after('22'), after('30'), after('22')]).toEqual(['23', '30', '22'])

    for (const value of [24, 25]) void core.send(value)
    for (const index of [3, 4]) await core.request(index).reply(ACCEPTED)
    // Once 25 itself has been reported nothing is awaited any more, and the second 24 counts.
    expect([after('24'), after('25'), after('24')]).toEqual(['25', '25', '24'])

    for (const value of [26, 27]) void core.send(value)
    for (const index of [5, 6]) await core.request(index).reply(ACCEPTED)
    expect(after('26')).toBe('27')
    // 27 is never reported. When the wait runs out, the withheld 26 appears without another frame.
    vi.advanceTimersByTime(10_000)
    expect(core.fn.value).toBe('26')

    // A refused command has no report that could be waited for.
    for (const value of [28, 29]) void core.send(value)
    // The indexes run on through the whole test, so 7 is the command 28, still unanswered, and 8
    // is the command 29.
    await core.request(8).reply({ code: 500 })
    expect(after('28')).toBe('28')
  })

  test('shows what the device did at a command without a reply, once no newer one counts', async () => {
    const core = await withDevice()
    for (const value of [21, 22]) void core.send(value)
    // This report answers the first command but is held back while 22 is open. The failure of the
    // first request does not release it; the refusal of 22 does, because no newer command is left.
    core.report('21')
    await core.request(0).fail()
    expect(core.fn.value).toBe('0')
    await core.request(1).reply({ code: 500 })
    expect(core.fn.value).toBe('21')
  })

  test('is in step with the others of its device, and a report counts once for all of them', async () => {
    const core = await withDevice()
    const { readDevice } = await import('@/utils/deviceRecord')
    const { applyFrame, deviceIndex } = await import('@/utils/deviceFrames')
    const other = readDevice(sent.device(8, [sent.power('0')]))
    const report = (value: string) => {
      const frame = { action: 'push_equipment' as const, topic: { number: 'A1', num: 1 }, payload: { value } }
      // One frame is applied once for each record, as happens when two lists hold the same device.
      // Counted twice, the first "1" would use up the echoes of two commands, and the "0" after it
      // would show.
      for (const device of [core.device, other]) applyFrame(deviceIndex([device]), frame)
      return [core.fn.value, other.equipment_act[0]!.value]
    }
    // An accepted command is written to the records named here as well, not just to the one it was
    // sent from.
    core.holdRecords(() => [other])
    for (const [index, value] of ['1', '0', '1'].entries()) {
      void core.send(value)
      await core.request(index).reply(ACCEPTED)
      expect(other.equipment_act[0]!.value).toBe(value)
    }
    expect(['1', '0', '1', '0'].map(report)).toEqual([
      ['1', '1'],
      ['1', '1'],
      ['1', '1'],
      ['0', '0'],
    ])
  })
})
