import { beforeEach, expect, test } from 'vitest'
import { usePhoneEntryEditing } from '@/composables/scenes/usePhoneEntryEditing'
import { dialogs } from '@/platform/feedback/state'
import type { SceneFuncItem } from '@/types/scenes'
import { AUTOMATION, autoSceneStore } from '@/utils/scenes/autoSceneStore'
import { settleOption } from '@/utils/scenes/rowTexts'
import { item, numberItem, options } from './items'

beforeEach(() => autoSceneStore.initAllData())

function held(list: 'conditions' | 'executes', entry: SceneFuncItem) {
  autoSceneStore[list] = [entry]
  return autoSceneStore[list][0] as SceneFuncItem
}

test('the number of a condition is edited as a condition, and keeps its comparison', async () => {
  Object.assign(autoSceneStore, { types: AUTOMATION, is_condition: 1 })
  const humidity = held('conditions', numberItem('湿度', '60', { gle: '>' }))
  const { popup, editValue, confirmValue } = usePhoneEntryEditing()

  const opening = editValue(humidity)
  dialogs.value[0]?.answer(1)
  await opening
  expect([popup.value, autoSceneStore.is_condition]).toMatchObject([{ mode: 1 }, 0])
  confirmValue({ value: 70 })
  expect(humidity).toMatchObject({ gle: '>', value: '70' })
})

test('what the value editor writes before "取消" is lost, and a newly chosen song is not', async () => {
  const song = held('executes', item({ act_name: '当前播放', value: '0', value_range: options('晨光') }))
  const { popup, editValue, confirmValue, close } = usePhoneEntryEditing()

  await editValue(song)
  if (popup.value?.kind !== 'value') throw new Error('The value editor did not open')
  Object.assign(popup.value.copy, { value: '夜曲', value_range: [] })
  close()
  expect(song).toMatchObject({ value: '0', value_range: options('晨光') })

  await editValue(song)
  confirmValue({ name: '夜曲', value: '夜曲' })
  settleOption(song)
  expect(song.value).toBe('夜曲')
})

test('a function with a single value opens nothing', async () => {
  const { popup, editValue } = usePhoneEntryEditing()
  await editValue(held('executes', item({ value_range: options('按下') })))
  expect(popup.value).toBeUndefined()
})
