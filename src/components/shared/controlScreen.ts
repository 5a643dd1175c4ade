import type { Equipment } from '@/types/records'

/** What the phone's device page hands to a control screen: an empty record until the device has arrived. */
export interface PhoneScreenProps {
  deviceData: Equipment
}

/**
 * What a pad host hands to a control screen: the same object as in its own list, which it keeps current.
 * The host's listeners for `hidden` and `tosetting` fall through to the screen's root, its frame.
 */
export interface PadScreenProps {
  devicedata: Equipment
  maintheme?: string
  isLandScape?: boolean
}
