import { createSocket, type Socket } from 'node:dgram'

interface Listener {
  onOpen(): void
  onDatagram(bytes: Buffer, sender: string): void
  /** The port could not be had, or was lost. */
  onFailure(): void
}

interface Port {
  socket: Socket
  listeners: Set<Listener>
  isOpen: boolean
}

const ports = new Map<string, Port>()

function close(key: string, port: Port) {
  ports.delete(key)
  port.listeners.clear()
  port.socket.close()
}

function open(key: string, address: string, number: number) {
  const socket = createSocket({ type: 'udp4', reuseAddr: true })
  const port: Port = { socket, listeners: new Set(), isOpen: false }
  ports.set(key, port)
  socket
    .on('message', (bytes, sender) =>
      port.listeners.forEach((each) => each.onDatagram(bytes, sender.address)),
    )
    .on('error', () => {
      port.listeners.forEach((each) => each.onFailure())
      if (ports.get(key) === port) close(key, port)
    })
    .bind(number, address, () => {
      port.isOpen = true
      port.listeners.forEach((each) => each.onOpen())
    })
  return port
}

/**
 * Listens on a UDP port until the returned function is called. All listeners share one socket: of several
 * sockets on a port, the system gives a datagram to only one.
 */
export function sharePort(address: string, number: number, listener: Listener) {
  const key = `${address}:${number}`
  const port = ports.get(key) ?? open(key, address, number)
  port.listeners.add(listener)
  if (port.isOpen) listener.onOpen()
  return () => {
    if (port.listeners.delete(listener) && port.listeners.size === 0) close(key, port)
  }
}
