import { computed, ref } from 'vue'
import { askConfirm } from '@/composables/askConfirm'
import { useReconnection } from '@/composables/useAppEvent'
import { useIsGone } from '@/composables/useIsGone'
import { useLatest } from '@/composables/useLatest'
import { useLiveFrames } from '@/composables/useLiveFrames'
import type { LoadState } from '@/composables/useLoadState'
import { useSingleFlight } from '@/composables/useSingleFlight'
import { useTimers } from '@/composables/useTimers'
import { toast } from '@/platform/feedback'
import { onPageShow } from '@/platform/pageStack'
import type { SocketMessage } from '@/types/frames'
import type { Equipment } from '@/types/records'
import { ask, askList } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { isFrameOf } from '@/utils/deviceFrames'
import { isEmptyDevice } from '@/utils/deviceRecord'
import { moduleRows, upgradesAsWhole, type ModuleRow } from '@/utils/firmware/moduleRows'
import { failedUpgradeText, UPGRADE_DONE } from '@/utils/firmware/progress'
import { idAsNumber } from '@/utils/ids'
import { asRecords, asWholeNumber } from '@/utils/values'

const STAY_HERE = '网关升级过程中，请勿退出当前页面或退出应用，可能导致升级失败！'
/** How long to wait for a module's version frame after its "100": a disconnection may have lost that frame. */
const LONGEST_SILENCE = 30_000

/** Upgrades a gateway's or panel's out-of-date modules one after another, and follows their progress. */
export function useFirmwareUpdate(device: Equipment) {
  const equipment_id = idAsNumber(device.equipment_id) ?? 0
  const rows = ref<ModuleRow[]>([])
  const state = ref<LoadState>('loaded')
  /** The device is upgraded as a whole, with one progress. */
  const isOverall = ref(false)
  /** The row whose upgrade runs or would come next. Reading the list again keeps it, and its percent. */
  const currentIndex = ref(-1)
  const percent = ref(0)
  const isRunning = ref(false)
  /** An upgrade that can't be cancelled must not lock the user in. */
  const hasCancelFailed = ref(false)
  /** Another phone upgrades the device: it also starts the next module, and this page may be left. */
  const isLookingOn = ref(false)
  const beginRead = useLatest()
  const timers = useTimers()
  /** Counts the ends of upgrades, so that a start's late reply doesn't revive one. */
  let ends = 0
  /** Counts the progress frames, so that a late reply doesn't undo one. */
  let reports = 0
  const isGone = useIsGone()

  const firstUpdatable = () => rows.value.findIndex((row) => row.isUpdatable)

  function stopRunning() {
    ends++
    timers.cancelAll()
    isRunning.value = hasCancelFailed.value = false
  }

  function moveToNext() {
    currentIndex.value = firstUpdatable()
    percent.value = 0
  }

  async function readList() {
    if (isEmptyDevice(device) || isGone()) return
    const isCurrent = beginRead()
    state.value = 'loading'
    const list = await askList(cloudApi.getDeviceVersion, { equipment_id }, { tag: '[获取设备版本]' })
    if (!isCurrent()) return
    state.value = list ? 'loaded' : 'failed'
    if (list) rows.value = moduleRows(list)
    if (!list?.length) return
    isOverall.value = upgradesAsWhole(list)
    if (firstUpdatable() < 0) return stopRunning()
    if (!isRunning.value) moveToNext()
    // The module is done, and its frames were missed.
    else if (!isOverall.value && !rows.value[currentIndex.value]?.isUpdatable) return startNext()
    await readProgress(isCurrent)
  }

  async function readProgress(isCurrent: () => boolean) {
    const reportsBefore = reports
    const content = await ask(cloudApi.versionUpgradeGet, { equipment_id }, { tag: '[获取版本升级进度]' })
    const told = asWholeNumber(content?.upgrade)
    if (told === undefined || !isCurrent()) return
    // An idle device reports 100 too.
    if (told < UPGRADE_DONE) isRunning.value = true
    if (isRunning.value && reports === reportsBefore) percent.value = told
  }

  /** An upgrade that failed while disconnected shows only as 100 with the old version. */
  async function catchUp(hasStoodStill = false) {
    timers.cancelAll()
    await readList()
    const isAtEnd = percent.value === UPGRADE_DONE
    if (hasStoodStill && isAtEnd) stopRunning()
    if (isRunning.value) timers.after(LONGEST_SILENCE, () => void catchUp(isAtEnd))
  }

  function finish() {
    stopRunning()
    percent.value = 0
    return readList()
  }

  async function startNext(): Promise<void> {
    moveToNext()
    const row = rows.value[currentIndex.value]
    if (!row) return readList()
    // A pending reply describes the state before this upgrade.
    beginRead()
    timers.cancelAll()
    state.value = 'loaded'
    isLookingOn.value = false

    const endsBefore = ends
    const fields = { equipment_id, ver_id: row.ver_id, types: row.types }
    const options = { tag: '[设备版本升级]', unansweredToast: { icon: 'error' } } as const
    const isAccepted = await ask(cloudApi.updateDeviceVersion, fields, options)
    if (ends !== endsBefore) return
    if (isAccepted) isRunning.value = true
    // The device may be upgrading all the same: the reply was lost, or somebody else has started it.
    else await finish()
  }

  async function cancel() {
    hasCancelFailed.value = !(await ask(cloudApi.cancelPanelUpdate, { equipment_id }))
    if (hasCancelFailed.value) return
    toast('取消升级成功!')
    await finish()
  }

  function takeVersions(versionList: unknown) {
    if (percent.value !== UPGRADE_DONE) return
    if (isOverall.value || isLookingOn.value) return finish()
    const row = rows.value[currentIndex.value]
    if (!row || !asRecords([versionList].flat()).some(({ types }) => types === row.types)) return
    Object.assign(row, { ver: row.new_ver, isUpdatable: false })
    // The last module is done whether or not the list can be read again.
    return firstUpdatable() < 0 ? finish() : startNext()
  }

  function takeProgress(reported: number | undefined) {
    if (reported === undefined) return
    reports++
    percent.value = reported
    if (isRunning.value || isBusy.value || reported >= UPGRADE_DONE) return
    isLookingOn.value = true
    void readList()
  }

  function handleFrame(frame: SocketMessage) {
    if (!isFrameOf(frame, device)) return
    const value = asWholeNumber(frame.payload.value)
    if (frame.action === 'equipment_progress') takeProgress(value)
    else if (frame.action === 'push_version') void takeVersions(frame.payload.versionList)
    else if (frame.action === 'err_progress') {
      toast(failedUpgradeText(value), { duration: 2500 })
      void finish()
    }
  }

  const { run: act, isBusy } = useSingleFlight(() => (isRunning.value ? cancel() : startNext()))

  async function startOrCancel() {
    const wasRunning = isRunning.value
    const isConfirmed = await askConfirm(wasRunning ? '是否确定取消升级？' : STAY_HERE)
    if (isConfirmed && isRunning.value === wasRunning) await act()
  }

  useLiveFrames(handleFrame)
  onPageShow(readList)
  useReconnection(catchUp)

  return {
    rows,
    state,
    readList,
    isOverall,
    percent,
    /** The row that shows the percent. */
    upgradingIndex: computed(() => (isRunning.value && !isOverall.value ? currentIndex.value : -1)),
    isRunning,
    hasAction: computed(() => isRunning.value || firstUpdatable() >= 0),
    mayLeave: computed(() => !isRunning.value || hasCancelFailed.value || isLookingOn.value),
    startOrCancel,
    /** A start or a cancellation is waiting for its reply. */
    isBusy,
  }
}
