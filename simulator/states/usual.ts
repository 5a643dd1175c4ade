import { defineState } from '../kit'

/** The two homes as `homes.ts` and `devices/` describe them. */
export default defineState(() => {})
