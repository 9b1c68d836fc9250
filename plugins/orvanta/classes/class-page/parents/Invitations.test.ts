// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root } from '#strings/root.ts'
import { CLASS_REFUSALS } from '#tenant-server/contract/classes.ts'
import { Invitations } from './Invitations.ts'
import { ParentInviteService } from './ParentInviteService.ts'

Object.assign(lang, root)
/**
 * A `parentCount` of 0 makes a student one who still needs an invitation.
 */
const student = (id: string, parentCount: number) => ({ id, firstName: id, lastName: '', parentCount })

test('only students without a parent get a field, and without any the whole class is meant', () => {
  const [mixed, complete] = [new Invitations('class'), new Invitations('class')]
  mixed.takeRoster([student('ana', 1), student('wei', 0)])
  complete.takeRoster([student('ana', 1)])
  expect(mixed).toMatchObject({ hasTabs: true, students: [{ id: 'wei' }] })
  expect(complete).toMatchObject({ hasTabs: false, mode: 'empty-invite-mode' })
})

test('a comma at the end holds all back, and Send follows the field that was changed last', async () => {
  // No answer is mocked, as the request must not be made.
  const send = vi.spyOn(ParentInviteService, 'sendInviteByStudent')
  const invitations = new Invitations('class')
  invitations.takeRoster([student('ana', 0), student('wei', 0)])
  // The line break and the blank before the @ do no harm: only the other field's address is
  // reported below.
  invitations.type('ana', 'a@b.example,\n c @b.example')
  // The comma leaves an empty last entry, which is reported as '' and also holds back Ana's valid
  // addresses.
  invitations.type('wei', 'w@b.example,')
  expect([await invitations.send(), invitations.invalidEmailList, send.mock.calls]).toEqual([false, [''], []])
  // Ana's addresses are still there, but the field changed last is now empty.
  invitations.type('wei', '')
  expect(invitations.canSend).toBe(false)
})

test('addresses are taken as mail programs part them', async () => {
  const invitations = new Invitations('class')
  invitations.takeRoster([student('ana', 0), student('wei', 0)])
  // Semicolon, line break and blank all part addresses. Unlike a comma, the line break at the end
  // leaves no empty entry.
  invitations.type('ana', 'a@b.example; c@b.example\nnowhere\nd@b.example e@b.example\n')
  expect([await invitations.send(), invitations.invalidEmailList]).toEqual([false, ['nowhere']])
  const send = vi.spyOn(ParentInviteService, 'sendInviteByStudent').mockResolvedValue({ errors: [] })
  // The comma within the quoted name must not part it, and only what stands in angle brackets is
  // sent.
  invitations.type('ana', 'Anna Weber <a@b.example>, "Li, Bo" <c@b.example>\nEva <d@b.example> Jo <e@b.example>')
  await invitations.send()
  const emails = ['a@b.example', 'c@b.example', 'd@b.example', 'e@b.example']
  // Wei's field is empty, so he isn't in the request at all.
  expect(send.mock.lastCall?.[0].parentStudentInviteDTOList).toEqual([{ studentId: 'ana', emails }])
})

test('whoever has got an invitation is not sent another one with the rest', async () => {
  // Of three addresses the answer names one as unreached, so the other two count as invited.
  const errors = [{ errorMsgKeys: [CLASS_REFUSALS.parentUnreached], data: { emails: ['c@b.example'] } }]
  const send = vi.spyOn(ParentInviteService, 'sendInviteByStudent').mockResolvedValue({ errors })
  const invitations = new Invitations('class', student('ana', 0))
  invitations.type('ana', 'a@b.example, c@b.example, d@b.example')
  expect([await invitations.send(), invitations.unreachedEmailList]).toEqual([false, ['c@b.example']])
  // Nothing is typed in between: the first answer alone has cut the field down to the unreached
  // address.
  await invitations.send()
  expect(send.mock.lastCall?.[0].parentStudentInviteDTOList).toEqual([{ studentId: 'ana', emails: ['c@b.example'] }])
})
