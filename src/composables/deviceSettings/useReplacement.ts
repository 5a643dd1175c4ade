import { computed, ref, shallowRef, toValue, type MaybeRefOrGetter } from 'vue'
import { askConfirm } from '@/composables/askConfirm'
import { useLatest } from '@/composables/useLatest'
import type { LoadState } from '@/composables/useLoadState'
import { toast } from '@/platform/feedback'
import type { Equipment } from '@/types/records'
import { ask, askDevices, type AskOptions } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { isPlaceholder, replacementCandidates } from '@/utils/deviceSettings/replacement'
import { sayDone } from '@/utils/sayDone'

interface ReplacementOptions {
  /** For how many milliseconds "替换成功!" blocks taps. */
  toastTime: number
  /** The text of a mask shown while the replacement is sent. */
  loading?: string
  /** False when a tap beside the question must not dismiss it. */
  maskCloses?: boolean
}

/** Lets a device take the place of another of its kind. Nothing is asked before `load`. */
export function useReplacement(
  source: MaybeRefOrGetter<Equipment>,
  { toastTime, loading, maskCloses }: ReplacementOptions,
) {
  const devices = shallowRef<Equipment[]>([])
  const state = ref<LoadState>('loaded')
  const begin = useLatest()

  const candidates = computed(() => replacementCandidates(devices.value, toValue(source)))
  const placeholders = computed(() => devices.value.filter(isPlaceholder))
  const countNum = computed(() => String(placeholders.value.length || ''))

  /** True when the home's devices came and there are some. */
  async function load(options?: AskOptions) {
    const isCurrent = begin()
    state.value = 'loading'
    const list = await askDevices(cloudApi.getAllDevicesData, {}, { tag: '[设备列表]', ...options })
    if (!isCurrent()) return false
    state.value = list ? 'loaded' : 'failed'
    if (list) devices.value = list
    return !!list?.length
  }

  /** Asks the question and sends; true when the device has taken the candidate's place. */
  async function replace(candidate: Equipment | undefined) {
    if (!candidate) {
      toast('请先选择需要替换的设备!')
      return false
    }
    const fields = { equipment_id: toValue(source).equipment_id, replace_id: candidate.equipment_id }
    if (!(await askConfirm(`是否确定替换 ${candidate.equipment_name} 设备?`, { maskCloses }))) return false
    if (!(await ask(cloudApi.replaceDevice, fields, { tag: '[替换设备]', loading }))) return false
    sayDone('替换成功!', toastTime)
    return true
  }

  return { candidates, placeholders, countNum, state, load, replace }
}
