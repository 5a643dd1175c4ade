import { availableParallelism } from 'node:os'
import { defineConfig, mergeConfig } from 'vitest/config'
import viteConfig from './vite.config'

// Every worker of the browser tests runs a browser of its own; a developer's machine has other work too.
const workers = process.env.CI ? Math.max(2, Math.floor(availableParallelism() * 0.6)) : 2

export default mergeConfig(
  viteConfig,
  defineConfig({
    test: {
      maxWorkers: workers,
      projects: [
        {
          extends: true,
          test: { name: 'unit', include: ['tests/unit/**/*.test.ts'], testTimeout: 20_000 },
        },
      ],
    },
  }),
)
