// The one file that names other screens' folders. Every screen is loaded when it is first shown.
import { defineAsyncComponent, type Component } from 'vue'
import { deviceTypeCatalog } from '@/utils/deviceTypeCatalog'

const SCREENS = {
  'bodyRadar-funcPage': () => import('./bodyRadar-funcPage/bodyRadar-funcPage.vue'),
  'bodyRadar-historyPage': () => import('./bodyRadar-historyPage/bodyRadar-historyPage.vue'),
  'infrared-airconditioon-page': () =>
    import('./infrared-airconditioon-page/infrared-airconditioon-page.vue'),
  'infrared-customButton-page': () => import('./infrared-customButton-page/infrared-customButton-page.vue'),
  'infrared-device-page': () => import('./infrared-device-page/infrared-device-page.vue'),
  'infrared-fan-page': () => import('./infrared-fan-page/infrared-fan-page.vue'),
  'infrared-topBox-page': () => import('./infrared-topBox-page/infrared-topBox-page.vue'),
  'infrared-tv-page': () => import('./infrared-tv-page/infrared-tv-page.vue'),
  'Pad-AboutUsPage': () => import('./Pad-AboutUsPage/Pad-AboutUsPage.vue'),
  'Pad-AccountManagePage': () => import('./Pad-AccountManagePage/Pad-AccountManagePage.vue'),
  'Pad-AirCondition': () => import('./Pad-AirCondition/Pad-AirCondition.vue'),
  'Pad-APConfigPage': () => import('./Pad-APConfigPage/Pad-APConfigPage.vue'),
  'Pad-BluetoothPage': () => import('./Pad-BluetoothPage/Pad-BluetoothPage.vue'),
  'Pad-BodyRadarPage': () => import('./Pad-BodyRadarPage/Pad-BodyRadarPage.vue'),
  'Pad-Curtain': () => import('./Pad-Curtain/Pad-Curtain.vue'),
  'Pad-DayNightCurtain': () => import('./Pad-DayNightCurtain/Pad-DayNightCurtain.vue'),
  'Pad-DeviceAggregationPage': () => import('./Pad-DeviceAggregationPage/Pad-DeviceAggregationPage.vue'),
  'Pad-DeviceOption-view': () => import('./Pad-DeviceOption-view/Pad-DeviceOption-view.vue'),
  'Pad-DeviceSetting': () => import('./Pad-DeviceSetting/Pad-DeviceSetting.vue'),
  'Pad-DoubleCurtainPage': () => import('./Pad-DoubleCurtainPage/Pad-DoubleCurtainPage.vue'),
  'Pad-DreamsCurtain': () => import('./Pad-DreamsCurtain/Pad-DreamsCurtain.vue'),
  'Pad-FallDownHistory': () => import('./Pad-FallDownHistory/Pad-FallDownHistory.vue'),
  'Pad-FallDownSensorPage': () => import('./Pad-FallDownSensorPage/Pad-FallDownSensorPage.vue'),
  'Pad-FamilyManagePage': () => import('./Pad-FamilyManagePage/Pad-FamilyManagePage.vue'),
  'Pad-FloorHeating': () => import('./Pad-FloorHeating/Pad-FloorHeating.vue'),
  'Pad-FreshAir': () => import('./Pad-FreshAir/Pad-FreshAir.vue'),
  'Pad-FreshAirControl': () => import('./Pad-FreshAirControl/Pad-FreshAirControl.vue'),
  'Pad-InfraredDevicePage': () => import('./Pad-InfraredDevicePage/Pad-InfraredDevicePage.vue'),
  'Pad-Lamp': () => import('./Pad-Lamp/Pad-Lamp.vue'),
  'Pad-MusicPlayer': () => import('./Pad-MusicPlayer/Pad-MusicPlayer.vue'),
  'Pad-PanelDetailPage': () => import('./Pad-PanelDetailPage/Pad-PanelDetailPage.vue'),
  'Pad-PanelManagePage': () => import('./Pad-PanelManagePage/Pad-PanelManagePage.vue'),
  'Pad-PlainDevice': () => import('./Pad-PlainDevice/Pad-PlainDevice.vue'),
  'Pad-PushRodPage': () => import('./Pad-PushRodPage/Pad-PushRodPage.vue'),
  'Pad-PushWindow': () => import('./Pad-PushWindow/Pad-PushWindow.vue'),
  'Pad-RGBLamp': () => import('./Pad-RGBLamp/Pad-RGBLamp.vue'),
  'Pad-RipplePanelPage': () => import('./Pad-RipplePanelPage/Pad-RipplePanelPage.vue'),
  'Pad-RollerShutter': () => import('./Pad-RollerShutter/Pad-RollerShutter.vue'),
  'Pad-SceneDeviceSelectionPage': () =>
    import('./Pad-SceneDeviceSelectionPage/Pad-SceneDeviceSelectionPage.vue'),
  'Pad-SceneFuncEditorPage': () => import('./Pad-SceneFuncEditorPage/Pad-SceneFuncEditorPage.vue'),
  'Pad-SceneOption-view': () => import('./Pad-SceneOption-view/Pad-SceneOption-view.vue'),
  'Pad-scenePage': () => import('./Pad-scenePage/Pad-scenePage.vue'),
  'Pad-SensorDevicePage': () => import('./Pad-SensorDevicePage/Pad-SensorDevicePage.vue'),
  'Pad-ShutterCurtain': () => import('./Pad-ShutterCurtain/Pad-ShutterCurtain.vue'),
  'Pad-SmartAirBox': () => import('./Pad-SmartAirBox/Pad-SmartAirBox.vue'),
  'Pad-SmartLockPage': () => import('./Pad-SmartLockPage/Pad-SmartLockPage.vue'),
  'Pad-socketDevice': () => import('./Pad-socketDevice/Pad-socketDevice.vue'),
  'Pad-TempControlDeviceSet': () => import('./Pad-TempControlDeviceSet/Pad-TempControlDeviceSet.vue'),
  'Pad-TempControlPage': () => import('./Pad-TempControlPage/Pad-TempControlPage.vue'),
  'Pad-TempHumSensor': () => import('./Pad-TempHumSensor/Pad-TempHumSensor.vue'),
  'Pad-UserMorePage': () => import('./Pad-UserMorePage/Pad-UserMorePage.vue'),
  'Pad-UserPage': () => import('./Pad-UserPage/Pad-UserPage.vue'),
  'Phone-aboutUs': () => import('./Phone-aboutUs/Phone-aboutUs.vue'),
  'Phone-accountManage': () => import('./Phone-accountManage/Phone-accountManage.vue'),
  'Phone-AirConditionPage': () => import('./Phone-AirConditionPage/Phone-AirConditionPage.vue'),
  'Phone-AirSwitchPage': () => import('./Phone-AirSwitchPage/Phone-AirSwitchPage.vue'),
  'Phone-appNetwork': () => import('./Phone-appNetwork/Phone-appNetwork.vue'),
  'Phone-Bluetooth': () => import('./Phone-Bluetooth/Phone-Bluetooth.vue'),
  'Phone-BodyRadarPage': () => import('./Phone-BodyRadarPage/Phone-BodyRadarPage.vue'),
  'Phone-CurtainPage': () => import('./Phone-CurtainPage/Phone-CurtainPage.vue'),
  'Phone-DayNightCurtain': () => import('./Phone-DayNightCurtain/Phone-DayNightCurtain.vue'),
  'Phone-DeviceAggregationPage': () =>
    import('./Phone-DeviceAggregationPage/Phone-DeviceAggregationPage.vue'),
  'Phone-DoubleCurtainPage': () => import('./Phone-DoubleCurtainPage/Phone-DoubleCurtainPage.vue'),
  'Phone-DreamsCurtain': () => import('./Phone-DreamsCurtain/Phone-DreamsCurtain.vue'),
  'Phone-FallDownSensorPage': () => import('./Phone-FallDownSensorPage/Phone-FallDownSensorPage.vue'),
  'Phone-familyManage': () => import('./Phone-familyManage/Phone-familyManage.vue'),
  'Phone-FloorHeatingPage': () => import('./Phone-FloorHeatingPage/Phone-FloorHeatingPage.vue'),
  'Phone-FreshControlPage': () => import('./Phone-FreshControlPage/Phone-FreshControlPage.vue'),
  'Phone-FreshPage': () => import('./Phone-FreshPage/Phone-FreshPage.vue'),
  'Phone-FuncValueSet': () => import('./Phone-FuncValueSet/Phone-FuncValueSet.vue'),
  'Phone-InfraredACPage': () => import('./Phone-InfraredACPage/Phone-InfraredACPage.vue'),
  'Phone-InfraredFanPage': () => import('./Phone-InfraredFanPage/Phone-InfraredFanPage.vue'),
  'Phone-InfraredPage': () => import('./Phone-InfraredPage/Phone-InfraredPage.vue'),
  'Phone-InfraredProjectorPage': () =>
    import('./Phone-InfraredProjectorPage/Phone-InfraredProjectorPage.vue'),
  'Phone-InfraredTVPage': () => import('./Phone-InfraredTVPage/Phone-InfraredTVPage.vue'),
  'Phone-knobPanelPage': () => import('./Phone-knobPanelPage/Phone-knobPanelPage.vue'),
  'Phone-LampPage': () => import('./Phone-LampPage/Phone-LampPage.vue'),
  'Phone-MusicPage': () => import('./Phone-MusicPage/Phone-MusicPage.vue'),
  'Phone-OnOffDevicePage': () => import('./Phone-OnOffDevicePage/Phone-OnOffDevicePage.vue'),
  'Phone-PanelDetailPage': () => import('./Phone-PanelDetailPage/Phone-PanelDetailPage.vue'),
  'Phone-PanelEditorView': () => import('./Phone-PanelEditorView/Phone-PanelEditorView.vue'),
  'Phone-PlainDevice': () => import('./Phone-PlainDevice/Phone-PlainDevice.vue'),
  'Phone-PushWindowPage': () => import('./Phone-PushWindowPage/Phone-PushWindowPage.vue'),
  'Phone-RGBLampPage': () => import('./Phone-RGBLampPage/Phone-RGBLampPage.vue'),
  'Phone-RipplePanelPage': () => import('./Phone-RipplePanelPage/Phone-RipplePanelPage.vue'),
  'Phone-RollerShutterPage': () => import('./Phone-RollerShutterPage/Phone-RollerShutterPage.vue'),
  'Phone-SceneDeviceFuncEditor': () =>
    import('./Phone-SceneDeviceFuncEditor/Phone-SceneDeviceFuncEditor.vue'),
  'Phone-SceneDeviceSelectionPage': () =>
    import('./Phone-SceneDeviceSelectionPage/Phone-SceneDeviceSelectionPage.vue'),
  'Phone-ScenePage': () => import('./Phone-ScenePage/Phone-ScenePage.vue'),
  'Phone-SensorDevicePage': () => import('./Phone-SensorDevicePage/Phone-SensorDevicePage.vue'),
  'Phone-ShutterCurtain': () => import('./Phone-ShutterCurtain/Phone-ShutterCurtain.vue'),
  'Phone-SmartAirBoxPage': () => import('./Phone-SmartAirBoxPage/Phone-SmartAirBoxPage.vue'),
  'Phone-SmartLockPage': () => import('./Phone-SmartLockPage/Phone-SmartLockPage.vue'),
  'Phone-socketDevicePage': () => import('./Phone-socketDevicePage/Phone-socketDevicePage.vue'),
  'Phone-TempControlPage': () => import('./Phone-TempControlPage/Phone-TempControlPage.vue'),
  'Phone-TempHumSensorPage': () => import('./Phone-TempHumSensorPage/Phone-TempHumSensorPage.vue'),
  'Phone-TimerEditorPage': () => import('./Phone-TimerEditorPage/Phone-TimerEditorPage.vue'),
  'Phone-userMore': () => import('./Phone-userMore/Phone-userMore.vue'),
  'Phone-userPage': () => import('./Phone-userPage/Phone-userPage.vue'),
}

type ScreenName = keyof typeof SCREENS
type Screen<Name extends ScreenName> = Awaited<ReturnType<(typeof SCREENS)[Name]>>['default']

const screens = new Map<ScreenName, Component>()

function screenNamed(name: ScreenName) {
  const screen = screens.get(name) ?? defineAsyncComponent<Component>(SCREENS[name])
  screens.set(name, screen)
  return screen
}

/** A screen of another folder, with its properties and events checked like those of an imported one. */
export const embeddedScreen = <Name extends ScreenName>(name: Name) => screenNamed(name) as Screen<Name>

/** From the catalogue's screen type to the control screens of phone and pad. */
const CONTROL_SCREENS: Record<number, [phone: ScreenName, pad?: ScreenName]> = {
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
  screenNamed(screensOf(categoryId)?.[0] ?? 'Phone-PlainDevice')

const PANEL_SCREENS: Record<number, ScreenName> = {
  25: 'Phone-knobPanelPage',
  44: 'Phone-RipplePanelPage',
  45: 'Phone-InfraredPage',
}

export const phonePanelScreen = (categoryId: number) =>
  screenNamed(PANEL_SCREENS[deviceTypeCatalog.deviceType(categoryId) ?? -1] ?? 'Phone-PanelDetailPage')

export const padControlScreen = (categoryId: number) =>
  screenNamed(screensOf(categoryId)?.[1] ?? 'Pad-PlainDevice')
