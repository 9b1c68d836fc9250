// @vitest-environment jsdom

import { act } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { findButton } from '#builder/testing/render.ts'
import type { User } from '#foundation/records/UserSchema.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import type { Assignment } from '#tenant-server/contract/assignments.ts'
import { AssignmentService } from '../services/AssignmentService.ts'
import AssignmentBuilderPage from './AssignmentBuilderPage.ts'

vi.mock('#ui-kit/header/NetworkCheckIndicator.tsx', () => ({ NetworkCheckIndicator: () => null }))
globalThis.matchMedia = () => Object.assign(new EventTarget(), { matches: false }) as MediaQueryList

test('only an assignment that could be opened can be delivered', async () => {
  UserStore.user = { permissions: ['TEACHER_ASSIGNMENT_ACCESS'] } as User
  const refusal = { status: 403, responseJSON: { errorMsgKeys: ['error.not.allowed'] } }
  const fetch = vi.spyOn(AssignmentService, 'getFullyLoadedAssignment').mockRejectedValueOnce(refusal)
  const page = new AssignmentBuilderPage({ params: ['plants'] })
  onTestFinished(() => act(async () => page.destroy()))
  await act(async () => void page.render())
  await vi.waitFor(() => expect(page.state).toBe('refused'))
  expect(findButton('Deliver')?.disabled).toBe(true)

  vi.spyOn(page, '_renderEntity').mockReturnValue()
  fetch.mockResolvedValueOnce({ id: 'plants', objectType: 'ASSIGNMENT' } as Assignment)
  await act(() => page.open())
  expect(findButton('Deliver')?.disabled).toBe(false)
})
