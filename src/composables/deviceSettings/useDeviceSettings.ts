import { computed, toValue, type MaybeRefOrGetter } from 'vue'
import { askConfirm } from '@/composables/askConfirm'
import { useMask } from '@/composables/useMask'
import { toast } from '@/platform/feedback'
import { storage } from '@/platform/storage'
import type { Equipment, EquipmentAct, Room } from '@/types/records'
import { ask } from '@/utils/ask'
import { cloudApi } from '@/utils/cloudApi'
import { isHidden, rangeOf } from '@/utils/deviceFunctions'
import { hasSettings } from '@/utils/deviceSettings/parameterRows'
import { isBlank } from '@/utils/names'
import { isChiefEngineer } from '@/utils/roles'
import { sayDone } from '@/utils/sayDone'
import { session } from '@/utils/session'

interface DeviceSettingsOptions {
  /** For how many milliseconds each success toast blocks taps; 2000 by default. */
  toastTimes?: { rename?: number; move?: number; remove?: number }
  /** The visibility mark is written as "0" or "1", not as a number. */
  marksAsText?: boolean
  /** A room is changed without a question. */
  movesAtOnce?: boolean
  /** Follows a new name or room or a deletion that failed. Unanswered, it may have been carried out all the same. */
  onFailure?: () => void
}

/**
 * What every view of a device's settings can do. Each method asks for confirmation, sends, tells the user and
 * returns true when the change went through; where to go then is the view's business.
 */
export function useDeviceSettings(source: MaybeRefOrGetter<Equipment>, options: DeviceSettingsOptions = {}) {
  const times = { rename: 2000, move: 2000, remove: 2000, ...options.toastTimes }
  const offersSync = computed(() => session.isEngineer && hasSettings(toValue(source)))
  const offersDebugLog = computed(() => isChiefEngineer(session.user))
  /** As last switched from this app: the cloud can't be asked. */
  const isLogicOpen = computed(() => storage.get('logicStatus') === true)

  const change: typeof ask = async (...request) => {
    const content = await ask(...request)
    if (!content) options.onFailure?.()
    return content
  }

  const mask = useMask()
  /** Lets no second choice overtake the first. Whoever leaves the settings needn't wait. */
  const changeMasked: typeof ask = async (...request) => {
    const hideMask = mask.showBriefly()
    const content = await change(...request)
    hideMask()
    return content
  }

  async function rename(equipment_name: string) {
    if (isBlank(equipment_name)) {
      toast('输入的名称不能为空!')
      return false
    }
    const device = toValue(source)
    const fields = { equipment_id: device.equipment_id, equipment_name, gateway_id: device.gateway_id }
    if (!(await changeMasked(cloudApi.modifyDeviceName, fields, { tag: '[修改设备名称]' }))) return false
    device.equipment_name = equipment_name
    sayDone('修改成功!', times.rename)
    return true
  }

  async function moveTo({ room_id, room_name }: Pick<Room, 'room_id' | 'room_name'>) {
    const device = toValue(source)
    if (!options.movesAtOnce && !(await askConfirm('是否确定更换区域?'))) return false
    const fields = { equipment_id: device.equipment_id, room_id, gateway_id: device.gateway_id }
    if (!(await changeMasked(cloudApi.modifyDeviceRoom, fields, { tag: '[修改设备归属区域]' }))) return false
    Object.assign(device, { room_id, room_name })
    sayDone('修改成功!', times.move)
    return true
  }

  async function remove() {
    const { equipment_id } = toValue(source)
    if (!(await askConfirm('是否确定删除此设备?'))) return false
    if (!(await change(cloudApi.deleteDevice, { equipment_id }))) return false
    sayDone('删除成功!', times.remove)
    return true
  }

  async function synchronise() {
    const { equipment_id } = toValue(source)
    if (!(await ask(cloudApi.euipmentSetSync, { equipment_id }, { tag: '[功能设置同步]' }))) return false
    sayDone('同步成功!')
    return true
  }

  async function toggleDebugLog() {
    const turnsOn = !isLogicOpen.value
    if (!(await ask(cloudApi.debugOpen, { types: turnsOn ? 1 : 0 }, { tag: '[打开调试日志]' }))) return
    storage.set('logicStatus', turnsOn)
    sayDone(turnsOn ? '开启成功!' : '关闭成功!')
  }

  /** Hides a control from the scene editors, or shows it again. */
  async function toggleHidden(fn: EquipmentAct) {
    const { equipment_id, ref_num } = toValue(source)
    const mark = isHidden(fn) ? 0 : 1
    const value = options.marksAsText ? String(mark) : mark
    const value_range = rangeOf(fn).map((entry) => (entry.name === 'is_show' ? { ...entry, value } : entry))
    const fields = { equipment_id, is_set: fn.is_set, ref_num, num: fn.num, value_range }
    if (!(await ask(cloudApi.updateFallDownPushTime, fields, { tag: '[设备设置功能]' }))) return
    fn.value_range = JSON.stringify(value_range)
    sayDone('设置成功!')
  }

  return {
    offersSync,
    offersDebugLog,
    isLogicOpen,
    rename,
    moveTo,
    remove,
    synchronise,
    toggleDebugLog,
    toggleHidden,
  }
}
