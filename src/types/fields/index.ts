// The simulator checks requests against these schemas. The app imports their types only.
import { equipmentFields } from './equipment'
import { equipmentActFields } from './equipmentAct'
import { equipmentUserFields } from './equipmentUser'
import { groupsFuncFields } from './groupsFunc'
import { homeFields } from './home'
import { roomFields } from './room'
import { userFields } from './user'

export const operationFields = {
  ...userFields,
  ...homeFields,
  ...roomFields,
  ...equipmentFields,
  ...equipmentActFields,
  ...equipmentUserFields,
  ...groupsFuncFields,
}
