import { computed, reactive, ref, shallowRef } from 'vue'
import { useFrameListener } from '@/composables/useLiveFrames'
import { useTimers } from '@/composables/useTimers'
import { toast } from '@/platform/feedback'
import type { Equipment } from '@/types/records'
import { freeSlot } from '@/utils/infrared/customSlots'
import { askUsedSlots, sendKey, startLearning } from '@/utils/infrared/infraredRequests'
import { plainRow, type RemoteKey } from '@/utils/infrared/keyTables'
import { log } from '@/utils/log'
import { sayDone } from '@/utils/sayDone'
import { asWholeNumber, sameValue } from '@/utils/values'

const WAIT_MS = 20_000
const FULL = '超出最大按键数！'

/** `num` is the button's slot. */
export interface CustomButton extends RemoteKey {
  isLearned: boolean
}

/**
 * The buttons of a remote that is taught key by key. The controller learns one button at a time.
 * A host that has read the controller's used slots hands them in; otherwise they are read here.
 */
export function useButtonLearning(controller: () => Equipment, knownSlots?: string[]) {
  const buttons = reactive<CustomButton[]>([])
  /** The button whose signal is awaited. A new one joins `buttons` once the controller listens. */
  const learning = shallowRef<CustomButton>()
  /** Whether the controller waits for that signal by now. */
  const isListening = ref(false)
  /** The button whose signal never came. */
  const failed = shallowRef<CustomButton>()
  const isNamingButton = ref(false)
  const wait = useTimers()
  let usedSlots = knownSlots
  let reading: Promise<void> | undefined
  let lastAttempt = 0
  /** Whether the signal was reported before the reply that puts a new button into `buttons`. */
  let isHeard = false

  async function readSlots() {
    usedSlots = await askUsedSlots(controller())
    reading = undefined
  }
  if (!usedSlots) reading = readSlots()

  const isComplete = computed(() => !learning.value && buttons.every((button) => button.isLearned))

  /** Without the controller's list any slot might hold a saved appliance's key, so none is free. */
  const nextSlot = () => usedSlots && freeSlot([...usedSlots, ...buttons.map(({ num }) => num)])

  async function askForButton() {
    if (learning.value) return toast('存在正在学习的按钮，请等待学习完成!', { mask: true })
    if (!isComplete.value) return toast('存在未学习的按钮，请先学习!', { mask: true })
    if (!usedSlots) await (reading ??= readSlots())
    if (nextSlot()) isNamingButton.value = true
    else if (usedSlots) toast(FULL, { mask: true })
  }

  function stopLearning() {
    lastAttempt++
    learning.value = undefined
    isListening.value = false
    wait.cancelAll()
  }

  function succeed(button: CustomButton) {
    stopLearning()
    button.isLearned = true
    sayDone('学习成功!')
  }

  /** A new button gets its slot at the last moment: another phone may have used the one that was free before. */
  async function slotOf(button: CustomButton) {
    if (buttons.includes(button)) return button.num
    await readSlots()
    const slot = nextSlot()
    if (usedSlots && !slot) toast(FULL, { mask: true })
    return slot
  }

  /** Returns whether the controller listens for this button, or has heard it already. */
  async function learn(button: CustomButton) {
    stopLearning()
    const attempt = lastAttempt
    failed.value = undefined
    button.isLearned = false
    learning.value = button

    const slot = await slotOf(button)
    isHeard = false
    const listens = slot !== undefined && (await startLearning(controller(), slot))
    if (attempt !== lastAttempt) return false
    if (!listens) {
      stopLearning()
      return false
    }
    button.num = slot
    if (!buttons.includes(button)) buttons.push(button)
    isListening.value = true
    wait.after(WAIT_MS, () => {
      stopLearning()
      failed.value = button
    })
    if (isHeard) succeed(button)
    return true
  }

  const addButton = async (name: string) =>
    !learning.value && learn(reactive({ name, num: '', isLearned: false }))

  function remove(button: CustomButton) {
    if (button === learning.value) stopLearning()
    if (buttons.includes(button)) buttons.splice(buttons.indexOf(button), 1)
  }

  /** A learned button is tried on the appliance; any other is learned. */
  const tap = (button: CustomButton) =>
    button.isLearned ? sendKey(controller(), { num: button.num, value: '', isTrial: true }) : learn(button)

  useFrameListener((frame) => {
    if (frame.action !== 'ir_button_num' || !sameValue(frame.topic.number, controller().ref_num)) return
    log('返回学习的结果:', frame)
    const button = learning.value
    if (!button || asWholeNumber(frame.payload.value) !== 1) return
    if (buttons.includes(button)) succeed(button)
    else isHeard = true
  })

  return reactive({
    buttons,
    learning,
    isListening,
    failed,
    isComplete,
    isNamingButton,
    askForButton,
    addButton,
    learn,
    remove,
    tap,
    dismissFailure: () => void (failed.value = undefined),
    rows: () => buttons.map((button) => plainRow(button, '~')),
  })
}

export type ButtonLearning = ReturnType<typeof useButtonLearning>
