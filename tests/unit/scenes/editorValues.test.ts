/*
 * Checks the values that the scene editor reads, shows and stores: timers, delays, periods, names
 * and the items of a scene. Many conversions are tested in both directions, so that a stored value
 * comes back from the wheels unchanged. The timer tests set the system time, because the dates
 * depend on it. The timer form saves into autoSceneStore, from which sceneSaveBody builds the
 * record, so the test that joins them empties the store first.
 */
import { afterEach, describe, expect, test, vi } from 'vitest'
import { usePadPeriodForm, usePhonePeriodForm } from '@/composables/scenes/usePeriodForm'
import { useTimerForm } from '@/composables/scenes/useTimerForm'
import type { Equipment } from '@/types/records'
import { AUTOMATION, autoSceneStore } from '@/utils/scenes/autoSceneStore'
import { delayText, delayToTime, delayWheels, wheelsToUnits } from '@/utils/scenes/delays'
import { currentValue, editedValue, moveEntry, valueMode } from '@/utils/scenes/itemEdits'
import { showFuncViewByType } from '@/utils/scenes/itemValues'
import { filterPadName, filterPhoneName } from '@/utils/names'
import { numberOn, stepped, typedNumber } from '@/utils/numberEntry'
import { parseSceneDetailData } from '@/utils/scenes/loadScene'
import { scaleOf } from '@/utils/scenes/numberValues'
import { periodLabels, periodOf, periodTitle } from '@/utils/scenes/periods'
import { sceneSaveBody } from '@/utils/scenes/saveScene'
import { comparisonText, functionLead, valueText } from '@/utils/scenes/rowTexts'
import { makeTimer, timeOnWheels, timerWheels } from '@/utils/scenes/timers'
import { unitOf } from '@/utils/scenes/units'
import { taskRepeatText } from '@/utils/weekdays'
import { bounds, item, numberItem, options } from './items'

afterEach(() => vi.useRealTimers())

describe('timers, delays and periods', () => {
  // 下午 adds 12 to the hour on the wheel, so its 12:30 becomes 24:30, half past midnight, while 上午
  // 12:30 stays as it is. The days come out sorted.
  test.each([
    [['下午', '12', '30'], '24:30'],
    [['上午', '12', '30'], '12:30'],
    [['下午', '01', '05'], '13:05'],
  ])('%j is %s, there and back', (wheels, time) => {
    const timer = { timerType: '定时', time, weekly: [1, 5], date: '' }
    expect(makeTimer(timeOnWheels(wheels), [5, 1])).toEqual(timer)
    expect(timerWheels(time)).toEqual(wheels)
  })

  test('a timer set just after midnight has an hour, and without days the date', () => {
    // Months count from 0, so this is 5 March. Hour 0 is written as 24 and belongs to the night
    // after the date: 24:20 on the 5th is the next 00:20 to come.
    vi.setSystemTime(new Date(2026, 2, 5, 0, 20))
    expect(useTimerForm().save()).toMatchObject({ time: '24:20', date: '2026年03月05日' })
  })

  test.each([
    ['00:30', '2026年03月04日', '2026年03月06日'],
    ['24:30', '2026年03月04日', '2026年03月05日'],
    ['24:30', '2026年03月05日', '2026年03月05日'],
    ['07:00', '2026年03月05日', '2026年03月06日'],
    ['21:00', '2026年03月05日', '2026年03月05日'],
    ['21:00', '2027年01月01日', '2027年01月01日'],
  ])('a one-off timer for %s on %s is confirmed for the next time to come, %s', (time, date, expected) => {
    // It is 20:00 on 5 March. 24:30 on the 5th means 00:30 on the 6th and is still ahead, so it
    // keeps the 5th, while a plain 00:30 needs the date of the 6th.
    vi.setSystemTime(new Date(2026, 2, 5, 20))
    const stored = { timerType: '定时' as const, time, weekly: [], date, offset: 5 }
    const { save, days } = useTimerForm(stored, { isAgain: true })
    expect(save()).toEqual({ ...stored, date: expected })
    days.value = [3]
    expect(save()).toEqual({ ...stored, weekly: [3], date: '' })
  })

  test('a one-off timer whose time passes before the record is saved rings a day later; one that has run does not', () => {
    const hasRun = { timerType: '定时' as const, time: '19:00', weekly: [], date: '2026年03月01日' }
    vi.setSystemTime(new Date(2026, 2, 5, 20))
    autoSceneStore.initAllData()
    Object.assign(autoSceneStore, parseSceneDetailData({ types: AUTOMATION, info: { timer: [hasRun] } }))
    for (const time of ['20:05', '24:05']) useTimerForm({ time }).save()
    // At 00:01 on the 6th, 20:05 on the 5th has passed and moves on a day, while 24:05 is four
    // minutes ahead and stays. The timer of the 1st had already run when it was loaded, so it
    // keeps its date.
    vi.setSystemTime(new Date(2026, 2, 6, 0, 1))
    const dates = sceneSaveBody(autoSceneStore, '一次').info.timer.map(({ date }) => date)
    expect(dates).toEqual(['2026年03月01日', '2026年03月06日', '2026年03月05日'])
  })

  // A unit is 100 ms: 905 units are 90.5 s, or 1 min 30 s 500 ms.
  test.each([
    [0, '00时00分00秒000毫秒'],
    [905, '00时01分30秒500毫秒'],
    [215_999, '05时59分59秒900毫秒'],
  ])('a delay of %i units reads %s', (units, text) => {
    expect(delayText(units)).toBe(text)
    expect(wheelsToUnits(delayWheels(delayToTime(units)))).toBe(units)
  })

  test('a period over midnight is stored 24 hours on and shown by the clock', () => {
    const hours = {
      startApm: '下午',
      startHour: '11',
      startMinutes: '00',
      endApm: '下午',
      endHour: '01',
      endMinutes: '05',
    }
    // 下午 01:05 is 13:05, and the next day adds 24 hours, which gives 37:05.
    const period = periodOf({ allData: false, weeks: ['周一', '周三'], nextDay: true, ...hours })
    expect(period).toEqual({ time: ['23:00', '37:05'], weekly: [1, 3] })
    expect(periodTitle(period)).toBe('周一、周三 当日23:00-次日13:05')
    expect(periodLabels(period)).toEqual({ start: '当日 下午 11:00', end: '次日 下午 01:05' })
    expect(periodTitle(periodOf({ allData: true, weeks: ['周六'], nextDay: true, ...hours }))).toBe(
      '周六 全天',
    )
    expect(periodTitle(periodOf({ allData: true, weeks: [], nextDay: false, ...hours }))).toBe('全天')
  })

  test('a period that the wheels cannot show is confirmed unchanged', () => {
    const period = { time: ['00:30', '06:00'], weekly: [1, 5] }
    const pad = usePadPeriodForm()
    pad.read(period)
    // The wheels report what they show instead.
    pad.start.value = ['上午', '01', '30']
    // Hour 0 has no place on the wheels, so the pad form must return the period it read and not
    // the 01:30 reported above.
    for (const { choice } of [pad, usePhonePeriodForm(period)]) expect(periodOf(choice())).toEqual(period)
  })

  test.each([
    [[1, 2, 3, 4, 5], '工作日'],
    [[7, 6], '周末'],
    [[1, 3, 7], '周一 周三 周日'],
    [[], ''],
  ])('a task on %j repeats "%s"', (days, text) => expect(taskRepeatText(days)).toBe(text))
})

test('phone and pad filter names each in their own way', () => {
  // The phone drops the full-width brackets and keeps %; the pad keeps round brackets and drops %
  // and the hyphen. Both drop # and the emoji.
  expect(filterPhoneName('客厅#1（主）🎉 a+%"’')).toBe('客厅1主 a+%"’')
  expect(filterPadName('客厅#1-(主)🎉 a+%，')).toBe('客厅1(主) a+，')
})

describe('values', () => {
  test('a function line names the comparison, and the unit of its screen', () => {
    const air = numberItem('CO2浓度', '800', { gle: '>' })
    expect(functionLead(air) + comparisonText(air) + valueText(air, 'phoneRow')).toBe('CO2浓度: 大于 800ppm')
    expect(valueText(air, 'padRow')).toBe('800')
    expect([unitOf('functionList', 'TVOC'), unitOf('phoneValue', 'TVOC')]).toEqual(['mg/m3', 'ppm'])
    expect([unitOf('phoneValue', '亮度', 45), unitOf('padSetter', '亮度', 45)]).toEqual(['Lux', '%'])
  })

  test.each([
    ['options', item({ act_name: '当前播放', value_range: [] })],
    ['single', item({ value_range: options('按下') })],
    ['options', item({ value_range: bounds(0, 9) })],
    ['number', numberItem('亮度', '1')],
    ['none', item({ value_range: '' })],
  ])('kind %s', (kind, fn) => expect(showFuncViewByType(fn)).toBe(kind))

  // An item on ~ has no number of its own: entering one turns the sign into =, and choosing a
  // comparison starts it at 0. Choosing 同步 sets both sign and value to ~.
  test.each([
    ['>', valueMode.number, { value: 70 }, ['>', '70']],
    ['~', valueMode.number, { value: 70 }, ['=', '70']],
    ['=', valueMode.comparison, { name: '小于' }, ['<', '60']],
    ['>', valueMode.comparison, { name: '大于' }, ['>', '60']],
    ['~', valueMode.comparison, { name: '大于' }, ['>', '0']],
    ['=', valueMode.comparison, { name: '同步' }, ['~', '~']],
    ['=', valueMode.option, { name: '同步', value: '~' }, ['~', '~']],
  ])('an item on "%s" edited in mode %i with %j', (gle, mode, result, expected) => {
    const humidity = numberItem('湿度', gle === '~' ? '~' : '60', { gle })
    expect(Object.values(editedValue(humidity, mode, result))).toEqual(expected)
  })

  // A value outside the bounds is not forced back: 35 stays on a step up and becomes 34 on a step
  // down. ~ counts from the lower bound, and 20.7 goes up to the next whole step, 21.
  test.each([
    ['30', 1, '30'],
    ['35', 1, '35'],
    ['35', -1, '34'],
    ['10', -1, '10'],
    ['~', -1, '16'],
    ['20.7', 1, '21'],
  ] as const)('%s stepped by %i between 16 and 30 is %s', (value, direction, expected) => {
    const scale = scaleOf('温度', bounds(16, 30))
    expect(String(stepped(numberOn(value, scale), direction, scale))).toBe(expected)
  })

  test('typed numbers keep to the bounds and the step', () => {
    const fine = scaleOf('甲醛', bounds(0, 1))
    expect(stepped(0.08, 1, fine)).toBe(0.09)
    // 0.456 is rounded to the step of 0.01, while 2 lies above the upper bound and is refused, not
    // cut down to 1.
    expect(['0.456', '2', 'x'].map((text) => typedNumber(text, fine))).toEqual([0.46, undefined, undefined])
  })

  test("a current value is the function's own; an infrared one is hexadecimal, an empty one not read", () => {
    const action = numberItem('温度', '20', { category_id: 21, num: '0102' })
    const wrong = { ...action, value: '01' }
    // Each of these differs from the right record in one field and comes before it, so a missing
    // check would pick up the value 01.
    const others = [
      { ...wrong, is_set: 2 },
      { ...wrong, num: '0103' },
      { ...wrong, act_name: '湿度' },
    ]
    const reporting = (value: string) =>
      [
        { equipment_id: 12, equipment_act: [wrong] },
        { equipment_id: 11, equipment_act: [...others, { ...action, value }] },
      ] as unknown as Equipment[]
    // 0a is 10 in hex and comes out 16 higher, as 26.
    expect(currentValue(action, reporting('0a'))).toBe('26')
    expect(currentValue(action, reporting(''))).toBeUndefined()
  })

  // Places beyond the ends are limited to them. A bare splice would count -1 from the end and
  // leave abcd.
  test.each([
    [2, -1, 'cabd'],
    [0, 2, 'bcad'],
    [1, 8, 'acdb'],
  ])('moving place %i to %i gives %s', (from, to, expected) => {
    const list = [...'abcd']
    moveEntry(list, from, to)
    expect(list.join('')).toBe(expected)
  })
})
