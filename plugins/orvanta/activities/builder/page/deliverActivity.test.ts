// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'

/**
 * The mock's factory runs before the imports below it, so the object that it reads has to be
 * hoisted as well.
 */
const chosen = vi.hoisted(() => ({ classId: '' as string | null }))
vi.mock('#drive/details/questions.tsx', async (load) => ({
  ...(await load<object>()),
  askForClass: async () => chosen.classId,
}))

import { ClassSessionStore } from '#presenter/session/store/ClassSessionStore.ts'
import { deliverActivity } from './deliverActivity.ts'

test('an activity goes to the class that its teacher chooses, and nowhere when she gives up', async () => {
  const present = vi.spyOn(ClassSessionStore, 'presentWithActiveClass').mockResolvedValue()
  // The spy isn't reset between rounds and its calls add up, so null must come first: 0 calls,
  // then 1.
  for (const [classId, times] of [
    [null, 0],
    ['science', 1],
  ] as const) {
    chosen.classId = classId
    await deliverActivity({ id: 'cards', categoryObjectId: 'entry' })
    expect(present).toHaveBeenCalledTimes(times)
  }
})
