/*
 * Turns a stored period into wheel positions and the wheels back into a `PeriodChoice`, once for
 * the phone and once for the pad. The phone's form reads its period on creation and works out at
 * `choice` whether the end falls on the next day. The pad's form starts from defaults, takes over
 * periods through `read`, and keeps `nextDay` as state beside the times.
 */
import { computed, ref } from 'vue'
import type { TimeRange } from '@/types/scenes'
import {
  countedColumn,
  fromHalfDay,
  halfDayColumns,
  minuteColumn,
  onWheels,
  toHalfDay,
  type Clock,
} from '@/utils/clock'
import { dateFormat, twoDigits } from '@/utils/dateFormat'
import { endsNextDay, spanOf, type PeriodChoice } from '@/utils/scenes/periods'
import { daysOf, everyDay, indexToWeek } from '@/utils/weekdays'

// A stored hour that the wheels don't have, such as 0, stays as it is while they are not turned.

export const dayHourColumns = [countedColumn(1, 24), minuteColumn]

/** The phone's effective period while it is chosen: wheels of 24 hours. */
export function usePhonePeriodForm(period: TimeRange) {
  const span = spanOf(period)
  const partsOf = ({ hour, minute }: Clock) => [hour, minute].map(twoDigits)
  // A period without a span is an all-day one; its wheels then wait at 01:00 and 24:00.
  const isAllDay = ref(!span)
  const start = ref(span ? partsOf(span.start) : ['01', '00'])
  const end = ref(span ? partsOf(span.end) : ['24', '00'])
  const days = ref(daysOf(period.weekly))

  function choice(): PeriodChoice {
    const [startHour = '', startMinutes = ''] = start.value
    const [endHour = '', endMinutes = ''] = end.value
    // The first place is for the half of the day, which these wheels don't have, so 01:00 is
    // passed as a blank, "01" and "00".
    const nextDay = endsNextDay(fromHalfDay(['', ...start.value]), fromHalfDay(['', ...end.value]))
    const weeks = days.value.map(indexToWeek)
    return { allData: isAllDay.value, weeks, nextDay, startHour, startMinutes, endHour, endMinutes }
  }

  return { isAllDay, start, end, days, choice }
}

/** The pad's, with halves of the day. It outlives its showings: `read` takes over what a period tells. */
export function usePadPeriodForm() {
  const isAllDay = ref(true)
  const times = ref({ start: ['上午', '09', '00'], end: ['下午', '06', '00'], nextDay: false })
  const days = ref(everyDay())

  function wheelsOf(which: 'start' | 'end') {
    const shown = computed(() => onWheels(times.value[which], halfDayColumns))
    return computed({
      get: () => shown.value,
      set(wheels) {
        // The shown position can differ from the stored time. A report of the position already
        // shown must not overwrite that time or its `nextDay`.
        if (wheels.join() === shown.value.join()) return
        times.value[which] = wheels
        // Depends on both ends, so it is worked out anew whichever of the two was turned.
        times.value.nextDay = endsNextDay(fromHalfDay(times.value.start), fromHalfDay(times.value.end))
      },
    })
  }

  function read(period: TimeRange) {
    const span = spanOf(period)
    isAllDay.value = !span
    // An all-day period leaves the earlier times on the wheels. Otherwise `nextDay` comes from the
    // span and isn't recomputed here.
    if (span) times.value = { start: toHalfDay(span.start), end: toHalfDay(span.end), nextDay: span.nextDay }
    // A period without weekdays keeps the days chosen before, which at first are all seven.
    if (period.weekly.length > 0) days.value = daysOf(period.weekly)
  }

  function choice(): PeriodChoice {
    const [startApm, startHour = '', startMinutes = ''] = times.value.start
    const [endApm, endHour = '', endMinutes = ''] = times.value.end
    return {
      allData: isAllDay.value,
      weeks: days.value.map(indexToWeek),
      date: dateFormat.dateTimeStr('m月d日'),
      nextDay: times.value.nextDay,
      startApm,
      startHour,
      startMinutes,
      endApm,
      endHour,
      endMinutes,
    }
  }

  const nextDay = computed(() => times.value.nextDay)
  return { isAllDay, start: wheelsOf('start'), end: wheelsOf('end'), nextDay, days, read, choice }
}
