// The names and addresses under which a home knows its own machines.
import type { X509Certificate } from 'node:crypto'
import { BlockList, isIP } from 'node:net'
import { hostname, networkInterfaces, type NetworkInterfaceInfo } from 'node:os'
import { isPrivate } from '../addresses'

export const LOCAL_NETWORKS = [
  '10.0.0.0/8',
  '172.16.0.0/12',
  '192.168.0.0/16',
  '127.0.0.0/8',
  'fc00::/7',
  '::1/128',
]
/** Reserved for local use: no site on the internet can have a name under them. */
export const LOCAL_DOMAINS = ['local', 'home.arpa', 'internal', 'localhost']

const familyOf = (address: string) => (isIP(address) === 6 ? 'ipv6' : 'ipv4')

const localNetworks = new BlockList()
for (const [address = '', bits] of LOCAL_NETWORKS.map((network) => network.split('/'))) {
  localNetworks.addSubnet(address, Number(bits), familyOf(address))
}

export const isLocal = (host: string) =>
  isIP(host)
    ? localNetworks.check(host, familyOf(host))
    : /^[a-z\d.-]+$/.test(host) && LOCAL_DOMAINS.some((domain) => `.${host}`.endsWith(`.${domain}`))

/** The networks of containers, virtual machines and tunnels are private too, but no phone is on them. */
const VIRTUAL = /^(docker|br-|bridge|veth|virbr|vmnet|vbox|lx[cd]|cni|podman|u?tun|tap|wg|zt)|virtual|vmware/i
/** Tunnels have many names, but none has a hardware address. */
const NO_HARDWARE = '00:00:00:00:00:00'

const isVirtual = (name: string, { mac }: NetworkInterfaceInfo) => VIRTUAL.test(name) || mac === NO_HARDWARE

/** The private IPv4 networks from which phones come to `address`: those of its interface, or of all real ones. */
export function homeNetworks(address: string, interfaces = networkInterfaces()) {
  const all = Object.entries(interfaces).flatMap(([name, entries = []]) =>
    entries.map((entry) => ({ ...entry, name })),
  )
  const own = all.find((entry) => entry.address === address && !entry.internal)
  const near = all.filter((entry) => (own ? entry.name === own.name : !isVirtual(entry.name, entry)))
  const networks = new BlockList()
  for (const { address, cidr } of near) {
    if (isPrivate(address)) networks.addSubnet(address, Number(cidr?.split('/')[1] ?? 32))
  }
  return networks
}

/** This machine's private addresses, first the one that a phone most likely reaches. */
export function homeAddresses(interfaces = networkInterfaces()) {
  const found = Object.entries(interfaces).flatMap(([name, entries = []]) =>
    entries
      .filter(({ address }) => isPrivate(address))
      .map((entry) => ({
        address: entry.address,
        doubt: (isVirtual(name, entry) ? 2 : 0) + (entry.address.startsWith('192.168.') ? 0 : 1),
      })),
  )
  return found.sort((one, other) => one.doubt - other.doubt).map(({ address }) => address)
}

/**
 * The address that phones are given. It stays the one that they know while it is there, and also while there is no
 * network of theirs at all: most come back within a minute.
 */
export function addressForPhones(known?: string) {
  const networks = homeNetworks('')
  const all = homeAddresses()
  const theirs = all.filter((address) => networks.check(address))
  if (known && (theirs.length === 0 || theirs.includes(known))) return known
  return theirs[0] ?? all[0] ?? '127.0.0.1'
}

export const isThisMachine = (address: string) =>
  Object.values(networkInterfaces()).some((all) => all?.some((own) => own.address === address))

/** The name by which multicast DNS finds this machine, where it has one that a certificate can hold. */
export function machineNames() {
  const [label = ''] = hostname().toLowerCase().split('.')
  return /^[a-z\d]([a-z\d-]*[a-z\d])?$/.test(label) ? [`${label}.local`] : []
}

/** As a browser judges it: the subject counts for nothing. */
export const isValidFor = (certificate: X509Certificate, host: string) =>
  Boolean(isIP(host) ? certificate.checkIP(host) : certificate.checkHost(host, { subject: 'never' }))

/** The hosts that a certificate names in full; a wildcard names none. */
export const hostsOf = ({ subjectAltName = '' }: X509Certificate) =>
  subjectAltName.split(', ').flatMap((entry) => /^(?:DNS|IP Address):([\w.:-]+)$/.exec(entry)?.[1] ?? [])
