import { computed, reactive, ref, watch, type Ref } from 'vue'
import { useFoundFunction } from '@/composables/useFunction'
import { useFrameListener } from '@/composables/useLiveFrames'
import { useTimers } from '@/composables/useTimers'
import { copyText } from '@/platform/clipboard'
import { toast } from '@/platform/feedback'
import type { Equipment } from '@/types/records'
import { takeValue } from '@/utils/cardState'
import { CONTROL, lastFunction } from '@/utils/deviceFunctions'
import { computeDynamicPassword } from '@/utils/lock/dynamicPassword'
import { isKeyedModel, isReportOf } from '@/utils/lock/lockModel'
import { isLockKeyOn, LOCK_KEY_FUNCTION, LOCK_KEY_STEP } from '@/utils/lockKey'
import { asText, isScalar } from '@/utils/values'

const PLACEHOLDER = '99999999'
const COMPUTING = { period: 50, ticks: 12 }
const ASKING = { period: 100, ticks: 202 }

const randomDigits = () => String(10_000_000 + Math.floor(Math.random() * 90_000_000))

/**
 * A visitor's password: computed from the lock's key, or asked of the lock. With `givesUp` the digits roll
 * only once the request is accepted, and not for ever; without it they roll from the tap until `reset`.
 */
export function useDynamicPassword(device: Ref<Equipment>, givesUp: boolean) {
  const key = useFoundFunction(device, () => lastFunction(device.value, LOCK_KEY_FUNCTION), {
    operation: 'controlDevice',
    isSet: CONTROL,
    keep: false,
    tag: '[远程动态密码]',
  })
  const isComputed = computed(() => isKeyedModel(device.value))
  const isOffered = computed(() => key.exists && (!isComputed.value || isLockKeyOn(key.value)))
  const state = ref<'idle' | 'rolling' | 'final'>('idle')
  const digits = ref(PLACEHOLDER)
  const timers = useTimers()
  /** The request that the lock has yet to answer. Its frame may arrive before its reply. */
  let awaited: symbol | undefined
  /** When the lock was last asked. Its answer runs out from then on: a phone that sleeps hears it late. */
  let askedAt = 0
  /** Brings the password on screen up to date. */
  let renew = () => {}

  function enter(next: typeof state.value, shown = PLACEHOLDER) {
    timers.cancelAll()
    state.value = next
    digits.value = shown
  }

  function reset() {
    awaited = undefined
    enter('idle')
  }

  function giveUp(reason: string) {
    reset()
    toast(reason)
  }

  function roll({ period, ticks }: typeof ASKING, onEnd?: () => void) {
    enter('rolling')
    timers.every(period, () => (digits.value = randomDigits()))
    if (onEnd) timers.after(period * ticks, onEnd)
  }

  /** Shows what `passwordNow` gives, until that is nothing. The clock decides: a sleeping phone's timers stand still. */
  function show(passwordNow: () => string | undefined) {
    renew = () => {
      const password = passwordNow()
      if (password === undefined) return reset()
      enter('final', password)
      timers.after(1000, renew)
    }
    renew()
  }

  /** The time step may end, or the key change, while the password is on screen. */
  const compute = () =>
    computeDynamicPassword(key.value, device.value.ref_num, Date.now()) ??
    void toast('无法生成动态密码，请在设备设置中重新开启动态密钥')

  async function ask() {
    if (isComputed.value) return roll(COMPUTING, () => show(compute))
    const request = (awaited = Symbol())
    askedAt = Date.now()
    if (!givesUp) roll(ASKING)
    const isAccepted = await key.send('')
    if (!givesUp || awaited !== request) return
    if (isAccepted) roll(ASKING, () => giveUp('请求超时!'))
    else awaited = undefined
  }

  async function copy() {
    if (state.value === 'final') renew()
    if (state.value === 'final') toast((await copyText(digits.value)) ? '内容已复制' : '复制失败')
  }

  useFrameListener((frame) => {
    const fn = key.record
    if (!fn || !isReportOf(frame, device.value, fn) || !isScalar(frame.payload.value)) return
    const value = asText(frame.payload.value)
    // For this model the frame carries the key itself, which is never shown.
    if (isComputed.value) return takeValue(device.value, fn, value)
    if (value === '' || (state.value === 'idle' && !awaited)) return
    awaited = undefined
    const [start, end] = [askedAt, askedAt + LOCK_KEY_STEP * 1000]
    // The phone's clock may also be set back meanwhile.
    show(() => (start <= Date.now() && Date.now() < end ? value : undefined))
  })
  watch(isOffered, reset)

  return reactive({
    isOffered,
    digits,
    isAsked: computed(() => state.value !== 'idle'),
    isFinal: computed(() => state.value === 'final'),
    ask,
    copy,
    reset,
  })
}

export type DynamicPassword = ReturnType<typeof useDynamicPassword>
