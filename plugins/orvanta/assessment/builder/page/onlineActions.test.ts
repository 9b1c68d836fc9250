// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'

vi.mock('#drive/details/questions.tsx', async (load) => ({
  ...(await load<object>()),
  askForClass: async () => 'science',
}))

import { lang } from '#foundation/locale/lang.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { presenterRoute } from '#presenter/session/presenterRoute.ts'
import { ClassSessionStore } from '#presenter/session/store/ClassSessionStore.ts'
import { root } from '#strings/root.ts'
import type { BuilderPage } from './BuilderPage.ts'
import { onlineActions } from './onlineActions.ts'

Object.assign(lang, root)

test('an assessment goes to the class that its teacher chooses, not to the one that is still connected', async () => {
  vi.spyOn(ClassSessionStore, 'refreshSession').mockResolvedValue()
  vi.spyOn(ClassSessionStore, 'presentWithActiveClass').mockResolvedValue()
  Object.assign(ClassSessionStore, { sessionState: { sessionToken: 'token', sectionId: 'maths' } })
  const navigate = vi.spyOn(AppRouter, 'navigate').mockReturnValue()
  const store = { assessmentSchema: { id: 'quiz' } }
  const page = { store, mayGoOn: async () => true, requireQuestions: () => true } as unknown as BuilderPage
  onlineActions(page).deliver()
  await expect.poll(() => navigate.mock.calls).toEqual([[presenterRoute('ASSESSMENT', 'quiz', 'science')]])
})
