// @vitest-environment happy-dom
import { act } from 'react'
import { expect, test, vi } from 'vitest'
import { press, render } from '#builder/testing/render.ts'
import { openTestPage } from '#foundation/rest/testPage.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { dataOf } from '#tenant-server/src/resources/classes/testClasses.ts'
import { typeText } from '#ui-kit/testing/typeText.ts'
import { ClassCodeEntry } from './ClassCodeEntry.tsx'

test('the code on the board leads into the session, also into one without a class', async () => {
  const { server, signIn } = await openTestPage('#!/class')
  await dataOf(await server.signIn('teacher'), 'POST /session/start', { sessionCode: 'MATH5' })
  const colleague = await server.signIn('teacher2')
  const { sessionCode } = await dataOf<{ sessionCode: string }>(colleague, 'POST /session/create')
  await dataOf(colleague, 'POST /session/start', { sessionCode })
  await signIn('student1')
  const navigate = vi.spyOn(AppRouter, 'navigate').mockReturnValue()
  await render(<ClassCodeEntry classes={[]} onDidEnroll={vi.fn()} />)
  for (const code of ['MATH5', sessionCode]) {
    await act(async () => typeText(document.querySelector('input')!, code))
    await press('Add')
    await act(() => vi.waitFor(() => expect(navigate).toHaveBeenLastCalledWith(`/learner-class/${code}`)))
  }
})
