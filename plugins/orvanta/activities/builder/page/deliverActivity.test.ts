// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'

const chosen = vi.hoisted(() => ({ classId: '' as string | null }))
vi.mock('#drive/details/questions.tsx', async (load) => ({
  ...(await load<object>()),
  askForClass: async () => chosen.classId,
}))

import { lang } from '#foundation/locale/lang.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { presenterRoute } from '#presenter/session/presenterRoute.ts'
import { ClassSessionStore } from '#presenter/session/store/ClassSessionStore.ts'
import { root } from '#strings/root.ts'
import { deliverActivity } from './deliverActivity.ts'

Object.assign(lang, root)

test('an activity goes to the class that its teacher chooses, and nowhere when she gives up', async () => {
  const connected = vi.spyOn(ClassSessionStore, 'presentWithActiveClass').mockResolvedValue()
  const navigate = vi.spyOn(AppRouter, 'navigate').mockReturnValue()
  for (chosen.classId of [null, 'science']) await deliverActivity({ id: 'cards', categoryObjectId: 'entry' })
  expect(navigate.mock.calls).toEqual([[presenterRoute('LESSON', 'cards', 'science')]])
  expect(connected).not.toHaveBeenCalled()
})
