import { X509Certificate } from 'node:crypto'
import { once } from 'node:events'
import { isIP, isIPv6, type AddressInfo } from 'node:net'
import { join } from 'node:path'
import { isLoopback } from '../addresses'
import type { Entrance } from '../entrance'
import { keptCertificates, ownCertificates } from './certificates'
import { householdGate } from './gate'
import { withIconKeys } from './homeScreen'
import { addressForPhones, homeAddresses, isThisMachine, isValidFor, machineNames } from './names'
import { keptPairing } from './pairing'
import { secureServer, tlsOptions } from './server'
import { limitStrangers } from './strangers'

const EVERY_ADDRESS = '0.0.0.0'
const REVIEW_PERIOD = 60_000

export interface HouseholdOptions {
  /** The folder of the built app. */
  root: string
  /** Where the authority, the certificate and the pairing secret are kept. */
  folder: string
  /** The one address or name to listen on; by default all addresses. */
  address?: string
  /** The files of a certificate of the user's own. */
  own?: { cert: string; key: string }
  /** Gets messages for the user. */
  tell(news: string): void
  /** Called when phones must go to another address. */
  onMove?(): void
}

function whyNotListening({ code }: NodeJS.ErrnoException, address: string, port: number) {
  // Phones know the app and their storage by its port, so no other is taken in its place.
  if (code === 'EADDRINUSE') return `Port ${port} is taken. Stop what uses it, or choose another with PORT.`
  if (code === 'EACCES') return `Port ${port} needs more rights. Choose another with PORT.`
  return `${address} is not an address of this computer (${code}).`
}

export type Household = Awaited<ReturnType<typeof openHousehold>>

/** The entrance for the home's network: TLS, and paired phones only. Its errors are worded for the user. */
export async function openHousehold(options: HouseholdOptions) {
  const { root, folder, address = EVERY_ADDRESS, own, tell, onMove } = options
  const certificates = own ? ownCertificates(own.cert, own.key) : await keptCertificates(folder, tell)
  const { authority } = certificates
  const pairing = keptPairing(folder)

  const isEverywhere = address === EVERY_ADDRESS || address === '::'

  function identify(known?: string) {
    const hosts = isEverywhere
      ? [addressForPhones(known), ...homeAddresses(), '127.0.0.1', 'localhost']
      : [address.toLowerCase()]
    return certificates.identityFor([...new Set([...hosts, ...machineNames()])])
  }

  let identity = await identify()
  let certificate = new X509Certificate(identity.pair.cert)
  const server = secureServer(identity.pair)
  limitStrangers(server, pairing.isPaired)
  const origin = () => {
    const { host } = identity
    return new URL(`https://${isIPv6(host) ? `[${host}]` : host}:${(server.address() as AddressInfo).port}`)
  }

  /** Whether a phone that was set up at this address still finds this computer there. */
  function leadsHere(address: string) {
    const { hostname, port } = new URL(address)
    const host = hostname.replace(/^\[|\]$/g, '')
    // A name of the user's own may lead through a router or a proxy.
    if (own) return isValidFor(certificate, host)
    if (port !== origin().port) return false
    return isIP(host) ? isThisMachine(host) : isValidFor(certificate, host)
  }

  async function lookAround() {
    const before = identity
    const { address: own } = server.address() as AddressInfo
    const now = await identify(before.host)
    if (now.pair.cert !== before.pair.cert) server.setSecureContext(tlsOptions(now.pair))
    identity = now
    certificate = new X509Certificate(now.pair.cert)
    if (now.host !== before.host) onMove?.()
    if (!isEverywhere && !isLoopback(own) && !isThisMachine(own)) {
      throw new Error(`${own} is no longer an address of this computer, so no phone can reach it there.`)
    }
  }

  let told = ''
  /** This computer runs for months, in which addresses change and certificates expire. */
  const review = () =>
    lookAround().then(
      () => void (told = ''),
      ({ message }: Error) => void (message !== told && tell((told = message))),
    )

  const entrance: Entrance = {
    server,
    gate: householdGate({ root, pairing, authority, answersTo: (host) => isValidFor(certificate, host) }),
    dressPage: (html) => withIconKeys(html, pairing),
    async listen(port) {
      await once(server.listen(port, address), 'listening').catch((error) => {
        throw new Error(whyNotListening(error, address, port))
      })
      const timer = setInterval(review, REVIEW_PERIOD)
      server.on('close', () => clearInterval(timer))
      return origin().origin
    },
  }

  return {
    entrance,
    authority,
    /** Happens by itself every minute. */
    review,
    /** Holds the secret: for the terminal, and nothing else. */
    pairingUrl: () => new URL(pairing.path, origin()),
    /** Of the phones that are paired now: the icons' key changes when all are locked out. */
    keptNotices: { file: join(folder, 'notices.json'), household: pairing.iconKey, leadsHere },
  }
}
