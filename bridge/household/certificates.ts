// Which certificate the bridge shows: the user's own, or one from the household's own certificate authority
// ("the authority").
import { randomBytes, X509Certificate } from 'node:crypto'
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { DAY, issueAuthority, issueForHosts } from './issuing'
import { keep, readCertificate, readKeyPair, type KeyPair } from './keptFiles'
import { hostsOf, isLocal, isValidFor } from './names'

const RENEW_BEFORE = 30 * DAY

interface Identity {
  pair: KeyPair
  /** The host that phones are sent to. */
  host: string
}

interface Certificates {
  /** What phones must trust; a certificate of the user's own needs none. */
  authority?: X509Certificate
  /** For a machine with these hosts, the best first. Throws an error that says what is in the way. */
  identityFor(hosts: string[]): Promise<Identity>
}

const lasts = ({ validFrom, validTo }: X509Certificate, time = 0) =>
  Date.parse(validFrom) <= Date.now() && Date.now() + time < Date.parse(validTo)

function checkDates(certificate: X509Certificate, file: string) {
  const { validFrom, validTo } = certificate
  if (lasts(certificate)) return
  throw new Error(
    `${file} is valid only from ${validFrom} to ${validTo}. This computer's clock may be wrong.`,
  )
}

/** Read anew each time, since whoever issued it renews it. */
export const ownCertificates = (certFile: string, keyFile: string): Certificates => ({
  async identityFor([best = '']) {
    const pair = readKeyPair(certFile, keyFile)
    const certificate = new X509Certificate(pair.cert)
    checkDates(certificate, certFile)
    const host = isValidFor(certificate, best) ? best : hostsOf(certificate)[0]
    if (!host) throw new Error(`${certFile} names no single host. Give one that it covers: --host NAME.`)
    return { pair, host }
  },
})

async function keptAuthority(folder: string) {
  const authorityFile = join(folder, 'authority.crt')
  const [certFile, keyFile] = [join(folder, 'issuer.crt'), join(folder, 'issuer.key')]
  // A new authority in place of a damaged one would be trusted by no phone, so that is left to the user.
  if (![authorityFile, certFile, keyFile].some(existsSync)) {
    const { authority, issuer } = await issueAuthority(randomBytes(3).toString('hex'))
    keep(keyFile, issuer.key)
    keep(certFile, issuer.cert)
    keep(authorityFile, authority)
  }

  try {
    const authority = readCertificate(authorityFile).parsed
    const issuer = readKeyPair(certFile, keyFile)
    if (!new X509Certificate(issuer.cert).verify(authority.publicKey)) {
      throw new Error(`${certFile} was not issued by ${authorityFile}.`)
    }
    return { authority, issuer }
  } catch (error) {
    const advice = `Restore it, or delete ${folder} and set the phones up again.`
    throw new Error(`${(error as Error).message} ${advice}`)
  }
}

/** Makes the authority at the first start, and a new certificate whenever the kept one won't do. */
export async function keptCertificates(folder: string, tell: (news: string) => void): Promise<Certificates> {
  const { authority, issuer } = await keptAuthority(folder)
  checkDates(authority, join(folder, 'authority.crt'))
  const [certFile, keyFile] = [join(folder, 'machine.crt'), join(folder, 'machine.key')]

  function keptPairFor(hosts: string[]) {
    if (![certFile, keyFile].some(existsSync)) return undefined
    try {
      const pair = readKeyPair(certFile, keyFile)
      const certificate = new X509Certificate(pair.cert)
      const fits = hosts.every((host) => isValidFor(certificate, host))
      const isOurs = certificate.verify(new X509Certificate(issuer.cert).publicKey)
      return fits && isOurs && lasts(certificate, RENEW_BEFORE) ? pair : undefined
    } catch (error) {
      tell(`${(error as Error).message} A new certificate takes its place.`)
      return undefined
    }
  }

  async function renew(hosts: string[]) {
    const pair = await issueForHosts(hosts, issuer)
    keep(keyFile, pair.key)
    keep(certFile, pair.cert)
    return pair
  }

  return {
    authority,
    async identityFor(hosts) {
      const [host = ''] = hosts
      if (!isLocal(host)) {
        throw new Error(`${host} is no private address or local name. It needs TLS_CERT and TLS_KEY.`)
      }
      return { pair: keptPairFor(hosts) ?? (await renew(hosts)), host }
    },
  }
}
