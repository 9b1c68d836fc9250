import { availableParallelism } from 'node:os'
import { defineConfig } from 'vitest/config'
import { marksItsProcess, stories } from './scripts/stories.mjs'

/** These need the real globals and native modules of a process. */
const IN_PROCESSES = [
  'tenant-server/**/*.test.ts',
  'plugins/**/FetchClient.test.ts',
  '{common,host,main-process,renderer-process,plugins,scripts}/**/*.process.test.{ts,tsx}',
]

const unit = {
  setupFiles: ['scripts/unit-setup.ts'],
  // A busy machine needs long for a first import; a test that hangs still ends.
  testTimeout: 60_000,
  hookTimeout: 60_000,
  expect: { poll: { timeout: 15_000 } },
}

const scenarios = {
  setupFiles: ['scenarios/support/setup.ts'],
  testTimeout: 120_000,
  hookTimeout: 60_000,
  // What a person waits for takes longer on a busy machine.
  expect: { poll: { timeout: 20_000 } },
  // A busy machine may miss a moment once, but what is broken fails again.
  retry: 1,
  // Each brings a browser and a school of its own, which keep more than one processor busy.
  maxWorkers: '50%',
}
const buildAll = ['scripts/ensure-build.mjs', 'scripts/ensure-gallery.mjs']

/** Unit tests stand beside their module; those that need a page begin with `// @vitest-environment happy-dom`. */
export default defineConfig({
  test: {
    reporters: ['./scripts/second-tries.mjs', 'default'],
    // A single worker would run all unit tests in one context, where each file finds the page and mocks of the last.
    maxWorkers: Math.max(availableParallelism() - 1, 2),
    projects: [
      {
        test: {
          ...unit,
          name: 'unit',
          include: ['{common,host,main-process,renderer-process,plugins,nls,scripts}/**/*.test.{ts,tsx}'],
          exclude: IN_PROCESSES,
          // A context for each file costs a third of a process for each.
          pool: 'vmThreads',
          vmMemoryLimit: '1GB',
        },
      },
      { test: { ...unit, name: 'unit-in-processes', include: IN_PROCESSES } },
      {
        test: {
          ...scenarios,
          name: 'scenarios-in-processes',
          include: stories.filter(marksItsProcess).map(({ path }) => path),
          globalSetup: [...buildAll, 'scripts/ordinary-account.mjs'],
          // Browsers need the machine for themselves, so they wait for the unit tests.
          sequence: { groupOrder: 1 },
        },
      },
      {
        test: {
          ...scenarios,
          name: 'scenarios',
          include: stories.filter((story) => !marksItsProcess(story)).map(({ path }) => path),
          globalSetup: buildAll,
          // Loading the school's modules anew for each file takes seconds.
          isolate: false,
          sequence: { groupOrder: 2 },
        },
      },
    ],
  },
})
