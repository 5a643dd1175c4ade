import * as icons from '@mdi/js'
import type { Plugin } from 'vite'

const ICON_IMPORT = /import\s*\{([^}]*)\}\s*from\s*["']@mdi\/js["']/g

/** Writes each icon into the file that uses it. As one module, all of them would load before the first room. */
export const inlineIcons = (): Plugin => ({
  name: 'inline-icons',
  apply: 'build',
  enforce: 'post',
  transform: {
    filter: { code: '@mdi/js' },
    handler: (code) =>
      code.replace(ICON_IMPORT, (_, names: string) =>
        [...names.matchAll(/(\w+)(?:\s+as\s+(\w+))?/g)]
          .map(([, name, alias]) => `const ${alias ?? name} = "${icons[name as keyof typeof icons]}"`)
          .join(';'),
      ),
  },
})
