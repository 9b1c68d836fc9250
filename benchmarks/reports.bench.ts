/*
 * Compares one HTTP report from two schools that run in this process, one filled with many classes
 * and one with a single class. Both sides ask for the class that was filled last and get equally
 * large answers, so the ratio shows what the other classes cost. `openSchool` starts, seeds, fills
 * and signs in before it hands back `readScores`, so none of that is timed. Both servers are
 * closed even when a reading throws.
 */
import { ROSTER_TYPES } from '#foundation/constants/FEATURES.ts'
import { sampleAnswer } from '#question-types/rules/sampleAnswer.ts'
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import { yearFrom } from '#tenant-server/contract/classes.ts'
import { addClass } from '#tenant-server/src/resources/classes/saveClass.ts'
import { addStudentAccount, addToClass } from '#tenant-server/src/resources/classes/students.ts'
import { actorFor } from '#tenant-server/src/resources/drive/testDrive.ts'
import { addHomework, addQuiz, runHomework, runQuiz } from '#tenant-server/src/resources/reports/pastWork.ts'
import { seedDemoSchool } from '#tenant-server/src/seed/demoSchool.ts'
import { start } from '#tenant-server/src/server.ts'
import type { Store } from '#tenant-server/src/store/Store.ts'
import { report, timeInTurns } from './support/compare.ts'
import { cookiesOf } from './support/cookiesOf.ts'
import { PASSWORD } from './support/startServer.ts'

/** The scores of a class with 30 students and 40 columns in a school of 50 such classes, beside that class alone. */

const [CLASSES, STUDENTS, COLUMNS] = [50, 30, 40]

const [large, alone] = [await openSchool(CLASSES), await openSchool(1)]
try {
  // Of 15 sorted times the eighth counts, and a ratio above 2 sets a failing exit code.
  report('A class’s scores', await timeInTurns(15, large.readScores, alone.readScores), 2)
} finally {
  await Promise.all([large.close(), alone.close()])
}

async function openSchool(classes: number) {
  const school = await start({ passwordCost: 4 })
  await seedDemoSchool({ ...school, password: PASSWORD, passwordCost: 4 })
  // `fill` returns the ids in the order of creation, so this is Class 49 in the large school and
  // Class 0 in the other.
  const classId = school.db.together(() => fill(school.db, classes)).at(-1)
  const entered = await fetch(`${school.url}/fundara/login/submit`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ userId: 'admin', password: PASSWORD }),
  })
  const cookies = cookiesOf(entered)
  const readScores = async () => {
    const range = 'startDate=2000-01-0100:00:00&endDate=2100-01-0100:00:00'
    const address = `${school.url}/fundara/report/performance/class/${classId}?${range}`
    const { data } = await (await fetch(address, { headers: { Cookie: cookies } })).json()
    // An answer with fewer columns would be quicker to make and spoil the comparison, so the last
    // student has to have all 40.
    if (data.students[STUDENTS - 1].graded.length !== COLUMNS) throw new Error('The report lacks scores.')
  }
  return { readScores, close: school.close }
}

/** Half of the columns are quizzes, half are homework, each of a day of its own. */
function fill(db: Store, classes: number): string[] {
  const teacher = { ...actorFor(db, 'teacher'), now: Date.now() }
  const assessmentId = addQuiz(teacher, 'Quiz', [SAMPLES.choice, SAMPLES.trueFalse, SAMPLES.short])
  const assignmentId = addHomework(teacher, 'Homework', 'Page 12')
  return Array.from({ length: classes }, (_, number) => {
    const fields = { title: `Class ${number}`, rosterType: { id: ROSTER_TYPES.STUDENT }, ...yearFrom(teacher.now) }
    const classId = addClass(db, teacher.newId(), teacher.user.id, fields)
    for (let index = 0; index < STUDENTS; index++)
      addToClass(db, classId, addStudentAccount(teacher, { firstName: `S${index}`, lastName: `C${number}` }))
    for (let count = 0; count < COLUMNS / 2; count++) {
      // The 20 turns add two columns each, which makes 40. Turn 3 is dated three days back, and
      // the last one 19 days.
      const then = { ...teacher, now: teacher.now - count * 86_400_000 }
      runQuiz(then, { assessmentId, classId }, (_student, question) => sampleAnswer(question))
      // The callback gives 0 to 19, which stays below the maximum of 20.
      runHomework(then, { assignmentId, classId, maximum: 20 }, () => count)
    }
    return classId
  })
}
