/*
 * Creates a live delivery dated a day back, plays a fixed pattern of right and wrong attempts for
 * each student, and last marks the delivery as ended. Answers come from sampleAnswer and their
 * grades from grade, so the stored results agree with the question rules. If the assessment or the
 * class is not found, nothing is added.
 */
import { fromDeliveryForm } from '#assessment/model/deliveryForm.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { grade } from '#question-types/rules/grade.ts'
import { sampleAnswer } from '#question-types/rules/sampleAnswer.ts'
import { findUser } from '../../auth/users.ts'
import type { DemoSchool } from '../../seed/demoSchool.ts'
import { selectEntries } from '../drive/core/rows.ts'
import { MINUTE } from './clock.ts'
import { findStudent, insertAttempt, listQuestions, saveStudent } from './records.ts'
import { startDelivery } from './startDelivery.ts'

const DAY = 24 * 60 * MINUTE

/** What each student does with the questions in turn: "+" is a right attempt, "-" a wrong one, nothing a skip. */
const HABITS = [
  ['+', '+', '+', '-+', '+'],
  ['+', '---', '-+', '+'],
  ['-+', '+', '+', '', '+', '+', '--+'],
  ['---', '+', '', '-+', '---', '+'],
]

/** Yesterday's run of the teacher's assessment. One student was away, and the essays wait for their points. */
export function addDemoDelivery({ db, now, teacherId, studentIds }: DemoSchool): void {
  const startedAt = now - DAY
  const teacher = { db, now: startedAt, user: findUser(db, teacherId)!, newId: generateHouseId }
  const [entry] = selectEntries(db, "entry.object_type = 'ASSESSMENT' AND entry.name = 'Nature and numbers'")
  const classId = db.value<string>("SELECT id FROM class WHERE code = 'MATH5'")
  if (!entry || !classId) return
  const form = { scored: true, showAnswerFeedback: true, skipQuestions: true, resubmitQuestions: true }
  const wish = { assessmentId: entry.objectId, classId, settings: fromDeliveryForm(form) }
  const { token } = startDelivery(teacher, { ...wish, kind: 'LIVE' })
  const questions = listQuestions(db, token)

  for (const [turn, habit] of HABITS.entries()) {
    const student = findStudent(db, token, studentIds[turn] ?? '')
    if (!student) continue
    const skipped: string[] = []
    for (const [index, question] of questions.entries()) {
      // A sample answer graded ANSWERED has no right or wrong, so such a question gets one attempt
      // whatever the habit says.
      const isJudged = grade(question, sampleAnswer(question)).status !== 'ANSWERED'
      // A habit starts over when the questions outnumber its entries: with five entries, question
      // index 8 uses entry 3, "-+", a wrong attempt and then a right one.
      const tries = isJudged ? habit[index % habit.length]! : '+'
      if (!tries) skipped.push(question.id)
      for (const sign of tries) {
        const answer = sampleAnswer(question, sign === '+')
        // Spreads the times over 12 to 51 seconds without chance: index 2 and turn 1 give 12 + 25
        // = 37 seconds, stored as 37000.
        const responseTime = (12 + ((index * 7 + turn * 11) % 40)) * 1000
        const attempt = { id: generateHouseId(), studentToken: student.token, questionId: question.id, responseTime }
        insertAttempt(db, startedAt + index * MINUTE, { ...attempt, answer, grade: grade(question, answer) })
      }
    }
    const marks = { seen: questions.map(({ id }) => id), skipped, flagged: [] }
    saveStudent(db, { ...student, status: 'ENDED', startedAt, marks })
  }
  // The class lists leave out a live delivery without a session token, so a generated one is set
  // here though no session ran.
  const sql = "UPDATE delivery SET status = 'ENDED', ended_at = ?, session_token = ? WHERE token = ?"
  db.run(sql, startedAt + 25 * MINUTE, generateHouseId(), token)
}
