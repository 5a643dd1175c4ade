import type { GroupsFunc, GroupsFuncDetail } from '../../src/types/records'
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

export const sceneOf = (call: Call, id: number) =>
  scenesOf(call).find(({ groups_func_id }) => groups_func_id === id) ?? refuse('场景不存在')

const asRow = (scene: GroupsFuncDetail) => ({
  ...scene,
  info: undefined,
  condition: undefined,
  execute: undefined,
})

function run(fields: Pick<GroupsFunc, 'groups_func_id'> & Partial<GroupsFunc>, call: Call) {
  const scene = sceneOf(call, fields.groups_func_id)
  checkCopies<GroupsFunc>(scene, fields, 'gateway_id', 'ref_num', 'value', 'types', 'num')
  if (scene.types === AUTOMATION) refuse('自动化不能手动执行', MALFORMED)
  runScene(call.world, call.home, scene)
}

export default defineOperations({
  getSceneList({ room_id, types }, call) {
    if (types !== SCENE && types !== AUTOMATION) refuse('参数错误: types 应为 1 或 2', MALFORMED)
    const ofKind = scenesOf(call).filter((scene) => (scene.types === AUTOMATION) === (types === AUTOMATION))
    return { list: ofKind.filter((scene) => room_id === 0 || scene.room_id === room_id).map(asRow) }
  },

  controlScene: run,
  controlFixedScene: run,

  controlOfflineScene(fields, call) {
    if (call.server !== 'gateway') refuse('只有网关接受离线执行', MALFORMED)
    run({ ...fields, value: Number(fields.value) }, call)
  },

  enableAutoScene({ groups_func_id, value }, call) {
    const automation = sceneOf(call, groups_func_id)
    if (automation.types !== AUTOMATION) refuse('该记录不是自动化', MALFORMED)
    automation.value = value
  },
})
