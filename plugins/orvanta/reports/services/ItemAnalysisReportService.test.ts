// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { openTestPage } from '#foundation/rest/testPage.ts'
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import { classIdOf } from '#tenant-server/src/resources/classes/testClasses.ts'
import { actorFor } from '#tenant-server/src/resources/drive/testDrive.ts'
import { addQuiz, runQuiz } from '#tenant-server/src/resources/reports/pastWork.ts'
import { ItemAnalysisReportService } from './ItemAnalysisReportService.ts'

test("a class's assessments are all offered, even of a year with one every other day", async () => {
  const { server, signIn } = await openTestPage('#!/reports')
  await signIn()
  // One moment is taken for the actor and, below, for the range around it.
  const teacher = { ...actorFor(server.db, 'teacher'), now: Date.now() }
  const classId = classIdOf(server.db, 'MATH5')
  const assessmentId = addQuiz(teacher, 'Quiz', [SAMPLES.choice])
  // The service asks for pages of 100, so 101 runs are the fewest that need a second page. A
  // service that read only the first would offer 100.
  for (let count = 0; count < 101; count++) runQuiz(teacher, { assessmentId, classId }, () => undefined)

  const day = 86_400_000
  const range = { start: teacher.now - day, end: teacher.now + day }
  const offered = await ItemAnalysisReportService.getAssessments(range, { id: classId })
  // Counts distinct tokens, so that an assessment which came twice can't stand in for one that is
  // lacking.
  expect(new Set(offered.map(({ assessmentToken }) => assessmentToken)).size).toBe(101)
})
