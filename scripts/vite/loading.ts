import type { Plugin } from 'vite'

/** Vite wraps every `import()` of a build in one of the two functions of this module. */
const PRELOAD_HELPER = '\0vite/preload-helper.js'

/** Puts the app's own loader, whose failures can be tried again, in the place of Vite's. */
export const retryableImports = (): Plugin => ({
  name: 'retryable-imports',
  apply: 'build',
  enforce: 'pre',
  load(id) {
    if (id !== PRELOAD_HELPER) return
    return `import { fetchThenImport } from '@/platform/codeFiles'
      export const __vitePreload = fetchThenImport
      export const __vitePreloadThunk = (load, files) => fetchThenImport(load, files).then((thunk) => thunk?.())`
  },
})
