/*
 * Lists the door lock's pictures: two plain glyphs for the lock's states and two starred groups
 * whose inner keys tell the pictures apart. The first group mixes a large device drawing, coloured
 * badges and an illustration for the empty state. The second is built by soft alone, so its
 * pictures share one pale look.
 */
import * as mdi from '@mdi/js'
import { device } from '../devices'
import { badge, folder, glyph, illustration, palette } from '../kit'

/**
 * Fixes one pair of colours, so a pale badge differs from the next only in its icon.
 */
const soft = (icon: string) => badge(icon, palette.accentVeil, palette.accentDeep)

export default [
  folder('smartDoorLockImgs', {
    'lock-close': glyph(mdi.mdiLock, palette.white),
    'lock-open': glyph(mdi.mdiLockOpenVariant, palette.accent),
    '*-img': {
      lock: device('doorLock', true, 576),
      alarm: badge(mdi.mdiBellAlert, palette.red),
      members: badge(mdi.mdiAccountMultiple, palette.blue),
      record: badge(mdi.mdiHistory, palette.green),
      'dynamic-pw': badge(mdi.mdiDialpad),
      member: soft(mdi.mdiAccount),
      alarmInfo: badge(mdi.mdiLockAlert, palette.red),
      bell: badge(mdi.mdiBellRing, palette.yellow),
      empty: illustration(mdi.mdiTextBoxOutline),
    },
    '*-img-on': {
      fingerprint: soft(mdi.mdiFingerprint),
      passw: soft(mdi.mdiDialpad),
      card: soft(mdi.mdiCreditCardOutline),
      face: soft(mdi.mdiFaceRecognition),
      key: soft(mdi.mdiKeyVariant),
      manage: soft(mdi.mdiShieldAccount),
    },
  }),
]
