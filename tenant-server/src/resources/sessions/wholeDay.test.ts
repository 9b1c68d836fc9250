/*
 * Puts one classroom session through a full school day: six classes of 32 students join in turn,
 * receive a card, answer two polls and leave, and the first class also takes an assessment. The
 * teacher presents from one board connection that stays open across the classes. Students'
 * requests go out in duplicate through `insist`, so the totals also show whether repeats are
 * stored twice. What each poll should hold is gathered in `sent` and compared with the server's
 * records only after the last class has gone.
 */
import { expect, test } from 'vitest'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { sum } from '#foundation/utils/numbers.ts'
import { ALL_POLL_KINDS, POLL_KINDS, type PollKind } from '#presenter/polls/service/pollKinds.ts'
import { sampleAnswer } from '#question-types/rules/sampleAnswer.ts'
import type { AssessmentResultSnapshot, QuestionStep, StudentStart } from '../../../contract/assessmentEngine.ts'
import { REQUEST_HEADERS } from '../../../contract/paths.ts'
import type { JoinResult } from '../../../contract/sessions.ts'
import { hashPassword } from '../../auth/passwords.ts'
import { addUser } from '../../auth/users.ts'
import { openBus, readCollaborationToken } from '../../bus/testBus.ts'
import { type Ask, PASSWORD, startTestServer, type TestServer } from '../../testServer.ts'
import { findQuestion } from '../assessmentEngine/records.ts'
import { dataOf, makeAssessment } from '../assessments/testAssessments.ts'

const MINUTE = 60_000
const CLASSES = 6
const STUDENTS = 32
/** They belong to the school, and each class has them in its turn. The others bring their phones. */
const TABLETS = 8
/** The answers of a student who is never content. */
const TRIES = 20

const WORDS = ['光合作用需要阳光，', 'يحتاج التمثيل الضوئي إلى الضوء، ']
const OPTIONS = Array.from({ length: 5 }, (_, index) => ({ id: `option-${index}`, optionText: WORDS[index % 2]! }))
const FORMULA = { type: 'text', blob: { content: '<p>光 <math><msup><mi>x</mi><mn>2</mn></msup></math></p>' } }
const PHOTO = { type: 'image', blob: { url: `data:image/webp;base64,${'A'.repeat(400_000)}` } }

/**
 * Keyed by the `answer` of a poll kind. The number of the try goes into the answer so that
 * consecutive ones differ: try 3 gives the number "-3,5", tries 1 and 2 choose option-1 and
 * option-0, and a card's ink grows by one character each time.
 */
const ANSWERS = {
  option: (time: number) => ({ optionAnswers: [{ activityOptionId: `option-${time % 2}` }] }),
  number: (time: number) => ({ answer: `-${time},5` }),
  text: (time: number) => ({ answer: `${time} ${WORDS[time % 2]!.repeat(30)}` }),
  card: (time: number) => ({
    jsonAnswer: { components: [FORMULA, { type: 'scribble', blob: { ink: 'a'.repeat(50_000 + time) } }] },
  }),
}

/** Sends everything twice, as a phone does on a weak network. */
async function insist<Data>(ask: Ask, ...[request, body]: Parameters<Ask>): Promise<Data> {
  // One key for both copies marks them as the same request; a later call, even with the same body,
  // gets a new key.
  const headers = { [REQUEST_HEADERS.key]: generateHouseId() }
  // Both copies are under way at once. Only the second one's answer is looked at, so a repeat must
  // get a full answer with its data, not just an acknowledgement.
  const [, answered] = await Promise.all([ask(request, body, headers), ask(request, body, headers)])
  expect(answered, request).toMatchObject({ status: 200 })
  return answered.data as Data
}

/**
 * The account is written straight to the store, under a random login so that later classes don't
 * collide with it. The login then goes through `ask`, because the same `ask` joins the session
 * afterwards.
 */
async function signUp({ db, now }: TestServer, ask: Ask) {
  const [id, login] = [generateHouseId(), generateHouseId()]
  const name = { firstName: 'Anna', lastName: 'Lund' }
  addUser(db, {
    id,
    login,
    type: 'STUDENT',
    ...name,
    password: await hashPassword(PASSWORD, 4),
    termsAcceptedAt: now(),
  })
  await insist(ask, 'POST /login/submit', { userId: login, password: PASSWORD })
}

async function comeIn(server: TestServer, ask: Ask, joining: { sessionCode: string; userName: string }) {
  const join = (more = {}) => insist<JoinResult>(ask, 'POST /classroom/session/join', { ...joining, ...more })
  await insist(ask, 'POST /classroom/session/fetchRoster', joining)
  // The first join doesn't claim to be a newcomer. If the server takes the student for one it
  // knows, a second join says otherwise, and the tokens of that one are used.
  const found = await join()
  // A child of another class had this name at the tablet.
  const joined = found.isBack ? await join({ isNewcomer: true }) : found
  const { sessionToken, userToken } = joined
  const connect = async () => {
    const page = await openBus(server, joined)
    // The first channel is shared by the session's learners and brings the card; the second
    // belongs to this user alone. The page is handed on only after the bus has confirmed, so that
    // nothing is published before it listens.
    page.listen(`${sessionToken}.learner`, `${sessionToken}.user.${userToken}`)
    await page.bus.confirm()
    return page
  }
  const learner = { ask, userToken, page: await connect() }
  const reconnect = async () => {
    learner.page.bus.close()
    await insist(ask, 'POST /session/rejoin', { userToken })
    learner.page = await connect()
  }
  // The server notices a closed connection in its own time, hence the polling at the end. Logging
  // out must succeed for students who never signed in, too, and it leaves a tablet ready for the
  // next class.
  const leave = async () => {
    learner.page.bus.close()
    await insist(ask, 'POST /classroom/session/leave', { userToken })
    await insist(ask, 'POST /login/logout')
    await expect.poll(() => server.bus.isAttended(`${sessionToken}.user.${userToken}`)).toBe(false)
  }
  // This extends the same object that `reconnect` changes. With a spread copy, callers would go on
  // holding the closed page.
  return Object.assign(learner, { reconnect, leave })
}

type Learner = Awaited<ReturnType<typeof comeIn>>

/**
 * The right answers are worked out from the question as the store has it. There is no fixed number
 * of rounds: `nextQuestion` replaces the question until one comes without an id, and only then is
 * the assessment finished.
 */
async function takeTest({ db }: TestServer, { ask, userToken }: Learner, test: { assessmentToken: string }) {
  const engine = <Data>(operation: string, body: object) =>
    insist<Data>(ask, `POST /assessmentEngine/${operation}`, { userToken, ...body })
  const { studentAssessmentToken, questionData } = await engine<StudentStart>('startStudentAssessment', test)
  for (let question = questionData; question.id; ) {
    const answer = sampleAnswer(findQuestion(db, test.assessmentToken, question.id)!)
    const submission = { activityId: question.id, attemptId: generateHouseId(), ...answer }
    await engine('submitAnswer', { studentAssessmentToken, ...submission })
    const step = { studentAssessmentToken, questionId: question.id }
    question = (await engine<QuestionStep>('nextQuestion', step)).questionData
  }
  await engine('finishAssessment', { studentAssessmentToken })
}

async function giveTest(server: TestServer, teacher: Ask, sessionToken: string, learners: Learner[]) {
  const engine = <Data>(operation: string, body: object) =>
    dataOf<Data>(teacher, `POST /assessmentEngine/${operation}`, body)
  const { id: assessmentId } = await makeAssessment(teacher, 'abc')
  const test = await engine<{ assessmentToken: string }>('startAssessment', { assessmentId })
  await engine('bindAssessmentTokenToSession', { ...test, sessionToken })
  await Promise.all(learners.map((learner) => takeTest(server, learner, test)))
  const { studentResults } = await engine<AssessmentResultSnapshot>('getAssessmentResultSnapshot', test)
  // The results are read before the assessment is stopped, so completion has to come from the
  // students' own `finishAssessment`.
  expect(studentResults.filter(({ hasCompleted }) => hasCompleted)).toHaveLength(learners.length)
  await engine('stopAssessment', test)
}

test('six classes take part in one session from eight to four, and their teacher finds all that they have sent', async () => {
  // Open pages keep their users signed in.
  const server = await startTestServer({ leaveTime: 0, sessionIdle: 24 * 60 * MINUTE })
  const teacher = await server.signIn('teacher')
  const { sessionCode } = await dataOf<JoinResult>(teacher, 'POST /session/create')
  const { sessionToken } = await dataOf<JoinResult>(teacher, 'POST /session/start', { sessionCode })
  const presenting = { sessionCode, userName: 'Board', mode: 'presenter' }
  const { userToken } = await dataOf<JoinResult>(teacher, 'POST /classroom/session/join', presenting)
  const board = await openBus(server, { collaborationToken: await readCollaborationToken(teacher) }, { userToken })
  // Made once, outside the loop, so the same eight visitors return with each class, while the 24
  // phones are new every time.
  const tablets = Array.from({ length: TABLETS }, server.visitor)
  const sent = new Map<string, { kind: PollKind; answers: number }>()

  for (let period = 0; period < CLASSES; period++) {
    const devices = [...tablets, ...Array.from({ length: STUDENTS - TABLETS }, server.visitor)]
    const learners = await Promise.all(
      devices.map(async (ask, seat) => {
        // Seats 0, 8, 16 and 24 have accounts, one at a tablet and three on phones. The other 28
        // join without signing in.
        if (seat % TABLETS === 0) await signUp(server, ask)
        return comeIn(server, ask, { sessionCode, userName: `Anna ${seat}` })
      }),
    )
    const card = { type: 'showCard', _uid: `card ${period}`, uncompressed: true, data: { components: [PHOTO] } }
    board.bus.publish(`${sessionToken}.learner`, card)
    const seesCard = ({ page }: Learner) => page.heard.some(({ body }) => body._uid === card._uid)
    // This has to come before the reconnecting, which replaces a learner's page and with it the
    // list of what that page heard.
    await expect.poll(() => learners.filter(seesCard).length).toBe(STUDENTS)
    await Promise.all(learners.slice(0, STUDENTS / 2).map(({ reconnect }) => reconnect()))

    // Class 0 takes turns 0 and 1, class 5 takes 10 and 11. The remainder starts the list of kinds
    // again when there are fewer than twelve.
    for (const turn of [2 * period, 2 * period + 1]) {
      const kind = ALL_POLL_KINDS[turn % ALL_POLL_KINDS.length]!
      const { typeId, options, answer } = POLL_KINDS[kind]
      const question = { activityOptions: OPTIONS.slice(0, options.least), card: { components: [FORMULA] } }
      const pollQuestion = { sessionToken, activityType: { id: typeId }, ...question }
      const { pollId } = await dataOf<{ pollId: string }>(teacher, 'POST /poll/startPollQuestion', { pollQuestion })
      server.wait(20 * MINUTE)
      // Seat 1 sends 20 answers and the other 31 send two each, which makes 82 for a poll.
      const tries = learners.map((_, seat) => (seat === 1 ? TRIES : 2))
      const answerAll = async ({ ask, userToken: from }: Learner, seat: number) => {
        for (let time = 1; time <= tries[seat]!; time++) {
          // The id is new for each try but shared by the two copies that `insist` sends, so 164
          // requests should leave 82 answers.
          const pollQuestionResponse = { id: generateHouseId(), activityId: pollId, from, ...ANSWERS[answer](time) }
          await insist(ask, 'POST /poll/sendPollResponse', { pollQuestionResponse })
        }
      }
      await Promise.all(learners.map(answerAll))
      board.bus.send(`${sessionToken}.SERVER`, { type: 'pollStop', data: { id: pollId } })
      sent.set(pollId, { kind, answers: sum(tries) })
    }
    // The test needs learners who are still in the session, so it comes before they leave.
    if (period === 0) await giveTest(server, teacher, sessionToken, learners)
    await Promise.all(learners.map(({ leave }) => leave()))
    server.wait(20 * MINUTE)
  }

  interface Found {
    responses: { from: string }[]
  }
  for (const [pollId, { kind, answers }] of sent) {
    const { responses } = await dataOf<Found>(teacher, 'POST /lessonSession/findPollById', { pollId })
    // All tries are kept, not just the last, so answers and students are counted apart: 82 and 32.
    // The kind stands on both sides merely to show in a failure which poll it was.
    const students = new Set(responses.map(({ from }) => from)).size
    expect({ kind, answers: responses.length, students }).toEqual({ kind, answers, students: STUDENTS })
  }
  // All of that is twenty seconds of a processor's work, and a busy machine has little of one to spare.
}, 240_000)
