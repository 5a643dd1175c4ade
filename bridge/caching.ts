// What a browser may keep. A second start fetches the page alone, and an update still reaches everything.
import { createHash } from 'node:crypto'
import type { IncomingMessage, ServerResponse } from 'node:http'

const FOR_GOOD = 'private, max-age=31536000, immutable'
const COOKIE = 'build'

export const tagOf = (content: Buffer | string) =>
  createHash('sha1').update(content).digest('hex').slice(0, 16)

/**
 * The page names all scripts, the pictures' state and the settings, so its tag names the build.
 * An open page compares its own with the header: see src/platform/update.ts.
 */
export function stampPage(html: string, response: ServerResponse) {
  const build = tagOf(html)
  response.setHeader('cache-control', 'no-cache').setHeader('app-build', build)
  response.appendHeader('set-cookie', `${COOKIE}=${build}; Path=/; HttpOnly; SameSite=Lax`)
  return html.replace('</head>', `<meta name="build" content="${build}"></head>`)
}

/** For files whose names change with their content. */
export const keepForGood = (response: ServerResponse) => void response.setHeader('cache-control', FOR_GOOD)

/**
 * Pictures keep their paths, so they are kept for one value of the build's cookie; with the next, the newest browsers
 * ask again. Their cache in memory knows no cookies: "user-agent" sends a new page past it, to the disk's. An older
 * browser may go on showing the picture that it has.
 */
export function keepForThisBuild({ headers }: IncomingMessage, response: ServerResponse) {
  const hasCookie = headers.cookie?.split(/;\s*/).some((entry) => entry.startsWith(`${COOKIE}=`))
  response
    .setHeader('cache-control', hasCookie ? FOR_GOOD : 'no-cache')
    .appendHeader('vary', 'cookie, user-agent')
}
