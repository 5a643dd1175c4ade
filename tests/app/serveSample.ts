import { fileURLToPath } from 'node:url'
import { build, preview, type InlineConfig } from 'vite'

const fromHere = (path: string) => fileURLToPath(new URL(path, import.meta.url))

/** Builds the sample page in a folder beside this file, and serves it on loopback. */
export async function serveSample(folder: string) {
  const config: InlineConfig = {
    configFile: fromHere('../../vite.config.ts'),
    root: fromHere(folder),
    publicDir: false,
    logLevel: 'error',
    build: { outDir: fromHere(`../../.cache/${folder}-sample`), emptyOutDir: true },
    preview: { host: '127.0.0.1', port: 0 },
  }
  await build(config)
  const server = await preview(config)
  return { url: String(server.resolvedUrls?.local[0]), close: () => server.close() }
}
