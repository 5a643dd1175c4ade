import type { Facility } from '../facility'
import { camera } from './camera'
import { download } from './download'
import { http } from './http'
import { notices } from './notices'
import { socket } from './socket'
import { udp } from './udp'

/** Each is reached at /bridge/<name>. */
export const facilities = new Map<string, Facility>(
  Object.entries({ camera, download, http, notices, socket, udp }),
)
