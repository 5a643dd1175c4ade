import { computed, ref } from 'vue'
import { askConfirm } from '@/composables/askConfirm'
import { useIsGone } from '@/composables/useIsGone'
import { useLatest } from '@/composables/useLatest'
import { useLiveFrames } from '@/composables/useLiveFrames'
import { useSingleFlight } from '@/composables/useSingleFlight'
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

/** Upgrades a gateway's or panel's out-of-date modules one after another, and follows their progress. */
export function useFirmwareUpdate(device: Equipment) {
  const equipment_id = idAsNumber(device.equipment_id) ?? 0
  const rows = ref<ModuleRow[]>([])
  const isReading = ref(false)
  /** The device is upgraded as a whole, with one progress. */
  const isOverall = ref(false)
  const overallPercent = ref(0)
  const isRunning = ref(false)
  /** An upgrade that can't be cancelled must not lock the user in. */
  const hasCancelFailed = ref(false)
  const beginList = useLatest()
  const beginProgress = useLatest()
  let currentIndex = -1
  /** Counts the ends of upgrades, so that a start's late reply doesn't revive one. */
  let ends = 0
  const isGone = useIsGone()

  const firstUpdatable = () => rows.value.findIndex((row) => row.isUpdatable)

  function stopRunning() {
    ends++
    isRunning.value = hasCancelFailed.value = false
    for (const row of rows.value) row.isUpgrading = false
  }

  function markRunning() {
    isRunning.value = true
    const row = rows.value[currentIndex]
    if (row?.isUpdatable) row.isUpgrading = true
  }

  async function readList() {
    if (isEmptyDevice(device) || isGone()) return
    const isCurrent = beginList()
    beginProgress()
    isReading.value = true
    const list = await askList(cloudApi.getDeviceVersion, { equipment_id }, { tag: '[获取设备版本]' })
    if (!isCurrent()) return
    isReading.value = false
    if (list) rows.value = moduleRows(list)
    if (!list?.length) return
    isOverall.value = upgradesAsWhole(list)
    if (firstUpdatable() < 0) stopRunning()
    else await readProgress()
  }

  async function readProgress() {
    const isCurrent = beginProgress()
    const content = await ask(cloudApi.versionUpgradeGet, { equipment_id }, { tag: '[获取版本升级进度]' })
    if (!content || !isCurrent()) return
    const percent = asWholeNumber(content.upgrade)
    if (isOverall.value) overallPercent.value = percent ?? overallPercent.value
    else currentIndex = firstUpdatable()
    if (percent !== undefined && percent < UPGRADE_DONE) markRunning()
  }

  function finish() {
    stopRunning()
    return readList()
  }

  async function startNext() {
    currentIndex = firstUpdatable()
    const row = rows.value[currentIndex]
    if (!row) return readList()
    // A device at rest reports 100, which is not this upgrade's progress.
    beginProgress()
    overallPercent.value = row.percent = 0

    const endsBefore = ends
    const fields = { equipment_id, ver_id: row.ver_id, types: row.types }
    const options = { tag: '[设备版本升级]', unansweredToast: { icon: 'error' } } as const
    const isAccepted = await ask(cloudApi.updateDeviceVersion, fields, options)
    if (ends !== endsBefore) return
    if (isAccepted) markRunning()
    else if (isRunning.value) await finish()
  }

  async function cancel() {
    hasCancelFailed.value = !(await ask(cloudApi.cancelPanelUpdate, { equipment_id }))
    if (hasCancelFailed.value) return
    toast('取消升级成功!')
    await finish()
  }

  function takeVersions(versionList: unknown) {
    if (isOverall.value) return overallPercent.value === UPGRADE_DONE && finish()
    const row = rows.value[currentIndex]
    if (
      row?.percent !== UPGRADE_DONE ||
      !asRecords([versionList].flat()).some(({ types }) => types === row.types)
    )
      return
    Object.assign(row, { ver: row.new_ver, isUpdatable: false, isUpgrading: false })
    // The last module is done whether or not the list can be read again.
    return firstUpdatable() < 0 ? finish() : startNext()
  }

  function takeProgress(percent: number | undefined) {
    const row = rows.value[currentIndex]
    if (percent === undefined) return
    if (isOverall.value) overallPercent.value = percent
    else if (row) row.percent = percent
  }

  function hear(frame: SocketMessage) {
    if (!isFrameOf(frame, device)) return
    const value = asWholeNumber(frame.payload.value)
    if (frame.action === 'equipment_progress') takeProgress(value)
    else if (frame.action === 'push_version') void takeVersions(frame.payload.versionList)
    else if (frame.action === 'err_progress') {
      toast(failedUpgradeText(value), { duration: 2500 })
      void finish()
    }
  }

  const { run: startOrCancel } = useSingleFlight(async () => {
    const wasRunning = isRunning.value
    const isConfirmed = await askConfirm(wasRunning ? '是否确定取消升级？' : STAY_HERE)
    if (isConfirmed && isRunning.value === wasRunning) await (wasRunning ? cancel() : startNext())
  })

  useLiveFrames(hear)
  onPageShow(readList)

  return {
    rows,
    isReading,
    isOverall,
    overallPercent,
    isRunning,
    hasAction: computed(() => isRunning.value || firstUpdatable() >= 0),
    mayLeave: computed(() => !isRunning.value || hasCancelFailed.value),
    startOrCancel,
  }
}
