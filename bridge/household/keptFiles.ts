import { createPrivateKey, X509Certificate } from 'node:crypto'
import { mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { createSecureContext } from 'node:tls'

/** A certificate, with any that vouch for it after it, and its key. Both are PEM texts. */
export interface KeyPair {
  cert: string
  key: string
}

const codeOf = (error: unknown) => (error as NodeJS.ErrnoException).code

/** Writes a file that only its owner can read: whole, or not at all. */
export function keep(file: string, text: string) {
  const draft = `${file}.${process.pid}`
  try {
    mkdirSync(dirname(file), { recursive: true, mode: 0o700 })
    writeFileSync(draft, text, { mode: 0o600, flush: true })
    renameSync(draft, file)
  } catch (error) {
    remove(draft)
    throw new Error(`${file} can't be written (${codeOf(error)}).`)
  }
}

/** Never throws. */
export function remove(file: string) {
  try {
    rmSync(file)
  } catch {
    // It isn't there, or the disk can't be written.
  }
}

export function readText(file: string) {
  try {
    return readFileSync(file, 'utf8')
  } catch (error) {
    const code = codeOf(error)
    throw new Error(code === 'ENOENT' ? `${file} is missing.` : `${file} can't be read (${code}).`)
  }
}

function readAs<Parsed>(file: string, what: string, parse: (text: string) => Parsed) {
  const text = readText(file)
  try {
    return { text, parsed: parse(text) }
  } catch {
    throw new Error(`${file} holds no ${what}.`)
  }
}

export const readCertificate = (file: string) =>
  readAs(file, 'certificate in PEM form', (text) => new X509Certificate(text))

/** Throws an error that names the file which can't be used. */
export function readKeyPair(certFile: string, keyFile: string): KeyPair {
  const cert = readCertificate(certFile)
  const key = readAs(keyFile, 'private key in PEM form without a passphrase', createPrivateKey)
  if (!cert.parsed.checkPrivateKey(key.parsed)) throw new Error(`${keyFile} is not the key of ${certFile}.`)
  const pair = { cert: cert.text, key: key.text }
  try {
    createSecureContext(pair)
  } catch (error) {
    throw new Error(`${certFile} is no good for TLS (${codeOf(error)}).`)
  }
  return pair
}
