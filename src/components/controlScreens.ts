// The one file that names other screens' folders. Every screen is loaded when it is first shown.
import { defineAsyncComponent, type Component } from 'vue'
import { deviceTypeCatalog } from '@/utils/deviceTypeCatalog'

const files = import.meta.glob<{ default: Component }>([
  './Phone-*/Phone-*.vue',
  './Pad-*/Pad-*.vue',
  './bodyRadar-*/bodyRadar-*.vue',
  './infrared-*/infrared-*.vue',
])
const screens = new Map<string, Component>()

/** A screen of another folder, by its name: `const PadDeviceSetting = embeddedScreen('Pad-DeviceSetting')`. */
export function embeddedScreen(name: string) {
  const load = files[`./${name}/${name}.vue`] ?? (() => import('./shared/PlainScreen.vue'))
  const screen = screens.get(name) ?? defineAsyncComponent(load)
  screens.set(name, screen)
  return screen
}

/** From the catalogue's screen type to the control screens of phone and pad. */
const CONTROL_SCREENS: Record<number, [phone: string, pad?: string]> = {
  1: ['Phone-AirConditionPage', 'Pad-AirCondition'],
  2: ['Phone-FloorHeatingPage', 'Pad-FloorHeating'],
  3: ['Phone-FreshPage', 'Pad-FreshAir'],
  4: ['Phone-LampPage', 'Pad-Lamp'],
  5: ['Phone-CurtainPage', 'Pad-Curtain'],
  6: ['Phone-SensorDevicePage', 'Pad-SensorDevicePage'],
  7: ['Phone-socketDevicePage', 'Pad-socketDevice'],
  12: ['Phone-TempHumSensorPage', 'Pad-TempHumSensor'],
  15: ['Phone-SmartAirBoxPage', 'Pad-SmartAirBox'],
  18: ['Phone-InfraredACPage', 'Pad-InfraredDevicePage'],
  19: ['Phone-InfraredFanPage', 'Pad-InfraredDevicePage'],
  20: ['Phone-InfraredTVPage', 'Pad-InfraredDevicePage'],
  21: ['Phone-InfraredTVPage', 'Pad-InfraredDevicePage'],
  22: ['Phone-InfraredProjectorPage', 'Pad-InfraredDevicePage'],
  24: ['Phone-PushWindowPage', 'Pad-PushWindow'],
  26: ['Phone-RollerShutterPage', 'Pad-RollerShutter'],
  27: ['Phone-MusicPage', 'Pad-MusicPlayer'],
  29: ['Phone-OnOffDevicePage'],
  30: ['Phone-AirSwitchPage'],
  31: ['Phone-FallDownSensorPage', 'Pad-FallDownSensorPage'],
  32: ['Phone-DoubleCurtainPage', 'Pad-DoubleCurtainPage'],
  33: ['Phone-SmartLockPage', 'Pad-SmartLockPage'],
  34: ['Phone-TempControlPage', 'Pad-TempControlPage'],
  35: ['Phone-BodyRadarPage', 'Pad-BodyRadarPage'],
  36: ['Phone-DayNightCurtain', 'Pad-DayNightCurtain'],
  37: ['Phone-ShutterCurtain', 'Pad-ShutterCurtain'],
  38: ['Phone-DreamsCurtain', 'Pad-DreamsCurtain'],
  39: ['Phone-FreshControlPage', 'Pad-FreshAirControl'],
  40: ['Phone-RGBLampPage', 'Pad-RGBLamp'],
  41: ['Phone-AirSwitchPage', 'Pad-PushRodPage'],
}

const screensOf = (categoryId: number) => CONTROL_SCREENS[deviceTypeCatalog.deviceType(categoryId) ?? -1]

/** A kind without a screen gets a plain one that says so and can be left. */
export const phoneControlScreen = (categoryId: number) =>
  embeddedScreen(screensOf(categoryId)?.[0] ?? 'Phone-PlainDevice')

const PANEL_SCREENS: Record<number, string> = {
  25: 'Phone-knobPanelPage',
  44: 'Phone-RipplePanelPage',
  45: 'Phone-InfraredPage',
}

export const phonePanelScreen = (categoryId: number) =>
  embeddedScreen(PANEL_SCREENS[deviceTypeCatalog.deviceType(categoryId) ?? -1] ?? 'Phone-PanelDetailPage')

export const padControlScreen = (categoryId: number) =>
  embeddedScreen(screensOf(categoryId)?.[1] ?? 'Pad-PlainDevice')
