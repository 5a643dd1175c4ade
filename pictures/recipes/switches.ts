import { mdiPowerPlug } from '@mdi/js'
import { device } from '../devices'
import { badge, faded, folder, circle, illustration, palette, ring, svg } from '../kit'

const ripples = svg(
  200,
  200,
  [faded(0.12, circle(60, 50, 46, palette.accent)), faded(0.14, ring(60, 50, 58, palette.accent, 1.5))],
  2,
)

export default [
  folder('onoffDeviceImgs', { onoffDevice: device('relay', true, 576) }),
  folder('sensorDeviceImgs', { socketDevice: device('socket', true, 576) }),
  folder('padGroupImgs/smartSocketImgs', {
    'c_socket-imag': illustration(device('socket')),
    'c_socket-switch': badge(mdiPowerPlug, palette.accentSoft, palette.accentDeep),
    c_socket: ripples,
  }),
]
