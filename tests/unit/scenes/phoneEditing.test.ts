/*
 * Drives the phone's editing of scene entries without mounting a component. Tests put entries into
 * the shared autoSceneStore, call the functions that the two composables return, and read the
 * result back from the store or from actions. Opening an editor may first wait for a dialog, and
 * rows react to changed conditions only after a tick, so the order of calls and awaits matters.
 */
import { beforeEach, expect, test } from 'vitest'
import { nextTick } from 'vue'
import { usePhoneEntryEditing } from '@/composables/scenes/usePhoneEntryEditing'
import { useSceneEntries } from '@/composables/scenes/useSceneEntries'
import { dialogs } from '@/platform/feedback/state'
import type { SceneFuncItem } from '@/types/scenes'
import { AUTOMATION, autoSceneStore } from '@/utils/scenes/autoSceneStore'
import type { ConditionEntry } from '@/utils/scenes/entries'
import { settleOption } from '@/utils/scenes/itemEdits'
import { syncEntry } from '@/utils/scenes/itemValues'
import { makeTimer } from '@/utils/scenes/timers'
import { bounds, item, numberItem, options } from './items'

// The store is shared by all tests here, so entries of one would leak into the next without this.
beforeEach(() => autoSceneStore.initAllData())

/**
 * Reads the entry back from the store, so a test edits and checks the object the store hands out,
 * not the literal it was given.
 */
function held(list: 'conditions' | 'executes', entry: SceneFuncItem) {
  autoSceneStore[list] = [entry]
  return autoSceneStore[list][0] as SceneFuncItem
}

test('the number of a condition is edited as a condition, and keeps its comparison', async () => {
  Object.assign(autoSceneStore, { types: AUTOMATION, is_condition: 1 })
  const humidity = held('conditions', numberItem('湿度', '60', { gle: '>' }))
  const { popup, edit, confirmValue } = usePhoneEntryEditing()

  // Not awaited yet: the dialog has to be answered before edit can finish.
  const opening = edit(humidity)
  dialogs.value[0]?.answer(1)
  await opening
  // is_condition was set to 1 above; editing a condition must bring it to 0, or the editor would
  // treat the number as an action's.
  expect([popup.value, autoSceneStore.is_condition]).toMatchObject([{ mode: 1 }, 0])
  confirmValue({ value: 70 })
  expect(humidity).toMatchObject({ gle: '>', value: '70' })
})

test('what the value editor writes before "取消" is lost, and a newly chosen song is not', async () => {
  const song = held('executes', item({ act_name: '当前播放', value: '0', value_range: options('晨光') }))
  const { popup, edit, confirmValue, close } = usePhoneEntryEditing()

  await edit(song)
  // The check also narrows the type, since copy is read from the value editor's popup.
  if (popup.value?.kind !== 'value') throw new Error('The value editor did not open')
  // The editor writes to a copy, so closing without confirming leaves both value and range of the
  // song as they were.
  Object.assign(popup.value.copy, { value: '夜曲', value_range: [] })
  close()
  expect(song).toMatchObject({ value: '0', value_range: options('晨光') })

  await edit(song)
  confirmValue({ name: '夜曲', value: '夜曲' })
  // The confirmed song is not in the range the item began with. Settling must not fall back to
  // '0', the one option there.
  settleOption(song)
  expect(song.value).toBe('夜曲')
})

test('a function with a single value opens nothing', async () => {
  const { popup, edit } = usePhoneEntryEditing()
  await edit(held('executes', item({ value_range: options('按下') })))
  expect(popup.value).toBeUndefined()
})

test('a new action follows a trigger for as long as there is one, and else has a value', async () => {
  const sync = { gle: '~', value: '~' }
  // Both ranges hold "同步", as rows made for an automation do, so each action can move between '~'
  // and a real value.
  const value_range = [syncEntry(), ...options('关', '开')]
  const temperature = numberItem('温度', '~', {
    id: 0,
    gle: '~',
    value_range: [...bounds(16, 30), syncEntry()],
  })
  // Two actions are new, with id 0, and one is stored, with id 8. The stored one stays '~~' in
  // every state below.
  const switches = [0, 0, 8].map((id) => item({ id, ...sync, value_range }))
  autoSceneStore.executes = [temperature, ...switches]
  const { actions, remove } = useSceneEntries()
  async function show(...conditions: ConditionEntry[]) {
    autoSceneStore.conditions = conditions
    // The actions follow the conditions after a tick; read at once, they would still show the
    // former state.
    await nextTick()
    return actions.value.map(({ gle, value }) => gle + value).join(' ')
  }

  const timer = makeTimer('07:30', [1])
  expect(await show()).toBe('~~ ~~ ~~ ~~')
  // A clock has no value to follow, so new actions take their first real one: the lower bound 16
  // and option 0.
  expect(await show(timer)).toBe('=16 =0 =0 ~~')
  actions.value[1]!.value = '1'
  expect(await show(timer, item())).toBe('~~ =1 ~~ ~~')
  // With the device condition gone, the clock is alone again and the untouched rows regain their
  // first values.
  remove(autoSceneStore.conditions[1]!)
  expect(await show(...autoSceneStore.conditions)).toBe('=16 =1 =0 ~~')
})

test('a typed place counts the rows, not the pauses between them', () => {
  const pause = { timerType: '延时' as const, hour: '00', minutes: '00', second: '05' }
  autoSceneStore.executes = [item({ id: 1 }), pause, item({ id: 2 }), item({ id: 3 })]
  const { actions, orderAction } = useSceneEntries()
  // Place 2 is that of the second row. Were the pause counted, it would be place 2 itself and the
  // order of the rows would not change.
  orderAction(actions.value[0]!, '2')
  expect(actions.value.map(({ id }) => id)).toEqual([2, 1, 3])
})
