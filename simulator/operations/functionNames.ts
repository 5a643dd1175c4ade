/*
 * Renames one function of a device, addressed by its number, and refuses an empty name before
 * writing anything.
 */
import { defineOperations, MALFORMED, refuse } from '../kit'
import { addressedFunction } from './deviceCommands'

export default defineOperations({
  updateFuncNameByPanel({ equipment_id, num, show_name }, call) {
    const fn = addressedFunction(call.device(equipment_id), { num })
    if (show_name === '') refuse('名称不能为空', MALFORMED)
    fn.show_name = show_name
  },
})
