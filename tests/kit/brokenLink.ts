import { once } from 'node:events'
import { connect, createServer, type AddressInfo, type Socket } from 'node:net'

/** A link to a server on loopback that can fall silent, as when the server's machine loses power: nothing closes. */
export function brokenLink() {
  const ends = new Set<Socket>()
  let isSilent = false

  const server = createServer((phone) => {
    ends.add(phone)
    if (isSilent) return
    const bridge = connect(port, '127.0.0.1')
    ends.add(bridge)
    for (const end of [phone, bridge]) end.on('error', () => end.destroy())
    phone.pipe(bridge).pipe(phone)
  })
  let port = 0

  return {
    /** For the option `through` of an app. */
    async through(url: string) {
      port = Number(new URL(url).port)
      await once(server.listen(0, '127.0.0.1').unref(), 'listening')
      return `http://127.0.0.1:${(server.address() as AddressInfo).port}`
    },
    fallSilent() {
      isSilent = true
      for (const end of ends) end.unpipe().pause()
    },
    /** What was open stays dead. */
    recover: () => void (isSilent = false),
    close() {
      ends.forEach((end) => end.destroy())
      server.close()
    },
  }
}
