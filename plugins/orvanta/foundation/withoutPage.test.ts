import { expect, test } from 'vitest'

// The boot, the router and workers are a page's own.
const modules = import.meta.glob(['./**/*.ts', '!**/*.{test,d,worker}.ts', '!**/test*', '!./{boot,routing,support}/**'])

test('loads where there is no page, as in the shell and the school server', async () => {
  expect(globalThis.document).toBeUndefined()
  for (const [name, load] of Object.entries(modules)) await expect(load(), name).resolves.toBeDefined()
})
