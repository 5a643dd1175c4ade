// The modes and speeds of climate devices, by their options' fixed names.

interface Mode {
  /** Its word in the names of the pad's pictures. */
  word: string
  picture: string
}

export interface AirMode extends Mode {
  /** Chooses the colours of the phone's slider. */
  kind: number
  colour: string
  padColour: string
}

const airMode = (kind: number, file: string, word: string, colour: string, padColour: string): AirMode => ({
  kind,
  word,
  colour,
  padColour,
  picture: `/static/airConditionImgs/model-${file}.png`,
})

export const AIR_MODES: Record<string, AirMode> = {
  制冷: airMode(0, 'cold', 'cold', '#43B8FF', '#4A9FDB'),
  制热: airMode(1, 'hot', 'hot', '#FAAF3F', '#E5765F'),
  送风: airMode(2, 'wind', 'wind', '#B6E55B', '#62AB7C'),
  除湿: airMode(3, 'hum', 'dehum', '#E6B380', '#D99A55'),
  自动: airMode(4, 'auto', 'auto', '#C58FC0', '#9688CF'),
}

export const FRESH_MODES: Record<string, Mode> = {
  ...AIR_MODES,
  排风: { word: 'exhaustAir', picture: '/static/tempControlImgs/t-exhaust.png' },
}

export const SPEEDS = ['低速', '中速', '高速', '自动']
const SPEED_WORDS = ['1', '2', '3', 'auto']
const PAD_PICTURES = '/static/padGroupImgs/airconditionImgs'

export const onOrOff = (isOn: boolean) => (isOn ? 'on' : 'off')

export const padModePicture = (name: string, isLit: boolean) =>
  `${PAD_PICTURES}/m_${FRESH_MODES[name]?.word}_${onOrOff(isLit)}.png`

/** The air that it blows has its mode's colour. */
export const padAirPicture = (isOn: boolean, mode: AirMode | undefined) =>
  `${PAD_PICTURES}/c_air_${isOn && mode ? `${mode.word}_` : ''}${onOrOff(isOn)}.png`

export const padAirSwitchPicture = (mode: AirMode | undefined) =>
  `${PAD_PICTURES}/c_air_switch_${mode?.word ?? 'hot'}_on.png`

export function padSpeedPicture(mode: AirMode | undefined, speed = '') {
  const word = SPEED_WORDS[SPEEDS.indexOf(speed)]
  return word && `${PAD_PICTURES}/c_speed_${mode?.word ?? 'hot'}_${word}_on.png`
}

/** The speed that a tap steps to; nothing from a speed that isn't one of the four. */
export function speedAfter(speed: string | undefined, offered: readonly string[]) {
  const index = SPEEDS.indexOf(speed ?? '')
  if (index < 0) return undefined
  const next = SPEEDS[(index + 1) % SPEEDS.length]
  return next === '自动' && !offered.includes(next) ? SPEEDS[0] : next
}

const CONTROLLER_AIR_MODES = new Map([
  ['制热', 'hot'],
  ['制冷', 'cold'],
  ['送风', 'wind'],
  ['除湿', 'hum'],
  ['自动', 'auto'],
])
const CONTROLLER_FRESH_MODES = new Map([
  ['排风', 'exhaust'],
  ['送风', 'wind'],
])

export function controllerModePicture(part: string, mode: string, isLit = true) {
  const word = (part === '新风' ? CONTROLLER_FRESH_MODES : CONTROLLER_AIR_MODES).get(mode)
  return word && `/static/tempControlImgs/t-${word}${isLit ? '' : '-off'}.png`
}
