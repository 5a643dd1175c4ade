/*
 * Connects the app sockets and one door-station page through the switchboard of the simulated
 * world. An app is registered under its id and the station fills a single slot; whatever either
 * sends goes to the switchboard as text. The `ring` command works on the same switchboard, so it
 * can tell whether a station is there to be seen.
 */
import { readFile } from 'node:fs/promises'
import { switchboardOf } from '../core/switchboard'
import { defineService, readToken } from '../kit'

const POLICY_VIOLATION = 1008

export default defineService({
  routes: {
    async 'GET /door'({ response }) {
      const page = await readFile(new URL('./calls/doorStation.html', import.meta.url))
      response.writeHead(200, { 'content-type': 'text/html; charset=utf-8' }).end(page)
    },
  },

  sockets: {
    '/new_wss'(socket, { world, request, url }) {
      const id = url.searchParams.get('id')
      if (!id || url.searchParams.get('type') !== 'app' || !readToken(world, request.headers.token)) {
        socket.send(JSON.stringify({ eventName: '__error', data: { msg: '登录已失效' } }))
        return socket.close(POLICY_VIOLATION)
      }
      const board = switchboardOf(world)
      board.apps.set(id, socket)
      socket.on('message', (message) => board.fromApp(id, String(message)))
      // An app that returns under the same id replaces its entry, so the late close of the old
      // socket must leave the new one in place.
      socket.on('close', () => board.apps.get(id) === socket && board.apps.delete(id))
    },

    '/door'(socket, { world, request }) {
      // No other web page may play the station, and get the user's picture.
      if (request.headers.origin !== `http://${request.headers.host}`) return socket.close(POLICY_VIOLATION)
      const board = switchboardOf(world)
      board.station?.close()
      board.station = socket
      socket.on('message', (message) => board.fromStation(String(message)))
      socket.on('close', () => {
        // If page B displaces page A, the close of A finds B in the slot and must not hang up.
        if (board.station !== socket) return
        board.station = undefined
        board.hangUp()
      })
    },
  },

  commands: {
    ring: {
      help: '[tapped]: somebody rings at the door',
      run({ world }, how) {
        const board = switchboardOf(world)
        board.ring(how === 'tapped' ? 'click' : 'receive')
        const page = new URL('/door', world.settings.cloudUrl)
        return board.station ? undefined : `It rings, but nobody will be seen unless ${page} is open.`
      },
    },
  },
})
