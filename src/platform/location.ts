// The location is needed only to read the Wi-Fi's name, so there is none without a radio.
import { openAppSettings } from './permissions'
import { callRadio } from './radio'

interface Position {
  latitude: number
  longitude: number
}

/** Rejects with an error whose `message` is for the user. */
export const getLocation = () =>
  callRadio<Position>('getLocation').catch(() => Promise.reject(new Error('定位失败，请检查是否开启了定位')))

/** As `checkPermission`. Never rejects: a state that can't be asked counts as -1. */
export const checkLocationPermission = () => callRadio<number>('checkLocationPermission').catch(() => -1)

/** Asks the user, and returns whether it is held now. */
export const requestLocationPermission = () =>
  callRadio<boolean>('requestLocationPermission').catch(() => false)

/** Leads to where location is switched on; in a browser that is among the site's permissions. */
export const openLocationSettings = openAppSettings
