// What `npm start -- --host` adds: the entrance for the home's phones, and what the terminal says of it.
import { isIP } from 'node:net'
import encodeQR from 'qr'
import { isLoopback } from '../bridge/addresses'
import { openHousehold } from '../bridge/household'
import { AUTHORITY_PATH } from '../bridge/household/gate'
import { givenVariables, stateFolder } from './environment'

function ownCertificate({ TLS_CERT: cert, TLS_KEY: key }: Record<string, string | undefined>) {
  if (cert && key) return { cert, key }
  if (cert || key)
    throw new Error(`${cert ? 'TLS_KEY' : 'TLS_CERT'} is missing: ${cert || key} won't do alone.`)
  return undefined
}

/** White on black whatever the terminal's colours, or a light one would show the code inverted. */
function codeLines(text: string) {
  const lines = encodeQR(text, 'ascii').trimEnd().split('\n')
  return process.stdout.isTTY ? lines.map((line) => `\x1b[97;40m${line}\x1b[0m`) : lines
}

/** What follows `--host`: empty when it stands alone, and nothing without it. */
export function hostOption(args: string[]) {
  const [option, address = '', ...others] = args.flatMap((word) => word.split(/(?<=^--host)=/))
  if (option === undefined) return undefined
  if (option === '--host' && !address.startsWith('-') && others.length === 0) {
    return address.replace(/^\[(.*)\]$/, '$1')
  }
  throw new Error(`Write "npm start", "npm start -- --host" or "npm start -- --host 192.168.1.5".`)
}

/** `address` is empty for all of this machine's addresses. */
export async function openForPhones(root: string, address: string) {
  if (/[:/]/.test(address) && !isIP(address)) {
    throw new Error(`--host takes an address alone, such as 192.168.1.5, and not ${address}.`)
  }
  const folder = stateFolder()
  const { entrance, authority, pairingUrl, keptNotices } = await openHousehold({
    root,
    folder,
    address: address || undefined,
    own: ownCertificate(givenVariables(['TLS_'])),
    tell: console.error,
    onMove: () => console.log(['', 'This computer has a new address.', '', ...invitation(), ''].join('\n  ')),
  })

  function invitation() {
    const { href, hostname } = pairingUrl()
    const isAlone = !address && isLoopback(hostname)
    return [
      ...codeLines(href),
      '',
      `Scan      ${href}`,
      isAlone
        ? '          No phone can reach that: this computer has no private address yet.'
        : '          Whoever opens this before the next start gets in: keep it within the household.',
      ...(authority
        ? [
            `Trust     ${new URL(AUTHORITY_PATH, href)}`,
            '          Once on each phone, before it scans: the README says how.',
            `SHA-256   ${authority.fingerprint256}`,
          ]
        : []),
      `Kept in   ${folder}`,
    ]
  }

  return { entrance, keptNotices, invitation, isOnNetwork: !isLoopback(address) && address !== '::1' }
}
