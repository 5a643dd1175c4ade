import { checkPermission, openAppSettings, requestPermission } from './permissions'
import { callRadio, hasRadio } from './radio'

export interface Position {
  latitude: number
  longitude: number
}

const PERMISSION = 'ACCESS_COARSE_LOCATION'
const TIME_OUT = 10_000

function browserPosition() {
  return new Promise<Position>((resolve, reject) =>
    navigator.geolocation.getCurrentPosition(({ coords }) => resolve(coords), reject, { timeout: TIME_OUT }),
  )
}

/** Rejects with an error whose `message` is for the user. */
export function getLocation() {
  const position = hasRadio ? callRadio<Position>('getLocation') : browserPosition()
  return position.catch(() => Promise.reject(new Error('定位失败，请检查是否开启了定位')))
}

/** As `checkPermission`. Never rejects: a state that can't be asked counts as -1. */
export function checkLocationPermission() {
  return hasRadio ? callRadio<number>('checkLocationPermission').catch(() => -1) : checkPermission(PERMISSION)
}

/** Asks the user, and says whether it is held now. */
export function requestLocationPermission() {
  return hasRadio
    ? callRadio<boolean>('requestLocationPermission').catch(() => false)
    : requestPermission(PERMISSION)
}

/** Leads to where location is switched on; in a browser that is among the site's permissions. */
export const openLocationSettings = openAppSettings
