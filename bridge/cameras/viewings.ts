import { parseUrl } from '../addresses'
import type { Channel } from '../facility'

export const CAMERA_PATH = '/bridge/camera/'
const FIRST = 'start'

/** One player that shows one camera. */
export interface Viewing extends Pick<Channel, 'settings' | 'entrance' | 'ended'> {
  /** Random, and known to the player's page alone, so that no other page can use the relay. */
  ticket: string
  /** The camera's address as it was typed, with any password. */
  camera: URL
}

const viewings = new Map<string, Viewing>()

export function addViewing(viewing: Viewing) {
  if (viewing.ended.aborted) return
  viewings.set(viewing.ticket, viewing)
  viewing.ended.addEventListener('abort', () => viewings.delete(viewing.ticket))
}

/** The bridge's path for an address. It keeps the file's extension, by which players choose how to play. */
export function relayPath({ ticket, camera }: Viewing, url = camera) {
  const name = url === camera ? FIRST : Buffer.from(url.href).toString('base64url')
  return `${CAMERA_PATH}${ticket}/${name}${/\.\w{1,8}$/.exec(url.pathname)?.[0] ?? ''}`
}

/** The viewing and the address that a path of `relayPath` stands for. */
export function readRelayPath(path: string) {
  const [, ticket = '', name = '', query] =
    /^([\w-]+)\/([\w-]+)(?:\.\w+)?(?:\?(.*))?$/.exec(path.slice(CAMERA_PATH.length)) ?? []
  const viewing = viewings.get(ticket)
  const url =
    viewing && parseUrl(name === FIRST ? viewing.camera.href : String(Buffer.from(name, 'base64url')))
  if (!viewing || !url) return undefined
  // A low-latency player adds a query to say which part of the playlist it waits for.
  if (query) url.search += url.search ? `&${query}` : query
  return { viewing, url }
}
