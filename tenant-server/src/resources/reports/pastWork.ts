/*
 * Writes work that is already over into the store, for reports to read: class sessions, quizzes
 * with their answers, and homework with its marks. A quiz or a homework is added first and then
 * run in a class through the ordinary functions for delivering and assigning, after which its rows
 * are changed directly so that it looks finished. Times are counted from the actor's `now`, so a
 * caller sets that to the moment when the work began.
 */
import { fromDeliveryForm } from '#assessment/model/deliveryForm.ts'
import type { Question } from '#assessment/model/Question.ts'
import type { Answer } from '#question-types/rules/Answer.ts'
import { grade } from '#question-types/rules/grade.ts'
import { MINUTE } from '../assessmentEngine/clock.ts'
import { insertAttempt, listQuestions, listStudents, saveStudent } from '../assessmentEngine/records.ts'
import { startDelivery } from '../assessmentEngine/startDelivery.ts'
import { read } from '../assessments/demo.ts'
import { createAssessment } from '../assessments/saveAssessment.ts'
import { storeContent } from '../assessments/storeContent.ts'
import { assignToClass } from '../assignments/assignToClass.ts'
import { writeAssignment } from '../assignments/records.ts'
import { findStudents } from '../classes/records.ts'
import { addEntry } from '../drive/core/addEntry.ts'
import type { Actor } from '../drive/core/Entry.ts'

/** For the demo school, tests and benchmarks: a session that began at the teacher's `now` and is over. */
export function addPastSession({ db, now, user, newId }: Actor, classId: string | null): string {
  const id = newId()
  const sql = 'INSERT INTO session_tracker (id, class_id, teacher_id, started_at, ended_at) VALUES (?, ?, ?, ?, ?)'
  db.run(sql, id, classId, user.id, now, now + 45 * MINUTE)
  return id
}

export function addQuiz(teacher: Actor, title: string, questions: Question[], folderId?: string): string {
  // The assessment has to exist first, because storeContent writes into what createAssessment
  // gives back.
  const open = createAssessment(teacher, { title }, { folderId })
  storeContent(teacher, open, { sections: [{ settings: { title }, questions: read(questions) }] })
  return open.assessmentId
}

/** A scored live run that has ended. Whoever answers nothing was away. Gives its token. */
export function runQuiz(
  teacher: Actor,
  { assessmentId, classId }: { assessmentId: string; classId: string },
  answerOf: (studentId: string, question: Question, place: number) => Answer | undefined,
): string {
  const { db, now, newId } = teacher
  const settings = fromDeliveryForm({ scored: true })
  const { token } = startDelivery(teacher, { kind: 'LIVE', assessmentId, classId, settings })
  const questions = listQuestions(db, token)
  for (const student of listStudents(db, token)) {
    for (const [place, question] of questions.entries()) {
      const answer = answerOf(student.studentId, question, place)
      if (!answer) continue
      const attempt = { id: newId(), studentToken: student.token, questionId: question.id, responseTime: 20_000 }
      insertAttempt(db, now, { ...attempt, answer, grade: grade(question, answer) })
      // Saved with each answer, so a single one is enough to make the student count as finished.
      saveStudent(db, { ...student, status: 'ENDED', startedAt: now })
    }
  }
  // Ending the delivery itself makes it over for every student, also for one whose own status is
  // changed later.
  const sql = "UPDATE delivery SET status = 'ENDED', ended_at = ?, session_token = ? WHERE token = ?"
  db.run(sql, now + 10 * MINUTE, newId(), token)
  return token
}

export function addHomework(teacher: Actor, name: string, instructions: string, folderId?: string): string {
  const entry = addEntry(teacher, { objectType: 'ASSIGNMENT', objectId: teacher.newId(), name, folderId })
  writeAssignment(teacher.db, { id: entry.objectId, rubricId: null, instructions: `<p>${instructions}</p>` })
  // This is the id of the drive entry. The assignment's own record stands under the entry's
  // objectId, which is a different id.
  return entry.id
}

/** Assigned to the whole class. A student with null has turned it in and waits; one with nothing hasn't begun. */
export function runHomework(
  teacher: Actor,
  { assignmentId, classId, maximum }: { assignmentId: string; classId: string; maximum: number },
  scoreOf: (studentId: string) => number | null | undefined,
): string {
  const { db, now } = teacher
  const studentList = findStudents(db, classId)
  const dates = { startDate: now, dueDate: now + 3 * 24 * 60 * MINUTE }
  const wish = { assignmentId, sectionId: classId, scored: true, score: maximum, studentList }
  const tracker = assignToClass(teacher, { ...dates, ...wish })
  for (const { id } of studentList) {
    const score = scoreOf(id)
    // Only undefined is skipped. Null goes on and is stored as a missing score, and 0 goes on as a
    // real one; a test for falsy values would lose both.
    if (score === undefined) continue
    // This relies on assignToClass having made a response for the student, as an UPDATE that
    // matches no row changes nothing. The work is handed in one minute before it is due, 4319
    // minutes after `now`.
    db.run(
      `UPDATE assignment_response SET status = 'COMPLETED', submitted_at = ?, typed_score = ?, text = ?
       WHERE tracker_id = ? AND account_id = ?`,
      ...[dates.dueDate - MINUTE, score, '<p>It is in my exercise book.</p>', tracker.id, id],
    )
  }
  return tracker.id
}
