import { computed, reactive, ref, shallowRef, toValue, watch, type MaybeRefOrGetter } from 'vue'
import { toast } from '@/platform/feedback'
import type { Equipment, EquipmentAct } from '@/types/records'
import { ask, NO_REPLY } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { isFrameOf } from '@/utils/deviceFrames'
import { historyDays } from '@/utils/historyDays'
import { hasMorePages, isWholeList, NO_PAGES, takePage } from '@/utils/historyPages'
import { FRAME_TIMEOUT } from '@/utils/liveFrames'
import { sameValue } from '@/utils/values'
import { useLatest } from './useLatest'
import { useFrameListener } from './useLiveFrames'
import type { LoadState } from './useLoadState'
import { useMask } from './useMask'
import { useTimers } from './useTimers'

export interface HistoryOptions {
  /** Logs each reply under this tag. */
  tag?: string
  /** The days' heading, one of `dateFormat`; `formatDateToDay` by default. */
  heading?: (seconds: unknown) => string
  /** Holds a loading mask with this text while the first page is awaited. */
  loading?: string
  /** The mask ends with the reply, and the list alone keeps its loading state. */
  masksUntilReply?: boolean
  /** Asks without `page`: every answer replaces the list, and no more is loaded. */
  unpaged?: boolean
  /** An unpaged answer without rows empties the list, where it would otherwise change nothing. */
  takesEmptyList?: boolean
  /** Sends the function's `num` as text, whatever the record holds. */
  numAsText?: boolean
}

/**
 * The history of one function, page by page. The server only accepts a request; the rows come as a frame,
 * before or after its reply. Nothing is asked for or taken until `start`.
 */
export function useHistory(
  device: MaybeRefOrGetter<Equipment>,
  fn: MaybeRefOrGetter<EquipmentAct | undefined>,
  options: HistoryOptions = {},
) {
  const pages = shallowRef(NO_PAGES)
  const state = ref<'unasked' | LoadState>('unasked')
  const timers = useTimers()
  const begin = useLatest()
  let wanted: number | undefined
  const mask = useMask()

  function settle(next: typeof state.value) {
    state.value = next
    timers.cancelAll()
    mask.hide()
  }

  function clear() {
    begin()
    pages.value = NO_PAGES
    wanted = undefined
    settle('unasked')
  }

  async function load(page: number) {
    const num = toValue(fn)?.num
    if (num === undefined) return false
    const isCurrent = begin()
    wanted = page
    settle('loading')
    if (page === 1 && options.loading !== undefined) mask.show(options.loading)
    // The page stays wanted: a frame that comes late is still welcome.
    timers.after(FRAME_TIMEOUT, () => {
      settle('failed')
      if (options.loading !== undefined) toast(NO_REPLY)
    })

    const fields = {
      ref_num: toValue(device).ref_num,
      num: options.numAsText ? String(num) : num,
      ...(!options.unpaged && { page }),
    }
    const isAccepted = await ask(cloudApi.getDeviceHistory, fields, { tag: options.tag })
    if (options.masksUntilReply && isCurrent()) mask.hide()
    if (isAccepted) return true
    if (isCurrent() && wanted === page) {
      wanted = undefined
      settle('failed')
    }
    return false
  }

  /** Empties the list and asks for its first page. Returns whether that request was accepted. */
  function start() {
    clear()
    return load(1)
  }

  /** Asks for the next page, which after a failure is the same page again. */
  function loadMore() {
    if (state.value !== 'loading' && hasMorePages(pages.value)) void load(pages.value.pageNum + 1)
  }

  useFrameListener((frame) => {
    if (frame.action !== 'push_history' || state.value === 'unasked') return
    // Any history shows that the server answers; the list itself keeps its loading state.
    mask.hide()
    if (!isFrameOf(frame, toValue(device)) || !sameValue(frame.topic.num, toValue(fn)?.num)) return
    // A page that somebody else asked for is not the whole list.
    if (options.unpaged && !isWholeList(frame.payload) && !sameValue(frame.payload.page, wanted)) return
    const payload = options.unpaged ? { historyList: frame.payload.historyList } : frame.payload
    const isWhole = isWholeList(payload)
    const taken = takePage(isWhole && options.takesEmptyList ? NO_PAGES : pages.value, payload, wanted)
    if (!taken) return
    pages.value = taken
    if (!isWhole && wanted !== undefined && wanted > taken.pageNum) return
    wanted = undefined
    settle('loaded')
  })

  // Rows must never show under another device's or function's name.
  watch(() => `${toValue(device).ref_num}/${toValue(fn)?.num}`, clear, { flush: 'sync' })

  return reactive({
    days: computed(() => historyDays(pages.value.rows, options.heading)),
    isLoading: computed(() => state.value === 'loading'),
    hasFailed: computed(() => state.value === 'failed'),
    start,
    loadMore,
    retry: () => (hasMorePages(pages.value) ? loadMore() : void start()),
    clear,
  })
}

export type DeviceHistory = ReturnType<typeof useHistory>
