import { mdiPowerPlug } from '@mdi/js'
import { device } from '../devices'
import { faded, folder, circle, icon, line, palette, ring, svg, turned } from '../kit'

const ripples = svg(
  200,
  200,
  [faded(0.12, circle(60, 50, 46, palette.accent)), faded(0.14, ring(60, 50, 58, palette.accent, 1.5))],
  2,
)

/** Only an ornament, so it must not look like a button. */
const hangingPlug = svg(
  100,
  100,
  faded(
    0.3,
    line('M60 0V48', palette.accent, 5),
    turned(180, 60, 64, icon(mdiPowerPlug, 60, 64, 48, palette.accent)),
  ),
  3,
)

export default [
  folder('onoffDeviceImgs', { onoffDevice: device('relay', true, 576) }),
  folder('sensorDeviceImgs', { socketDevice: device('socket', true, 576) }),
  folder('padGroupImgs/smartSocketImgs', {
    'c_socket-imag': device('socket', true, 576),
    'c_socket-switch': hangingPlug,
    c_socket: ripples,
  }),
]
