// @vitest-environment jsdom
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test, vi } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { clearNotices } from '#foundation/notices/showNotice.ts'
import { giveUpKept } from '#foundation/rest/laterSaves.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { root } from '#strings/root.ts'
import { ASSIGNMENT_REFUSALS, type StudentAssignment } from '#tenant-server/contract/assignments.ts'
import { AssignmentService } from '../services/AssignmentService.ts'
import { ScorePanel } from './ScorePanel.tsx'

// The highest score is 12 throughout, and the number in each row is the rubric's own maximum. Rows
// end with the expected field text and override tick. With 12 against 12 the ratings can give the
// score, so a `rubricScore` of 9 shows '9'. With 10 against 12 they can't, so the tick is forced
// and the field holds just what was typed, here nothing.
test.each([
  ['not yet scored', 12, { totalScore: null, rubricScore: null }, ['', false]],
  ['rated', 12, { totalScore: 9, rubricScore: 9 }, ['9', false]],
  ['scored before the rubric came', 12, { totalScore: 7, rubricScore: null }, ['7', true]],
  ['turned in again since it was rated', 12, { totalScore: null, earlierScore: 9, rubricScore: 9 }, ['9', false]],
  [
    'turned in again since another score was typed',
    12,
    { totalScore: null, earlierScore: 5, rubricScore: null, scoreOverride: true },
    ['', false],
  ],
  [
    'turned in again, with a rubric of another maximum',
    10,
    { totalScore: null, earlierScore: 5, rubricScore: 9, scoreOverride: true },
    ['', true],
  ],
  ['rated with a rubric of another maximum', 10, { totalScore: null, rubricScore: 9 }, ['', true]],
])('the score field of a response that is %s', (_, maxPoints, marks, shown) => {
  const panel = new ScorePanel({})
  const response = { status: 'COMPLETED', assignmentTracker: { score: 12 }, rubric: { maxPoints }, ...marks }
  // Calling `load` directly skips the request that `afterRender` would start. The cast lets the
  // response carry just a few fields.
  panel.load(response as StudentAssignment)
  expect([panel._totalScore, panel._scoreOverride]).toEqual(shown)
})

test('work that was turned in again gets what the rubric gives now, unless its teacher keeps the earlier score', () => {
  // The one rating is worth 12, the same as the highest score, so the rubric's points can stand as
  // the score.
  const row = { id: 'a', teacherText: 'a', ratingList: [{ id: 'best', value: 12 }] }
  const panel = new ScorePanel({ responseId: 'improved' })
  const response = {
    ...{ status: 'COMPLETED', assignmentTracker: { score: 12 }, rubric: { maxPoints: 12, criteriaList: [row] } },
    ...{ totalScore: null, earlierScore: 5, scoreOverride: true, overrideReason: 'Too short' },
  }
  panel.load(response as unknown as StudentAssignment)
  // A function, as the three values have to be read anew after each step.
  const shown = () => [panel._totalScore, panel._scoreOverride, panel._overrideReason]
  panel.rate(row, 'best')
  expect(shown()).toEqual(['12', false, ''])
  // The rating stays while the earlier score is kept: 5 is typed over the 12 that the rubric
  // gives, and the old reason comes back. Withdrawing it restores the stored empty score fields,
  // where the rating yields 12 again.
  panel.keepScore(true)
  expect(shown()).toEqual(['5', true, 'Too short'])
  panel.keepScore(false)
  expect(shown()).toEqual(['12', false, ''])
})

test('the school learns that a score is kept, as a group’s members then keep theirs', async () => {
  // `groupAssignment` without a `groupAssignmentDTO` marks the group's own response rather than a
  // member's, which is why its id is sent as `groupAssignmentId`.
  const response = { status: 'COMPLETED', groupAssignment: true, assignmentTracker: { score: 12 }, totalScore: null }
  const store = vi.spyOn(AssignmentService, 'updateScoreAndNotes').mockResolvedValue(response as StudentAssignment)
  const panel = new ScorePanel({ responseId: 'table' })
  panel.load({ ...response, earlierScore: 8 } as StudentAssignment)
  // There is no rubric here, so the field is open and 8 goes into it without an override.
  panel.keepScore(true)
  await panel.saveItemDetail()
  expect(store).toHaveBeenLastCalledWith(
    expect.objectContaining({ groupAssignmentId: 'table', totalScore: 8, keepsScore: true }),
  )
})

test('work that isn’t scored says where that can be changed, as long as it can', () => {
  // The pattern matches real wording, so the root texts have to be in `lang` before the panel
  // renders.
  Object.assign(lang, root)
  const show = (status: string, score?: number) => {
    const panel = new ScorePanel({})
    panel.load({
      status: 'COMPLETED',
      assignmentTracker: { status, score },
      resources: [],
    } as unknown as StudentAssignment)
    return renderToStaticMarkup(panel._tplContent())
  }
  const advice = /choose it in the calendar and tick “Scored”/
  // The advice needs a highest score of 0 and an assignment that isn't closed. A missing score
  // counts as 0. Either 12 or the closed status removes the advice, though the work is turned in
  // each time.
  expect(show('OPEN')).toMatch(advice)
  expect(show('OPEN', 12)).not.toMatch(advice)
  expect(show('CLOSED')).not.toMatch(advice)
})

test.each([
  ['made it scored', 'COMPLETED', {}, { score: 12 }],
  ['closed its assignment', 'OPENED', { score: 12, status: 'OPEN' }, { score: 12, status: 'CLOSED' }],
])('work gets its field as soon as another window has %s', async (_, status, before, after) => {
  // `lastUpdatedOn` is 1 before and after, so the change has to be noticed by the assignment's own
  // score or status.
  const withTracker = (assignmentTracker: object) =>
    ({ status, lastUpdatedOn: 1, assignmentTracker }) as unknown as StudentAssignment
  vi.spyOn(AssignmentService, 'getStudentResponse').mockResolvedValue(withTracker(after))
  const panel = new ScorePanel({ responseId: 'without a field' })
  panel.load(withTracker(before))
  // In the first row the highest score is still 0. In the second it is 12 already, but the work
  // isn't turned in and takes marks once its assignment has closed.
  expect(panel._showScoringOptions).toBe(false)
  await panel.catchUp()
  expect(panel._showScoringOptions).toBe(true)
})

test('namesakes are told apart where they are scored, as a phone shows nothing beside that', () => {
  Object.assign(lang, root)
  // The title is given to the panel and the name comes with the response. They differ here, so the
  // heading shows which of the two is used.
  const panel = new ScorePanel({ title: 'Ben Castillo (ben2)' })
  panel.load({
    name: 'Ben Castillo',
    status: 'OPENED',
    assignmentTracker: {},
    resources: [],
  } as unknown as StudentAssignment)
  expect(renderToStaticMarkup(panel._tplContent())).toContain('Ben Castillo (ben2)</h2>')
})

test('what was entered and not saved is there again after the page was thrown away', () => {
  // Each call plays a reload: a new panel under the same id, with a response that was saved at the
  // given time.
  const open = (lastUpdatedOn: number) => {
    const panel = new ScorePanel({ responseId: 'r' })
    const response = { status: 'COMPLETED', assignmentTracker: { score: 12 }, notes: '', lastUpdatedOn }
    panel.load(response as unknown as StudentAssignment)
    return panel
  }
  open(1).change({ _typedScore: '7', _feedback: '<p>Say why.</p>' })
  // The draft is laid over the newer response together with its own time, so the base stays 1
  // although the response says 2.
  const again = open(2)
  expect([again._typedScore, again._feedback, again.isDirty()]).toEqual(['7', '<p>Say why.</p>', true])
  // Another score has come since.
  expect(again.assignmentResponse?.lastUpdatedOn).toBe(1)
  // Resetting makes the fields equal to what is stored, which deletes the draft, so the next panel
  // starts from its response.
  again.resetForm()
  expect(open(2).isDirty()).toBe(false)
})

test('whoever takes a colleague’s score finds that after the reload, and no longer their own', async () => {
  const response = { status: 'COMPLETED', assignmentTracker: { score: 12 }, totalScore: 9 }
  vi.spyOn(AssignmentService, 'getStudentResponse').mockResolvedValue(response as StudentAssignment)
  const open = async () => {
    const panel = new ScorePanel({ responseId: 'contested' })
    // Called by hand, since the draft is held and the response fetched there. The fetch isn't
    // returned, so the test polls until the response has arrived.
    panel.afterRender()
    await vi.waitFor(() => expect(panel.assignmentResponse).toBeDefined())
    return panel
  }
  const panel = await open()
  panel.change({ _typedScore: '3' })
  // From here on the entered 3 is no longer kept, so the second panel shows the stored 9.
  giveUpKept()
  expect((await open())._typedScore).toBe('9')
})

test('after a reload no rating stands for a row that the rubric has lost meanwhile', () => {
  const rows = ['a', 'b'].map((id) => ({ id, teacherText: id, ratingList: [{ id: `${id}1`, value: 1 }] }))
  // The rows are passed in, so that the second panel can open with fewer of them under the same
  // draft key.
  const open = (criteriaList: typeof rows) => {
    const panel = new ScorePanel({ responseId: 'rated' })
    const response = { status: 'COMPLETED', assignmentTracker: { score: 2 }, rubric: { criteriaList } }
    panel.load(response as unknown as StudentAssignment)
    return panel
  }
  const panel = open(rows)
  for (const row of rows) panel.rate(row, row.ratingList[0]!.id)
  // The draft holds grades for a and b. Row a is gone from the rubric, so its grade is dropped
  // while that of b stays.
  expect(open(rows.slice(1)).rubricGrading.criteriaGradeDTOs).toMatchObject([{ rubricCriteria: { id: 'b' } }])
})

test('whoever only scores leaves the feedback that a colleague has written meanwhile, and reads it', async () => {
  const stored = { status: 'COMPLETED', assignmentTracker: { score: 12 }, notes: '<p>Well done</p>' }
  const store = vi.spyOn(AssignmentService, 'updateScoreAndNotes')
  // The default keeps the stored text when no notes are sent. The edit inside happens while the
  // save is still under way.
  store.mockImplementation(async ({ totalScore, notes = stored.notes }) => {
    panel.change({ _overrideReason: 'Typed meanwhile' })
    return { ...stored, totalScore, notes } as unknown as StudentAssignment
  })
  const panel = new ScorePanel({ responseId: 'shared' })
  panel.load({ ...stored, notes: '' } as unknown as StudentAssignment)
  panel.change({ _typedScore: '7' })
  await panel.saveItemDetail()
  // The untouched feedback takes the colleague's text, the 7 that was sent becomes the stored
  // score, and the reason typed meanwhile is the one difference left.
  expect([panel._typedScore, panel._feedback, panel.isDirty()]).toEqual(['7', stored.notes, true])
  panel.change({ _overrideReason: '' })
  expect(panel.isDirty()).toBe(false)
})

test('work that a colleague has given back meanwhile says so, and still takes feedback; its ratings wait', async () => {
  Object.assign(lang, root)
  const turnedIn = { status: 'COMPLETED', assignmentTracker: { score: 12 }, notes: '' }
  const returned = { ...turnedIn, status: 'OPENED' } as StudentAssignment
  vi.spyOn(AssignmentService, 'getStudentResponse').mockResolvedValue(returned)
  const store = vi.spyOn(AssignmentService, 'updateScoreAndNotes')
  // Refused once. The key makes the panel read the work again, and that answer is no longer turned
  // in.
  store.mockRejectedValueOnce({ errorMsgKeys: [ASSIGNMENT_REFUSALS.notTurnedIn] })
  const panel = new ScorePanel({ responseId: 'returned' })
  panel.load(turnedIn as StudentAssignment)
  panel.change({ _typedScore: '7', _feedback: '<p>Say why.</p>' })
  await expect(panel.saveItemDetail()).rejects.toBeDefined()
  // The 7 has stopped counting as a change, but the unsaved feedback still does.
  expect([panel.isOver, panel.isDirty()]).toEqual([false, true])

  store.mockImplementation(async ({ notes }) => ({ ...returned, notes }) as StudentAssignment)
  await panel.saveItemDetail()
  expect(store).toHaveBeenLastCalledWith(expect.not.objectContaining({ totalScore: 7 }))
  // The 7 stays in the field without counting as unsaved.
  expect([panel._feedback, panel._typedScore, panel.isDirty()]).toEqual(['<p>Say why.</p>', '7', false])
  clearNotices()
})

test('a score that is saved while an earlier one is still being read stays on show', async () => {
  const withScore = (totalScore: number, lastUpdatedOn: number) =>
    ({ status: 'COMPLETED', assignmentTracker: { score: 12 }, totalScore, lastUpdatedOn }) as StudentAssignment
  const panel = new ScorePanel({ responseId: 'quick' })
  panel.load(withScore(5, 1))
  // Holds the first answer back until `answer` is called, so that the save can finish in between.
  const { promise: late, resolve: answer } = withResolvers<StudentAssignment>()
  // The first read is answered late with 7 at time 2, the repeated one with 9 at time 3. The panel
  // drops the late one, as the save replaced its response while it waited.
  vi.spyOn(AssignmentService, 'getStudentResponse').mockReturnValueOnce(late).mockResolvedValue(withScore(9, 3))
  vi.spyOn(AssignmentService, 'updateScoreAndNotes').mockResolvedValue(withScore(9, 3))
  const caughtUp = panel.catchUp()
  panel.change({ _typedScore: '9' })
  await panel.saveItemDetail()
  // A colleague had scored before.
  answer(withScore(7, 2))
  await caughtUp
  expect(panel._typedScore).toBe('9')
})
