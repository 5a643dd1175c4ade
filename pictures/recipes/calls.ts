/*
 * Draws the buttons of a call and the door; the hands-free pair swaps a white disc with a dark
 * icon for a dark disc with a white one.
 */
import { mdiDoorOpen, mdiPhone, mdiPhoneHangup, mdiVolumeHigh } from '@mdi/js'
import { badge, folder, onOff, palette } from '../kit'

export default [
  folder('otherImgs', {
    'd-guaduan': badge(mdiPhoneHangup, palette.red),
    'd-jieting': badge(mdiPhone, palette.green),
    menjin: badge(mdiDoorOpen),
    'handfree-*': onOff((on) =>
      on ? badge(mdiVolumeHigh, palette.white, palette.ink) : badge(mdiVolumeHigh, palette.ink),
    ),
  }),
]
