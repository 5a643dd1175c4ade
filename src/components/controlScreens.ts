// From a kind of device to its screen, which is loaded when it is first shown.
import type { AsyncComponentLoader, Component } from 'vue'
import { defineAsyncComponent } from '@/components/shared/asyncComponent'
import { entryFor } from '@/utils/deviceTypeCatalog'
import { ScreenType, type ByScreenType } from '@/utils/screenTypes'

/**
 * A loader starts its import only when it is called, so the tables below load nothing by
 * themselves. The function object also serves as the key of the `screens` cache.
 */
type Load = AsyncComponentLoader<Component>

/**
 * `phone` is required and `pad` is optional; a kind without a `pad` gets the plain pad screen. The
 * import paths are written out in full because a bundler finds the chunks to split off by reading
 * them.
 */
const CONTROL_SCREENS: ByScreenType<{ phone: Load; pad?: Load }> = {
  [ScreenType.airConditioner]: {
    phone: () => import('./Phone-AirConditionPage/Phone-AirConditionPage.vue'),
    pad: () => import('./Pad-AirCondition/Pad-AirCondition.vue'),
  },
  [ScreenType.floorHeating]: {
    phone: () => import('./Phone-FloorHeatingPage/Phone-FloorHeatingPage.vue'),
    pad: () => import('./Pad-FloorHeating/Pad-FloorHeating.vue'),
  },
  [ScreenType.freshAir]: {
    phone: () => import('./Phone-FreshPage/Phone-FreshPage.vue'),
    pad: () => import('./Pad-FreshAir/Pad-FreshAir.vue'),
  },
  [ScreenType.lamp]: {
    phone: () => import('./Phone-LampPage/Phone-LampPage.vue'),
    pad: () => import('./Pad-Lamp/Pad-Lamp.vue'),
  },
  [ScreenType.curtain]: {
    phone: () => import('./Phone-CurtainPage/Phone-CurtainPage.vue'),
    pad: () => import('./Pad-Curtain/Pad-Curtain.vue'),
  },
  [ScreenType.securitySensor]: {
    phone: () => import('./Phone-SensorDevicePage/Phone-SensorDevicePage.vue'),
    pad: () => import('./Pad-SensorDevicePage/Pad-SensorDevicePage.vue'),
  },
  [ScreenType.socket]: {
    phone: () => import('./Phone-socketDevicePage/Phone-socketDevicePage.vue'),
    pad: () => import('./Pad-socketDevice/Pad-socketDevice.vue'),
  },
  [ScreenType.thermometer]: {
    phone: () => import('./Phone-TempHumSensorPage/Phone-TempHumSensorPage.vue'),
    pad: () => import('./Pad-TempHumSensor/Pad-TempHumSensor.vue'),
  },
  [ScreenType.airBox]: {
    phone: () => import('./Phone-SmartAirBoxPage/Phone-SmartAirBoxPage.vue'),
    pad: () => import('./Pad-SmartAirBox/Pad-SmartAirBox.vue'),
  },
  [ScreenType.infraredAirConditioner]: {
    phone: () => import('./Phone-InfraredACPage/Phone-InfraredACPage.vue'),
    // The five infrared kinds from air conditioner to projector share this pad page, so a change
    // to it reaches them all. Each entry has a loader function of its own, though, and therefore a
    // component of its own: going from one kind to another mounts the page anew instead of reusing
    // the instance.
    pad: () => import('./Pad-InfraredDevicePage/Pad-InfraredDevicePage.vue'),
  },
  [ScreenType.infraredFan]: {
    phone: () => import('./Phone-InfraredFanPage/Phone-InfraredFanPage.vue'),
    pad: () => import('./Pad-InfraredDevicePage/Pad-InfraredDevicePage.vue'),
  },
  [ScreenType.infraredTv]: {
    phone: () => import('./Phone-InfraredTVPage/Phone-InfraredTVPage.vue'),
    pad: () => import('./Pad-InfraredDevicePage/Pad-InfraredDevicePage.vue'),
  },
  [ScreenType.infraredSetTopBox]: {
    // The same phone page as for the television, so both kinds must keep working when it changes.
    phone: () => import('./Phone-InfraredTVPage/Phone-InfraredTVPage.vue'),
    pad: () => import('./Pad-InfraredDevicePage/Pad-InfraredDevicePage.vue'),
  },
  [ScreenType.infraredProjector]: {
    phone: () => import('./Phone-InfraredProjectorPage/Phone-InfraredProjectorPage.vue'),
    pad: () => import('./Pad-InfraredDevicePage/Pad-InfraredDevicePage.vue'),
  },
  [ScreenType.pushWindow]: {
    phone: () => import('./Phone-PushWindowPage/Phone-PushWindowPage.vue'),
    pad: () => import('./Pad-PushWindow/Pad-PushWindow.vue'),
  },
  [ScreenType.rollerShutter]: {
    phone: () => import('./Phone-RollerShutterPage/Phone-RollerShutterPage.vue'),
    pad: () => import('./Pad-RollerShutter/Pad-RollerShutter.vue'),
  },
  [ScreenType.musicPlayer]: {
    phone: () => import('./Phone-MusicPage/Phone-MusicPage.vue'),
    pad: () => import('./Pad-MusicPlayer/Pad-MusicPlayer.vue'),
  },
  [ScreenType.onOffDevice]: {
    // There is no `pad` here, so `padControlScreen` answers with `padPlain` for this kind.
    phone: () => import('./Phone-OnOffDevicePage/Phone-OnOffDevicePage.vue'),
  },
  [ScreenType.railBreaker]: {
    phone: () => import('./Phone-AirSwitchPage/Phone-AirSwitchPage.vue'),
  },
  [ScreenType.fallRadar]: {
    phone: () => import('./Phone-FallDownSensorPage/Phone-FallDownSensorPage.vue'),
    pad: () => import('./Pad-FallDownSensorPage/Pad-FallDownSensorPage.vue'),
  },
  [ScreenType.doubleCurtain]: {
    phone: () => import('./Phone-DoubleCurtainPage/Phone-DoubleCurtainPage.vue'),
    pad: () => import('./Pad-DoubleCurtainPage/Pad-DoubleCurtainPage.vue'),
  },
  [ScreenType.doorLock]: {
    phone: () => import('./Phone-SmartLockPage/Phone-SmartLockPage.vue'),
    pad: () => import('./Pad-SmartLockPage/Pad-SmartLockPage.vue'),
  },
  [ScreenType.threeInOneController]: {
    phone: () => import('./Phone-TempControlPage/Phone-TempControlPage.vue'),
    pad: () => import('./Pad-TempControlPage/Pad-TempControlPage.vue'),
  },
  [ScreenType.presenceRadar]: {
    phone: () => import('./Phone-BodyRadarPage/Phone-BodyRadarPage.vue'),
    pad: () => import('./Pad-BodyRadarPage/Pad-BodyRadarPage.vue'),
  },
  [ScreenType.dayNightCurtain]: {
    phone: () => import('./Phone-DayNightCurtain/Phone-DayNightCurtain.vue'),
    pad: () => import('./Pad-DayNightCurtain/Pad-DayNightCurtain.vue'),
  },
  [ScreenType.slatCurtain]: {
    phone: () => import('./Phone-ShutterCurtain/Phone-ShutterCurtain.vue'),
    pad: () => import('./Pad-ShutterCurtain/Pad-ShutterCurtain.vue'),
  },
  [ScreenType.dreamsCurtain]: {
    phone: () => import('./Phone-DreamsCurtain/Phone-DreamsCurtain.vue'),
    pad: () => import('./Pad-DreamsCurtain/Pad-DreamsCurtain.vue'),
  },
  [ScreenType.freshAirController]: {
    phone: () => import('./Phone-FreshControlPage/Phone-FreshControlPage.vue'),
    pad: () => import('./Pad-FreshAirControl/Pad-FreshAirControl.vue'),
  },
  [ScreenType.rgbwLamp]: {
    phone: () => import('./Phone-RGBLampPage/Phone-RGBLampPage.vue'),
    pad: () => import('./Pad-RGBLamp/Pad-RGBLamp.vue'),
  },
  [ScreenType.pushRod]: {
    // Shares its phone page with the rail breaker, but has a pad page, which that kind lacks.
    phone: () => import('./Phone-AirSwitchPage/Phone-AirSwitchPage.vue'),
    pad: () => import('./Pad-PushRodPage/Pad-PushRodPage.vue'),
  },
}

/**
 * Panels have a single loader instead of a phone and pad pair. A kind missing here still gets a
 * screen, `generalPanel`.
 */
const PANEL_SCREENS: ByScreenType<Load> = {
  [ScreenType.knobPanel]: () => import('./Phone-knobPanelPage/Phone-knobPanelPage.vue'),
  [ScreenType.ripplePanel]: () => import('./Phone-RipplePanelPage/Phone-RipplePanelPage.vue'),
  [ScreenType.infraredController]: () => import('./Phone-InfraredPage/Phone-InfraredPage.vue'),
}

// A kind without a screen gets a plain one that says so and can be left.
const phonePlain: Load = () => import('./Phone-PlainDevice/Phone-PlainDevice.vue')
/**
 * The fallbacks are constants for a reason: a function written inline at the place of use would be
 * a new key at every call, miss the cache and bring back the remounting.
 */
const padPlain: Load = () => import('./Pad-PlainDevice/Pad-PlainDevice.vue')
const generalPanel: Load = () => import('./Phone-PanelDetailPage/Phone-PanelDetailPage.vue')

// Hosts ask at every render, and a new component each time would be mounted anew.
const screens = new Map<Load, Component>()

/**
 * The cache goes by loader, not by category: two categories without an entry both lead to
 * `phonePlain` and so get the very same component. The map is never emptied, but it can't outgrow
 * the loaders defined above.
 */
function screenOf(load: Load) {
  // This only wraps the loader. The import begins when the component is first rendered, so asking
  // for a screen without showing it downloads nothing.
  const screen = screens.get(load) ?? defineAsyncComponent(load)
  // On a hit this stores the same component again, which changes nothing.
  screens.set(load, screen)
  return screen
}

/**
 * May be called at every render: the first call for a loader creates the component, and later ones
 * return that same object, so Vue keeps the mounted screen and its state.
 */
export const phoneControlScreen = (categoryId: number) =>
  screenOf(entryFor(CONTROL_SCREENS, categoryId)?.phone ?? phonePlain)

/**
 * The fallback covers two cases: a category without any entry, and an entry that has only a phone
 * screen.
 */
export const padControlScreen = (categoryId: number) =>
  screenOf(entryFor(CONTROL_SCREENS, categoryId)?.pad ?? padPlain)

/**
 * Looks in the panel table alone, so a category that has only a control screen gets the general
 * panel here.
 */
export const phonePanelScreen = (categoryId: number) =>
  screenOf(entryFor(PANEL_SCREENS, categoryId) ?? generalPanel)
