/*
 * Draws the tab bar, the home screen's icons, the weather and the pictures of the discovery page.
 * Tabs are pairs of a filled and an outlined icon, which `chosen` draws in fixed colours and
 * `chosenInTheme` once more for each pad theme. The weather pictures are put together from a few
 * parts, a sun, clouds, drops, flakes and streaks, that share one 96 unit square, and later parts
 * cover earlier ones.
 */
import {
  mdiAccount,
  mdiAccountOutline,
  mdiBlur,
  mdiCardText,
  mdiCardTextOutline,
  mdiHomeVariant,
  mdiHomeVariantOutline,
  mdiLightbulb,
  mdiLightbulbOutline,
  mdiMapMarkerOutline,
  mdiPower,
  mdiSnowflake,
  mdiSofa,
  mdiStarFourPoints,
  mdiStarFourPointsOutline,
  mdiThermometer,
  mdiThumbUpOutline,
  mdiViewGrid,
  mdiViewGridOutline,
  mdiViewList,
  mdiViewListOutline,
  mdiWaterOutline,
} from '@mdi/js'
import { padColours } from '@/utils/themeColours'
import { backdrop, badge, circle, folder, glyph, gradient, halo, icon, line, moved } from '../kit'
import { onOff, palette, perTheme, shape, type Shapes, svg, times, turned } from '../kit'

/**
 * The order matters: the first icon is drawn for "on", the second for "off".
 */
type Pair = [filled: string, outlined: string]

const home: Pair = [mdiHomeVariant, mdiHomeVariantOutline]
const devices: Pair = [mdiLightbulb, mdiLightbulbOutline]
const scenes: Pair = [mdiStarFourPoints, mdiStarFourPointsOutline]
const user: Pair = [mdiAccount, mdiAccountOutline]

const chosen = ([filled, outlined]: Pair) =>
  onOff((on) => (on ? glyph(filled, palette.accentDeep) : glyph(outlined)))

/**
 * The state is the outer level and the theme the inner one, so names read `home-on-` and then the
 * theme. The colours are looked up by theme name, so `padColours` needs an entry for every theme,
 * or reading a colour from it throws.
 */
const chosenInTheme = ([filled, outlined]: Pair) =>
  onOff((on) =>
    perTheme(({ name }) => glyph(on ? filled : outlined, padColours[name][on ? 'accent-text' : 'text-hint'])),
  )

/**
 * Already a finished set of variants rather than a function, with the same order of state and
 * theme as the tabs.
 */
const powerKey = onOff((on) =>
  perTheme(({ name }) => {
    const colours = padColours[name]
    return on
      ? badge(mdiPower, colours.accent, colours['glyph-on-accent'])
      : badge(mdiPower, colours['surface-muted'], colours['text-hint'])
  }),
)

/**
 * One ray above the centre is repeated every 45 degrees, and 8 × 45 closes the circle. The halo
 * comes first so that it lies behind the rays and the disc.
 */
const sun = [
  halo(48, 48, 46, palette.glow),
  times(8, (ray) => turned(ray * 45, 48, 48, line('M48 12v7', palette.yellow, 4.5))),
  gradient('#FFD66E', '#F2994A', (fill) => circle(48, 48, 22, fill)),
]
/**
 * The flat foot lies at y 66; the rain, snow and streaks are placed below it.
 */
const CLOUD = 'M28 66a16 16 0 0 1-2-31.9a22 22 0 0 1 42.5-2.6a17.3 17.3 0 0 1 .5 34.5z'
/**
 * The gradient's id is made from its two colours, so the light and the dark cloud can stand in one
 * picture, as in `yin`, without taking each other's fill.
 */
const cloud = (top = '#FFFFFF', foot = '#C9D8E8') => gradient(top, foot, (fill) => shape(CLOUD, fill))
const darkCloud = cloud('#C5CEDA', '#8794A6')
/**
 * `x` is the top of the drop, which falls from y 74 to 85 and leans 4 units to the left.
 */
const drop = (x: number) => line(`M${x} 74l-4 11`, palette.blue, 4.5)
/**
 * Centred on y 80 with a size of 19, a flake starts at 70.5, just clear of the cloud.
 */
const flake = (x: number) => icon(mdiSnowflake, x, 80, 19, palette.blue)
const streaks = (colour: string) => line('M20 75h40m10 0h8M30 86h38', colour, 4.5)
/**
 * 96 units at 2.5 give files of 240 × 240 pixels.
 */
const sky = (...shapes: Shapes[]) => svg(96, 96, shapes, 2.5)

/**
 * The keys complete `weather-*`. In `cloudy` the sun is shrunk to 0.72 and moved right, which puts
 * its centre at 28 + 48 × 0.72, about 62.6; the cloud drawn after it hides its lower part.
 */
const weather = {
  sunny: sky(sun),
  cloudy: sky(moved(28, 0, 0.72, sun), moved(-2, 14, 1, cloud())),
  yin: sky(moved(28, 8, 0.72, darkCloud), moved(-4, 14, 1, cloud())),
  rain: sky(cloud(), [34, 50, 66].map(drop)),
  rainsnow: sky(cloud(), drop(30), flake(48), drop(70)),
  snow: sky(cloud(), [28, 48, 68].map(flake)),
  ray: sky(darkCloud, shape('M52 48 37 72h10l-4 20 19-28H51l6-16z', palette.yellow)),
  foghaze: sky(cloud('#EDEDED', '#BDBDBD'), streaks(palette.grey)),
  sandstorm: sky(cloud('#F5DDB0', '#D7AA68'), streaks('#C89452')),
}

/**
 * The same pair can go by different names: `devices` is `aggrega-*` in the tab bar and
 * `device-*-*` on the pad.
 */
export default [
  folder('tabbarImgs', {
    'home-*': chosen(home),
    'aggrega-*': chosen(devices),
    'scene-*': chosen(scenes),
    'user-*': chosen(user),
  }),
  folder('padGroupImgs/theme1Imgs', {
    'home-*-*': chosenInTheme(home),
    'device-*-*': chosenInTheme(devices),
    'scene-*-*': chosenInTheme(scenes),
    'user-*-*': chosenInTheme(user),
    'switchImg-*-*': powerKey,
  }),
  folder('homeImgs', {
    'list1-*': chosen([mdiCardText, mdiCardTextOutline]),
    'list2-*': chosen([mdiViewGrid, mdiViewGridOutline]),
    'list3-*': chosen([mdiViewList, mdiViewListOutline]),
    'd-temp-icon': glyph(mdiThermometer, palette.accent),
    'd-hum-icon': glyph(mdiWaterOutline, palette.blue),
    'home-hum': glyph(mdiWaterOutline, palette.blue),
    'home-pm': glyph(mdiBlur, palette.green),
    'home-loaction': glyph(mdiMapMarkerOutline, palette.accentDeep),
  }),
  folder('weatherImgs', { 'weather-*': weather }),
  folder('foundImgs', {
    'f-d-img': backdrop('dawn', 750, 460, mdiSofa),
    'f-like-off': glyph(mdiThumbUpOutline),
    'f-d-headerImg': badge(mdiAccount, palette.accentVeil, palette.accentDeep),
  }),
]
