/*
 * Fills a store with quiz, homework and session data at fixed moments in March 2027, so that the
 * figures drawn from it can be worked out by hand. One table of results drives both the quiz and
 * the homework: its first three places follow the order of the questions, and its fourth is the
 * homework's points. Order matters, since essays can be scored only after a run has stored the
 * attempts and given the token by which they are found. The same quiz then runs in a second class,
 * and the ids are returned for the caller to query.
 */
import { ROSTER_TYPES } from '#foundation/constants/FEATURES.ts'
import { SUBJECTS } from '#foundation/constants/SUBJECTS.ts'
import { optionsOf, withOptions } from '#question-types/rules/options.ts'
import { sampleAnswer } from '#question-types/rules/sampleAnswer.ts'
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import { yearFrom } from '../../../contract/classes.ts'
import type { Store } from '../../store/Store.ts'
import { addClass } from '../classes/saveClass.ts'
import { addListedStudents } from '../classes/students.ts'
import { classIdOf, idOf } from '../classes/testClasses.ts'
import { actorFor } from '../drive/testDrive.ts'
import { EDUCATION_LEVELS } from '../referenceData/referenceCodes.ts'
import { addHomework, addPastSession, addQuiz, runHomework, runQuiz } from './pastWork.ts'

export const TIME_ZONE = 'Europe/Berlin'

/** A time in Berlin in March 2027, such as "22 00:30". Summer time begins on the 28th at 2. */
export function march(dayAndTime: string): number {
  // The text comparison works because days and hours have two digits: "28 01:59" sorts before "28
  // 02" and gets +01:00, while "28 23:30" gets +02:00.
  return Date.parse(`2027-03-${dayAndTime.replace(' ', 'T')}${dayAndTime < '28 02' ? '+01:00' : '+02:00'}`)
}

export const TODAY = march('30 10:00')

/** For each student: choice, true/false, the essay's points (null: it waits) and the assignment's. */
const WORK: [boolean?, boolean?, (number | null)?, (number | null)?][] = [
  [true, true, 2, 17],
  [true, false, 1, 13.8],
  [false, true, null, null],
  [false, undefined, undefined, 15],
  [],
]

/** A week of Maths 5B whose figures can be checked by hand, and a second class of its course. */
export function addWeekInMarch(db: Store) {
  // Each call gives an actor whose clock stands at the given time, so work can be dated to
  // different days.
  const teacherAt = (time: string) => ({ ...actorFor(db, 'teacher'), now: march(time) })
  const teacher = teacherAt('23 09:00')
  const classId = classIdOf(db, 'MATH5')
  const workOf = new Map(WORK.map((work, index) => [idOf(db, `student${index + 1}`), work]))
  // Cut to two options, to make a question with one right and one wrong choice.
  const trueFalse = withOptions(SAMPLES.trueFalse, optionsOf(SAMPLES.trueFalse).slice(0, 2))
  const questions = [{ ...SAMPLES.choice, score: 1 }, { ...trueFalse, score: 1 }, SAMPLES.essay]
  const assessmentId = addQuiz(teacher, 'Quiz', questions)
  // Undefined leaves a question unanswered, and only false gives a wrong answer. A null essay is
  // therefore answered but stays without points.
  const token = runQuiz(teacher, { assessmentId, classId }, (studentId, question, place) => {
    const done = workOf.get(studentId)?.[place]
    return done === undefined ? undefined : sampleAnswer(question, done !== false)
  })
  // Null and undefined points are skipped, so the essay of the third student waits for a score.
  for (const [studentId, [, , points]] of workOf) if (points) scoreEssay(db, token, studentId, points)
  const assignmentId = addHomework(teacher, 'Homework', 'Page 12')
  runHomework(teacherAt('24 08:00'), { assignmentId, classId, maximum: 20 }, (id) => workOf.get(id)?.[3])

  const educationLevel = EDUCATION_LEVELS.find(({ name }) => name === '5')
  const kind = { subject: { id: SUBJECTS.MATHEMATICS.ID }, educationLevel, rosterType: { id: ROSTER_TYPES.TEACHER } }
  const otherId = addClass(db, teacher.newId(), teacher.user.id, { title: 'Maths 5C', ...kind, ...yearFrom(TODAY) })
  const [only = ''] = addListedStudents(teacher, otherId, [{ firstName: 'Jun', lastName: 'Park' }])
  const again = { assessmentId, classId: otherId }
  scoreEssay(
    db,
    runQuiz(teacherAt('25 09:00'), again, (_, question) => sampleAnswer(question)),
    only,
    2,
  )

  // The times sit on the edges of weeks, which begin on Monday the 15th, 22nd and 29th. The fourth
  // is half a second before a week ends, and "22 00:30" is still the 21st in UTC.
  const sessions = ['15 00:00', '17 09:00', '19 09:00', '21 23:59:59.500', '22 00:30', '28 23:30', '29 00:30']
  for (const time of sessions) addPastSession(teacherAt(time), classId)
  // A session without a class, which can be credited only through its teacher.
  addPastSession(teacherAt('24 12:00'), null)
  return { classId, otherId, assessmentId, assignmentId, token, teacherAt }
}

/** The essay is the last question. */
function scoreEssay(db: Store, token: string, studentId: string, points: number): void {
  // The highest seq among the student's attempts is that of the essay, so the points land there.
  const sql = `INSERT INTO hand_score SELECT max(seq), ? FROM attempt JOIN student_delivery ON token = student_token
    WHERE delivery_token = ? AND student_id = ?`
  db.run(sql, points, token, studentId)
}
