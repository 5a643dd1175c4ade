import type { Simulator } from '../../simulator'
import type { App } from '../kit/app'

/** A visitor presses the simulated station's button. Returns the station's page, with the app's in front. */
export async function ringFromStation(app: App, { url, control }: Simulator) {
  await control.waitForPhone()
  // Only pages that may use the camera are told their loopback address.
  await app.page.context().grantPermissions(['camera', 'microphone'])
  const station = await app.page.context().newPage()
  await station.goto(`${url}/door`)
  await station.getByRole('button', { name: '呼叫' }).click()
  await app.page.bringToFront()
  return station
}
