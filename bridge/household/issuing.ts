// What the certificates say.
import './decorators'
import { createPrivateKey, KeyObject, webcrypto } from 'node:crypto'
import { isIP } from 'node:net'
import { AsnConvert } from '@peculiar/asn1-schema'
import * as asn from '@peculiar/asn1-x509'
import * as x509 from '@peculiar/x509'
import type { KeyPair } from './keptFiles'
import { LOCAL_DOMAINS, LOCAL_NETWORKS } from './names'

export const DAY = 24 * 60 * 60 * 1000
const AUTHORITY_DAYS = 20 * 365
/** iOS refuses a server certificate that lasts longer than 825 days, and from public authorities 398. */
const MACHINE_DAYS = 365

const ALGORITHM = { name: 'ECDSA', namedCurve: 'P-256', hash: 'SHA-256' }
const provider = webcrypto as Crypto
const { keyCertSign, cRLSign, digitalSignature } = x509.KeyUsageFlags

interface Draft {
  name: string
  days: number
  extensions: x509.Extension[]
}

/** Makes a key and its certificate, which signs itself unless an issuer is given. */
async function issue({ name, days, extensions }: Draft, issuer?: KeyPair): Promise<KeyPair> {
  const keys = await provider.subtle.generateKey(ALGORITHM, true, ['sign', 'verify'])
  const above = issuer && new x509.X509Certificate(issuer.cert)
  const certificate = await x509.X509CertificateGenerator.create(
    {
      subject: `CN=${name}`,
      issuer: above?.subjectName ?? `CN=${name}`,
      // A phone's clock may lag behind this machine's.
      notBefore: new Date(Date.now() - DAY),
      notAfter: new Date(Date.now() + days * DAY),
      publicKey: keys.publicKey,
      signingKey: issuer ? await signingKeyOf(issuer) : keys.privateKey,
      signingAlgorithm: ALGORITHM,
      extensions: [
        ...extensions,
        new x509.ExtendedKeyUsageExtension([x509.ExtendedKeyUsage.serverAuth]),
        await x509.SubjectKeyIdentifierExtension.create(keys.publicKey, false, provider),
        await x509.AuthorityKeyIdentifierExtension.create(
          above?.publicKey ?? keys.publicKey,
          false,
          provider,
        ),
      ],
    },
    provider,
  )
  const key = KeyObject.from(keys.privateKey).export({ type: 'pkcs8', format: 'pem' })
  return { cert: `${certificate.toString('pem')}\n`, key: String(key) }
}

function signingKeyOf({ key }: KeyPair) {
  const bytes = new Uint8Array(createPrivateKey(key).export({ type: 'pkcs8', format: 'der' }))
  return provider.subtle.importKey('pkcs8', bytes, ALGORITHM, false, ['sign'])
}

function onlyLocalNames() {
  const bases = [
    ...LOCAL_DOMAINS.map((dNSName) => new asn.GeneralName({ dNSName })),
    ...LOCAL_NETWORKS.map((iPAddress) => new asn.GeneralName({ iPAddress })),
  ]
  const permittedSubtrees = new asn.GeneralSubtrees(bases.map((base) => new asn.GeneralSubtree({ base })))
  const constraints = AsnConvert.serialize(new asn.NameConstraints({ permittedSubtrees }))
  return new x509.Extension(asn.id_ce_nameConstraints, true, constraints)
}

const signer = (name: string, signersBelow: number): Draft => ({
  name,
  days: AUTHORITY_DAYS,
  extensions: [
    new x509.BasicConstraintsExtension(true, signersBelow, true),
    new x509.KeyUsagesExtension(keyCertSign | cRLSign, true),
    onlyLocalNames(),
  ],
})

/**
 * The certificate that phones trust, and the issuer that signs in its name. Older systems ignore the constraints
 * of a certificate that the user installed, but none those of an issuer below it. So the authority's own key
 * signs once and is forgotten.
 */
export async function issueAuthority(mark: string) {
  const authority = await issue(signer(`VELMORA Tarvoli Home ${mark}`, 1))
  const issuer = await issue(signer(`VELMORA Tarvoli Issuer ${mark}`, 0), authority)
  return { authority: authority.cert, issuer }
}

/** A server's certificate, followed by its issuer's. */
export async function issueForHosts(hosts: string[], issuer: KeyPair): Promise<KeyPair> {
  const names = hosts.map((value) => ({ type: isIP(value) ? 'ip' : 'dns', value }) as const)
  const extensions = [
    new x509.BasicConstraintsExtension(false, undefined, true),
    new x509.KeyUsagesExtension(digitalSignature, true),
    new x509.SubjectAlternativeNameExtension(names),
  ]
  const { cert, key } = await issue(
    { name: 'VELMORA Tarvoli Bridge', days: MACHINE_DAYS, extensions },
    issuer,
  )
  return { cert: cert + issuer.cert, key }
}
