// @vitest-environment jsdom

import { act } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import '#builder/testing/render.ts'
import { chooseFiles } from '#drive/uploads/chooseFiles.ts'
import { upload } from '#drive/uploads/upload.ts'
import { lang } from '#foundation/locale/lang.ts'
import type { User } from '#foundation/records/UserSchema.ts'
import { FailedRequest } from '#foundation/rest/request.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { ASSIGNMENT_REFUSALS, type StudentAssignment } from '#tenant-server/contract/assignments.ts'
import { MESSAGE_KEYS } from '#tenant-server/contract/paths.ts'
import { AssignmentService } from '../services/AssignmentService.ts'
import { StudentAssignmentService } from '../services/StudentAssignmentService.ts'
import ResponsePage from './ResponsePage.ts'
import { addFiles } from './responseFiles.ts'

// Without a factory the mocked functions give undefined until a test sets their result. Vitest
// moves these calls above the imports.
vi.mock('#drive/uploads/chooseFiles.ts')
vi.mock('#drive/uploads/upload.ts')
vi.mock('#ui-kit/header/NetworkCheckIndicator.tsx', () => ({ NetworkCheckIndicator: () => null }))
// jsdom may lack CSS.escape. String gives the ids back as they are.
Object.assign(globalThis, { CSS: { escape: String } })
// An EventTarget brings the methods for adding and removing listeners, and no media query ever
// matches.
globalThis.matchMedia = () => Object.assign(new EventTarget(), { matches: false }) as MediaQueryList

const assignmentTracker = { title: 'Plants', resources: [], status: 'IN_PROGRESS' }

/** The page of a response whose text the school refuses. */
async function open(status: string, refusal: string, id = generateHouseId(), more = {}): Promise<ResponsePage> {
  // This user has no userId, so findLeftText counts a kept text without a writer as theirs.
  UserStore.user = { permissions: [] } as unknown as User
  const folder = { studentAssignmentFolderDTO: { categoryObjectId: id } }
  const response = { ...folder, id, status, textResponse: 'Roots', resources: [], assignmentTracker, ...more }
  // Opening and reading give the same response, so the stored text stays 'Roots' unless a test
  // passes or mocks something else.
  vi.spyOn(StudentAssignmentService, 'openResponse').mockResolvedValue(response as unknown as StudentAssignment)
  vi.spyOn(StudentAssignmentService, 'readResponse').mockResolvedValue(response as unknown as StudentAssignment)
  // Each save is refused with this key, which decides what the page does with the text.
  const failure = new FailedRequest(409, JSON.stringify({ errorMsgKeys: [refusal] }))
  vi.spyOn(StudentAssignmentService, 'saveResponse').mockRejectedValue(failure)
  const page = new ResponsePage({ params: [id] })
  // Runs also when the test fails, so that no page goes on working during the next one.
  onTestFinished(() => act(async () => page.destroy()))
  await act(async () => void page.render())
  return page
}

test('what was written here before the work was turned in elsewhere is shown once more', async () => {
  // The base is what the school still has, but the text differs from it, so the draft starts out
  // unsaved.
  const kept = { text: '<p>Roots and leaves</p>', base: 'Roots' }
  localStorage.setItem('assignment-response.r', JSON.stringify(kept))
  // The id has to be the one in the storage key above, not a generated one.
  const page = await open('COMPLETED', ASSIGNMENT_REFUSALS.notOpen, 'r')
  await vi.waitFor(() => expect(document.querySelector('.ov-left-text')?.textContent).toBe('Roots and leaves'))
  // Both halves matter: with the text still in storage it would be shown again on the next visit,
  // and the draft must be back at what the school has.
  expect([localStorage.length, page.module.draft?.text]).toEqual([0, 'Roots'])
})

test.each([
  ['its writer', 'amara', ['Seeds']],
  ['no other user of the device', 'ben', []],
])('what was written in homework that has been deleted since is shown to %s', async (_, userId, shown) => {
  // Texts shown by an earlier test may still be in the body and would be counted here.
  document.body.replaceChildren()
  UserStore.user = { permissions: [], userId } as unknown as User
  // The writer is 'amara' in both rows. For 'ben' findLeftText gives undefined, so nothing is
  // shown.
  localStorage.setItem('assignment-response.gone', JSON.stringify({ text: '<p>Seeds</p>', base: '', writer: 'amara' }))
  const failure = new FailedRequest(403, JSON.stringify({ errorMsgKeys: [MESSAGE_KEYS.accessDenied] }))
  vi.spyOn(StudentAssignmentService, 'openResponse').mockRejectedValue(failure)
  const page = new ResponsePage({ params: ['gone'] })
  onTestFinished(() => act(async () => page.destroy()))
  await act(async () => void page.render())
  // The page shows the text before it passes the refusal on, so once it is refused an empty list
  // for 'ben' is final and not merely early.
  await vi.waitFor(() => expect(page.state).toBe('refused'))
  const texts = Array.from(document.querySelectorAll('.ov-left-text'), (text) => text.textContent)
  expect(texts).toEqual(shown)
})

test('who turns in a text that the school refuses reads why, and nothing else', async () => {
  const page = await open('OPENED', 'error.too.much.sent')
  await vi.waitFor(() => expect(page.module.draft).toBeDefined())
  // Without a change the draft would count as saved, and there would be no request to refuse.
  await act(async () => page.module.draft!.write('Roots and leaves'))
  await act(() => page.module.submit())
  const notices = Array.from(document.querySelectorAll('[role=alert]'), (notice) => notice.textContent)
  // Comparing the whole list also rules out a second notice beside the reason.
  expect(notices).toEqual([lang.security.errorCodes['error.too.much.sent']])
})

test.each([
  ['nothing', {}, true],
  ['a text', { textResponse: '<p>Roots</p>' }, false],
  ['only a photo', { resources: [{ id: 'p', name: 'Page 24.jpg', objectType: 'IMAGE' }] }, false],
  ['only a lesson that was copied', { resources: [{ id: 'l', name: 'Plants', objectType: 'LESSON' }] }, false],
  [
    'only the answers of a test',
    { assignmentTracker: { ...assignmentTracker, assessmentTrackersInfo: [{ name: 'Quiz', status: 'STARTED' }] } },
    false,
  ],
  ['what a group has written in its lesson', { groupAssignment: true }, false],
])('who turns in %s is told so, if it is nothing', async (_, work, isTold) => {
  document.body.replaceChildren()
  localStorage.clear()
  // The row's fields come last and win over the empty text. In the second row the response
  // therefore has '<p>Roots</p>'.
  const page = await open('OPENED', '', undefined, { textResponse: '', ...work })
  // Not awaited here, because it goes on only once the question has been answered.
  const turnedIn = page.module.submit()
  const question = await vi.waitFor(() => {
    const shown = document.querySelector('[role=alertdialog]')
    expect(shown).not.toBeNull()
    return shown!
  })
  expect(question.textContent?.includes(lang.assignment.responder.noResponse)).toBe(isTold)
  const cancel = Array.from(question.querySelectorAll('button')).find(
    ({ textContent }) => textContent === lang.elementModal.cancelLabel,
  )
  // Cancelling lets submit come to its end, so nothing is left pending for the next row.
  await act(async () => cancel!.click())
  await act(() => turnedIn)
})

test('what is written while the homework is deleted is shown at once, and what follows as the page is left', async () => {
  document.body.replaceChildren()
  localStorage.clear()
  const page = await open('OPENED', MESSAGE_KEYS.accessDenied)
  const shown = () => Array.from(document.querySelectorAll('.ov-left-text'), (text) => text.textContent)
  const write = async (text: string) => {
    await act(async () => page.module.draft!.write(text))
    // Saves at once instead of waiting for the pause, so the refusal has come before the next text
    // is written.
    await act(() => page.module.save())
  }
  await write('Stems')
  await write('Stems and buds')
  // The second text is refused as well, but while the page is open it isn't shown beside the
  // first.
  expect(shown()).toEqual(['Stems'])
  // Leaving is the last chance to hand over 'Stems and buds', which the school hasn't taken.
  await act(async () => page.destroy())
  await vi.waitFor(() => expect(shown()).toEqual(['Stems', 'Stems and buds']))
})

test('what the school no longer takes as the work ends under its writer is shown once', async () => {
  document.body.replaceChildren()
  localStorage.clear()
  const page = await open('OPENED', ASSIGNMENT_REFUSALS.closed)
  const read = vi.mocked(StudentAssignmentService.readResponse)
  // Built from the mocked response, so that only the status differs: the text the school has is
  // still 'Roots'.
  const ended = { ...(await read('r')), status: 'COMPLETED' } as StudentAssignment
  read.mockResolvedValue(ended)
  await act(async () => page.module.draft!.write('Thorns'))
  await act(() => page.module.save())
  await vi.waitFor(() => expect(document.querySelector('.ov-left-text')).not.toBeNull())
  // Gives work that is still pending a turn, so that a second showing of 'Thorns' would be found
  // below.
  await act(async () => {})
  const shown = Array.from(document.querySelectorAll('.ov-left-text'), (text) => text.textContent)
  expect([shown, page.module.draft!.text, localStorage.length]).toEqual([['Thorns'], 'Roots', 0])
})

test('who comes back while a text is still on its way goes on with it, and nothing is sent twice', async () => {
  localStorage.clear()
  const left = await open('OPENED', ASSIGNMENT_REFUSALS.closed, 'left')
  const answer = withResolvers<null>()
  // Takes away the refusal that open has set. The first request then waits for its answer, and
  // later ones succeed at once.
  const save = vi.mocked(StudentAssignmentService.saveResponse).mockReset()
  save.mockReturnValueOnce(answer.promise).mockResolvedValue(null)
  await act(async () => left.module.draft!.write('Buds'))
  void left.module.save()
  // Written while 'Buds' is on its way, so it waits in the draft for that answer.
  await act(async () => left.module.draft!.write('Buds open'))
  await act(async () => left.destroy())

  const back = new ResponsePage({ params: ['left'] })
  onTestFinished(() => act(async () => back.destroy()))
  await act(async () => void back.render())
  // The mocked school still says 'Roots', so this text can only come from what was written here.
  await vi.waitFor(() => expect(back.module.draft?.text).toBe('Buds open'))
  await act(async () => back.module.draft!.write('Buds open in spring'))
  // Only now is 'Buds' answered. The draft has moved on to 'Buds open in spring', so that goes out
  // next, with 'Buds' as its base.
  answer.resolve(null)
  await act(() => back.module.save())
  // A second draft would have sent 'Buds' again, which would make a third call. 'Buds open' never
  // goes out by itself, as it was overtaken during the request.
  expect(save.mock.calls.map(([{ response, loaded }]) => [response, loaded])).toEqual([
    ['Buds', 'Roots'],
    ['Buds open in spring', 'Buds'],
  ])
  expect(localStorage.length).toBe(0)

  await act(async () => back.destroy())
  // Another tab has written after everything here had arrived. The page must take up what the
  // browser keeps now, not the finished draft from before.
  localStorage.setItem('assignment-response.left', JSON.stringify({ text: 'From another tab', base: 'Roots' }))
  const again = await open('OPENED', ASSIGNMENT_REFUSALS.closed, 'left')
  expect(again.module.draft?.text).toBe('From another tab')
})

test('who comes back as a text arrives doesn’t see the one before in its place', async () => {
  localStorage.clear()
  const left = await open('OPENED', ASSIGNMENT_REFUSALS.closed, 'late')
  const read = vi.mocked(StudentAssignmentService.openResponse)
  // Read before the mock changes, so it still has 'Roots' as its text.
  const before = await read('late')
  const answer = withResolvers<StudentAssignment>()
  // The first read hangs until the test answers it, and later ones already give 'Buds'.
  read.mockReturnValueOnce(answer.promise).mockResolvedValue({ ...before, textResponse: 'Buds' })
  vi.mocked(StudentAssignmentService.saveResponse).mockReset().mockResolvedValue(null)
  await act(async () => left.module.draft!.write('Buds'))

  const back = new ResponsePage({ params: ['late'] })
  onTestFinished(() => act(async () => back.destroy()))
  // The new page starts to read while the old one is still there, so its read is older than the
  // save of 'Buds'.
  await act(async () => void back.render())
  await act(async () => left.destroy())
  // The late answer still says 'Roots'. When savedTextOf has changed since the read began,
  // _fetchEntity reads again and gets 'Buds'.
  await act(async () => answer.resolve(before))
  await vi.waitFor(() => expect(back.module.draft?.text).toBe('Buds'))
})

test('nothing is turned in while a photo is on its way, nor as it fails', async () => {
  localStorage.clear()
  const page = await open('OPENED', ASSIGNMENT_REFUSALS.closed)
  await vi.waitFor(() => expect(page.module.draft).toBeDefined())
  // Only watches the call, without a result of its own, since it must not be reached.
  const turnIn = vi.spyOn(AssignmentService, 'turnInStudentAssignment')
  const sent = withResolvers<void>()
  // The upload stays open until the test resolves it.
  vi.mocked(upload).mockReturnValue(sent.promise)
  vi.mocked(chooseFiles).mockResolvedValue([new File([], 'Page 24.jpg')])
  // Comes back once the file is chosen and doesn't wait for the upload, which is still open here.
  await addFiles(page.module.folderId)
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  // Not awaited, as the photo is still on its way.
  void page.module.submit()
  await act(() => vi.advanceTimersByTimeAsync(5000))
  expect(document.body.textContent).toContain('Page 24.jpg')
  // A second try during the same upload must not get through either when the upload ends.
  const again = page.module.submit()
  await act(() => vi.advanceTimersByTimeAsync(100))
  // The upload ends, but readResponse still gives no resources, so the photo is missing from the
  // response.
  sent.resolve()
  await act(() => again)
  // Not even the question before turning in may appear.
  expect(document.body.textContent).not.toContain(lang.assignment.responder.submitTitle)
  expect(turnIn).not.toHaveBeenCalled()
})
