/*
 * Opens two schools, one filled with many classes and deliveries and one with just the demo data,
 * and times the class page in each by turns. `openSchool` starts and seeds a server, lets `fill`
 * add its records if it is given, signs a page in and returns the function that draws the
 * overview. `fill` goes through the server's own functions for classes, students, deliveries and
 * attempts, so it relies on the demo data being there first.
 */
import { join } from 'node:path'
import { chromium } from 'playwright-core'
import { ROSTER_TYPES } from '#foundation/constants/FEATURES.ts'
import { generateHouseId as newId } from '#foundation/users/houseIds.ts'
import { grade } from '#question-types/rules/grade.ts'
import { sampleAnswer } from '#question-types/rules/sampleAnswer.ts'
import { yearFrom } from '#tenant-server/contract/classes.ts'
import { insertAttempt, listQuestions, listStudents } from '#tenant-server/src/resources/assessmentEngine/records.ts'
import { startDelivery } from '#tenant-server/src/resources/assessmentEngine/startDelivery.ts'
import { addClass } from '#tenant-server/src/resources/classes/saveClass.ts'
import { addListedStudents } from '#tenant-server/src/resources/classes/students.ts'
import { actorFor } from '#tenant-server/src/resources/drive/testDrive.ts'
import { seedDemoSchool } from '#tenant-server/src/seed/demoSchool.ts'
import { start } from '#tenant-server/src/server.ts'
import type { Store } from '#tenant-server/src/store/Store.ts'
import { findBrowser } from '../scripts/find-browser.mjs'
import { buildFolder } from '../scripts/folders.mjs'
import { inTurns, median, report } from './support/compare.ts'
import { PASSWORD } from './support/startServer.ts'

/** The class page's overview of a teacher with 20 classes of 35 students and 200 deliveries, beside the demo school's. */

const [CLASSES, STUDENTS, DELIVERIES] = [20, 35, 200]

const browser = await chromium.launch({ executablePath: findBrowser() })
const [large, demo] = [await openSchool(fill), await openSchool()]
try {
  const times = await inTurns(9, { ours: large.drawOverview, bare: demo.drawOverview })
  report('Opening the overview', { ours: median(times.ours), bare: median(times.bare) }, 2)
} finally {
  await browser.close()
  await Promise.all([large.close(), demo.close()])
}

async function openSchool(prepare?: (db: Store) => void) {
  const school = await start({ webFolder: join(buildFolder, 'plugins/orvanta'), passwordCost: 4 })
  await seedDemoSchool({ ...school, password: PASSWORD, passwordCost: 4 })
  school.db.together(() => prepare?.(school.db))
  const page = await browser.newPage({ viewport: { width: 1280, height: 800 } })
  await page.request.post(`${school.url}/fundara/login/submit`, { data: { userId: 'teacher', password: PASSWORD } })
  /** From the page's first request until the bars stand. */
  const drawOverview = async () => {
    // The address differs from the last one at most after the `#`, so going there directly
    // wouldn't load the page anew. The blank page in between forces a full load.
    await page.goto('about:blank')
    // Returns as soon as the navigation is committed, so that the wait for the bars starts early.
    await page.goto(`${school.url}/orvanta/#!/class`, { waitUntil: 'commit' })
    // Asks again until a bar exists, then gives the page's own clock, which starts with the
    // navigation. The way of the answer back to this process therefore isn't counted.
    const drawn = await page.waitForFunction(() => document.querySelector('.ov-results-bar') && performance.now())
    return Number(await drawn.jsonValue())
  }
  return { drawOverview, close: school.close }
}

/** Every student has answered every question. */
function fill(db: Store): void {
  // One fixed time serves all records, however long the filling takes.
  const teacher = { ...actorFor(db, 'teacher'), now: Date.now() }
  // Borrows the assessment of a delivery from the demo data; with no delivery in the database this
  // line would fail.
  const { assessmentId } = db.one<{ assessmentId: string }>('SELECT assessment_id AS assessmentId FROM delivery')!
  const names = Array.from({ length: STUDENTS }, (_, index) => ({ firstName: `Student ${index}`, lastName: '' }))
  for (let number = 0; number < CLASSES; number++) {
    const fields = { title: `Class ${number}`, rosterType: { id: ROSTER_TYPES.TEACHER }, ...yearFrom(teacher.now) }
    const classId = addClass(db, newId(), teacher.user.id, fields)
    // The class title becomes the last name, so that `Student 0` of one class differs from
    // `Student 0` of the next.
    const studentIds = addListedStudents(
      { ...teacher, newId },
      classId,
      names.map((name) => ({ ...name, lastName: fields.title })),
    )
    // 200 deliveries over 20 classes make 10 for each class. With 35 students that is 7,000
    // students' deliveries in all, and each question of the assessment adds 7,000 attempts.
    for (let count = 0; count < DELIVERIES / CLASSES; count++) {
      const { token } = startDelivery(teacher, { kind: 'SELF_PACED', assessmentId, classId, studentIds })
      const students = listStudents(db, token)
      for (const question of listQuestions(db, token)) {
        // Answer and grade are worked out once for each question and shared by all students; just
        // the id and the student's token differ between attempts.
        const answer = sampleAnswer(question)
        const attempt = { questionId: question.id, responseTime: 1000, answer, grade: grade(question, answer) }
        for (const student of students)
          insertAttempt(db, teacher.now, { ...attempt, id: newId(), studentToken: student.token })
      }
    }
  }
}
