import type { IncomingMessage } from 'node:http'

/** A foreign site can point its own name at this machine; the Host header gives it away. */
export const namesThisMachine = ({ headers }: IncomingMessage) =>
  /^(127\.0\.0\.1|localhost)(:\d+)?$/.test(headers.host ?? '')

/** Any site may open a websocket to loopback, but its browser says truly which site it is. */
export const comesFromOwnPage = (request: IncomingMessage) =>
  namesThisMachine(request) && request.headers.origin === `http://${request.headers.host}`
