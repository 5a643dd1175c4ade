import { computed, reactive, ref, toValue, type MaybeRefOrGetter } from 'vue'
import { useSingleFlight } from '@/composables/useSingleFlight'
import { toast } from '@/platform/feedback'
import type { Equipment } from '@/types/records'
import { ask } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { chooseOption } from '@/utils/deviceCommand'
import { CONTROL, currentOption, lastFunction } from '@/utils/deviceFunctions'
import { isBlank } from '@/utils/names'
import { sayDone } from '@/utils/sayDone'

/** Each channel drives one way, and is on while it does. Off is the pause. */
const CHANNELS = [
  { key: '开关1', drives: '关' },
  { key: '开关2', drives: '开' },
]

/** The two channels of a push rod or a rail-mounted breaker, and the dialog that renames one. */
export function useChannelSwitches(device: MaybeRefOrGetter<Equipment>) {
  // By its key: the record may be fetched anew while the dialog is open.
  const renamedKey = ref('')
  const channelOf = (key: string) => lastFunction(toValue(device), key, CONTROL)
  const isShown = ref(false)

  const channels = computed(() =>
    CHANNELS.flatMap(({ key, drives }) => {
      const fn = channelOf(key)
      if (!fn) return []
      const isOn = currentOption(fn)?.name === drives
      return {
        key,
        isOn,
        name: fn.show_name || key,
        toggle: () =>
          chooseOption(toValue(device), fn, isOn ? '暂停' : drives, {
            operation: 'controlDevice',
            withTypes: true,
            tag: '[开关控制]',
          }),
        rename() {
          renamedKey.value = key
          isShown.value = true
        },
      }
    }),
  )

  const { run: confirm, isBusy } = useSingleFlight(async (show_name: string) => {
    const key = renamedKey.value
    const fn = channelOf(key)
    if (!fn) return
    if (isBlank(show_name)) return toast('输入的名称不能为空!')
    const fields = { equipment_id: toValue(device).equipment_id, num: fn.num, show_name }
    if (!(await ask(cloudApi.updateFuncNameByPanel, fields, { tag: '[修改开关名称]' }))) return
    sayDone('修改成功!', 2000)
    const shown = channelOf(key)
    if (shown) shown.show_name = show_name
    if (renamedKey.value === key) isShown.value = false
  })

  const name = computed(() => channelOf(renamedKey.value)?.show_name ?? '')
  return { channels, renaming: reactive({ isShown, isBusy, name, confirm }) }
}
