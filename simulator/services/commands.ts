// The everyday commands of `npm run sim`.
import { defineService } from '../kit'
import type { Target } from '../core/traffic'

export default defineService({
  commands: {
    state: {
      help: '[name]: start afresh in a named state',
      // The order matters: an app that reconnects at once after the close must already find the
      // new state.
      run(control, name) {
        control.setState(name)
        // Open apps read the home anew when their sockets return.
        control.closeSockets()
      },
    },
    devices: {
      help: '[knx]: list the devices with their values',
      // Any word but `knx`, or none at all, means the Wi-Fi home. Each device becomes one line:
      // its room, its name, then `name=value` for every function.
      run: (control, kind) =>
        control
          .home(kind === 'knx' ? kind : 'wifi')
          .devices.map(({ room_name, equipment_name, equipment_act }) =>
            [room_name, equipment_name, ...equipment_act.map((fn) => `${fn.show_name}=${fn.value}`)].join(
              ' ',
            ),
          )
          .join('\n'),
    },
    set: {
      help: '<device> <function> <value>: a device changes by itself',
      // The value is handed on as text, and a word left out becomes an empty string.
      run: (control, name = '', fn = '', value = '') => control.report(name, fn, value),
    },
    alarm: { help: '[device]: a sensor raises an alarm', run: (control, name) => control.alarm(name) },
    offline: {
      help: '<device>: it loses power',
      run: (control, name = '') => control.setOnline(name, false),
    },
    online: { help: '<device>: it is back', run: (control, name = '') => control.setOnline(name, true) },
    requests: {
      help: '[operation]: list the requests received, without their fields',
      // The cast checks nothing at run time, so the typed word is passed on as it is. A request
      // without a reply still gets its line, because `join` turns the undefined code and message
      // into empty text.
      run: (control, target) =>
        control
          .requests(target as Target | undefined)
          .map(({ server, path, reply }) => [server, path, reply?.code, reply?.msg].join(' '))
          .join('\n'),
    },
    refuse: {
      help: '<operation> [msg]: refuse the next such request',
      run: (control, target = '', msg) => control.refuseNext(target as Target, msg),
    },
    delay: {
      help: '<operation> [ms]: answer the next such request late',
      // Words arrive as text, hence the default `'3000'`, which becomes 3,000 ms.
      run: (control, target = '', ms = '3000') => control.delayNext(target as Target, Number(ms)),
    },
    swallow: {
      help: '<operation>: never answer the next such request',
      run: (control, target = '') => control.swallowNext(target as Target),
    },
    frame: { help: '<text>: push any frame', run: (control, text = '') => control.pushFrame(text) },
    disconnect: { help: ': close the live sockets', run: (control) => control.closeSockets() },
    notify: {
      help: '<payload as JSON> [click]: send a notification',
      // Text that isn't JSON throws in `JSON.parse` before anything is sent; without a payload an
      // empty object goes out. Any type but `click` counts as `receive`.
      run: (control, payload = '{}', type) =>
        control.notify(JSON.parse(payload), type === 'click' ? type : 'receive'),
    },
    code: {
      help: '[knx]: the text of the code that joins a home',
      run: (control, kind) => control.joinCode(kind === 'knx' ? kind : 'wifi'),
    },
  },
})
