// Making scenes and automations, and running them.
import type { GroupsFuncDetail, SceneFuncItem } from '../../src/types/scenes'
import { carryOut, deviceNamed, functionNamed, isReachable, rangeOf, roomNamed } from './devices'
import type { Home } from './state'
import type { World } from './world'

export const SCENE = 1
export const AUTOMATION = 2
export const FIXED_SCENE = 3
/**
 * As an action's value, this stands for the value that triggered the run; `runScene` swaps it for
 * `passedOn`.
 */
export const SYNC = '~'

/**
 * Values of `func_type` for actions whose `equipment_id` holds a scene's id instead of a device's.
 * `item` writes 1 for devices.
 */
const RUNS_SCENE = 3
const SWITCHES_AUTOMATION = 5

/** A device, one of its functions, and a value or an option's name. */
type ItemPlan = [device: string, fn: string, value: string | number, more?: Partial<SceneFuncItem>]

/**
 * Fields given here beyond `when`, `actions` and `info` are spread last in `addScene`, so they
 * replace its defaults, `types` and `value` among them.
 */
export interface ScenePlan extends Partial<Omit<GroupsFuncDetail, 'condition' | 'execute' | 'info'>> {
  when?: ItemPlan[]
  actions: ItemPlan[]
  info?: Partial<GroupsFuncDetail['info']>
}

/**
 * Resolves the names of a plan into a full record that carries copies of the device's and the
 * function's fields. Later changes to the device don't reach these copies.
 */
function item(
  world: World,
  home: Home,
  [name, fnName, given, more]: ItemPlan,
  sort: number,
  is_condition: number,
) {
  const device = deviceNamed(home, name)
  const fn = functionNamed(device, fnName)
  const {
    equipment_id,
    equipment_name,
    category_id,
    category_name,
    gateway_id,
    ref_num,
    room_id,
    room_name,
  } = device
  const { act_name, show_name, num, now_type, is_set, value_type, value_range } = fn
  // An option's name becomes that option's value. A given value that matches no name, such as a
  // number, is kept as text.
  const value = String(rangeOf(fn).find((entry) => entry.name === given)?.value ?? given)
  return {
    ...{ id: world.nextId(), is_condition, func_type: 1, gle: '=', value, sort, timer: 0, is_del: 1 },
    ...{ equipment_id, equipment_name, category_id, category_name, gateway_id, ref_num, room_id, room_name },
    ...{ act_name, show_name, num, now_type, is_set, value_type, value_range },
    ...more,
  }
}

/** An action that runs the scene of that name, or gives the automation of that name a value. */
export function referenceTo(
  world: World,
  home: Home,
  name: string,
  sort: number,
  value = '1',
): SceneFuncItem {
  // The scene must have been added before it is referred to. Where several share the name, the
  // first one counts.
  const other = home.scenes.find(({ groups_func_name }) => groups_func_name === name)
  if (!other) throw new Error(`${home.home_name} has no scene ${name}`)
  const { groups_func_id: equipment_id, gateway_id, ref_num, room_id, room_name } = other
  const func_type = other.types === AUTOMATION ? SWITCHES_AUTOMATION : RUNS_SCENE
  return {
    ...{ id: world.nextId(), is_condition: 1, func_type, gle: '=', value, sort, timer: 0, is_del: 1 },
    ...{ equipment_id, equipment_name: name, category_id: 0, category_name: '' },
    ...{ gateway_id, ref_num, room_id, room_name },
    ...{ act_name: '', show_name: '', num: '0', is_set: 1, value_type: 2, value_range: '' },
  }
}

/**
 * Adds a scene to the home from a plan written in names. An automation is made the same way, by
 * passing `types` in the plan.
 */
export function addScene(world: World, home: Home, name: string, room: string, plan: ScenePlan) {
  const { when = [], actions, info, ...fields } = plan
  // Built ahead of the scene because `ref_num` is taken from the first action; with no actions it
  // is empty.
  const execute = actions.map((action, at) => item(world, home, action, at, 1))
  const groups_func_id = world.nextId()
  const scene: GroupsFuncDetail = {
    groups_func_id,
    groups_func_name: name,
    gateway_id: home.gateway.gateway_id,
    ref_num: execute[0]?.ref_num ?? '',
    room_id: roomNamed(home, room).room_id,
    room_name: room,
    types: SCENE,
    value: 1,
    num: String(groups_func_id),
    is_show: 1,
    other_support: 0,
    info: {
      logic: 'or',
      timer: [],
      timerange: { time: ['00:00', '24:00'], weekly: [1, 2, 3, 4, 5, 6, 7] },
      ...info,
    },
    condition: when.map((condition, at) => item(world, home, condition, at, 0)),
    execute,
    ...fields,
  }
  home.scenes.push(scene)
  return scene
}

/** The device and the function that an item means, where they still exist. */
export function targetOf(home: Home, { equipment_id, num, is_set }: SceneFuncItem) {
  const device = home.devices.find((device) => device.equipment_id === equipment_id)
  // `num` is compared as text because it may be a number on one side and a string on the other.
  // `is_set` must match as well, since `num` alone isn't taken to identify a function.
  const fn = device?.equipment_act.find((fn) => String(fn.num) === String(num) && fn.is_set === is_set)
  return { device, fn }
}

interface Cause {
  /** Keeps scenes that run each other from looping. */
  callers?: GroupsFuncDetail[]
  /** The value that triggered an automation, for its "~" actions. A run by hand has none. */
  passedOn?: string
}

/** Carries out the actions, each after its delay. */
export function runScene(
  world: World,
  home: Home,
  scene: GroupsFuncDetail,
  { callers = [], passedOn }: Cause = {},
) {
  // `callers` holds just the path that led here. If A runs B and B runs A, the inner A finds
  // itself in [A, B] and stops, while one scene may still run B twice in a row.
  if (callers.includes(scene)) return

  function act(action: SceneFuncItem) {
    const { func_type, equipment_id } = action
    // In a run without `passedOn`, a "~" action gets undefined here, and the check before
    // `carryOut` then leaves the device alone.
    const value = action.value === SYNC ? passedOn : action.value
    const other = home.scenes.find(({ groups_func_id }) => groups_func_id === equipment_id)
    // The inner run counts its delays from its own start, and the outer scene doesn't wait for it.
    // It isn't given `passedOn`.
    if (other && func_type === RUNS_SCENE) runScene(world, home, other, { callers: [...callers, scene] })
    if (other && func_type === SWITCHES_AUTOMATION) other.value = Number(value)

    // The target is looked up when the action is due, not when the scene starts, so a device
    // removed during the delay is skipped.
    const { device, fn } = targetOf(home, action)
    if (device && fn && value !== undefined && isReachable(device)) carryOut(world, home, device, fn, value)
  }

  let delay = 0
  for (const action of scene.execute) {
    // Delays add up along the list: timers of 0, 10 and 5 give 0, 1000 and 1500. The leading
    // actions without a delay run before `runScene` returns.
    delay += action.timer * 100
    if (delay === 0) act(action)
    else world.after(delay, () => act(action))
  }
}
