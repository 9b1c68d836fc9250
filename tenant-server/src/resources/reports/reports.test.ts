/*
 * Checks the reports on performance, on single questions and on usage, mostly through the server's
 * routes as a signed-in teacher, admin or student would ask for them. A test opens a school with a
 * prepared week in March, changes it through pastWork's helpers, through routes or by SQL, and
 * asks for the report again. Small helpers boil the replies down to rows of names and numbers that
 * can be compared at a glance. The last tests call the reading functions directly, on the demo's
 * history and to see that long reports make pauses.
 */
import { setImmediate } from 'node:timers/promises'
import { describe, expect, test, vi } from 'vitest'
import { grade } from '#question-types/rules/grade.ts'
import { sampleAnswer } from '#question-types/rules/sampleAnswer.ts'
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import type { StudentStart } from '../../../contract/assessmentEngine.ts'
import type {
  ClassPerformance,
  CoursePerformance,
  ItemDetails,
  ItemSummary,
  Named,
  SavedReport,
  StudentReport,
  UsageDetails,
  UsageHeader,
  UsageSeries,
} from '../../../contract/reports.ts'
import { seedDemoSchool } from '../../seed/demoSchool.ts'
import { start } from '../../server.ts'
import type { Store } from '../../store/Store.ts'
import { type Ask, startTestServer } from '../../testServer.ts'
import { countResponses } from '../assessmentEngine/classCounts.ts'
import { exportResults } from '../assessmentEngine/exportResults.ts'
import {
  type Delivery,
  enrol,
  findDelivery,
  findQuestion,
  findStudent,
  insertAttempt,
  listQuestions,
  listStudents,
  saveStudent,
} from '../assessmentEngine/records.ts'
import { listDeliveryTokens } from '../assignments/records.ts'
import { gradingOf, rubricOf, startWithAssignment } from '../assignments/testAssignments.ts'
import { classIdOf, DENIED, dataOf, idOf } from '../classes/testClasses.ts'
import { actorFor } from '../drive/testDrive.ts'
import { listSchools } from '../schools/records.ts'
import { selectClasses } from './classes.ts'
import { analyseItem } from './itemAnalysis.ts'
import { addPastSession, addQuiz, runHomework, runQuiz } from './pastWork.ts'
import { reportOnCourse } from './performance.ts'
import { addWeekInMarch, march, TIME_ZONE, TODAY } from './testReports.ts'

/**
 * What each of four students did: a sign for each answer, right or wrong, and a full stop for who has finished. The others were
 * stopped, or away.
 */
interface Run {
  /**
   * Day and time in March, as teacherAt takes it: "25 09:00".
   */
  time: string
  /**
   * In the order student1 to student4. Null leaves a student's record as the run made it, while an
   * empty text still marks the student as having started.
   */
  papers: (string | null)[]
  /**
   * The run is made in class like the others and turned into a self-paced one afterwards.
   */
  isHomework?: boolean
}

/**
 * The part of a Scoring that isn't the store, for calls that go past the routes. With `from` at 0
 * nothing is too old.
 */
const UNTIL_NOW = { now: TODAY, period: { from: 0, until: TODAY } }
/**
 * In UTC, as dateText reads it. 23:00 on the 21st is midnight one hour ahead of UTC, and 21:59:59
 * on the 28th is 23:59:59 two hours ahead, so a change to summer time fits between the two.
 * toPeriod takes in the whole last second, which moves the end to 22:00:00, itself left out.
 */
const RANGE = 'startDate=2027-03-2123:00:00&endDate=2027-03-2821:59:59'
const WEEK = { startDate: march('22 00:00'), endDate: march('28 23:59:59') }
/**
 * The seven days just before WEEK. The keys differ from those of WEEK, so that both can be spread
 * into one object.
 */
const BEFORE = { compareStartDate: march('15 00:00'), compareEndDate: march('21 23:59:59') }

/**
 * The clock stands still at `now`; a test that needs work lying in the future passes an earlier
 * moment. The ids and the token of the prepared week come back together with the server's own
 * helpers.
 */
async function openSchool(now = TODAY) {
  const server = await startTestServer({ now: () => now })
  const week = addWeekInMarch(server.db)
  return { ...server, ...week, teacher: await server.signIn('teacher'), teacherId: idOf(server.db, 'teacher') }
}

/**
 * What is passed as `more` goes straight onto the query, so it has to begin with "&".
 */
const scoresOf = (ask: Ask, classId: string, more = '') =>
  dataOf<ClassPerformance>(ask, `GET /report/performance/class/${classId}?${RANGE}${more}`)

/**
 * One row for each student: first name, marks, average. A missing mark leaves no gap, so [50]
 * alone doesn't tell which column it belongs to.
 */
const gridOf = ({ students }: ClassPerformance) =>
  students.map(({ firstName, graded, averageScore }) => [firstName, graded.map(({ score }) => score), averageScore])

/**
 * Gives the whole reply and not just its data. Without ids the list is sent empty, which asks for
 * all that the user may see of that kind.
 */
const headerOf = (ask: Ask, filterType: string, idList: string[] = []) =>
  ask('POST /report/usage/allHeaders', {
    filterType,
    idList,
    rangeOneStartDate: WEEK.startDate,
    rangeOneEndDate: WEEK.endDate,
    rangeTwoStartDate: BEFORE.compareStartDate,
    rangeTwoEndDate: BEFORE.compareEndDate,
  })

const sessionsOf = async (...asked: Parameters<typeof headerOf>) =>
  ((await headerOf(...asked)).data as UsageHeader).sessions

/**
 * The details are asked for all at once, but Promise.all keeps their order, so details[1] belongs
 * to items[1].
 */
async function analyse(ask: Ask, token: string) {
  const path = `/report/itemAnalysis/assessment/${token}` as const
  const { items } = await dataOf<{ items: ItemSummary[] }>(ask, `GET ${path}/summary`)
  const details = await Promise.all(
    items.map(({ id }) => dataOf<ItemDetails>(ask, `GET ${path}/activity/${id}/details`)),
  )
  return { items, details }
}

/**
 * A star marks a right answer. The row for those who gave none has an empty answer, so it starts
 * with the space: " 25" means that a quarter left the question out.
 */
const rowsOf = ({ answers }: ItemDetails) =>
  answers.map(({ answer, percentage, correct }) => `${correct ? '*' : ''}${answer} ${percentage}`)

describe('performance', () => {
  test('a class has a column for its quiz and its homework, and no entry where there is no score', async () => {
    const { teacher, classId } = await openSchool()
    // An empty performanceType asks for both kinds, just as leaving it out does.
    const report = await scoresOf(teacher, classId, '&performanceType=')
    expect(report.metadata.map(({ name }) => name)).toEqual(['Quiz', 'Homework'])
    // Each average is the plain mean of the marks in its row: Amara has (100 + 85) / 2 = 92.5.
    // Elias has no mark at all, and therefore null and not 0. Chloe's open essay is left out of
    // her points and of her maximum alike, so her 50 is a share of what has been scored.
    expect(gridOf(report)).toEqual([
      ['Ben', [50, 69], 59.5],
      ['Dana', [0, 75], 37.5],
      ['Amara', [100, 85], 92.5],
      ['Elias', [], null],
      ['Chloe', [50], 50],
    ])
    // Her essay waits for its points.
    const isPartial = ({ graded }: StudentReport) => graded.some((mark) => mark.isPartial)
    expect(report.students.filter(isPartial).map(({ firstName }) => firstName)).toEqual(['Chloe'])
    const homework = await scoresOf(teacher, classId, '&performanceType=ASSIGNMENT')
    // With the quiz gone the averages are the homework marks themselves, and Chloe, who had only
    // the quiz, falls back to null.
    expect(homework.students.map(({ averageScore }) => averageScore)).toEqual([69, 75, 85, null, null])
  })

  test('the last attempt counts, and only once its student has finished or the delivery has ended', async () => {
    const { db, teacher, classId, token } = await openSchool()
    // Dana had nothing right in the quiz. A second, right attempt at its first question takes the
    // place of the wrong one and lifts her from 0 to 25.
    const dana = findStudent(db, token, idOf(db, 'student4'))!
    const [question] = listQuestions(db, token)
    const answer = sampleAnswer(question!)
    const attempt = { id: 'again', studentToken: dana.token, questionId: question!.id, responseTime: 1 }
    insertAttempt(db, TODAY, { ...attempt, answer, grade: grade(question!, answer) })
    // Her own status now says that she is still at work, but the delivery has ended, and that is
    // enough for her mark to count.
    db.run("UPDATE student_delivery SET status = 'STARTED' WHERE token = ?", dana.token)
    const danasScores = async () => gridOf(await scoresOf(teacher, classId))[1]?.[1]
    expect(await danasScores()).toEqual([25, 75])
    // With the delivery open again as well, nothing says that she is done. Her quiz mark goes and
    // the homework's 75 is left.
    db.run("UPDATE delivery SET status = 'STARTED', ended_at = NULL WHERE token = ?", token)
    expect(await danasScores()).toEqual([75])
  })

  test('a blank paper is no mark in class, and counts as nothing right in homework that was turned in', async () => {
    const { db, teacher, classId, token } = await openSchool()
    const scoresOfElias = async () => gridOf(await scoresOf(teacher, classId))[3]
    // Finished without a single answer. For a live delivery readAssessment returns before it looks
    // at this status, so no mark comes of it.
    saveStudent(db, { ...findStudent(db, token, idOf(db, 'student5'))!, status: 'ENDED' })
    expect(await scoresOfElias()).toEqual(['Elias', [], null])
    // The same blank paper in a self-paced delivery: the unanswered questions still count in the
    // maximum, so it is 0 points of that maximum and a mark of 0. An average of 0 replaces null
    // too.
    db.run("UPDATE delivery SET kind = 'SELF_PACED' WHERE token = ?", token)
    expect(await scoresOfElias()).toEqual(['Elias', [0], 0])
  })

  test('previews, unscored deliveries and homework that is yet to start are no columns', async () => {
    // The clock stands on the 26th, between the runs of the 25th and the homework that starts on
    // the 27th.
    const { db, teacher, teacherAt, classId, assessmentId, assignmentId } = await openSchool(march('26 10:00'))
    const run = () => runQuiz(teacherAt('25 10:00'), { assessmentId, classId }, () => undefined)
    // Each call of run() makes a new delivery. The first becomes a preview here, and the second
    // loses its `scored` setting below.
    db.run("UPDATE delivery SET kind = 'PREVIEW' WHERE token = ?", run())
    const unscored = run()
    db.run("UPDATE delivery SET settings = json_set(settings, '$.scored', json('false')) WHERE token = ?", unscored)
    // Starts a day after the clock. soFar ends the period just after now, though RANGE goes on to
    // the 28th.
    runHomework(teacherAt('27 08:00'), { assignmentId, classId, maximum: 10 }, () => undefined)
    expect((await scoresOf(teacher, classId)).metadata).toHaveLength(2)
    // The list of deliveries has other rules than the performance report: the unscored run is in
    // it and only the preview is missing. The usage header below agrees, with 2 assessments, and
    // it leaves out the coming homework too.
    const listed = `GET /report/class/${classId}/deliveredAssessmentSummary?${RANGE}&sortField=&sortDirection=` as const
    expect(await dataOf(teacher, listed)).toMatchObject([{ assessmentToken: unscored }, { assessmentName: 'Quiz' }])
    expect((await headerOf(teacher, 'CLASS', [classId])).data).toMatchObject({
      assessments: { count: 2 },
      assignments: { count: 1 },
    })
  })

  test('a course has the scores of its classes’ own reports, and a column for the first and for the second run of a quiz', async () => {
    const { db, teacher, teacherAt, classId, otherId, assessmentId } = await openSchool()
    // Dana, who has a mark in the first quiz already. Her answers on the 26th are therefore what
    // makes shareRuns take that run for a second one.
    const again = idOf(db, 'student4')
    // Its teacher has presented a colleague's lesson.
    db.run("UPDATE delivery SET original_id = assessment_id, assessment_id = 'copy' WHERE class_id = ?", otherId)
    // It was begun by mistake, and stopped before anybody answered.
    runQuiz(teacherAt('22 09:00'), { assessmentId, classId }, () => undefined)
    // Only Dana answers, and all of it wrong, so the new column holds a single mark of 0.
    runQuiz(teacherAt('26 09:00'), { assessmentId, classId }, (studentId, question) =>
      studentId === again ? sampleAnswer(question, false) : undefined,
    )
    const courses = await dataOf<Named[]>(teacher, 'POST /report/findCourses', { searchString: 'math' })
    expect(courses).toMatchObject([{ name: 'Mathematics 5' }])
    const report = await dataOf<CoursePerformance>(teacher, `GET /report/performance/course/${courses[0]!.id}?${RANGE}`)
    // The two classes took the quiz on the 23rd and on the 25th and share one column, with the
    // later day as lastDate. The run that nobody answered has neither a column nor a share in the
    // dates.
    expect(report.metadata).toMatchObject([
      { name: 'Quiz', date: march('23 09:00'), lastDate: march('25 09:00') },
      { name: 'Homework' },
      { name: 'Quiz', date: march('26 09:00') },
    ])
    // In 5B the quiz marks 50, 0, 100 and 50 make 50, the homework marks 69, 75 and 85 make 229 /
    // 3, and the second quiz has Dana's 0 alone. The average of the class is the mean of these
    // three columns and not of its students' averages. 5C did only the quiz, so it has no entry
    // for the other two.
    expect(report.sections).toMatchObject([
      {
        title: 'Maths 5B',
        gradedAverages: [{ score: 50 }, { score: 229 / 3 }, { score: 0 }],
        averageScore: (50 + 229 / 3) / 3,
      },
      { title: 'Maths 5C', gradedAverages: [{ id: report.metadata[0]!.id, score: 100 }], averageScore: 100 },
    ])
    // The default only satisfies the types, for a report without sections.
    const [{ studentReports: students } = { studentReports: [] }] = report.sections
    // Compared as grids, because the ids differ: a class report names a quiz by its delivery, a
    // course report by the work and its run.
    expect(gridOf({ ...report, students })).toEqual(gridOf(await scoresOf(teacher, classId)))
  })

  // Each case gives the runs, then a row of marks for each student with a column for each run, and
  // last the number of columns in the course report. With four questions each "+" is worth 25, and
  // what was left out counts as wrong: "++" makes 50. An empty text in the grid is no mark, as for
  // a live paper without answers. In the first case student1 has marks in both runs, which makes 2
  // columns for the course. The halves of a class have nobody in common and share 1.
  test.each<[string, Run[], (number | string)[][], number]>([
    [
      'a test, and the same for one who was ill, in front of the others',
      [
        { time: '25 09:00', papers: ['++++.', '++', '+---.', null] },
        { time: '25 09:20', papers: ['-', '', '.', '+++-.'] },
      ],
      [
        [100, 0],
        [50, ''],
        [25, ''],
        ['', 75],
      ],
      2,
    ],
    [
      'two halves of a class',
      [
        { time: '25 09:00', papers: ['++++.', '+++-.', null, null] },
        { time: '25 11:00', papers: [null, null, '++--.', '+---.'] },
      ],
      [
        [100, ''],
        [75, ''],
        ['', 50],
        ['', 25],
      ],
      1,
    ],
    [
      'a test before and after a unit, of which many answered little before it was stopped',
      [
        { time: '22 09:00', papers: ['+', '-', '+.', null] },
        { time: '26 09:00', papers: ['++++.', '+++', '++--.', '+---.'] },
      ],
      [
        [25, 100],
        [0, 75],
        [25, 50],
        ['', 25],
      ],
      2,
    ],
    [
      'a test, and the same at home, for practice',
      [
        { time: '25 09:00', papers: ['+', '++++.', '-', null] },
        { time: '25 09:12', papers: ['----.', '-', '++++.', '++++.'], isHomework: true },
      ],
      [
        [25, 0],
        [100, 0],
        [0, 100],
        ['', 100],
      ],
      2,
    ],
    [
      'a test, and a second try that was stopped before its last question',
      [
        { time: '25 09:00', papers: ['+---.', '+---.', '+---', null] },
        { time: '26 09:00', papers: ['+++', '++++.', '+++', null] },
      ],
      [
        [25, 75],
        [25, 100],
        [25, 75],
        ['', ''],
      ],
      2,
    ],
  ])('%s: each run is a column, with a mark for whoever has answered in it', async (_, runs, expected, shared) => {
    const { db, teacher, teacherAt, classId } = await openSchool()
    // Four questions of the same kind, so that they weigh the same and marks go in steps of 25.
    const assessmentId = addQuiz(teacherAt('22 08:00'), 'Unit 3', Array(4).fill(SAMPLES.choice))
    // In the order in which the papers are listed.
    const students = ['student1', 'student2', 'student3', 'student4'].map((login) => idOf(db, login))
    for (const { time, papers, isHomework } of runs) {
      // Anybody who isn't among the four has index -1, finds no paper there and gets null.
      const paperOf = (studentId: string) => papers[students.indexOf(studentId)] ?? null
      // The place of the question picks the sign. A full stop, the end of the paper and a missing
      // paper all give undefined, for which runQuiz stores no attempt.
      const token = runQuiz(teacherAt(time), { assessmentId, classId }, (studentId, question, place) => {
        const sign = paperOf(studentId)?.[place]
        return sign && sign !== '.' ? sampleAnswer(question, sign === '+') : undefined
      })
      // runQuiz makes live deliveries only, so the kind is changed once the answers are in.
      if (isHomework) db.run("UPDATE delivery SET kind = 'SELF_PACED' WHERE token = ?", token)
      // runQuiz has set everybody with an answer to ENDED. Here the full stop decides instead:
      // "++" goes back to STARTED, and "." becomes ENDED without an answer. The delivery itself
      // stays ended, so the papers that were stopped still get their marks.
      for (const student of listStudents(db, token)) {
        const paper = paperOf(student.studentId)
        if (paper !== null) saveStudent(db, { ...student, status: paper.endsWith('.') ? 'ENDED' : 'STARTED' })
      }
    }
    const report = await scoresOf(teacher, classId)
    const isUnit = ({ name }: Named) => name === 'Unit 3'
    // Looked up by the id of the column, since a student's list has no gap where a mark is
    // missing. `??` keeps a mark of 0 apart from no mark.
    const scoreOf = (studentId: string, item: Named) =>
      report.students.find(({ id }) => id === studentId)!.graded.find(({ id }) => id === item.id)?.score ?? ''
    // The prepared week has a quiz and a homework in the same range, so the new columns are picked
    // by their name.
    const columns = report.metadata.filter(isUnit)
    expect(students.map((studentId) => columns.map((item) => scoreOf(studentId, item)))).toEqual(expected)
    const courseId = selectClasses(db, 'id = ?', classId)[0]!.course!.id
    const ofCourse = await dataOf<CoursePerformance>(teacher, `GET /report/performance/course/${courseId}?${RANGE}`)
    // Only their number is checked here. The other class hasn't taken this quiz, so any sharing is
    // between runs of the one class.
    expect(ofCourse.metadata.filter(isUnit)).toHaveLength(shared)
  })

  test('the quiz of homework that was planned ahead stands in the report of the week that it is for', async () => {
    const { server, db, add, deliver } = await startWithAssignment()
    const week = 7 * 24 * 60 * 60_000
    const listed = async (range: string) => {
      const path = `GET /report/performance/class/${classIdOf(db, 'MATH5')}?${range}` as const
      return (await dataOf<ClassPerformance>(await server.signIn('teacher'), path)).metadata.map(({ name }) => name)
    }
    const first = 'startDate=2026-09-0100:00:00&endDate=2026-09-0723:59:59'
    // Read before the quiz is delivered, to show later that the week in which it was planned gains
    // nothing.
    const before = await listed(first)
    await add('Nature and numbers')
    const dates = { startDate: server.now() + 2 * week, dueDate: server.now() + 3 * week }
    const id = await deliver(dates)
    // The same id changes the homework that is there: its start moves from two weeks ahead to one.
    await deliver({ ...dates, id, startDate: server.now() + week })
    // The start has to be reached, as a report shows nothing that is still to come.
    server.wait(week)
    expect(await listed(first)).toEqual(before)
    const second = 'startDate=2026-09-0800:00:00&endDate=2026-09-1423:59:59'
    // Both columns, the quiz and the homework it belongs to, stand in the week of the start,
    // though they were made the week before.
    expect(await listed(second)).toEqual(['Nature and numbers', 'Essay'])
  })

  test('a quiz counts once its homework is turned in, ended or not, and namesakes are told apart', async () => {
    const { server, db, teacher, amara, add, deliver, details, open, turnIn } = await startWithAssignment()
    // Amara gets the name of another student in the class, so that only their logins tell the two
    // apart.
    db.run("UPDATE account SET first_name = 'Ben', last_name = 'Castillo' WHERE login = 'student1'")
    await add('Nature and numbers')
    const trackerId = await deliver()
    await open(amara, trackerId)
    const [assessmentToken = ''] = listDeliveryTokens(db, trackerId)
    const start = await dataOf<StudentStart>(amara, 'POST /assessmentEngine/startStudentAssessment', {
      assessmentToken,
    })
    const { studentAssessmentToken, questionData } = start
    // The question is read from the store by its id, and a right answer is worked out from it.
    const answer = sampleAnswer(findQuestion(db, assessmentToken, questionData.id!)!)
    const sent = { studentAssessmentToken, activityId: questionData.id, ...answer }
    await dataOf(amara, 'POST /assessmentEngine/submitAnswer', sent)
    const read = () => {
      const range = 'startDate=2026-08-3100:00:00&endDate=2026-09-0223:59:59'
      return dataOf<ClassPerformance>(teacher, `GET /report/performance/class/${classIdOf(db, 'MATH5')}?${range}`)
    }
    // Gives the logins of those with a mark for this quiz, whose column in a class report has the
    // delivery's token as its id.
    const readScored = async () => {
      const { students } = await read()
      const scored = students.filter(({ graded }) => graded.some(({ id }) => id === assessmentToken))
      return scored.map(({ namesakeLogin }) => namesakeLogin)
    }
    // Her answer has arrived, but neither she nor the homework is done, so there is no mark yet.
    expect(await readScored()).toEqual([])
    // Handing in the homework is what closes the quiz for her; the homework itself runs on for the
    // others.
    await turnIn(amara, trackerId)
    expect(await readScored()).toEqual(['student1'])
    const putOff = server.now() + 7 * 24 * 60 * 60_000
    const names = (await read()).metadata.map(({ name }) => name)
    // The start moves a week into the future, after she has handed in. listHomeworkDays takes the
    // earlier of the start and the first handing in, so the homework keeps its day and both
    // columns stay.
    await deliver({ id: trackerId, startDate: putOff, dueDate: putOff + 1 })
    expect(await readScored()).toEqual(['student1'])
    expect((await read()).metadata.map(({ name }) => name)).toEqual(names)
    const { responses } = await details(trackerId)
    // The details of the homework write the login behind the name. Other students may be listed
    // too, and the order doesn't matter.
    expect(responses.map(({ name }) => name)).toEqual(
      expect.arrayContaining(['Ben Castillo (student1)', 'Ben Castillo (student2)']),
    )
  })

  test.each([
    ['students', false],
    ['groups', true],
  ])('a rubric that was unlocked takes the marks of %s out until they are scored again', async (_, groupAssignment) => {
    const { teacher, amara, wish, tables, deliver, details, turnIn, attachRubric, score } = await startWithAssignment()
    const rubric = await attachRubric()
    // With groupAssignment the class works at its tables, and otherwise each student alone; the
    // rest of the test is the same for both.
    const trackerId = await deliver({ groupAssignment, studentGroups: tables })
    await turnIn(amara, trackerId)
    // Amara alone has turned something in, so the first completed response is hers or her table's.
    const work = (await details(trackerId)).responses.find(({ status }) => status === 'COMPLETED')!
    await score(work.id, { rubricGradeDTO: gradingOf(rubric, [0, 1, 2]) })
    const readMarks = async () => {
      const range = 'startDate=2026-08-3100:00:00&endDate=2026-09-0223:59:59'
      const { students } = await dataOf<ClassPerformance>(
        teacher,
        `GET /report/performance/class/${wish.sectionId}?${range}`,
      )
      const marks = students.flatMap(({ graded }) => graded.filter(({ id }) => id === trackerId))
      // A set, because a whole table may share the mark: whether one student has it or several,
      // one value is left.
      return new Set(marks.map((mark) => mark.score))
    }
    // The chosen levels make 10 of 15 points, which the report turns into a percentage of about
    // 66.7.
    expect(await readMarks()).toEqual(new Set([(100 * 10) / 15]))
    // Saving a changed rubric with this flag drops the gradings made with the old one. The work
    // then has no score, and readAssignment passes over it instead of counting it as 0.
    await dataOf(teacher, 'POST /rubric/save', { ...rubric, ...rubricOf(3, [5, 4, 2]), deleteGradedRubrics: true })
    expect(await readMarks()).toEqual(new Set())
  })

  test('who has left the class stays in the report of their time there', async () => {
    const { db, teacher, classId } = await openSchool()
    const before = gridOf(await scoresOf(teacher, classId))
    // All three have marks in the range. That is what keeps them listed, since listReported joins
    // the present students with those who have a mark.
    for (const name of ['student1', 'student2', 'student4']) {
      await dataOf(teacher, 'POST /section/removeStudentEnrollment', { sectionId: classId, studentId: idOf(db, name) })
    }
    expect(gridOf(await scoresOf(teacher, classId))).toEqual(before)
  })
})

describe('item analysis', () => {
  test('counts options and missing answers, and judges only questions with a key', async () => {
    const { teacher, token } = await openSchool()
    const { items, details } = await analyse(teacher, token)
    // The essay is the one without a key: nobody can be right or wrong in it by rule.
    expect(items.map(({ hasCorrectAnswer }) => hasCorrectAnswer)).toEqual([true, true, false])
    // Trout was chosen by nobody and is listed all the same, as options come from the question and
    // not only from the answers.
    expect(rowsOf(details[0]!)).toEqual(['Shark 50', '*Whale 50', 'Trout 0', ' 0'])
    expect(rowsOf(details[1]!)).toEqual(['*true 50', 'false 25', ' 25'])
    // 2 of 4 were right, which makes 0.5, and they were the stronger ones, which makes the
    // discrimination 1.
    expect(details[1]).toMatchObject({ difficulty: 0.5, discriminationValue: 1 })
    expect(details[2]).toMatchObject({ difficulty: null, discriminationValue: null })
    // The last row is always that of the missing answers: three students wrote something and one
    // did not.
    expect(details[2]!.answers).toMatchObject([{ rawNumber: 3, correct: false }, { rawNumber: 1 }])
  })

  test('groups typed answers whatever their case, keeps signs of markup, and counts guests', async () => {
    const { db, teacher, teacherAt, classId } = await openSchool()
    const actor = teacherAt('25 11:00')
    const typed = ['x<y', ' rome ', 'X<Y', 'Rome', 'x<y']
    const assessmentId = addQuiz(actor, 'Typed', [SAMPLES.short])
    // Each call takes the next text off the list, which works because the quiz has one question
    // and so asks once for each student.
    const token = runQuiz(actor, { assessmentId, classId }, () => ({ answer: typed.shift() }))
    const [question] = listQuestions(db, token)
    const answer = { answer: 'Paris' }
    // A guest belongs to no class and isn't reached by runQuiz, so the place and the attempt are
    // added by hand.
    const guest = saveStudent(db, { ...enrol(db, token, 'guest', 'Kim'), status: 'ENDED' })
    const attempt = { id: 'guest', studentToken: guest.token, questionId: question!.id }
    insertAttempt(db, TODAY, { ...attempt, responseTime: 1, answer, grade: grade(question!, answer) })
    const { details } = await analyse(teacher, token)
    // Among 6 takers, guest included, three wrote x<y, two rome and one Paris: 50, 33.3 and 16.7
    // percent. Case and outer spaces don't matter, and "<" comes back escaped so that it is shown
    // and not read as markup.
    expect(rowsOf(details[0]!)).toEqual(['x&lt;y 50', '*rome 33.3', 'Paris 16.7', ' 0'])
  })

  test('tells long answers apart by their ends', async () => {
    const { teacher, teacherAt, classId } = await openSchool()
    const actor = teacherAt('25 11:00')
    const assessmentId = addQuiz(actor, 'Essay', [SAMPLES.essay])
    // 5000 characters that are the same in every answer. Only what follows them differs, so a
    // comparison of the beginnings would find one answer given five times.
    const beginning = 'word '.repeat(1000)
    const ends = ['one', 'two', 'one', 'two', 'two']
    const token = runQuiz(actor, { assessmentId, classId }, () => ({ answer: `<p>${beginning}${ends.shift()}</p>` }))
    // Three and two, the more frequent first, without the paragraph tags. The row for missing
    // answers is there even though nobody left the question out.
    expect((await analyse(teacher, token)).details[0]!.answers).toMatchObject([
      { answer: `${beginning}two`, rawNumber: 3 },
      { answer: `${beginning}one`, rawNumber: 2 },
      { answer: '' },
    ])
  })

  test('knows the key of every type of question, and words its answers', async () => {
    const { db, teacher, teacherAt, classId } = await openSchool()
    const actor = teacherAt('25 11:00')
    // One question for each sample, in the order of the object. Keys and values of SAMPLES run in
    // the same order, which lets the place find the name again below.
    const assessmentId = addQuiz(actor, 'All', Object.values(SAMPLES))
    const token = runQuiz(actor, { assessmentId, classId }, (_, question) => sampleAnswer(question))
    const { items, details } = await analyse(teacher, token)
    // A second opinion on which types have a key: those where grading the sample answer gives
    // CORRECT. hasKey has to come to the same result, or the report would judge what can't be
    // graded, or leave out what can.
    const judged = listQuestions(db, token).map(
      (question) => grade(question, sampleAnswer(question)).status === 'CORRECT',
    )
    expect(items.map(({ hasCorrectAnswer }) => hasCorrectAnswer)).toEqual(judged)
    // Everybody gave the sample answer, so its options stand at 100. Where several options are
    // right together each has its own row, while an order or a set of pairs is worded as one
    // answer.
    expect(
      Object.fromEntries(Object.keys(SAMPLES).map((name, place) => [name, rowsOf(details[place]!)])),
    ).toMatchObject({
      several: ['*2 100', '3 0', '*4 100', ' 0'],
      sort: ['*Ant, Cat, Horse, Whale 100', ' 0'],
      match: ['*France: Paris; Norway: Oslo 100', ' 0'],
      draggedBlanks: ['*cat; sat; mat 100', ' 0'],
      creative: [expect.stringContaining('<img'), ' 0'],
    })
  })
})

describe('usage', () => {
  // Asks for the week in daily steps, seen by teacher. What is passed as `more` is spread last and
  // so wins over these settings.
  const chartOf = async (ask: Ask, more: object) => {
    const asked = {
      ...WEEK,
      filterType: 'TEACHER',
      intervalType: 'DAY',
      timeZone: TIME_ZONE,
      firstDayOfWeek: 1,
      ...more,
    }
    return (await dataOf<{ data: UsageSeries[] }>(ask, 'POST /report/usage/body/SESSION', asked)).data
  }
  // Keeps the id and the bare counts of each series, and drops the dates.
  const countsOf = (series: UsageSeries[]) => series.map(({ id, values }) => [id, values.map(({ y }) => y)])

  test('an ad hoc session counts for its teacher and for no class', async () => {
    const { signIn, teacherId, classId, otherId } = await openSchool()
    const admin = await signIn('admin')
    // The change is in percent of the earlier count: from 4 down to 3 is -25, and from 4 down to 2
    // is -50.
    expect(await sessionsOf(admin, 'TEACHER', [teacherId])).toEqual({ count: 3, comparisonCount: 4, delta: -25 })
    expect(await sessionsOf(admin, 'CLASS')).toEqual({ count: 2, comparisonCount: 4, delta: -50 })
    // Without ids to compare there is one series for all. The session on the third day, the 24th,
    // belongs to no class: it is missing from the series of the class below.
    expect(countsOf(await chartOf(admin, {}))).toEqual([['all', [1, 0, 1, 0, 0, 0, 1]]])
    // The series come in the order of the ids asked for, and a class without sessions still has
    // one, full of zeros.
    expect(countsOf(await chartOf(admin, { filterType: 'CLASS', filterIds: [otherId, classId] }))).toEqual([
      [otherId, [0, 0, 0, 0, 0, 0, 0]],
      [classId, [1, 0, 0, 0, 0, 0, 1]],
    ])
  })

  test('a session that the page has opened by itself counts once somebody joins it or a lesson is shown', async () => {
    const { db, signIn, visitor } = await openSchool(march('26 10:00'))
    const colleague = await signIn('teacher2')
    const count = async () => (await sessionsOf(colleague, 'TEACHER', [idOf(db, 'teacher2')])).count
    // Creates and starts a session, but nobody has joined it yet.
    const open = async () => {
      const { sessionCode } = await dataOf<{ sessionCode: string }>(colleague, 'POST /session/create')
      await dataOf(colleague, 'POST /session/start', { sessionCode })
      return sessionCode
    }
    const sessionCode = await open()
    expect(await count()).toBe(0)
    await dataOf(visitor(), 'POST /classroom/session/join', { sessionCode, userName: 'Kim' })
    expect(await count()).toBe(1)
    // A second session is needed, as the first already counts and can't show what presenting a
    // lesson does.
    await open()
    const lesson = db.one<{ id: string }>("SELECT id FROM drive_entry WHERE name = 'Angles around us' ORDER BY rowid")!
    await dataOf(colleague, 'POST /classroom/session/present', { lessonId: lesson.id })
    expect(await count()).toBe(2)
  })

  test('a week has its own start and end, but counts only what lies in the range', async () => {
    const { teacher } = await openSchool()
    // The range begins on the 18th, in the middle of a week that began on the 15th.
    const [series] = await chartOf(teacher, { intervalType: 'WEEK', startDate: march('18 00:00') })
    const weekOf = (first: string, last: string) =>
      `${march(`${first} 00:00`) / 1000},${march(`${last} 23:59:59`) / 1000}`
    // The label spans the whole week, given in seconds, while the count starts on the 18th: 2
    // sessions, where the full week had 4.
    expect(series?.values).toEqual([
      { x: weekOf('15', '21'), y: 2 },
      { x: weekOf('22', '28'), y: 3 },
    ])
    // Seven days by the hour would be 168 steps, more than a chart may have.
    await expect(chartOf(teacher, { intervalType: 'HOUR' })).rejects.toThrow('too.many.intervals')
    await expect(chartOf(teacher, { timeZone: 'Middle/Earth' })).rejects.toThrow('invalid')
  })

  test('a class that was deleted leaves the others of a comparison to be read, and to be saved again', async () => {
    const { db, teacher, classId, otherId } = await openSchool()
    db.run('DELETE FROM class WHERE id = ?', otherId)
    const compared = [otherId, classId]
    // The missing class is passed over without an error, and the 2 sessions of the other remain.
    expect(await sessionsOf(teacher, 'CLASS', compared)).toMatchObject({ count: 2 })
    expect(countsOf(await chartOf(teacher, { filterType: 'CLASS', filterIds: compared }))).toEqual([
      [classId, [1, 0, 0, 0, 0, 0, 1]],
    ])
    const sections = compared.map((id) => ({ id }))
    const platformUsageReportCriteria = { ...WEEK, ...BEFORE, sections }
    const saved = { name: 'Classes', reportType: 'PLATFORM_USAGE', platformUsageReportCriteria }
    // Saving drops the class that is gone, so the saved list is shorter than the one sent.
    expect(await dataOf<SavedReport>(teacher, 'POST /report/saveFilters', saved)).toMatchObject({
      platformUsageReportCriteria: { sections: [{ id: classId }] },
    })
  })

  test('what a class does counts once, for its own school, whatever others its teacher belongs to', async () => {
    const { db, signIn } = await openSchool()
    const riverside = listSchools(db).find(({ name }) => name === 'Riverside Middle School')!
    // The class of teacher2 moves to another school. From here on the class's school and its
    // teacher's schools are not the same.
    db.run("UPDATE class SET school_id = ? WHERE code = 'SCNC5'", riverside.id)
    addPastSession({ ...actorFor(db, 'teacher2'), now: march('23 12:00') }, classIdOf(db, 'SCNC5'))
    const admin = await signIn('admin')
    const schoolIds = listSchools(db).map(({ id }) => id)
    // The three sessions of the week and the new one. Counting by the schools of the teacher could
    // bring in a session more than once.
    expect(await sessionsOf(admin, 'SCHOOL', schoolIds)).toMatchObject({ count: 4 })
    const detailsOf = (pageNumber: number, pageSize: number) =>
      dataOf<UsageDetails>(admin, 'POST /report/usage/detail/SESSION', {
        ...WEEK,
        filterType: 'SCHOOL',
        pageNumber,
        pageSize,
      })
    // The schools add up to 4 but the courses only to 3, because the session without a class has
    // no course. It still counts for a school and a teacher.
    expect(await detailsOf(0, 10)).toMatchObject({
      schools: [
        { name: 'Demo School', count: 3 },
        { name: 'Riverside Middle School', count: 1 },
      ],
      courses: [
        { name: 'Mathematics 5', count: 2 },
        { name: 'Science 5', count: 1 },
      ],
      teachers: [
        { name: 'Maya Lindqvist', count: 3 },
        { name: 'Ravi Moreau', count: 1 },
      ],
    })
    // Pages count from 0, so this is the second page of one row each. The totals cover all pages
    // and not only this one.
    expect(await detailsOf(1, 1)).toMatchObject({ classes: [{ name: 'Science 5' }], totals: { classes: 2 } })
  })

  test('classes of one title, as two teachers have them, are told apart by their codes', async () => {
    const { db, signIn } = await openSchool()
    // Gives the class of teacher2 the title that the other teacher's class has.
    db.run("UPDATE class SET title = 'Maths 5B' WHERE code = 'SCNC5'")
    addPastSession({ ...actorFor(db, 'teacher2'), now: march('23 12:00') }, classIdOf(db, 'SCNC5'))
    const wish = { ...WEEK, filterType: 'CLASS', pageNumber: 0, pageSize: 10 }
    const { classes } = await dataOf<UsageDetails>(await signIn('admin'), 'POST /report/usage/detail/SESSION', wish)
    expect(classes.map(({ name }) => name)).toEqual(['Maths 5B (MATH5)', 'Maths 5B (SCNC5)'])
  })
})

test('a foreign teacher is refused a class, its quiz and its usage, and a student everything', async () => {
  const { db, signIn, classId, token, teacherId } = await openSchool()
  const courseId = selectClasses(db, 'id = ?', classId)[0]!.course!.id
  const questionId = listQuestions(db, token)[0]!.id
  const usage = { ...WEEK, filterType: 'CLASS', filterIds: [classId], intervalType: 'DAY' }
  const saved = {
    name: 'Theirs',
    reportType: 'PERFORMANCE',
    performanceReportCriteria: { ...WEEK, section: { id: classId } },
  }
  // Each of these names something of the first teacher's outright, so the answer has to be a
  // refusal and not an empty report.
  const requests: Parameters<Ask>[] = [
    [`GET /report/performance/class/${classId}?${RANGE}`],
    [`GET /report/performance/course/${courseId}?${RANGE}`],
    [`GET /report/class/${classId}/deliveredAssessmentSummary?${RANGE}`],
    [`GET /report/itemAnalysis/assessment/${token}/summary`],
    [`GET /report/itemAnalysis/assessment/${token}/activity/${questionId}/details`],
    ['POST /report/usage/body/SESSION', usage],
    ['POST /report/usage/detail/POLL', { ...usage, filterType: 'TEACHER', filterIds: [teacherId] }],
    ['POST /report/findSectionsByTeacher', { id: teacherId }],
    ['POST /report/saveFilters', saved],
  ]
  // The order matters for the expected statuses: colleague, student, admin. The admin shows that
  // the requests themselves are in order and that only the rights stop the other two.
  const [colleague, student, admin] = [await signIn('teacher2'), await signIn('student1'), await signIn('admin')]
  for (const request of requests) {
    const statuses = await Promise.all([colleague, student, admin].map(async (ask) => (await ask(...request)).status))
    // The route is passed as the message, so that a failure in the loop tells which request it
    // was.
    expect(statuses, request[0]).toEqual([403, 403, 200])
  }
  // Questions that name nobody in particular aren't refused but narrowed down to what the
  // colleague may see. Where both counts are 0 the change is 0 too.
  expect(await sessionsOf(colleague, 'SCHOOL')).toEqual({ count: 0, comparisonCount: 0, delta: 0 })
  expect(await dataOf(colleague, 'GET /report/section/slim?searchString=5')).toMatchObject([{ code: 'SCNC5' }])
  expect(await dataOf(colleague, 'POST /report/findCoursesMulti', {})).toMatchObject([{ name: 'Science 5' }])
  // A student is refused even the list of saved reports, which for others is merely empty when
  // they have none.
  expect(await student('POST /report/findSavedReports', {})).toMatchObject(DENIED)
})

test('a saved report keeps the names of what it lists, and is its owner’s alone', async () => {
  const { db, teacher, signIn, classId } = await openSchool()
  const save = (name: string, more: object) => teacher('POST /report/saveFilters', { name, ...more })
  const ofClass = { ...WEEK, teacher: { id: '' }, section: { id: classId }, course: null }
  const performance = { reportType: 'PERFORMANCE', performanceReportCriteria: ofClass }
  // Saved first, and so listed second: the newest report comes first.
  await save('March', performance)
  await save('Use', { reportType: 'PLATFORM_USAGE', platformUsageReportCriteria: { ...WEEK, ...BEFORE, teachers: [] } })
  // A name of blanks only is refused, and so is one of 101 characters.
  expect([(await save(' ', performance)).status, (await save('x'.repeat(101), performance)).status]).toEqual([400, 400])
  // Renamed after saving. The report must go on showing the name that the class had then, "Maths
  // 5B".
  db.run("UPDATE class SET title = 'Renamed' WHERE id = ?", classId)

  const list = (ask: Ask) => dataOf<SavedReport[]>(ask, 'POST /report/findSavedReports', {})
  const [use, scores] = await list(teacher)
  expect(use?.platformUsageReportCriteria).toEqual({ ...WEEK, ...BEFORE, teachers: [] })
  // The class has gained its name, while the filters that were left open are not kept.
  expect(scores?.performanceReportCriteria).toEqual({ ...WEEK, section: { id: classId, name: 'Maths 5B' } })
  const admin = await signIn('admin')
  expect(await list(admin)).toEqual([])
  // The rights of an admin don't reach other people's saved reports: they can be neither listed
  // nor deleted, even with the right id.
  expect(await admin('POST /report/deleteSavedReport', { id: use?.id })).toMatchObject(DENIED)
  await dataOf(teacher, 'POST /report/deleteSavedReport', { id: use?.id })
  expect(await list(teacher)).toMatchObject([{ name: 'March' }])
})

// Seeds the whole demo into a server of its own instead of using the prepared week. The low
// password cost only saves time while the accounts are made.
test('the demo’s history gives both classes of its course five weeks of scores', async ({ onTestFinished }) => {
  const server = await start({ now: () => TODAY })
  onTestFinished(server.close)
  await seedDemoSchool({ ...server, now: TODAY, password: 'marble42', passwordCost: 4, withHistory: true })
  const classes = selectClasses(server.db, "title LIKE 'Maths%'")
  const { sections } = await reportOnCourse({ db: server.db, ...UNTIL_NOW }, classes)
  // reportOnCourse takes whatever classes it is given, so this makes sure that the title has found
  // classes of one course.
  expect(new Set(classes.map(({ course }) => course?.name))).toEqual(new Set(['Mathematics 5']))
  // One truth value for each class, so the check also says that there are exactly two.
  expect(sections.map(({ gradedAverages }) => gradedAverages.length >= 10)).toEqual([true, true])
})

// Four ways of reading a whole delivery or course. Each must give way between students, so that
// classes running at the same time don't have to wait for a long report.
test.each<[string, (db: Store, delivery: Delivery) => unknown]>([
  ['a report on a course', (db) => reportOnCourse({ db, ...UNTIL_NOW }, selectClasses(db, "title LIKE 'Maths%'"))],
  ['an item analysis', (db, delivery) => analyseItem(db, delivery, listQuestions(db, delivery.token)[0]!.id)],
  ['the results on a class’s page', (db, { token }) => countResponses({ db }, token)],
  ['a table of results', exportResults],
])('%s lets others pass between students', async (_, read) => {
  const { db, token } = await openSchool()
  // Each look at performance.now() moves the time on by a whole second, so code that pauses after
  // working for a while finds its time used up at every look.
  let time = 0
  // As if each student took long.
  vi.spyOn(performance, 'now').mockImplementation(() => (time += 1000))
  let isDone = false
  // Promise.resolve also takes a reader that gives its result at once. `finally` sets the flag on
  // failure as well, or the loop below would never end.
  const end = Promise.resolve(read(db, findDelivery(db, token)!)).finally(() => {
    isDone = true
  })
  let turns = 0
  // Each round lets the event loop turn once. A reader that works without a pause is done after
  // very few rounds, however many students there are.
  for (; !isDone; turns++) await setImmediate()
  // Brings out an error of the reader, which the loop alone would pass over.
  await end
  // More turns than students means that there was on average at least one pause for each of them.
  expect(turns).toBeGreaterThan(listStudents(db, token).length)
})
