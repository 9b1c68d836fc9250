// @vitest-environment jsdom
import { expect, onTestFinished, test } from 'vitest'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { guardLeaving } from '#foundation/routing/guardLeaving.ts'
import { WishedPoll } from './wishedPoll.ts'

const move = (route: string, news: 'change' | 'stay') =>
  new Promise((resolve) => {
    // Subscribes before it navigates, or news that comes at once would be missed and the promise
    // would never settle.
    AppRouter.subscribe(news, resolve)
    AppRouter.navigate(route)
  })

test.each([
  ['gives up an unsaved comment', true, { pollType: 'text' }],
  ['stays with it', false, undefined],
])('of a teacher who %s, the presenter hears the chosen poll: %s', async (_, isLeaving, wished) => {
  await move('classes', 'change')
  // Set only after the first move, which it would otherwise hold up too.
  onTestFinished(
    guardLeaving(
      () => true,
      async () => isLeaving,
    ),
  )
  WishedPoll.set({ pollType: 'text' })
  await move('presenter/join', isLeaving ? 'change' : 'stay')
  // When the teacher stays, the wish must be gone, or a later visit would ask a poll she had given
  // up.
  expect(WishedPoll.take()).toEqual(wished)
})
