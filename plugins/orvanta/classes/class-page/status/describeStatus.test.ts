/*
 * Checks the counts, labels and widths that describeAssessment and describeAssignment return,
 * without rendering a row. The labels come from the root strings, and the assignment tests pass
 * their own time in, so that what is overdue doesn't depend on the clock.
 */
import { expect, test } from 'vitest'
import { lang } from '#foundation/locale/lang.ts'
import { root } from '#strings/root.ts'
import { describeAssessment, describeAssignment } from './describeStatus.ts'

// The describe functions read lang when they are called, so that filling it once before the tests
// run is enough.
Object.assign(lang, root)

const ASSESSMENT = {
  ...{
    assessmentToken: 't',
    assessmentName: 'Quiz',
    sectionId: 'c',
    deliveredDate: 1,
    standAlone: true,
    isRunning: false,
  },
  ...{ numStudentsStartedAssessment: 0, numStudentsDeliveredAssessment: 0, numTotalQuestions: 3 },
  ...{ numCorrect: 2, numToBeManuallyScored: 0, numPartlyCorrect: 0, numIncorrect: 1, numSkippedOrNotAnswered: 0 },
}

test('a bar parts the retries from the correct answers, unrounded, and hides what is empty', () => {
  // Of 2 correct answers 1 took a retry, which leaves 2 - 1 = 1 without: three segments of 1 in 3.
  // With no retries given, as in the last line, the 2 stay whole.
  const { resultsBar, takingAndDeliveredLbl } = describeAssessment({ ...ASSESSMENT, numCorrectWithRetries: 1 })
  const [third, hidden] = ['width: 33.33333333333333%; transition: .5s;', 'width: 0; display: none;']
  expect(Object.values(resultsBar).map(({ style }) => style)).toEqual([third, third, hidden, hidden, third, hidden])
  expect(takingAndDeliveredLbl).toBeUndefined()
  expect(describeAssessment(ASSESSMENT).resultsBar.correctWithoutRetries.count).toBe(2)
})

const NOW = 1_000_000

test.each([
  ['is due in a minute', NOW + 60_000, 4, ['3 In Progress', '4 Not Started'], false],
  ['has no due date', null, 4, ['3 In Progress', '4 Not Started'], false],
  ['was due a minute ago', NOW - 60_000, 4, ['0 In Progress', '7 Not Turned In'], true],
  ['was due a minute ago, and that all have turned in', NOW - 60_000, 0, ['0 In Progress', '0 Not Turned In'], false],
])('an assignment that %s', (_, dueDate, notStartedCount, open, isLate) => {
  // Gives 0 when nobody is left to start, and 3 otherwise. A past date thus adds up to 4 + 3 = 7
  // not turned in, or to 0 + 0 = 0, which isn't overdue.
  const inProgressCount = notStartedCount && 3
  const counts = { submittedScoredCount: 1, submittedNotScoredCount: 2, inProgressCount, notStartedCount }
  const row = { id: 'a', title: 'Essay', sectionId: 'c', isClosed: false, isToScore: true, scorable: true }
  const { cells, overdue } = describeAssignment(
    { ...row, ...counts, groupAssignment: false, groupsCount: 0, studentsCount: 10, dueDate },
    NOW,
  )
  expect(cells.map(({ count, textLbl }) => `${count} ${textLbl}`)).toEqual(['1 Scored', '2 To Score', ...open])
  expect(overdue).toBe(isLate)
})
