/*
 * Measures the wait for a submitted answer over HTTP, without a browser. `prepare` signs a teacher
 * in, builds an assessment and returns a function that starts a delivery; that one calls `sit` for
 * each guest, and `sit` returns a function that answers the guest's next question and gives the
 * time taken. The crowd of 30 answers 37 of its 40 questions before the timing starts, so the
 * timed answers meet a well-filled database. The server and its database file live in a temporary
 * folder that is removed at the end.
 */
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import type { QuestionStep, StudentStart } from '#tenant-server/contract/assessmentEngine.ts'
import { seedDemoSchool } from '#tenant-server/src/seed/demoSchool.ts'
import { start } from '#tenant-server/src/server.ts'
import { inTurns, median, report } from './support/compare.ts'
import { PASSWORD } from './support/startServer.ts'

/** How long an answer waits for its confirmation with 30 students and 40 questions, beside one student and 3. */

const MOST_TIMES = 2
/**
 * After 37 of 40 questions each of the 30 students has 3 left, which makes 90 answers. Sixty
 * rounds take two from each, so raising this beyond 90 would run the crowd out of questions.
 */
const ROUNDS = 60

/**
 * The database is a file in here, so the server has to be closed before the folder is removed.
 */
const folder = await mkdtemp(join(tmpdir(), 'orvanta-answers-'))
const server = await start({ file: join(folder, 'school.sqlite'), passwordCost: 4 })
/** The phones of the guests by name and session, each with the cookie by which the school knows it. */
const phones = new Map<string, string>()
try {
  await seedDemoSchool({ ...server, password: PASSWORD, passwordCost: 4 })
  const [giveLong, giveShort] = [await prepare('teacher', 40), await prepare('teacher2', 3)]
  const crowd = await giveLong(30)
  // The class is near its end, where most is stored.
  for (let question = 0; question < 37; question++) for (const answer of crowd) await answer()
  // Goes round the crowd, so that rounds 0 and 30 both fall to the first student. The short side
  // starts a new delivery each round, since 3 questions would soon be used up; that preparation
  // doesn't count, because the function from `sit` takes its own time.
  let turn = 0
  const times = await inTurns(ROUNDS, {
    ours: () => crowd[turn++ % crowd.length]!(),
    bare: async () => (await giveShort(1))[0]!(),
  })
  report('An answer in a full class', { ours: median(times.ours), bare: median(times.bare) }, MOST_TIMES)
} finally {
  await server.close()
  await rm(folder, { recursive: true })
}

/**
 * Throws on any status that isn't a success, with the path and the server's text, so a refused
 * answer ends the run instead of passing for a quick one.
 */
async function post<Data = Record<string, string>>(path: string, body: object, cookie = '') {
  const headers = { 'Content-Type': 'application/json', cookie }
  const response = await fetch(`${server.url}/fundara/${path}`, { method: 'POST', headers, body: JSON.stringify(body) })
  if (!response.ok) throw new Error(`${path}: ${await response.text()}`)
  return { data: ((await response.json()) as { data: Data }).data, cookies: response.headers.getSetCookie() }
}

/** A teacher's session and assessment. The answer starts a delivery for so many students. */
async function prepare(userId: string, questionCount: number) {
  const { cookies } = await post('login/submit', { userId, password: PASSWORD })
  // Keeps just the name and value of each cookie: `a=1; Path=/` becomes `a=1`, the form a request
  // sends back.
  const cookie = cookies.map((one) => one.split(';')[0]).join('; ')
  const teacher = async (path: string, body: object) => (await post(path, body, cookie)).data
  const { id: assessmentId } = await teacher('assessment/saveProperties', { title: 'Quiz' })
  const { id: assessmentSectionId } = await teacher('assessmentSection/saveProperties', { assessmentId })
  const activityOptions = ['a', 'b', 'c', 'd'].map((optionText) => ({ optionText, correct: optionText === 'b' }))
  const question = { activityType: QUESTION_TYPES.MULTIPLE_CHOICE, instructions: '<p>Which?</p>', activityOptions }
  for (let count = 0; count < questionCount; count++)
    await teacher('activity/save', { assessmentSectionId, ...question })
  const { sessionCode } = await teacher('session/create', {})
  const { sessionToken } = await teacher('session/start', { sessionCode })
  // Each call makes a new delivery but binds it to the same session, and does so before the first
  // guest joins.
  return async (studentCount: number) => {
    const { assessmentToken } = await teacher('assessmentEngine/startAssessment', { assessmentId })
    await teacher('assessmentEngine/bindAssessmentTokenToSession', { assessmentToken, sessionToken })
    const students = []
    for (let count = 0; count < studentCount; count++)
      students.push(await sit(`Guest ${count}`, sessionCode, assessmentToken))
    return students
  }
}

/** The answer submits to the student's next question, and gives the milliseconds until that was confirmed. */
async function sit(userName: string, sessionCode?: string, assessmentToken?: string) {
  // The same guest in the same session finds the cookie of the last time here. That matters to the
  // short side, where Guest 0 joins again in each round.
  const phone = `${userName} ${sessionCode}`
  const joined = await post('classroom/session/join', { userName, sessionCode }, phones.get(phone))
  const cookie = joined.cookies.map((one) => one.split(';')[0]).join('; ')
  phones.set(phone, cookie)
  const { userToken } = joined.data
  const start = { assessmentToken, userToken }
  const { data } = await post<StudentStart>('assessmentEngine/startStudentAssessment', start, cookie)
  const who = { userToken, studentAssessmentToken: data.studentAssessmentToken }
  let question = data.questionData
  return async () => {
    const optionAnswers = [{ activityOptionId: question.activityOptions?.[1]?.id }]
    // The clock covers the submission until its reply is read. Fetching the next question comes
    // after it and isn't counted.
    const before = performance.now()
    await post('assessmentEngine/submitAnswer', { ...who, activityId: question.id, optionAnswers }, cookie)
    const time = performance.now() - before
    const next = await post<QuestionStep>('assessmentEngine/nextQuestion', { ...who, questionId: question.id }, cookie)
    // The next call answers this question, so calls for one student have to follow each other and
    // can't overlap.
    question = next.data.questionData
    return time
  }
}
