// Every `category_id` by name. Where nothing tells two kinds apart, their names end in their numbers.
// What a category looks like and which families it belongs to is in `deviceTypeCatalog`.

export const AIR_CONDITIONER_1 = 1
/**
 * These numbers are compared with the `category_id` of device records, so changing one
 * reclassifies existing devices.
 */
export const AIR_CONDITIONER_2 = 2
export const WALL_PANEL = 3
export const AIR_CONDITIONER_4 = 4
export const FLOOR_HEATING = 5
export const FRESH_AIR_UNIT = 6
/**
 * `cardState` takes this and `DOUBLE_CURTAIN` for on by position: 99 is on, 100 is off.
 */
export const CURTAIN = 7
export const PLAIN_LAMP = 8
export const MOTION_SENSOR = 9
export const EMERGENCY_BUTTON = 10
export const GAS_SENSOR = 11
export const SMOKE_ALARM = 12
export const WATER_SENSOR = 13
export const VALVE = 14
export const THERMOMETER = 15
export const DOOR_SENSOR = 16
export const SIREN = 17
export const AIR_BOX = 18
export const SOCKET = 19
export const WIFI_TEMPERATURE_PANEL = 20
export const INFRARED_AIR_CONDITIONER = 21
export const INFRARED_FAN = 22
export const INFRARED_TV = 23
export const INFRARED_SET_TOP_BOX = 24
export const INFRARED_PROJECTOR = 25
export const HVAC_GATEWAY = 26
export const ANDROID_PANEL = 27
export const TUNABLE_WHITE_LAMP = 28
export const COLOUR_LAMP = 29
export const ON_OFF_DEVICE = 30
export const DIMMABLE_LAMP = 31
/**
 * Its position counts the other way round from a curtain's: 100 is on, 0 is off.
 */
export const PUSH_WINDOW = 32
export const KNOB_PANEL = 33
export const ROLLER_SHUTTER = 34
/**
 * Its card never gets a switch, and its state shows only on the pad.
 */
export const MUSIC_PLAYER = 35
export const ANDROID_GATEWAY = 36
export const RAIL_BREAKER = 37
export const FALL_RADAR = 39
export const DOUBLE_CURTAIN = 40
export const SPOTLIGHT = 41
export const DOOR_LOCK = 42
export const THREE_IN_ONE_PANEL = 43
export const MASTER_SWITCH_CONTROLLER = 44
export const PRESENCE_RADAR = 45
/**
 * Shown with the pictures of `PLAIN_LAMP`, so 47 is looked up as 8.
 */
export const LAMP_WITHOUT_PICTURES = 47
export const DAY_NIGHT_CURTAIN = 48
export const SLAT_CURTAIN = 49
export const DREAMS_CURTAIN = 50
/**
 * One model of it is shown as `FRESH_AIR_UNIT`; the others keep their own pictures.
 */
export const FRESH_AIR_CONTROLLER = 51
export const CURTAIN_SENSOR = 52
export const RGBW_LAMP = 53
export const PUSH_ROD = 54
export const CAPILLARY_TUBE = 55
export const FAN_COIL_UNIT = 56
export const RETURN_AIR = 57
export const HVAC_HOST = 58
export const DRAWER = 59
export const DIGITAL_DISPLAY = 60
export const RIPPLE_NP_PANEL_61 = 61
export const RIPPLE_PANEL = 62
export const INFRARED_CONTROLLER = 63
/**
 * On means armed here, read from the alarm function instead of a switch.
 */
export const ARMING_UNIT = 64
export const TEMPERATURE_CONTROLLER = 65
export const RIPPLE_NP_PANEL_66 = 66
export const MIXING_CENTRE = 67
/**
 * The numbering has gaps: 38, 46 and 68 to 74 have no name here, so code must cope with a category
 * outside this list.
 */
export const ROOM_TERMINAL = 75

/**
 * `INFRARED_AIR_CONDITIONER` isn't among these; it belongs to the infrared appliances below.
 */
export const AIR_CONDITIONERS = [AIR_CONDITIONER_1, AIR_CONDITIONER_2, AIR_CONDITIONER_4]
export const ANDROID_PANELS = [ANDROID_PANEL, ANDROID_GATEWAY]
/**
 * `INFRARED_CONTROLLER` is left out, so a check against this list doesn't match 63.
 */
export const INFRARED_APPLIANCES = [
  INFRARED_AIR_CONDITIONER,
  INFRARED_FAN,
  INFRARED_TV,
  INFRARED_SET_TOP_BOX,
  INFRARED_PROJECTOR,
]
