import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig, normalizePath } from 'vite'
import { chunks } from './scripts/vite/chunks.ts'
import { inlineIcons } from './scripts/vite/icons.ts'
import { retryableImports } from './scripts/vite/loading.ts'
import { picturesVersion } from './scripts/vite/picturesVersion.ts'
import { inlineWorkersIcon } from './scripts/vite/workersIcon.ts'

const sources = normalizePath(fileURLToPath(new URL('./src/', import.meta.url)))

export default defineConfig({
  plugins: [
    vue({ features: { optionsAPI: false } }),
    inlineIcons(),
    retryableImports(),
    chunks(sources),
    picturesVersion(),
    inlineWorkersIcon(),
  ],
  cacheDir: '.cache/vite',
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  // Wall tablets keep an old web view for years. Safari 14.1, in iOS 14.5, is the first with flex gaps.
  build: { target: ['chrome87', 'safari14.1', 'ios14.5'] },
})
