import { TICK_MS, type Run } from '@/composables/covers/useRun'
import { THUMB_PX, type DragPoint } from '@/composables/usePointerDrag'
import { NO_READING } from '@/utils/readings'

/** A jump glides this long, so that reports on the way join into one movement. */
const JUMP_MS = 500

/** The style of a moving part: `--share` is its run's value from 0 to 1, `--glide` the time it takes to get there. */
export const motionOf = (run: Run) => ({
  '--share': run.value / 100,
  '--glide': `${run.isRunning ? TICK_MS : JUMP_MS}ms`,
  opacity: run.position === undefined ? 0.4 : undefined,
})

export const percentOf = ({ position }: Run) =>
  `${position === undefined ? NO_READING : Math.round(position)}%`

/** A picture's label for screen readers. */
export const closedText = (name: string, run: Run) => `${name}合上 ${percentOf(run)}`

/** Whether a press lies on the lower edge of what hangs from the top of the window. */
export const isOnHem = ({ y, height }: DragPoint, run: Run) =>
  Math.abs(y - (height * run.value) / 100) <= THUMB_PX
