import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vite'

/** Style sheets may measure in `su`: a 750th of a phone's width, half a pixel on a pad. */
const screenUnit = {
  postcssPlugin: 'screen-unit',
  Declaration(declaration: { value: string }) {
    declaration.value = declaration.value.replace(/(?<![\w-])(-?\d*\.?\d+)su\b/g, 'calc($1 * var(--su))')
  },
}

export default defineConfig({
  plugins: [vue()],
  cacheDir: '.cache/vite',
  css: { postcss: { plugins: [screenUnit] } },
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  // Wall tablets keep an old web view for years.
  build: { target: ['chrome87', 'safari14'] },
})
