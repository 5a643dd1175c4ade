import { createHash, createHmac, randomBytes, timingSafeEqual } from 'node:crypto'
import { existsSync } from 'node:fs'
import type { IncomingHttpHeaders } from 'node:http'
import { join } from 'node:path'
import { keep, readText } from './keptFiles'

const COOKIE = '__Host-household'
/** Its first value alone: a stranger can send thousands, and each that is compared takes time. */
const ownCookie = new RegExp(`(?:^|;) *${COOKIE}=([^;]*)`)
/** The longest that browsers grant. It starts anew with every start of the app. */
const COOKIE_SECONDS = 400 * 24 * 60 * 60

const digest = (text: string) => createHash('sha256').update(text).digest()
/** Takes the same time however much of a guess is right. */
const isSame = (given: string | null, wanted: string) => timingSafeEqual(digest(given ?? ''), digest(wanted))

const newSecret = () => randomBytes(24).toString('base64url')

function keptSecret(file: string) {
  if (!existsSync(file)) keep(file, `${newSecret()}\n`)
  const secret = readText(file).trim()
  if (/^[\w-]{32,}$/.test(secret)) return secret
  throw new Error(`${file} holds no secret. Delete it, and let the phones scan the new code.`)
}

export type Pairing = ReturnType<typeof keptPairing>

/** Phones and icons stay paired by what follows from one kept secret, so a new one locks them all out. */
export function keptPairing(folder: string) {
  const secret = keptSecret(join(folder, 'pairing-secret'))
  const derive = (purpose: string) => createHmac('sha256', secret).update(purpose).digest('base64url')
  const [cookie, iconKey] = [derive('cookie'), derive('icons')]
  const code = newSecret()

  return {
    /** Whoever visits it is paired. A browser's history keeps it, so it only holds until the next start. */
    path: `/?pair=${code}`,
    /** Holds for good: only for an icon on iOS, which has no history. */
    iconPath: `/?pair=${secret}`,
    isSecret: (given: string | null) => isSame(given, code) || isSame(given, secret),

    // Not Strict: a visit that comes from the camera app would lose the cookie on its redirect.
    cookie: `${COOKIE}=${cookie}; Max-Age=${COOKIE_SECONDS}; Path=/; Secure; HttpOnly; SameSite=Lax`,
    isPaired: ({ cookie: given = '' }: IncomingHttpHeaders) =>
      isSame(ownCookie.exec(given)?.[1] ?? null, cookie),

    /** Opens the app's icons and nothing else. */
    iconKey,
    isIconKey: (given: string) => isSame(given, iconKey),
  }
}
