/*
 * Plays the person with the remote: `away` clears the controller's attended flag, and any other
 * word goes to `pointRemote` as a number, or as undefined when missing.
 */
import { controllerOf, pointRemote } from '../core/infraredController'
import { HUB } from '../devices/infrared'
import { defineService } from '../kit'

export default defineService({
  commands: {
    remote: {
      help: '[library code | away]: point a remote at the infrared controller, or stop doing so unasked',
      run(control, code) {
        const hub = control.device(HUB)
        if (code === 'away') controllerOf(hub).isAttended = false
        else pointRemote(control.world, control.home('wifi'), hub, code ? Number(code) : undefined)
      },
    },
  },
})
