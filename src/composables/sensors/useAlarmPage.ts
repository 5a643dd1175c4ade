import { shallowRef } from 'vue'
import { useAppEvent } from '@/composables/useAppEvent'
import { cancelQuestions } from '@/platform/feedback'
import { onBackPress, pageParameters, usePage } from '@/platform/pageStack'

/** The newest alarm. Only its cross closes it: a stray press of "back" must not. */
export function useAlarmPage() {
  const page = usePage()
  const alarmInfo = shallowRef(pageParameters<{ info: unknown }>().info)
  // A dialog or the scanner of the page below would lie over the alarm.
  cancelQuestions()
  useAppEvent('alarmInfo', (alarm) => {
    // Under a call and a newer alarm, this page keeps its own.
    if (!page.staysInFront()) return
    cancelQuestions()
    alarmInfo.value = alarm
  })
  onBackPress(() => true)

  // The last page can't be closed, so with none beneath it the app starts anew.
  const close = () => (page.isFirst.value ? void page.replace('/pages/login/login') : page.close())
  return { alarmInfo, close }
}
