// @vitest-environment happy-dom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, test, vi } from 'vitest'
import { learnerViews } from '#classes/learner/learnerViews.ts'
import { lang } from '#foundation/locale/lang.ts'
import { root } from '#strings/root.ts'
import { LearnerQuestionNavigation } from './LearnerQuestionNavigation.tsx'
import { type ListedQuestion, toQuestionRow } from './questionRows.ts'

// Fills the shared table of strings before the tests run. toQuestionRow reads it at each call, so
// filling it after the imports is early enough.
Object.assign(lang, root)
// React expects this flag where act() is used, and warns without it.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })

const FEEDBACK = { showFeedback: true, showAnswerOnIncorrectResponse: true }

// A case holds the listed question, the feedback setting and those fields of the row that matter
// to it. CORRECT with showFeedback alone still reads "Answered", as the words for a verdict hang
// on showAnswerOnIncorrectResponse. NOT_SCORED has no word of its own even with both.
test.each<[Partial<ListedQuestion>, object, object]>([
  [{}, {}, { questionText: 'You haven’t seen this question yet', statusLabel: '', flagged: null }],
  [{ seen: true }, {}, { questionText: 'Why?', status: 'UNANSWERED', statusLabel: 'Unanswered', flagged: false }],
  [
    { seen: true, questionText: 'The <span class="cloze-prompt" data-index="0"></span> sat.' },
    {},
    { questionText: 'The ___ sat.' },
  ],
  [{ seen: true, skipped: true, answered: true }, {}, { statusLabel: 'Skipped' }],
  [{ questionStatus: 'CORRECT' }, { showFeedback: true }, { statusLabel: 'Answered' }],
  [{ questionStatus: 'NOT_SCORED' }, FEEDBACK, { statusLabel: 'Answered' }],
  [
    { questionStatus: 'INCORRECT', numberOfRetriesRemaining: 1 },
    FEEDBACK,
    { statusLabel: 'Incorrect', retries: '1 more try' },
  ],
  [{ questionStatus: 'INCORRECT', numberOfRetriesRemaining: 0 }, FEEDBACK, { retries: '0 more tries' }],
])('the row of %j with %j', (question, feedback, row) => {
  // The case is spread last, so that its own text replaces the default one. As isFlagged answers
  // false here, `flagged` tells a seen question (false) from an unseen one (null).
  const listed = { questionNumber: 1, questionText: '<p>Why?</p>', ...question }
  expect(toQuestionRow(listed, feedback, () => false)).toMatchObject(row)
})

test('the question list filters by status and bookmark, and returns only to a chosen question', async () => {
  const holder = document.createElement('div')
  const onReturn = vi.fn()
  const activities = (['ANSWERED', 'ANSWERED', 'SKIPPED'] as const).map((status, index) => ({
    questionNumber: index + 1,
    status,
  }))
  const list = (
    <LearnerQuestionNavigation
      showFilters
      sourceSystem="Scriboraq"
      scriboraqActivities={activities}
      onReturnToQuestionDidClick={onReturn}
    />
  )
  document.body.append(holder)
  await act(async () => createRoot(holder).render(list))
  // The element is looked up anew for each click, as an earlier click may have redrawn the list.
  const click = (selector: string) => act(async () => holder.querySelector<HTMLElement>(selector)!.click())
  await click('[aria-label="Bookmark 2"]')
  // No question is chosen yet, so this press must not reach onReturn: the last check would find a
  // second call.
  await click('.button-primary')
  await click('input')
  // Question 1 is answered and goes with the filter. Question 2 is answered too but stays for its
  // bookmark, and 3 was skipped. The first row left to choose is therefore 2.
  expect(Array.from(holder.querySelectorAll('td.ov-num'), (cell) => cell.textContent)).toEqual(['2', '3'])
  await click('.ov-question-list__choose')
  await click('.button-primary')
  expect(onReturn.mock.calls).toEqual([[2]])
})

test('a question list that couldn’t be loaded says so, and comes by another try', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
  const engine = { getQuestionSet: vi.fn().mockRejectedValueOnce(new TypeError('Failed to fetch')) }
  // The single rejection queued above is used up first, and later calls get this list.
  engine.getQuestionSet.mockResolvedValue({ questionSet: [{ questionId: 'a', questionNumber: 1, seen: true }] })
  vi.spyOn(learnerViews, 'loadEngine').mockResolvedValue(engine as never)
  const holder = document.body.appendChild(document.createElement('div'))
  await act(async () => createRoot(holder).render(<LearnerQuestionNavigation studentAssessmentToken="token" />))
  const alert = holder.querySelector('[role="alert"]')!
  expect(alert.textContent).toContain(lang.assessmentQuestion.loadFailed)
  await act(async () => alert.querySelector('button')!.click())
  expect(holder.querySelectorAll('.ov-question-list__choose')).toHaveLength(1)
})
