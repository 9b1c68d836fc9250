// @vitest-environment happy-dom
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { findButton, press, render } from '#builder/testing/render.ts'
import { UserSchema } from '#foundation/records/UserSchema.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { LegacyViewRenderer } from '#ui-kit/legacy/LegacyViewRenderer.tsx'
import { RecentlyInDriveView } from './RecentlyInDriveView.tsx'

// Clicks the same lesson twice: first while a class follows it, then when none does. Only the
// first click may bring up the question, and only the second may change the address.
test('whoever opens what a colleague’s class has as homework is asked first', async () => {
  const [lesson, classes] = [{ id: 'entry', objectId: 'sum', objectType: 'LESSON', name: 'Sums' }, ['Bio 7A']]
  // Requests for the following classes get the class names, and all others get the one lesson. The
  // array is read at each request, so changing it later changes the answer.
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (request) => {
    const address = String(request instanceof Request ? request.url : request)
    return Response.json({ data: address.includes('findFollowingClasses') ? classes : [lesson], errorMsgKeys: [] })
  })
  UserStore.user = UserSchema({ id: '1', userType: 'STAFF', permissions: ['LESSON_ACCESS'] })
  await render(<LegacyViewRenderer controller={RecentlyInDriveView} config={{}} />)
  const link = await vi.waitFor(() => document.querySelector<HTMLElement>('a[title*="Sums"]')!)
  const open = () => act(async () => link.click())
  await open()
  await vi.waitFor(() => expect(document.body.textContent).toContain('Bio 7A'))
  // The question is on screen and the address is untouched, so opening waits for the reply.
  expect(location.hash).toBe('')
  await press('Cancel')

  // Empties the array that the mock hands out; the next click finds no following class.
  classes.pop()
  await open()
  await vi.waitFor(() => expect(location.hash).toBe('#!/planner/sum'))
  expect(findButton('Cancel')).toBeUndefined()
})
