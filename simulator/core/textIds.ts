// A server that writes its ids as text. The state keeps its numbers; they are translated on the wire.
import { operationPaths } from '../../src/types/operationPaths'
import { isRecord, parseJson } from '../../src/utils/values'
import { MALFORMED, refuse } from './refusal'

/** The number's prefix. The long ids differ only in digits that a JavaScript number loses. */
const PREFIXES = { digits: '', long: '9007199254740993000', words: 'id-' }
export type IdForm = keyof typeof PREFIXES

const ID_FIELD = /^(?!category_id|ver_id)(\w+_id|id|subid)$/
const ID_LIST = /^(equipment_groups|equipment_list|str|data_set)$/

/** These want an id that reads as a number to be sent as one. */
const NUMBERED: string[] = [
  operationPaths.controlFixedScene,
  operationPaths.controlOfflineScene,
  operationPaths.getDeviceVersion,
  operationPaths.versionUpgradeGet,
  operationPaths.updateDeviceVersion,
  operationPaths.cancelPanelUpdate,
]

type Translate = (id: unknown, field: string) => unknown

function translated(value: unknown, translate: Translate, field = ''): unknown {
  if (isRecord(value))
    return Object.fromEntries(
      Object.entries(value).map(([key, old]) => [key, translated(old, translate, key)]),
    )
  if (Array.isArray(value)) {
    // A ripple panel's scene is its id, followed by its look.
    return value.map((entry) =>
      Array.isArray(entry)
        ? [translate(entry[0], field), ...entry.slice(1)]
        : translated(entry, translate, field),
    )
  }
  if (field === 'value_range') {
    const list = parseJson(value)
    const holdsIds = Array.isArray(list) && list.length > 0 && !list.some(isRecord)
    return holdsIds ? JSON.stringify(translated(list, translate, 'data_set')) : value
  }
  return ID_FIELD.test(field) || ID_LIST.test(field) ? translate(value, field) : value
}

/** A reply, frame or record as such a server writes it. */
export function withTextIds<Value>(value: Value, form: IdForm | undefined) {
  if (!form) return value
  const asText = (id: number) => (id === 0 ? '0' : PREFIXES[form] + id)
  return translated(value, (id) => (typeof id === 'number' ? asText(id) : id)) as Value
}

/** A request's fields with the state's own ids. An id that is not as it was given refuses the request. */
export function withOwnIds(fields: unknown, form: IdForm | undefined, path: string) {
  if (!form) return fields
  const given = new RegExp(`^(?:0|${PREFIXES[form]}(\\d+))$`)
  function own(id: unknown, field: string) {
    if (id === 0 || (typeof id === 'number' && form === 'digits' && NUMBERED.includes(path))) return id
    const match = typeof id === 'string' ? given.exec(id) : null
    return match ? Number(match[1] ?? 0) : refuse(`参数错误: ${field} 与给出的不符`, MALFORMED)
  }
  return translated(fields, (id, field) => {
    if (field === 'data_set' || !ID_LIST.test(field)) return own(id, field)
    return id === ''
      ? id
      : String(id)
          .split(',')
          .map((each) => own(each, field))
          .join(',')
  })
}
