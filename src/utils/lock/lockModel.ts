import type { SocketMessage } from '@/types/frames'
import type { Equipment, EquipmentAct } from '@/types/records'
import { isFrameOf } from '@/utils/deviceFrames'
import { CONTROL, controlsOf } from '@/utils/deviceFunctions'
import { sameValue } from '@/utils/values'

/** This model shares a key with the app, has no doorbell and knows no duress IDs. */
export const isKeyedModel = (lock: Pick<Equipment, 'model'>) => lock.model === 'tqrvbzkd-B207'

/** Whether a frame is this lock's report of that function. A lock reports its settings like controls. */
export function isReportOf(frame: SocketMessage, lock: Equipment, fn: EquipmentAct | undefined) {
  if (!fn || !isFrameOf(frame, lock)) return false
  if (frame.action !== 'push_equipment' && frame.action !== 'push_knx_value') return false
  const field = frame.action === 'push_equipment' ? 'num' : 'state_num'
  const isNamed = (each: EquipmentAct) => sameValue(each[field], frame.topic.num)
  // A setting may share its number with a control, and then the frame is the control's.
  return isNamed(fn) && (fn.is_set === CONTROL || !controlsOf(lock).some(isNamed))
}
