/*
 * Draws the relay and the socket for the phone, and the pad's socket pictures, for which it
 * composes a plug on a cord.
 */
import { device } from '../devices'
import { box } from '../devices/parts'
import { folder, line, palette, svg, vine } from '../kit'

/**
 * The cord and the prongs come before the boxes, which hide their ends: the cord stops at 44,
 * inside the box that starts at 42.
 */
const hangingPlug = svg(
  100,
  100,
  [
    line('M60 0C60 14 78 12 76 24S60 30 60 44', palette.grey, 2.4),
    line('M54 70V82M66 70V82', palette.grey, 3),
    box(55, 42, 10, 10, 3),
    box(47, 49, 26, 22, 7),
    line('M54 63H66', palette.accent, 2.4),
  ],
  3,
)

export default [
  folder('onoffDeviceImgs', { onoffDevice: device('relay', true, 576) }),
  folder('sensorDeviceImgs', { socketDevice: device('socket', true, 576) }),
  folder('padGroupImgs/smartSocketImgs', {
    'c_socket-imag': device('socket', true, 576),
    'c_socket-switch': hangingPlug,
    c_socket: vine,
  }),
]
