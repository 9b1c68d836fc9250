import { defineConfig } from 'vitest/config'

/** Unit tests stand beside their module; those that need a page begin with `// @vitest-environment happy-dom`. */
export default defineConfig({
  test: {
    projects: [
      {
        test: {
          name: 'unit',
          include: ['{host,main-process,renderer-process,plugins,tenant-server,nls,scripts}/**/*.test.{ts,tsx}'],
          setupFiles: ['scripts/unit-setup.ts'],
          // A busy machine needs long for a first import; a test that hangs still ends.
          testTimeout: 30_000,
          hookTimeout: 30_000,
        },
      },
      {
        test: {
          name: 'scenarios',
          include: ['scenarios/**/*.scenario.ts'],
          globalSetup: ['scripts/ensure-build.mjs', 'scripts/ensure-gallery.mjs'],
          testTimeout: 120_000,
          hookTimeout: 60_000,
          // What a person waits for takes longer on a busy machine.
          expect: { poll: { timeout: 20_000 } },
          // Browsers need the machine for themselves, so they wait for the unit tests.
          sequence: { groupOrder: 1 },
          // Each brings a browser and a school of its own, which keep more than one processor busy.
          maxWorkers: '50%',
        },
      },
    ],
  },
})
