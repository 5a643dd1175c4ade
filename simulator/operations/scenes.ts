/*
 * Lists and runs scenes and adjusts single settings of them. Lookups start from the scenes that
 * the caller may use, so a scene in a room that is closed to the caller counts as missing.
 * Operations that change a scene also require a home that the caller may manage. The three ways of
 * running one meet in a single function, which compares the sent copies with the record before the
 * scene is started.
 */
import type { Id } from '../../src/types/records'
import type { GroupsFunc, GroupsFuncDetail } from '../../src/types/scenes'
import {
  AUTOMATION,
  checkCopies,
  defineOperations,
  MALFORMED,
  refuse,
  runScene,
  SCENE,
  type Call,
} from '../kit'

/** The scenes and automations of the rooms that the caller may use; those without a room are everybody's. */
export const scenesOf = (call: Call) =>
  call.homeIfAny?.scenes.filter((scene) => scene.room_id === 0 || call.mayUse(scene)) ?? []

/**
 * sceneRecords.ts uses this lookup too, so a change to its rule affects reading, editing and
 * deleting there.
 */
export const sceneOf = (call: Call, id: Id) =>
  scenesOf(call).find(({ groups_func_id }) => groups_func_id === id) ?? refuse('场景不存在')

function managedScene(call: Call, id: Id) {
  // Read for its check alone, and before the lookup, so a caller who may not manage the home is
  // turned away first.
  void call.managedHome
  return sceneOf(call, id)
}

/**
 * Three groups of digits, with one or two, exactly one, and one to three digits: 1/2/30 fits,
 * 1/23/4 does not.
 */
const GROUP_ADDRESS = /^\d{1,2}\/\d\/\d{1,3}$/
const HIGHEST_SCENE_VALUE = 64

/**
 * List rows go without the bulky parts. The keys remain with undefined, which JSON leaves out;
 * getSceneDetail is where the lists can be read.
 */
const asRow = (scene: GroupsFuncDetail) => ({
  ...scene,
  info: undefined,
  condition: undefined,
  execute: undefined,
})

/**
 * The request repeats fields of the scene, and the copies must match before it runs. Automations
 * are refused here, whichever operation was called.
 */
function run(fields: Pick<GroupsFunc, 'groups_func_id'> & Partial<GroupsFunc>, call: Call) {
  const scene = sceneOf(call, fields.groups_func_id)
  checkCopies<GroupsFunc>(scene, fields, 'gateway_id', 'ref_num', 'value', 'types', 'num')
  if (scene.types === AUTOMATION) refuse('自动化不能手动执行', MALFORMED)
  runScene(call.world, call.home, scene)
}

export default defineOperations({
  getSceneList({ room_id, types }, call) {
    if (types !== SCENE && types !== AUTOMATION) refuse('参数错误: types 应为 1 或 2', MALFORMED)
    // Both sides ask whether it is an automation, so a request for scenes also returns fixed
    // scenes, whose type differs from SCENE.
    const ofKind = scenesOf(call).filter((scene) => (scene.types === AUTOMATION) === (types === AUTOMATION))
    // Room 0 in the request means no filter by room, not just the scenes without one.
    return { list: ofKind.filter((scene) => room_id === 0 || scene.room_id === room_id).map(asRow) }
  },

  controlScene: run,
  controlFixedScene: run,

  controlOfflineScene(fields, call) {
    // The same request is refused when it reaches any server but the gateway.
    if (call.server !== 'gateway') refuse('只有网关接受离线执行', MALFORMED)
    // The value is turned into a number to be compared with that of the scene: "3" becomes 3.
    run({ ...fields, value: Number(fields.value) }, call)
  },

  enableAutoScene({ groups_func_id, value }, call) {
    const automation = managedScene(call, groups_func_id)
    if (automation.types !== AUTOMATION) refuse('该记录不是自动化', MALFORMED)
    // For an automation, value is its switch, so nothing is run here.
    automation.value = value
  },

  sceneShowOrHide(fields, call) {
    const scene = managedScene(call, fields.groups_func_id)
    checkCopies<GroupsFunc>(scene, fields, 'ref_num')
    scene.is_show = fields.is_show
  },

  sceneOtherSupport({ groups_func_id, other_support }, call) {
    const scene = managedScene(call, groups_func_id)
    if (scene.types === AUTOMATION) refuse('自动化不能提供给第三方', MALFORMED)
    scene.other_support = other_support
  },

  editorSceneRefNum({ groups_func_id, gateway_id, ref_num, value }, call) {
    const scene = managedScene(call, groups_func_id)
    // The sent ref_num and value are new data and are left out of this comparison; just the
    // gateway has to agree.
    checkCopies<GroupsFunc>(scene, { gateway_id }, 'gateway_id')
    if (call.home.kind !== 'knx') refuse('只有 KNX 场景有组地址', MALFORMED)
    if (!GROUP_ADDRESS.test(ref_num)) refuse('组地址格式不正确')
    // 0 and 64 are both accepted; null is caught first, since in a comparison it would count as 0
    // and pass.
    if (value === null || value < 0 || value > HIGHEST_SCENE_VALUE) refuse('场景值不正确')
    // Address and value are written together after all checks, so a refusal changes neither.
    Object.assign(scene, { ref_num, value })
  },
})
