// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'

/**
 * Vitest moves vi.mock above the imports, so the function it uses has to be created by vi.hoisted
 * to exist by then.
 */
const askForClass = vi.hoisted(() => vi.fn<() => Promise<string | null>>())
vi.mock('#drive/details/questions.tsx', async (load) => ({ ...(await load<object>()), askForClass }))

import { ClassSessionStore } from '#presenter/session/store/ClassSessionStore.ts'
import type { BuilderPage } from './BuilderPage.ts'
import { onlineActions } from './onlineActions.ts'

test('an assessment goes to the class that its teacher chooses, and nowhere when she gives up', async () => {
  const present = vi.spyOn(ClassSessionStore, 'presentWithActiveClass').mockResolvedValue()
  const store = { assessmentSchema: { id: 'quiz' } }
  // Holds just what deliver reads from a page.
  const page = { store, mayGoOn: async () => true, requireQuestions: () => true } as unknown as BuilderPage
  const { deliver } = onlineActions(page)
  askForClass.mockResolvedValueOnce(null).mockResolvedValueOnce('science')
  await deliver()
  expect(present).not.toHaveBeenCalled()
  await deliver()
  // The deliver promise ends once the work has begun, not when it is done, so the call has to be
  // waited for.
  await expect.poll(() => present.mock.calls[0]?.[0]).toMatchObject({ objectId: 'quiz', objectType: 'ASSESSMENT' })
})
