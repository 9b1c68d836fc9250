/*
 * Importing the index must work without a `document`, so no module may need one while loading.
 */
import { expect, test } from 'vitest'

test('loads where there is no page, as in the shell and the school server', async () => {
  expect(globalThis.document).toBeUndefined()
  await expect(import('./index.ts')).resolves.toHaveProperty('lang')
})
