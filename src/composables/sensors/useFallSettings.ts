/*
 * Reads and sends a fall-down radar's parameters, either typed in through `enter` or moved by one
 * through `step`. Both end in `send`, and steps also go through pending values.
 */
import { usePendingValues } from '@/composables/usePendingValues'
import { toast } from '@/platform/feedback'
import type { Equipment } from '@/types/records'
import { deviceCommand } from '@/utils/deviceCommand'
import { findFunction } from '@/utils/deviceFunctions'
import { sayDone } from '@/utils/sayDone'
import { isWithinBounds, settingBounds } from '@/utils/sensors/fallRadar'
import { asText, asWholeNumber } from '@/utils/values'

/** A fall-down radar's parameters, each named by its function. Every change is sent at once. */
export function useFallSettings(device: () => Equipment) {
  const functionOf = (name: string) => findFunction(device(), name)
  const stepped = { 安装高度: usePendingValues<number>(), 灵敏度: usePendingValues<number>() }

  async function send(name: string, value: number) {
    const options = { operation: 'controlDevice', tag: '[设备其它设置功能]' } as const
    const isAccepted = await deviceCommand(device(), functionOf(name), value, options)
    // An accepted "跌倒时间" gets no message here.
    if (isAccepted && name !== '跌倒时间') sayDone('设置成功!')
    return isAccepted
  }

  function enter(name: string, typed: string) {
    const number = asWholeNumber(typed)
    if (number !== undefined && isWithinBounds(functionOf(name), number)) void send(name, number)
    else toast('设置值不在范围内！')
  }

  function step(name: keyof typeof stepped, by: 1 | -1) {
    const fn = functionOf(name)
    // Quick taps build on the newest pending value: with 5 stored and 6 pending, "+" sends 7.
    // Without any number `from` is NaN.
    const from = stepped[name].newest() ?? asWholeNumber(fn?.value) ?? NaN
    const { min = NaN, max = NaN } = settingBounds(fn)
    // Comparisons with NaN are false, so an unknown value or bound sends nothing. With a maximum
    // of 10, 9 steps to 10 and 10 stays.
    if (by > 0 ? from < max : from > min) void stepped[name].add(from + by, send(name, from + by))
  }

  return { valueOf: (name: string) => asText(functionOf(name)?.value), enter, step }
}
