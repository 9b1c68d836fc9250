// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'

// Vitest lifts this above the imports, so modules that load host.ts get the testing host.
vi.mock('../../host.ts', () => import('../../testing/host.ts'))

import { rememberedName } from './rememberedName.ts'

test('who clears the box has an empty field next time, and the name again with the box', () => {
  rememberedName.isWanted = true
  rememberedName.keep('i.marin')
  // Hides the stored name without deleting it, which is why it can come back below.
  rememberedName.isWanted = false
  expect(rememberedName.name).toBe('')
  rememberedName.isWanted = true
  expect(rememberedName.name).toBe('i.marin')
})
