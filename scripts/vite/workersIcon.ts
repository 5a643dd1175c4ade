import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Plugin } from 'vite'

/**
 * Writes the notifications' icon into the worker that shows them. Away from home a phone can't fetch it, and Chromium
 * would show nothing before it has waited for it in vain.
 */
export const inlineWorkersIcon = (): Plugin => ({
  name: 'inline-workers-icon',
  apply: 'build',
  writeBundle({ dir = '' }) {
    const worker = join(dir, 'notifications.js')
    // The tests build pages without it.
    if (!existsSync(worker)) return
    const dataUrl = (path: string) => `data:image/png;base64,${readFileSync(join(dir, path), 'base64')}`
    writeFileSync(worker, readFileSync(worker, 'utf8').replace(/\/static\/[\w/-]+\.png/, dataUrl))
  },
})
