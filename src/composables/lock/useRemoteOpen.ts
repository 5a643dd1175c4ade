import { computed, reactive, ref, type Ref } from 'vue'
import { useFoundFunction } from '@/composables/useFunction'
import { useFrameListener } from '@/composables/useLiveFrames'
import { useSingleFlight } from '@/composables/useSingleFlight'
import { toast } from '@/platform/feedback'
import type { Equipment } from '@/types/records'
import { CONTROL, lastFunction } from '@/utils/deviceFunctions'
import { isReportOf } from '@/utils/lock/lockModel'
import { sayDone } from '@/utils/sayDone'

/** Opens the door remotely: the slide, then the password, then the lock's report that it has opened. */
export function useRemoteOpen(device: Ref<Equipment>, openedText: string) {
  const remoteOpen = useFoundFunction(device, () => lastFunction(device.value, '远程开门'), {
    operation: 'controlDevice',
    isSet: CONTROL,
    // The value is the opening password, which has no place in the record.
    keep: false,
    tag: '[远程开门]',
  })
  const asksPassword = ref(false)
  const isOpening = ref(false)
  /** Since the last command went out. The lock's report may arrive before the reply. */
  let hasOpened = false

  const opening = useSingleFlight(async (password: string) => {
    if (password === '') return toast('输入的密码不能为空！')
    hasOpened = false
    if (!(await remoteOpen.send(password))) return
    asksPassword.value = false
    isOpening.value = !hasOpened
  })

  useFrameListener((frame) => {
    if (!isReportOf(frame, device.value, remoteOpen.record)) return
    hasOpened = true
    isOpening.value = false
    sayDone(openedText)
  })

  return reactive({
    exists: computed(() => remoteOpen.exists),
    asksPassword,
    isOpening,
    isSending: opening.isBusy,
    askPassword: () => void (asksPassword.value = true),
    cancel: () => void (asksPassword.value = false),
    confirm: opening.run,
    closeNotice: () => void (isOpening.value = false),
  })
}

export type RemoteOpen = ReturnType<typeof useRemoteOpen>
