// @vitest-environment jsdom

import { act } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import '#builder/testing/render.ts'
import { lang } from '#foundation/locale/lang.ts'
import type { User } from '#foundation/records/UserSchema.ts'
import { FailedRequest } from '#foundation/rest/request.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import type { StudentAssignment } from '#tenant-server/contract/assignments.ts'
import { StudentAssignmentService } from '../services/StudentAssignmentService.ts'
import ResponsePage from './ResponsePage.ts'

vi.mock('#ui-kit/header/NetworkCheckIndicator.tsx', () => ({ NetworkCheckIndicator: () => null }))
globalThis.matchMedia = () => Object.assign(new EventTarget(), { matches: false }) as MediaQueryList

test('who turns in a text that the school refuses reads why, and nothing else', async () => {
  UserStore.user = { permissions: [] } as unknown as User
  const assignmentTracker = { title: 'Plants', resources: [], status: 'IN_PROGRESS' }
  const response = { id: 'r', status: 'OPENED', textResponse: 'Roots', resources: [], assignmentTracker }
  vi.spyOn(StudentAssignmentService, 'openResponse').mockResolvedValue(response as unknown as StudentAssignment)
  vi.spyOn(StudentAssignmentService, 'readResponse').mockResolvedValue(response as unknown as StudentAssignment)
  const refusal = new FailedRequest(403, '{"errorMsgKeys":["error.too.much.sent"]}')
  vi.spyOn(StudentAssignmentService, 'saveResponse').mockRejectedValue(refusal)
  const page = new ResponsePage({ params: ['r'] })
  onTestFinished(() => act(async () => page.destroy()))
  await act(async () => void page.render())
  await vi.waitFor(() => expect(page.module.draft).toBeDefined())
  await act(async () => page.module.draft!.write('Roots and leaves'))
  await act(() => page.module.submit())
  const notices = Array.from(document.querySelectorAll('[role=alert]'), (notice) => notice.textContent)
  expect(notices).toEqual([lang.security.errorCodes['error.too.much.sent']])
})
