import { defineService } from '../kit'

/** The socket on which a phone gets its notifications. */
export default defineService({
  sockets: {
    '/push'(socket, { world, url }) {
      const cid = url.searchParams.get('cid')
      if (!cid) return socket.close(1008, 'cid is missing')
      world.phones.set(socket, cid)
      socket.on('close', () => world.phones.delete(socket))
    },
  },
})
