/*
 * Fills the demo school with past work, so that the reports have something to show.
 * `addDemoHistory` first walks through the days, oldest first, and adds sessions with lessons and
 * polls; then it makes the weekly quizzes and homework and runs them in both maths classes. Each
 * step acts through an `Actor` whose clock is set back, and the chances are drawn from one seeded
 * source. The school's accounts and its first classes must exist beforehand.
 */
import { ROSTER_TYPES } from '#foundation/constants/FEATURES.ts'
import { SUBJECTS } from '#foundation/constants/SUBJECTS.ts'
import { generateHouseId as newId } from '#foundation/users/houseIds.ts'
import { seededRandom } from '#foundation/utils/shuffleArray.ts'
import { openCard } from '#lesson/model/storedForm.ts'
import { POLL_KINDS } from '#presenter/polls/service/pollKinds.ts'
import { optionsOf } from '#question-types/rules/options.ts'
import { yearFrom } from '../../../contract/classes.ts'
import { findUser } from '../../auth/users.ts'
import type { DemoSchool } from '../../seed/demoSchool.ts'
import { MINUTE } from '../assessmentEngine/clock.ts'
import { choice } from '../assessments/demo.ts'
import { findStudents } from '../classes/records.ts'
import { addClass } from '../classes/saveClass.ts'
import { addStudentAccount, addToClass } from '../classes/students.ts'
import { addEntry } from '../drive/core/addEntry.ts'
import type { Actor } from '../drive/core/Entry.ts'
import { selectEntries } from '../drive/core/rows.ts'
import { insertPoll, insertResponse } from '../polls/records.ts'
import { EDUCATION_LEVELS } from '../referenceData/referenceCodes.ts'
import { addHomework, addPastSession, addQuiz, runHomework, runQuiz } from './pastWork.ts'

const DAY = 24 * 60 * MINUTE
/**
 * It must match the number of quizzes below: with five weeks, a sixth quiz would be run at -7 days
 * ago, which is in the future.
 */
const WEEKS = 5
const PARALLEL_CLASS = ['Farah Idris', 'Gustav Berg', 'Hana Kowalski', 'Ivo Marin', 'Jun Park', 'Lucia Ferrari']
/** How often the students of a class are right, in the order of its list. */
const SKILLS = [0.7, 0.45, 0.95, 0.62, 0.9, 0.8]

/** A week's title, and its questions as text and options. */
const QUIZZES: Record<string, string[]> = {
  'Place value': [
    'What is the 7 worth in 4,702?|7|70|*700',
    'Which is the greatest?|9,089|*9,809|9,098',
    'Round 2,451 to hundreds.|2,400|2,450|*2,500',
    'How many tens make 1,000?|10|*100|1,000',
    'What is ten times 305?|*3,050|3,500|3,005',
  ],
  'Times tables': [
    '7 × 8|54|*56|64',
    '9 × 6|*54|56|63',
    '12 × 12|124|132|*144',
    '6 × 7|36|*42|48',
    '25 × 4|*100|75|125',
  ],
  Dividing: [
    '72 ÷ 8|8|*9|7',
    '91 ÷ 7|*13|12|14',
    '120 ÷ 5|20|25|*24',
    'What is left of 50 ÷ 6?|*2|4|0',
    '1,000 ÷ 8|*125|120|150',
  ],
  Measures: [
    'How many centimetres are 2.5 m?|25|*250|2,500',
    'How many grams are half a kilogram?|50|*500|5,000',
    'How many minutes are 1.5 hours?|65|150|*90',
    'How far is it around a square with sides of 6 cm?|*24 cm|36 cm|12 cm',
    'How many millilitres are a quarter of a litre?|25|*250|400',
  ],
  'Equal fractions': [
    'Which equals 1/2?|2/3|*4/8|3/5',
    'Which equals 3/4?|*6/8|4/5|3/8',
    'Simplify 4/12.|1/4|*1/3|2/3',
    'Which is the smallest?|1/3|1/2|*1/5',
    'What is 1/4 + 1/4?|2/8|*1/2|1/8',
  ],
}

/** Five weeks of sessions, polls, quizzes and homework that end today, and a second class of Maths 5B's course. */
export function addDemoHistory(school: DemoSchool): void {
  const { db, now, teacherId, teacher2Id } = school
  // The seed makes the same numbers come in the same order on every run. One more draw anywhere
  // shifts all that follow.
  const random = seededRandom('history')
  // Somebody at work on an earlier day. Each slot lies 50 minutes further back, so slot 0 of today
  // began 50 minutes ago and slot 4 began 250 minutes ago. Today's sessions thus lie in the past
  // and don't start at the same moment.
  const as = (id: string, daysAgo: number, slot = 0): Actor => {
    return { db, newId, user: findUser(db, id)!, now: now - daysAgo * DAY - (slot + 1) * 50 * MINUTE }
  }
  const classOf = (code: string) => db.value<string>('SELECT id FROM class WHERE code = ?', code)!
  const maths = [classOf('MATH5'), addParallelClass(school)]
  // `chance` is how likely a class meets on a given day, and its place in the list is its slot.
  // The last entry is a session without a class, which gets neither a lesson nor a poll.
  const timetable = [
    ...maths.map((classId) => ({ classId, by: teacherId, chance: 0.85 })),
    { classId: classOf('SCNC5'), by: teacher2Id, chance: 0.6 },
    { classId: classOf('READ5'), by: teacherId, chance: 0.2 },
    { classId: null, by: teacher2Id, chance: 0.2 },
  ]
  for (let daysAgo = 7 * WEEKS - 1; daysAgo >= 0; daysAgo--) {
    // `getDay()` gives 0 for Sunday and 6 for Saturday, and both leave no remainder by 6. Today is
    // exempt, so a school made on a weekend can still have sessions of that day.
    const isWeekend = daysAgo > 0 && new Date(now - daysAgo * DAY).getDay() % 6 === 0
    for (const [slot, { classId, by, chance }] of timetable.entries()) {
      if (isWeekend || random() > chance) continue
      const teacher = as(by, daysAgo, slot)
      const trackerId = addPastSession(teacher, classId)
      if (classId && maths.includes(classId) && random() < 0.7) presentLesson(teacher, trackerId)
      if (classId && random() < 0.3) askHowItWent(teacher, trackerId, classId, random)
    }
  }

  // The author works 35 days back, before the earliest session at 34 and the earliest quiz at 28,
  // so nothing is run before it was made.
  const author = as(teacherId, 7 * WEEKS)
  const folderId = addEntry(author, { objectType: 'CATEGORY', name: 'Weekly practice' }).id
  for (const [week, [title, lines]] of Object.entries(QUIZZES).entries()) {
    // Week 0 lies 28 days back and week 4 is today.
    const daysAgo = 7 * (WEEKS - 1 - week)
    // '7 × 8|54|*56|64' becomes the text '7 × 8' and the options '54', '*56' and '64'. The star is
    // left on for `choice`.
    const questions = lines.map((line) => line.split('|')).map(([text = '', ...options]) => choice(text, options))
    const assessmentId = addQuiz(author, title, questions, folderId)
    const assignmentId = addHomework(author, `Practice ${week + 1}`, `Do the page "${title}" in your book.`, folderId)
    for (const [slot, classId] of maths.entries()) {
      // The second class starts one place further in `SKILLS`: its first student gets 0.45 where
      // that of the first class gets 0.7, so the two don't come out alike. The 6 is the length of
      // `SKILLS` and must change with it.
      const skills = new Map(findStudents(db, classId).map(({ id }, place) => [id, SKILLS[(place + slot) % 6]!]))
      runQuiz(as(teacherId, daysAgo, slot), { assessmentId, classId }, (studentId, question) => {
        // The student's skill decides whether the answer is right; then one of the options that
        // fit is drawn. Every question therefore needs a right and a wrong option, or `fitting`
        // could be empty and the lookup would fail.
        const isRight = random() < skills.get(studentId)!
        const fitting = optionsOf(question).filter(({ correct = false }) => correct === isRight)
        return { optionAnswers: [{ activityOptionId: fitting[Math.floor(random() * fitting.length)]!.id }] }
      })
      // Homework is set five days before the quiz of its week. A skill of 0.7 gives 14 points,
      // shifted by -2.4 to nearly 3.6, so 12 to 18 after rounding. The cap matters for the best:
      // 0.95 could reach 23 of 20.
      const trackerId = runHomework(as(teacherId, daysAgo + 5, slot), { assignmentId, classId, maximum: 20 }, (id) =>
        Math.min(20, Math.round(20 * skills.get(id)! + 6 * (random() - 0.4))),
      )
      db.run('UPDATE assignment_tracker SET closed_at = due_date, show_scores = 1 WHERE id = ?', trackerId)
    }
  }
}

/**
 * Makes the second maths class with new student accounts and returns its id. Names are split at
 * the blank, so each must be exactly two words; a third would be lost.
 */
function addParallelClass({ db, now, teacherId }: DemoSchool): string {
  const educationLevel = EDUCATION_LEVELS.find(({ name }) => name === '5')
  const kind = { subject: { id: SUBJECTS.MATHEMATICS.ID }, educationLevel, rosterType: { id: ROSTER_TYPES.STUDENT } }
  const classId = addClass(db, newId(), teacherId, { title: 'Maths 5C', ...kind, ...yearFrom(now) }, 'MTH5C')
  for (const [firstName = '', lastName = ''] of PARALLEL_CLASS.map((name) => name.split(' ')))
    addToClass(db, classId, addStudentAccount({ db, newId }, { firstName, lastName }))
  return classId
}

function presentLesson({ db, now }: Actor, trackerId: string): void {
  // The lesson is found by its name. If the school has none called 'Fractions', the session simply
  // stays without one.
  const [lesson] = selectEntries(db, "entry.object_type = 'LESSON' AND entry.name = 'Fractions'")
  const sql = 'INSERT INTO delivered_lesson (tracker_id, lesson_id, name, delivered_at) VALUES (?, ?, ?, ?)'
  if (lesson) db.run(sql, trackerId, lesson.objectId, lesson.name, now + MINUTE)
}

/**
 * Adds a poll that is already over, with an answer from each student of the class. It takes the
 * shared `random`, so its draws are part of the one sequence.
 */
function askHowItWent({ db, now, user }: Actor, trackerId: string, classId: string, random: () => number): void {
  const id = newId()
  const options = ['A', 'B', 'C'].map((optionText) => ({ id: newId(), optionText }))
  const content = '<p><span style="font-size: 64px;">How was today?<br>A: easy, B: just right, C: hard</span></p>'
  const text = { type: 'text', ordinal: 1, styles: { left: 80, top: 240, width: 1120, height: 240 }, blob: { content } }
  const styles = { width: 1280, height: 720, backgroundColor: '#ffffff' }
  const asked = { activityType: { id: POLL_KINDS.multiple.typeId }, activityOptions: options, instructions: '' }
  // The poll runs from minute 40 to 42 of the session. As the latest session began 50 minutes ago,
  // even that poll has ended. Nobody is listed as `unresponded`, because the loop below answers
  // for the whole class.
  const over = {
    status: 'STOPPED' as const,
    startTime: now + 40 * MINUTE,
    stopTime: now + 42 * MINUTE,
    unresponded: [],
  }
  const place = { trackerId, teacherId: user.id, classId, lessonId: null, cardId: null }
  insertPoll(
    db,
    { id, ...place, ...asked, ...over },
    openCard({ type: 'TEACHER', visible: true, styles, components: [text] }),
  )
  for (const [turn, { id: member, firstName, lastName }] of findStudents(db, classId).entries()) {
    const chosen = options[Math.floor(random() * options.length)]!.id
    const answer = JSON.stringify({ optionAnswers: [{ id: chosen, activityOptionId: chosen }] })
    // Response times rise by 5000 from student to student, so no two are the same.
    const said = { name: `${firstName} ${lastName}`, responseTime: 5000 * (turn + 1), answer }
    insertResponse(db, { id: newId(), pollId: id, member, studentId: member, ...said })
  }
}
