import { availableParallelism } from 'node:os'
import { defineConfig, mergeConfig } from 'vitest/config'
import { isWholeSuite, PATIENCE } from './tests/kit/patience.ts'
import { WalksFirst } from './tests/kit/sequencer.ts'
import viteConfig from './vite.config.ts'

// Each worker runs a browser of its own, so only the whole suite takes most of the machine.
const workers = isWholeSuite ? Math.max(2, Math.floor(availableParallelism() * 0.75)) : 2

export default mergeConfig(
  viteConfig,
  defineConfig({
    test: {
      maxWorkers: workers,
      sequence: { sequencer: WalksFirst },
      projects: [
        {
          extends: true,
          test: {
            name: 'unit',
            include: ['tests/unit/**/*.test.ts'],
            testTimeout: 30_000,
            expect: { poll: { timeout: PATIENCE } },
          },
        },
        {
          extends: true,
          test: {
            name: 'app',
            include: ['tests/app/**/*.test.ts'],
            globalSetup: 'tests/kit/globalSetup.ts',
            // A worker keeps its browser from file to file.
            isolate: false,
            testTimeout: 120_000,
            hookTimeout: 60_000,
            expect: { poll: { timeout: PATIENCE } },
          },
        },
      ],
    },
  }),
)
