// @vitest-environment happy-dom
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { press, render } from '#builder/testing/render.ts'
import { openTestPage } from '#foundation/rest/testPage.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { dataOf } from '#tenant-server/src/resources/classes/testClasses.ts'
import { typeText } from '#ui-kit/testing/typeText.ts'
import { ClassCodeEntry } from './ClassCodeEntry.tsx'

// The last column is the page that the code must lead to. A row without a code gets that of a
// session created in the test.
test.each([
  ['of a class of theirs', 'MATH5', 'learner-class'],
  ['of a session without a class', undefined, 'learner-class'],
  ['of a class in which they choose their name', 'READ5', 'roster'],
])('the code on the board leads a student into the session: that %s', async (_, classCode, page) => {
  const { server, signIn } = await openTestPage('#!/class')
  const teacher = await server.signIn('teacher')
  const code = classCode ?? (await dataOf<{ sessionCode: string }>(teacher, 'POST /session/create')).sessionCode
  // The session has to run before the code is entered: for a class that is not in session the
  // entry reports the enrolment instead of navigating.
  await dataOf(teacher, 'POST /session/start', { sessionCode: code })
  await signIn('student1')
  // Stands in for the real navigation, so that the route can be read while the form stays
  // rendered.
  const navigate = vi.spyOn(AppRouter, 'navigate').mockReturnValue()
  await render(<ClassCodeEntry classes={[]} onDidEnroll={vi.fn()} />)
  await act(async () => typeText(document.querySelector('input')!, code))
  await press('Add')
  // The form may ask the server twice, for the enrolment and then for the roster, so the route can
  // come after the press is over.
  await act(() => vi.waitFor(() => expect(navigate).toHaveBeenLastCalledWith(`/${page}/${code}`)))
})
