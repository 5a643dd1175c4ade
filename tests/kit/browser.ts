/*
 * Starts Chromium for tests with outside hosts unresolvable, and can put a certificate authority
 * into a folder that serves as the browser's home. Launch with that same folder as `home`, or the
 * browser won't know the authority.
 */
import { execFileSync } from 'node:child_process'
import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import { chromium } from 'playwright-core'
import { findBrowser } from '../../scripts/browser.mjs'

/** Installs a certificate authority for the browsers that have this folder as their home. Linux only. */
export function installAuthority(home: string, file: string) {
  const store = join(home, '.pki/nssdb')
  mkdirSync(store, { recursive: true })
  const certutil = (...args: string[]) => execFileSync('certutil', ['-d', `sql:${store}`, ...args])
  certutil('-N', '--empty-password')
  // The trust fields stand for TLS, email and code signing: only the first is set, so the
  // authority vouches for servers alone.
  certutil('-A', '-n', 'household', '-t', 'C,,', '-i', file)
}

/**
 * Without `home` the browser inherits this process's whole environment, HOME included.
 */
export function launchBrowser({
  home,
  hasNotifications,
}: { home?: string; hasNotifications?: boolean } = {}) {
  const executablePath = findBrowser({ hasNotifications })
  if (!executablePath) throw new Error('No browser was found: run `npm test` once, or set BROWSER_PATH.')
  return chromium.launch({
    executablePath,
    env: home ? { ...process.env, HOME: home } : undefined,
    args: [
      // Nothing that a test does leaves this machine.
      '--host-resolver-rules=MAP *.local 127.0.0.1, MAP * ~NOTFOUND, EXCLUDE 127.*, EXCLUDE localhost',
      '--use-fake-device-for-media-stream',
      '--use-fake-ui-for-media-stream',
      '--allow-loopback-in-peer-connection',
      '--autoplay-policy=no-user-gesture-required',
    ],
  })
}
