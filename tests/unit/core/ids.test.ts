import { expect, test } from 'vitest'
import { createMerge } from '@/utils/ids'

test('an edited list takes over what another phone has changed, and nothing that was changed here', () => {
  const merge = createMerge()
  expect(merge([1, 2, 9], [1, 2, 3], [2, 3, '4'])).toEqual([2, 9, '4'])
  // The reply never came, and the user takes both changes back. The list was stored all the same.
  expect(merge([2, 3, 4], [2, 3, 4], [2, 9, 4])).toEqual([2, 3, 4])
})
