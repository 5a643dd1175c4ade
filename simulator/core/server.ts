/*
 * Serves the simulated cloud and gateways over HTTP and WebSocket, one port for each call of
 * `listen`. A request goes through `answer`, which picks a control command, an operation or a
 * service's route, and an upgrade goes through `socketHandler`, which accepts or turns it away.
 * Both read the shared `Site` anew each time, so a change to it affects the next request or
 * socket. Live sockets are kept in `world.connections` until they close.
 */
import { once } from 'node:events'
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { text } from 'node:stream/consumers'
import { WebSocketServer, type WebSocket } from 'ws'
import { dispatch, failureReply } from './dispatch'
import { gatewayType } from './homes'
import { Call } from './operation'
import type { Parts } from './parts'
import { refuse, UNKNOWN_PATH } from './refusal'
import { withOwnIds, withTextIds } from './textIds'
import { readToken } from './tokens'
import type { Received, Traffic } from './traffic'
import type { Gateway, ServerName, World } from './world'

export interface Site {
  world: World
  parts: Parts
  traffic: Traffic
  /** While true, new live sockets are turned away. */
  refusesSockets: boolean
  /** What a gateway says to the search in place of its own answer; false for nothing. */
  searchAnswers: Partial<Record<Gateway['kind'], string | false>>
  serveControl(request: IncomingMessage, word: string, body: unknown): Promise<unknown>
}

interface Role {
  name: ServerName
  gateway?: Gateway
  /** A gateway has one port for requests and another for its socket. */
  only?: 'requests' | 'socket'
}

/**
 * A request's url has no host, so one is put in front. Text before the first slash is dropped so
 * that it can't run into the host's name.
 */
const urlOf = (request: IncomingMessage) => new URL(`http://simulator${request.url?.replace(/^[^/]*/, '')}`)

function parse(body: string): unknown {
  try {
    return JSON.parse(body)
  } catch {
    // An empty or malformed body doesn't fail here; it is noted as having no fields, and the
    // operation or route decides what to make of undefined.
    return undefined
  }
}

function send(response: ServerResponse, reply: unknown) {
  // A route or a mishap may have answered by itself, and setting a header after that would throw.
  if (response.headersSent) return
  response.setHeader('content-type', 'application/json; charset=utf-8')
  // A string goes out as it stands, so it must already be JSON. Undefined has no JSON form and
  // becomes null.
  response.end(typeof reply === 'string' ? reply : JSON.stringify(reply ?? null))
}

async function answer(site: Site, role: Role, request: IncomingMessage, response: ServerResponse) {
  const { world, parts, traffic } = site
  const url = urlOf(request)
  const body = parse(await text(request))
  // Control requests leave before the traffic is touched, so they are neither noted nor hit by a
  // mishap.
  if (role.name === 'cloud' && url.pathname.startsWith('/control/')) {
    return send(response, await site.serveControl(request, url.pathname.slice('/control/'.length), body))
  }

  // The cloud's operations lie under a prefix that a gateway's lack. Cutting it off gives both the
  // same names: "/cloud/a" and a gateway's "/a" are both "/a".
  const prefix = role.gateway ? '' : '/cloud'
  const isOperation =
    url.pathname.startsWith(`${prefix}/`) && request.method === 'POST' && role.only !== 'socket'
  const path = isOperation ? url.pathname.slice(prefix.length) : url.pathname
  const token = String(request.headers.token ?? '')
  const received: Received = { server: role.name, path, token, fields: (body ?? {}) as Received['fields'] }

  async function perform() {
    if (isOperation) {
      // Ids are translated inside `perform` because a bad one is refused by throwing, which
      // `exchange.perform` turns into a reply.
      const fields = withOwnIds(body, world.idForm, path)
      if (world.idForm) received.fields = fields as Received['fields']
      const call = new Call(world, role.name, token, role.gateway)
      return withTextIds(dispatch(parts.operations, path, fields, call), world.idForm)
    }
    const route = role.name === 'cloud' ? parts.routes[`${request.method} ${path}`] : undefined
    if (route) return route({ world, request, response, url, body })
    // Unlike a refused operation, an unknown path also sets the HTTP status; the refusal only
    // supplies the body.
    response.statusCode = 404
    refuse(`未知的接口: ${request.method} ${path}`, UNKNOWN_PATH)
  }

  const exchange = {
    response,
    perform: () => perform().catch(failureReply),
    send(reply: unknown) {
      if (typeof reply === 'object' && reply) received.reply = reply
      send(response, reply)
    },
  }
  // A mishap takes over the exchange: it decides whether the operation is performed and what is
  // sent, if anything. Without one, the reply is sent as soon as it is ready.
  const mishap = traffic.takeMishap(path)
  traffic.note(received)
  if (mishap) await mishap(exchange)
  else exchange.send(await exchange.perform())
}

/** What to do with a new socket, or nothing when it is to be turned away. */
function socketHandler(site: Site, { name, gateway, only }: Role, request: IncomingMessage) {
  const { world, parts, traffic } = site
  const url = urlOf(request)
  const service = name === 'cloud' ? parts.sockets[url.pathname] : undefined
  // A service's path is matched first, so neither the token nor `refusesSockets` applies to it.
  if (service) return (socket: WebSocket) => service(socket, { world, request, url })

  // A gateway's socket must also name that gateway's own id in the query.
  const isLiveAddress = gateway
    ? url.pathname === '/cloud/dws' && url.searchParams.get('home') === gateway.gwid
    : url.pathname === '/cloud/ws'
  const { account, home } = readToken(world, request.headers.token, gateway) ?? {}
  if (!isLiveAddress || only === 'requests' || site.refusesSockets || !account || !home) return undefined

  return (socket: WebSocket) => {
    const connection = { socket, server: name, homeId: home.home_id, userId: account.user_id }
    // Registered before the greeting goes out and removed on close, so the set holds the sockets
    // that are still open.
    world.connections.add(connection)
    socket.on('close', () => world.connections.delete(connection))
    const action = gateway ? 'login2' : 'login'
    socket.send(JSON.stringify({ action, topic: {}, payload: { gwtype: gatewayType(home) } }))
    traffic.events.emit('change')
  }
}

/** One listening port of a cloud or a gateway. Rejects when the address can't be had. */
export async function listen(site: Site, role: Role, host: string, port: number) {
  const sockets = new WebSocketServer({ noServer: true })
  const server = createServer((request, response) => {
    // Failures outside `perform`, such as a body cut off midway, end the connection without a
    // reply.
    answer(site, role, request, response).catch(() => response.destroy())
  })
  // Closing an idle connection races with the client's next request on it.
  server.keepAliveTimeout = 0
  server.on('upgrade', (request, connection, head) => {
    // Node leaves an upgraded connection to this handler, and an "error" event without a listener
    // would end the process.
    connection.on('error', () => connection.destroy())
    const handler = socketHandler(site, role, request)
    if (!handler)
      return void connection.end('HTTP/1.1 401 Unauthorized\r\nConnection: close\r\n\r\n', () =>
        connection.destroy(),
      )
    sockets.handleUpgrade(request, connection, head, (socket) => {
      // `on` returns the socket, so the error listener is in place before the handler sends
      // anything.
      handler(socket.on('error', () => socket.terminate()))
      site.traffic.events.emit('change')
    })
  })
  await once(server.listen(port, host), 'listening')

  // The port is read back from the server because asking for port 0 lets the system choose one.
  return {
    port: (server.address() as AddressInfo).port,
    async close() {
      const closed = once(server.close(), 'close')
      // `closeAllConnections` doesn't cover upgraded sockets, and the server's "close" event waits
      // for them, so they are ended separately.
      sockets.clients.forEach((socket) => socket.terminate())
      server.closeAllConnections()
      await closed
    },
  }
}
