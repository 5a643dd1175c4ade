/*
 * Checks that a large group frame is handed on in portions and that frames still keep their order.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { usePacedFrames } from '@/composables/families/usePacedFrames'
import type { SocketMessage } from '@/types/frames'
import { asList } from '@/utils/values'

test('a large group arrives whole, and before the frame that follows it', () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const heard: unknown[] = []
  // Entries of a group and the action names of other frames go into one list, so that their order
  // can be compared.
  const handleFrame = effectScope().run(() =>
    usePacedFrames(({ action, payload }) =>
      heard.push(...(action === 'control_groups' ? asList(payload.groupsList) : [action])),
    ),
  )!
  const groupsList = Array.from({ length: 30 }, (_, info_id) => ({ info_id, ref_num: `${info_id}` }))

  handleFrame({ action: 'control_groups', topic: {}, payload: { value: '1', groupsList } } as SocketMessage)
  handleFrame({ action: 'push_equipment', topic: {}, payload: { value: '0' } } as SocketMessage)
  // Both frames are in, but the group is only partly passed on; the rest waits for timers.
  expect(heard.length).toBeLessThan(30)
  vi.runAllTimers()
  expect(heard).toEqual([...groupsList, 'push_equipment'])
})
