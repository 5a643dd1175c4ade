// Reading, saving and deleting whole scenes and automations.
import type { FieldsOf } from '../../src/types/operations'
import type { Id } from '../../src/types/records'
import type { GroupsFuncDetail, SceneFuncItem } from '../../src/types/scenes'
import {
  AUTOMATION,
  checkCopies,
  defineOperations,
  FIXED_SCENE,
  MALFORMED,
  rangeOf,
  refuse,
  removeWhere,
  SCENE,
  type Call,
  type Home,
} from '../kit'
import { sceneOf } from './scenes'

/**
 * Editing passes its body through the same checks, so this type serves both saving operations.
 */
type Body = FieldsOf<'creatCustomScene'>

const malformed = (what: string) => refuse(`参数错误: ${what}`, MALFORMED)

/** An item as it was saved; a device's has its range as a list, and is marked when the device has gone. */
function asDetailItem(item: SceneFuncItem, home: Home) {
  // An item may also point at another scene. It is returned as it is, since the device lookup
  // below would not find it and would mark it as gone.
  if (home.scenes.some(({ groups_func_id }) => groups_func_id === item.equipment_id)) return item
  const exists = home.devices.some(({ equipment_id }) => equipment_id === item.equipment_id)
  // The saved item is left alone and the reply gets a changed copy. is_del 0 marks a device that
  // no longer exists; items of category 0 keep their range as saved.
  return {
    ...item,
    value_range: item.category_id === 0 ? item.value_range : rangeOf(item),
    is_del: exists ? item.is_del : 0,
  }
}

/**
 * Finds a scene that the caller may use and refuses fixed ones, for editing and deletion alike.
 */
function editableScene(call: Call, id: Id) {
  const scene = sceneOf(call, id)
  return scene.types === FIXED_SCENE ? refuse('固定场景不能修改') : scene
}

/** What a body says of its record. Items that the record `before` did not hold get new ids. */
function contentOf(body: Body, call: Call, before?: GroupsFuncDetail) {
  const { groups_func_name, room_id, room_name, types, value, info } = body
  // Fixed scenes can't be created through a body, because just these two types are let through.
  if (types !== SCENE && types !== AUTOMATION) malformed('types 应为 1 或 2')
  if (groups_func_name === '') malformed('名称为空')
  if (body.execute.length === 0) malformed('没有执行动作')
  // A new record always has its room checked, as there is no earlier one to compare with. An edit
  // that keeps the room skips the lookup, which also lets a scene without a room be saved again.
  if (room_id !== before?.room_id) checkCopies<{ room_name: string }>(call.room(room_id), body, 'room_name')

  // Ids from both lists are pooled, so an item keeps its id even when it moves between condition
  // and execute.
  const knownIds = before ? [...before.condition, ...before.execute].map(({ id }) => id) : []
  const items = (sent: Body['execute'], isCondition: number) =>
    sent.map((item, place) => {
      // sort must equal the index counted from 0: the third item has to carry 2.
      if (item.sort !== place) malformed('sort 与顺序不符')
      if (item.is_condition !== isCondition) malformed('is_condition 与所在列表不符')
      // An id that the earlier record did not hold is replaced, so a body can't bring in ids of
      // another scene.
      return { ...item, id: knownIds.includes(item.id) ? item.id : call.world.nextId() } as SceneFuncItem
    })
  // Conditions must carry is_condition 0 and actions 1.
  const lists = { condition: items(body.condition, 0), execute: items(body.execute, 1) }
  return { groups_func_name, room_id, room_name, types, value, info, ...lists }
}

export default defineOperations({
  getSceneDetail({ groups_func_id }, call) {
    const scene = sceneOf(call, groups_func_id)
    // Both lists get the same treatment, and the spread below keeps the stored scene unchanged.
    const shown = (items: SceneFuncItem[]) => items.map((item) => asDetailItem(item, call.home))
    return { ...scene, condition: shown(scene.condition), execute: shown(scene.execute) }
  },

  /** A copy comes with the ids of its source, and gets its own like any new record. */
  creatCustomScene(body, call) {
    const home = call.managedHome
    const groups_func_id = call.world.nextId()
    // contentOf is evaluated before push, so a refused body leaves no half-made scene behind. The
    // number of the scene is its own id as text.
    home.scenes.push({
      groups_func_id,
      gateway_id: body.gateway_id ?? home.gateway.gateway_id,
      ref_num: body.ref_num ?? '',
      num: String(groups_func_id),
      is_show: 1,
      other_support: 0,
      ...contentOf(body, call),
    })
    return { groups_func_id }
  },

  editorCustomScene(body, call) {
    // Read for the check that comes with it; the home itself is not needed here.
    void call.managedHome
    const scene = editableScene(call, body.groups_func_id)
    // These fields identify the record and must agree with it, so an edit can't turn a scene into
    // an automation.
    checkCopies<Pick<Body, 'gateway_id' | 'ref_num' | 'types'>>(scene, body, 'gateway_id', 'ref_num', 'types')
    // The new content is complete before it is assigned, so a refusal leaves the old scene as it
    // was.
    Object.assign(scene, contentOf(body, call, scene))
  },

  deleteCustomScene({ groups_func_id }, call) {
    const home = call.managedHome
    const gone = editableScene(call, groups_func_id)
    removeWhere(home.scenes, (scene) => scene === gone)
    // Favourites refer to the scene by id and would otherwise point at nothing.
    removeWhere(home.favourites, ({ info_id }) => info_id === groups_func_id)
  },
})
