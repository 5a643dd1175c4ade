import { chromium } from 'playwright-core'
import { findBrowser } from '../../scripts/browser.mjs'

export function launchBrowser() {
  const executablePath = findBrowser()
  if (!executablePath) throw new Error('No browser was found: run `npm test` once, or set BROWSER_PATH.')
  return chromium.launch({
    executablePath,
    args: [
      // Nothing that a test does leaves this machine.
      '--host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE 127.*, EXCLUDE localhost',
      '--use-fake-device-for-media-stream',
      '--use-fake-ui-for-media-stream',
      '--allow-loopback-in-peer-connection',
      '--autoplay-policy=no-user-gesture-required',
    ],
  })
}
