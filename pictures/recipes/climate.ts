/*
 * Draws the icons and device pictures for air conditioning, heating, fresh air and thermostats.
 * The tables hold icons and colours under the words that the file names need; `each` walks a
 * table, and the small helpers turn one entry into a white, grey or coloured picture. Variants
 * nest, and each level of them fills the next `*` of a name from left to right. Changing a table's
 * key therefore renames files, while changing its icon or colour alters every folder that draws
 * from it.
 */
import {
  mdiAirFilter,
  mdiAlphaACircleOutline,
  mdiAutorenew,
  mdiAirConditioner,
  mdiChartBoxOutline,
  mdiExport,
  mdiFan,
  mdiFanAuto,
  mdiFanSpeed1,
  mdiFanSpeed2,
  mdiFanSpeed3,
  mdiGestureTap,
  mdiHeatingCoil,
  mdiHeatPumpOutline,
  mdiHeatWave,
  mdiHomeImportOutline,
  mdiHomeThermometerOutline,
  mdiPlus,
  mdiPower,
  mdiSnowflake,
  mdiThermometer,
  mdiTuneVariant,
  mdiValveClosed,
  mdiValveOpen,
  mdiWaterOutline,
  mdiWaterPercent,
  mdiWavesArrowUp,
  mdiWeatherWindy,
  mdiWhiteBalanceSunny,
} from '@mdi/js'
import { device } from '../devices'
import { badge, folder, glyph, onOff, palette, type Picture, type Variants } from '../kit'

/**
 * These keys appear in pad file names, such as `c_air_dehum_on.png`. The white icon sets say "hum"
 * for the same mode, which is why `modeIcons` lists the modes again.
 */
const MODES = {
  cold: { icon: mdiSnowflake, colour: '#4A9FDB' },
  hot: { icon: mdiWhiteBalanceSunny, colour: '#E5765F' },
  wind: { icon: mdiWeatherWindy, colour: '#62AB7C' },
  dehum: { icon: mdiWaterOutline, colour: '#D99A55' },
  auto: { icon: mdiAlphaACircleOutline, colour: '#9688CF' },
}
const SPEEDS = { 1: mdiFanSpeed1, 2: mdiFanSpeed2, 3: mdiFanSpeed3, auto: mdiFanAuto }
/** A background that shows on light and dark cards alike. */
const FAINT = '#8A847E2E'

/**
 * Gives `draw` only the value; the key becomes the variant's name. `draw` may return variants
 * itself: five modes with four speeds each fill `c_speed_*_*_on` with 20 pictures, among them
 * `c_speed_cold_1_on.png`.
 */
const each = <Value>(table: Record<string, Value>, draw: (value: Value) => Picture | Variants): Variants =>
  Object.fromEntries(Object.entries(table).map(([name, value]) => [name, draw(value)]))

const white = (icon: string) => glyph(icon, palette.white)
/**
 * The caller names both states, since the folders don't agree on them: `manual0*-icon` with "3"
 * and "1" gives a white `manual03-icon.png` and a grey `manual01-icon.png`.
 */
const whiteOrGrey = (icon: string, whiteName: string, greyName: string) => ({
  [whiteName]: white(icon),
  [greyName]: glyph(icon),
})
/**
 * On, the icon is white on the mode's own colour; off, all modes share the faint disc and a grey
 * icon.
 */
const modeKey = ({ icon, colour }: { icon: string; colour: string }) =>
  onOff((on) => (on ? badge(icon, colour) : badge(icon, FAINT, palette.grey)))
/**
 * The icon stays white in both states and only the disc changes.
 */
const powerKey = (colour: string) => onOff((on) => badge(mdiPower, on ? colour : palette.grey))

const modeIcons = {
  cold: MODES.cold.icon,
  hot: MODES.hot.icon,
  wind: MODES.wind.icon,
  hum: MODES.dehum.icon,
  auto: MODES.auto.icon,
}
/**
 * The spread carries the five modes over, so a mode added to `modeIcons` also gets its `t-`
 * pictures.
 */
const controllerIcons = {
  ...modeIcons,
  exhaust: mdiExport,
  'air-img': mdiAirConditioner,
  'floor-img': mdiHeatingCoil,
  'fresh-img': mdiAirFilter,
}
/**
 * The keys fill the first `*` of `*0*-icon` and the state fills the second, so `low` yields
 * `low03-icon.png` and `low01-icon.png`.
 */
const terminalIcons = {
  auto: MODES.auto.icon,
  hot: MODES.hot.icon,
  cold: MODES.cold.icon,
  low: SPEEDS[1],
  medium: SPEEDS[2],
  high: SPEEDS[3],
  wAuto: SPEEDS.auto,
}

/**
 * The number of `*` in a name has to match the depth of its variants, or `folder` throws. `m_*_*`
 * takes the five modes plus `exhaustAir`, each on and off, which makes 12 files. `t-switch-*`
 * draws the same white icon for both states. `infraredImgs` is also filled by the infrared recipe,
 * so the names in the two lists have to stay apart.
 */
export default [
  folder('airConditionImgs', { 'model-*': each(modeIcons, white) }),
  folder('floorHeatingImgs', {
    'f-roomTemp': white(mdiThermometer),
    'f-roomHum': white(mdiWaterPercent),
    'valve-*': onOff((on) => white(on ? mdiValveOpen : mdiValveClosed)),
  }),
  folder('freshControlImgs', {
    'freshControl-img': device('freshAirControl'),
    'freshControl-fresh': device('freshAir'),
  }),
  folder('tempControlImgs', {
    't-**': each(controllerIcons, (icon) => whiteOrGrey(icon, '', '-off')),
    't-switch-*': onOff(() => white(mdiPower)),
    'tempControl-img': device('thermostat'),
    'p-tempContro-img': device('thermostat'),
    'func-set-img': glyph(mdiTuneVariant),
  }),
  folder('padGroupImgs/airconditionImgs', {
    'c_air_*': onOff((on) => device('airConditioner', on)),
    'c_air_*_on': each(MODES, ({ colour }) => device('airConditioner', true, 384, colour)),
    'c_air_switch_*_on': each(MODES, ({ colour }) => badge(mdiPower, colour)),
    'c_speed_*_*_on': each(MODES, ({ colour }) => each(SPEEDS, (icon) => glyph(icon, colour))),
    'm_*_*': each({ ...MODES, exhaustAir: { icon: mdiExport, colour: palette.green } }, modeKey),
  }),
  folder('padGroupImgs/freshImgs', {
    'c_fresh_*': onOff((on) => device('freshAir', on)),
    'c_fresh_switch_*': powerKey(MODES.wind.colour),
    'c_in_*': whiteOrGrey(mdiAutorenew, 'on', 'off'),
    'c_out_*': whiteOrGrey(mdiHomeImportOutline, 'on', 'off'),
  }),
  folder('padGroupImgs/floorHeatingImgs', {
    'c_floor_*': onOff((on) => device('floorHeating', on)),
    'c_floor_switch_*': powerKey('#CE6D45'),
    'c_floor_valve_*': { on: glyph(mdiValveOpen, '#CE6D45'), off: glyph(mdiValveClosed) },
  }),
  folder('constantImgs', {
    'constant-img': device('heatPump', true, 576),
    'heating-tab1-*': onOff(mdiHeatPumpOutline),
    'heating-tab2-*': onOff(mdiHomeThermometerOutline),
    'data-icon': glyph(mdiChartBoxOutline),
    'temp-icon': glyph(mdiThermometer, palette.accent),
    'hum-icon': glyph(mdiWaterPercent, palette.blue),
    'tr-*': onOff(mdiHeatWave),
    'br-*': onOff(mdiWavesArrowUp),
    'ws-*': onOff(mdiFan),
    'manual0*-icon': whiteOrGrey(mdiGestureTap, '3', '1'),
  }),
  folder('padGroupImgs/constantImgs', { 'icon-data': glyph(mdiChartBoxOutline) }),
  folder('infraredImgs', {
    '*0*-icon': each(terminalIcons, (icon) => whiteOrGrey(icon, '3', '1')),
    'plus02-icon': glyph(mdiPlus),
  }),
]
