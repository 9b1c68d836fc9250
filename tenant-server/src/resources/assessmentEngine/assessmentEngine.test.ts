/*
 * Plays whole assessments against a started test server, mostly through its HTTP operations, and
 * compares what the student gets back with what the teacher sees. A class or a guest session is
 * opened, an assessment is made, delivered and bound to the session, and then a simulated student
 * walks through it question by question. That student object is shared and changes with each move,
 * so what a step does depends on the steps before it. Time passes by `server.wait`, save where a
 * test replaces `Date.now`. Some tests go past the operations and write to the database directly,
 * to set up ages, amounts or gaps that requests alone would take too long to reach.
 */
import { describe, expect, onTestFinished, test, vi } from 'vitest'
import type { DeliveryForm } from '#assessment/model/deliveryForm.ts'
import { QUESTION_LEVELS, QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { choosing } from '#question-types/rules/Answer.ts'
import { grade } from '#question-types/rules/grade.ts'
import { sampleAnswer } from '#question-types/rules/sampleAnswer.ts'
import { SAMPLES } from '#question-types/rules/sampleQuestions.ts'
import {
  type AssessmentResultSnapshot,
  ENGINE_REFUSALS,
  type GradedResponse,
  type QuestionResult,
  type QuestionSet,
  type QuestionStep,
  type StudentStart,
} from '../../../contract/assessmentEngine.ts'
import type { PollSessions } from '../../../contract/classes.ts'
import { MESSAGE_KEYS, REQUEST_HEADERS } from '../../../contract/paths.ts'
import type { ConnectedUser } from '../../../contract/sessions.ts'
import { findUser } from '../../auth/users.ts'
import { attend, join, startClass } from '../../bus/testBus.ts'
import { TOO_MUCH_SENT } from '../../http/DailyAllowance.ts'
import { type Ask, startTestServer, type TestServer } from '../../testServer.ts'
import {
  dataOf,
  demoAssessmentId,
  loadAssessment,
  makeAssessment,
  questionsOf,
  saveQuestion,
} from '../assessments/testAssessments.ts'
import { spendAsLearner } from '../sessions/spendAsLearner.ts'
import ANSWER_BEGINNINGS from './202612301240-answer-beginnings.sql?raw'
import { giveBackAwayTime, notePulse } from './awayTime.ts'
import { countResponses, listClassDeliveries } from './classCounts.ts'
import { enrol, findQuestion, insertAttempt, listAttempts } from './records.ts'
import { endOverdue } from './runningDelivery.ts'
import { resetStudent, startSelfPaced } from './selfPaced.ts'

/**
 * Tests of very long answers set `maxLength` to undefined again, as 12 would have them refused.
 * The test of the clock goes over the limit on purpose, with 13 words.
 */
const ESSAY = { activityType: QUESTION_TYPES.LONG_TEXT, activityOptions: [], score: 5, maxLength: 12 }
const engine = <Data>(ask: Ask, operation: string, body: object) =>
  dataOf<Data>(ask, `POST /assessmentEngine/${operation}`, body)
/**
 * Compares by a part of the message, so a rejection may carry a status or other text around the
 * key. It has to stand inside `toEqual`, which honours such matchers.
 */
const refused = (key: string) => expect.objectContaining({ message: expect.stringContaining(key) })
/**
 * Needs the class that the test server begins with. The exclamation mark hides a missing row from
 * the types, so another code there would show up only later, as a delivery without a class.
 */
const classIdOf = ({ db }: TestServer) => db.value<string>("SELECT id FROM class WHERE code = 'MATH5'")!

/** A student who has started, and keeps track of the question in front of them. */
async function sit({ db }: TestServer, ask: Ask, assessmentToken: string, userToken?: string) {
  // A guest proves themselves by `userToken`; a signed-in student leaves it out and is known by
  // `ask`. To call this again for the same person resumes their work under the same token, which
  // several tests use as a reload of the page.
  const start = await engine<StudentStart>(ask, 'startStudentAssessment', { assessmentToken, userToken })
  const { studentAssessmentToken } = start
  // The body comes last, so a test can put another `userToken` in place of the student's own, as
  // the one with a classmate's token does.
  const send = <Data>(operation: string, body: object = {}) =>
    engine<Data>(ask, operation, { studentAssessmentToken, userToken, ...body })
  // Refers to `student` before it is declared, which works because it first runs after the object
  // is there.
  const move = async (operation: string, questionId?: string) => {
    const step = await send<QuestionStep>(operation, { questionId })
    // The question is replaced on the shared object. Whoever has taken `student.question` into a
    // variable before a move still holds the earlier one, and `student.question.id` is undefined
    // once the way has ended.
    Object.assign(student, { question: step.questionData, isReturned: step.isReturned })
    return student.question
  }
  const student = {
    ...{ start, send, token: studentAssessmentToken, question: start.questionData },
    // Takes the question in front of the student unless the body names another `activityId`. Tests
    // of forbidden jumps rely on that order of the spread.
    submit: (body: object) => send<GradedResponse>('submitAnswer', { activityId: student.question.id, ...body }),
    // Builds its answer from the question as the delivery has stored it, found by the token,
    // because what the student is sent need not hold the key. `more` goes over the built answer
    // and adds fields such as `attemptId`, `basedOn` or `round`.
    answer: (isRight = true, more: object = {}): Promise<GradedResponse> =>
      student.submit({ ...sampleAnswer(findQuestion(db, assessmentToken, student.question.id!)!, isRight), ...more }),
    isReturned: false as boolean | undefined,
    // Names the question that is being left, so that the server can tell a repeated request from a
    // further step: sent twice for the first question, it leads to the second both times.
    next: (): Promise<QuestionStep['questionData']> => move('nextQuestion', student.question.id),
    goto: (questionId: string) => move('gotoQuestion', questionId),
    list: async () => (await send<QuestionSet>('getQuestionSet')).questionSet,
  }
  return student
}

/**
 * Opens the session and has the presenter's page listen before anything is delivered, so the
 * messages of a start are heard, too. Maya is a visitor who attends by name, not a signed-in
 * account.
 */
async function openClass(...options: Parameters<typeof startTestServer>) {
  const server = await startTestServer(...options)
  const { teacher, page, session } = await startClass(server)
  page.listen(session, `${session}.presenter`, `${session}.presenter.assessmentResults`)
  const maya = await attend(server, server.visitor(), { userName: 'Maya' })
  // Start, bind, sit: the student comes last, when the delivery already belongs to the session in
  // which Maya is known. The options are those of the delivery and not of the assessment, so one
  // assessment can be given under different rules.
  const deliver = async (assessmentId: string, assessmentDeliveryOptions?: DeliveryForm) => {
    const wish = { assessmentId, sectionId: classIdOf(server), assessmentDeliveryOptions }
    const { assessmentToken } = await engine<{ assessmentToken: string }>(teacher, 'startAssessment', wish)
    // Asks as the teacher of the class unless another is passed, which is how the tests try a
    // colleague who has no right to it.
    const manage = <Data>(operation: string, body: object = {}, ask = teacher) =>
      engine<Data>(ask, operation, { assessmentToken, ...body })
    await manage('bindAssessmentTokenToSession', { sessionToken: session })
    const student = await sit(server, maya.ask, assessmentToken, maya.userToken)
    const snapshot = () => manage<AssessmentResultSnapshot>('getAssessmentResultSnapshot')
    // Loads a new snapshot at each call, so it shows the state of that moment. Maya is found by
    // her first name, which therefore has to be unique among the students of the class.
    const result = async () => (await snapshot()).studentResults.find(({ firstName }) => firstName === 'Maya')!
    return { assessmentToken, manage, student, snapshot, result }
  }
  return { server, teacher, page, session, maya, deliver }
}

/** In a session without a class. */
async function deliverToGuests(teacher: Ask, assessmentId: string) {
  // The session must be started by its code before there is a token to bind to. Without a
  // `sectionId` the delivery belongs to no class, and guests come in by the returned
  // `sessionCode`.
  const { sessionCode } = await dataOf<{ sessionCode: string }>(teacher, 'POST /session/create', {})
  const { sessionToken } = await dataOf<{ sessionToken: string }>(teacher, 'POST /session/start', { sessionCode })
  const { assessmentToken } = await engine<{ assessmentToken: string }>(teacher, 'startAssessment', { assessmentId })
  await engine(teacher, 'bindAssessmentTokenToSession', { assessmentToken, sessionToken })
  return { sessionCode, sessionToken, assessmentToken }
}

/**
 * Each string is a section and each of its letters a question: `'ab', 'c'` makes a and b in the
 * first section and c in the second. `questionsOf(quiz)[2]` is then c.
 */
async function runQuiz(options: DeliveryForm, ...sections: string[]) {
  const room = await openClass()
  const quiz = await makeAssessment(room.teacher, ...sections)
  return { ...room, quiz, ...(await room.deliver(quiz.id, options)) }
}

test('of a long answer, the results of a class have the beginning, and its own page the whole', async () => {
  const { teacher, deliver } = await openClass()
  const quiz = await makeAssessment(teacher, '')
  await saveQuestion(teacher, quiz.assessmentSections[0]!.id, 'a', { ...ESSAY, maxLength: undefined })
  const { student, manage, result } = await deliver(quiz.id)
  // 30,000 times five characters, with the tags 150,007 in all: far beyond the 300 that a list
  // gives.
  const answer = `<p>${'word '.repeat(30_000)}</p>`
  await student.submit({ answer })
  const [listed] = (await result()).responses
  expect(listed).toMatchObject({ responseStatus: 'ANSWERED', isCut: true })
  // The 300 characters are counted with the opening tag, so a beginning may end inside a word and
  // without its closing tag. It is a plain prefix of what was sent.
  expect([answer.startsWith(listed!.answer!), listed!.answer!.length]).toEqual([true, 300])
  const asked = { questionId: student.question.id, studentAssessmentToken: student.token }
  const [whole] = await manage<QuestionResult[]>('getStudentResponses', asked)
  // What is whole carries no mark at all: `isCut` is undefined here and not false.
  expect([whole!.answer === answer, whole!.isCut]).toEqual([true, undefined])
})

test('of long texts, lists read the beginnings, also where they were stored before', async () => {
  const server = await startTestServer()
  const { db } = server
  const teacher = await server.signIn('teacher')
  const { assessmentToken } = await deliverToGuests(teacher, (await makeAssessment(teacher, 'a')).id)
  const { token: studentToken } = enrol(db, assessmentToken, 'guest', 'Robin')
  // Answers in parts are shortened part by part. Each of the two goes from 9000 characters to 50,
  // and the ids stay, so that a list can still tell to which part a beginning belongs.
  const partsOf = (length: number) => ['a', 'b'].map((id) => ({ activityId: id, answer: id.repeat(length) }))
  const optionAnswers = Array.from({ length: 100 }, (_, place) => ({ activityOptionId: `option ${place}` }))
  // One answer for each way of storing text: a long one, one in parts, one of many chosen options
  // and a short one. The last two have no long text and must come back unchanged from both ways of
  // reading.
  const given = [{ answer: '春天😀'.repeat(500) }, { answers: partsOf(9000) }, { optionAnswers }, { answer: 'Rome' }]
  const sent = { studentToken, questionId: 'a', responseTime: 1, grade: grade(SAMPLES.short, { answer: '' }) }
  for (const [place, answer] of given.entries()) insertAttempt(db, 0, { ...sent, id: String(place), answer })
  const read = (isWhole?: boolean) => listAttempts(db, studentToken, { isWhole }).map(({ answer }) => answer)
  // The cut counts characters as people see them here, not JavaScript's units: 春天😀 has three
  // characters but a length of four, so 100 repeats make 300 characters and a length of 400. A cut
  // by length would stop after 75 repeats.
  const beginnings = [{ answer: '春天😀'.repeat(100) }, { answers: partsOf(50) }, ...given.slice(2)]
  expect([read(), read(true)]).toEqual([beginnings, given])
  // Takes away what the inserts have stored and lets the migration build it anew from the same
  // attempts. Both ways of making beginnings have to agree, or old and new answers would look
  // different in one list.
  db.run('DROP TABLE answer_beginning')
  // Runs the script statement by statement, split where a semicolon ends a line. A statement that
  // holds such a line end within itself, like the body of a trigger, would be torn apart.
  for (const statement of ANSWER_BEGINNINGS.trim().split(/;\n/)) db.run(statement)
  expect([read(), read(true)]).toEqual([beginnings, given])
})

test('the answers of one who writes under hundreds of names are left for whoever opens them', async () => {
  const server = await startTestServer()
  const teacher = await server.signIn('teacher')
  const quiz = await makeAssessment(teacher, '')
  await saveQuestion(teacher, quiz.assessmentSections[0]!.id, 'a', { ...ESSAY, maxLength: undefined })
  const { sessionCode, assessmentToken } = await deliverToGuests(teacher, quiz.id)
  const visitor = server.visitor()
  const { userToken } = await join(visitor, { userName: 'Robin', sessionCode })
  const robin = await sit(server, visitor, assessmentToken, userToken)
  // 500 names with four attempts each of this length come to 19.8 million characters. Cut to 300,
  // the same 2000 attempts would be 600,000, which leaves room for everything else under the two
  // million allowed below.
  const answer = 'a'.repeat(9900)
  await robin.submit({ answer })
  // Robin's real attempt serves as the pattern for the others, so they have a true grade and
  // question. It is read whole, because a shortened one would make the copies short as well.
  const [attempt] = listAttempts(server.db, robin.token, { isWhole: true })
  server.db.together(() => {
    for (let count = 0; count < 500; count++) {
      const { token } = enrol(server.db, assessmentToken, `guest-${count}`, `Robin ${count}`)
      // The same four ids are used again under each token: an attempt's id needs to be unique only
      // for its student.
      for (const id of ['1', '2', '3', '4']) insertAttempt(server.db, 0, { ...attempt!, id, studentToken: token })
    }
  })
  const snapshot = await engine<AssessmentResultSnapshot>(teacher, 'getAssessmentResultSnapshot', { assessmentToken })
  expect(snapshot.studentResults).toHaveLength(501)
  expect(JSON.stringify(snapshot).length).toBeLessThan(2_000_000)
  // The student's own answer is shortened in the list, too, though it is a single one of 9900
  // characters. Asked for by question and student, it comes back in full.
  const [listed] = snapshot.studentResults.find(({ firstName }) => firstName === 'Robin')!.responses
  expect(listed).toMatchObject({ responseStatus: 'ANSWERED', isCut: true })
  const asked = { assessmentToken, questionId: robin.question.id, studentAssessmentToken: robin.token }
  expect(await engine(teacher, 'getStudentResponses', asked)).toMatchObject([{ answer }])
})

test('every type is answered, followed by the presenter, scored by hand and exported', async () => {
  const { server, teacher, page, maya, deliver } = await openClass()
  const { assessmentToken, student, manage, snapshot, result } = await deliver(demoAssessmentId(server.db))
  expect(student.start.assessmentDetails).toMatchObject({ allowSkipQuestion: true, questionCount: 15, leveled: true })
  expect(student.question.passage?.passageText).toContain('blowhole')
  // Goes on until a step brings a question without an id, which is how the end of the way shows.
  // The 61,000 milliseconds come back from the results as `01:01`.
  for (; student.question.id; await student.next()) await student.answer(true, { responseTime: 61_000 })
  await student.send('finishAssessment')

  const { activities } = await snapshot()
  const essay = activities.findIndex(({ activityType }) => activityType?.id === QUESTION_TYPES.LONG_TEXT.id)
  const before = await result()
  // Twelve questions of two points each make the 24. The essay adds nothing yet: it waits for the
  // teacher, with an empty score in place of 0.
  expect(before).toMatchObject({ hasCompleted: true, struggleFactor: 0, totalScore: 24 })
  expect(before.responses[essay]).toMatchObject({ scoreStatus: 'SCORABLE', score: '', responseTime: '01:01' })
  // Passing null takes a score back instead of giving 0 points: the response is `SCORABLE` again
  // with an empty score.
  const score = (points: number | null, ask?: Ask) => {
    const scores = [{ studentAssessmentToken: student.token, questionId: activities[essay]!.id, score: points }]
    return manage('scoreStudentActivity', { scores }, ask)
  }
  // A refused score leaves nothing behind. Both refusals come before the first accepted score, so
  // the reply to 1.5 shows that the essay could still be scored normally.
  await expect(score(3)).rejects.toEqual(refused(ENGINE_REFUSALS.invalidScore))
  await expect(score(1, await server.signIn('teacher2'))).rejects.toEqual(refused(MESSAGE_KEYS.accessDenied))
  expect(await score(1.5)).toMatchObject([{ scoreStatus: 'MANUALLY_SCORED', responseStatus: 'PARTIALLY_CORRECT' }])
  expect(await score(null)).toMatchObject([{ scoreStatus: 'SCORABLE', score: '' }])
  // Scored once more, because the null before has removed the points and the export has to contain
  // them: 24 and 1.5 make the 25.5 at the end of Maya's row. The two empty fields before the total
  // are questions without points.
  await score(1.5)
  const path = `/assessmentEngine/exportAssessmentSummaryForSection?assessmentToken=${assessmentToken}`
  const file = await teacher.download(path)
  expect(await file.text()).toContain(',Maya,2,2,2,2,2,2,2,2,1.5,2,2,2,2,,,25.5')
  // Other classes may have taken it, too.
  expect(decodeURIComponent(file.headers.get('content-disposition')!)).toMatch(/Nature and numbers - Maths.*\.csv$/)
  // Who was absent hasn't got 0 points.
  expect(await (await teacher.download(path)).text()).toMatch(/^Novak,Amara,*\r?$/m)

  // Both buses are waited for before the messages are counted. Without that, the empty list
  // expected for Maya could pass merely because something was still on its way to her.
  await Promise.all([page.bus.confirm(), maya.bus.confirm()])
  const types = page.heard.map(({ body }) => body.type)
  // One message for each of the 15 questions. The teacher's scoring in between must not be
  // announced as further answers.
  expect(types.filter((type) => type === 'studentResponse')).toHaveLength(15)
  expect(types).toEqual(expect.arrayContaining(['assessmentStarted', 'currentQuestion', 'endStudentAssessment']))
  // The delivery was neither paused nor stopped, and what the presenter hears of one student's
  // work must not reach the students.
  expect(maya.heard).toEqual([])
})

test('what is partly right counts as that, and its points are added before they are rounded', async () => {
  const { server, teacher, deliver } = await openClass()
  const quiz = await makeAssessment(teacher, 'a')
  // The correct column is Plant for Fern and Moss and Animal for Frog: `+(index > 1)` is 0, 0, 1.
  // Someone who picks the first option in each row therefore has two rows of three right.
  const rows = ['Fern', 'Moss', 'Frog'].map((instructions, index) => ({
    instructions,
    activityOptions: ['Plant', 'Animal'].map((optionText, option) => ({
      optionText,
      correct: option === +(index > 1),
    })),
  }))
  const matrix = { activityType: QUESTION_TYPES.CHOICE_MATRIX, activityOptions: [], activities: rows, score: 2 }
  for (const text of ['b', 'c']) await saveQuestion(teacher, quiz.assessmentSections[0]!.id, text, matrix)
  const { assessmentToken, student, result } = await deliver(quiz.id, { scored: true, showAnswerFeedback: true })
  await student.answer()
  for (const _ of ['b', 'c']) {
    const { activities = [] } = await student.next()
    // Takes the first option of each row from the question as it was delivered, so the ids are
    // those of the delivery and not of the saved assessment.
    const answers = activities.map((row) => choosing(row.id, row.activityOptions![0]!.id))
    expect(await student.submit({ answers })).toMatchObject({ activityResponseStatus: 'PARTIALLY_CORRECT' })
  }
  expect((await student.list()).map(({ questionStatus }) => questionStatus)).toEqual([
    ...['CORRECT', 'PARTIALLY_CORRECT', 'PARTIALLY_CORRECT'],
  ])
  // Each matrix gives two thirds of 2 points, 1.333…, and the first question 1. Added up first,
  // that is 3.667 and rounds to 3.67; rounded one by one it would be 1.33 + 1.33 + 1 = 3.66.
  expect(await result()).toMatchObject({ totalScore: 3.67, struggling: false })
  // An answer that is partly right has a count of its own and must not be found among the wrong
  // ones as well.
  expect(await countResponses(server, assessmentToken)).toMatchObject({ numPartlyCorrect: 2, numIncorrect: 0 })
})

test('an opinion is no part of the results bar, whether it was given or not', async () => {
  const { server, teacher, deliver } = await openClass()
  const quiz = await makeAssessment(teacher, 'a')
  const opinion = { activityType: QUESTION_TYPES.WORD_SEED, activityOptions: [] }
  await saveQuestion(teacher, quiz.assessmentSections[0]!.id, 'How was it?', opinion)
  const { assessmentToken, student } = await deliver(quiz.id, { scored: true })
  await student.answer()
  await student.next()
  await student.answer()
  // The number of students is taken from the reply, so the test holds for a class of any size. One
  // scored question makes one place per student in the bar; had the opinion counted, there would
  // be twice as many.
  const { numStudentsDeliveredAssessment: students, ...counts } = await countResponses(server, assessmentToken)
  expect(counts).toMatchObject({ numCorrect: 1, numSkippedOrNotAnswered: students - 1, numTotalQuestions: students })
})

test('after the last question come those that were jumped over', async () => {
  const { quiz, student } = await runQuiz({ navigateQuestions: true }, 'ab', 'c')
  await student.goto(questionsOf(quiz)[2]!.id)
  // Jumps from a to c, then goes on: a and b were passed over and follow, and c comes by once more
  // on the way to the end. It already has its `feedBack` then, so it is not answered twice, and
  // the way reads `cabc`.
  const asked = []
  for (; student.question.id; await student.next()) {
    asked.push(student.question.instructions)
    if (!student.question.feedBack) await student.answer()
  }
  expect(asked.join('')).toBe('cabc')
})

test('a score of another window and a newer answer are no longer scored over unseen', async () => {
  const { server, manage, student, result } = await runQuiz(
    { scored: true, resubmitQuestions: true, navigateQuestions: true },
    'a',
  )
  const score = async (seen: QuestionResult | undefined, points: number) => {
    // Moves the clock before each score, so that two changes of the same response cannot bear the
    // same `lastUpdatedOn`. That time is what tells whether the teacher has seen the latest state.
    server.wait(1000)
    const { studentAssessmentToken, questionId, lastUpdatedOn } = seen!
    const scores = [{ studentAssessmentToken, questionId, lastUpdatedOn, score: points }]
    const [scored] = await manage<QuestionResult[]>('scoreStudentActivity', { scores })
    return scored
  }
  await student.answer(false)
  const [loaded] = (await result()).responses
  const scored = await score(loaded, 1)
  // The response was loaded before the 1 was given, so its time is outdated and the 0 is refused.
  // With the reply to the first score in hand, the same 0 is accepted in the next step.
  await expect(score(loaded, 0)).rejects.toEqual(refused(MESSAGE_KEYS.savedMeanwhile))
  const again = await score(scored, 0)
  server.wait(1000)
  await student.answer(true)
  await expect(score(again, 0)).rejects.toEqual(refused(MESSAGE_KEYS.savedMeanwhile))
  // The newer answer is scored by its key again: the teacher's 0 was for the answer before and no
  // longer holds, which leaves 1 point.
  expect(await result()).toMatchObject({ totalScore: 1, responses: [{ scoreStatus: 'SCORED' }] })
})

test('an answer that was begun before another one came in doesn’t replace it', async () => {
  const { student, result } = await runQuiz({ resubmitQuestions: true, navigateQuestions: true }, 'a')
  // `basedOn` names the attempt that a device had seen when the answer was begun; null means none.
  // Both devices say null, so the second to arrive is overtaken. Its reply names the attempt that
  // stands, and the refused one doesn't use up a retry.
  await student.answer(true, { attemptId: 'laptop', basedOn: null })
  const phone = await student.answer(false, { attemptId: 'phone', basedOn: null })
  expect(phone).toMatchObject({ isOvertaken: true, attemptId: 'laptop' })
  expect(await result()).toMatchObject({ responses: [{ responseStatus: 'CORRECT', retryCount: 0 }] })
  // Based on the attempt from the reply, the same wrong answer is now a real retry: it replaces
  // the right one, and `retryCount` goes from 0 to 1.
  await student.answer(false, { basedOn: phone.attemptId })
  expect(await result()).toMatchObject({ responses: [{ responseStatus: 'INCORRECT', retryCount: 1 }] })
})

describe('what a student is told', () => {
  test('the key comes with the last retry, and a fourth attempt is refused', async () => {
    const options = { resubmitQuestions: true, showAnswerFeedback: true, showAnswerOnIncorrectResponse: true }
    const { student, result } = await runQuiz(options, 'a')
    const first = await student.answer(false, { attemptId: 'first' })
    const replies = [first, await student.answer(false), await student.answer(false)]
    // Three attempts in all: the first leaves two retries, the second one, the third none. The key
    // may come only with the last, since whoever had it earlier could hand it in.
    expect(replies.map((one) => [one.numberOfRetriesRemaining, one.correctOptions?.[0]?.optionText])).toEqual([
      [2, undefined],
      [1, undefined],
      [0, 'Yes'],
    ])
    await expect(student.answer()).rejects.toEqual(refused(ENGINE_REFUSALS.resubmitExceeded))
    // An attempt that is sent again under its id gets its first reply once more, even with no
    // retries left and with another answer in the body. This makes it harmless to repeat a request
    // whose reply was lost.
    expect(await student.answer(true, { attemptId: 'first' })).toEqual(first)
    // The refused attempt and the repeated one are in neither count: two retries after the first
    // answer, and three wrong answers.
    expect(await result()).toMatchObject({ struggling: true, responses: [{ retryCount: 2, incorrectCount: 3 }] })
  })

  // Each row has the settings of a delivery, then the status and the retries left after one right
  // answer. `ANSWERED` is what a student gets when the verdict has to be kept back, as with
  // retries still open and feedback off.
  test.each([
    [
      'feedback ends the retries of a right answer',
      { showAnswerFeedback: true, resubmitQuestions: true },
      'CORRECT',
      0,
    ],
    ['without it they go on', { resubmitQuestions: true, navigateQuestions: true }, 'ANSWERED', 2],
    ['showing answers tells once no retry is left', { showAnswerOnIncorrectResponse: true }, 'CORRECT', 0],
    [
      'and not before',
      { showAnswerOnIncorrectResponse: true, resubmitQuestions: true, navigateQuestions: true },
      'ANSWERED',
      2,
    ],
    [
      'where nobody comes back to a question, none is left',
      { showAnswerOnIncorrectResponse: true, resubmitQuestions: true },
      'CORRECT',
      0,
    ],
  ])('%s', async (_, options, activityResponseStatus, numberOfRetriesRemaining) => {
    const { student } = await runQuiz(options, 'a')
    expect(await student.answer()).toMatchObject({ activityResponseStatus, numberOfRetriesRemaining })
  })

  test('with feedback off, no reply holds a verdict or a key', async () => {
    const { server, deliver } = await openClass()
    const { student } = await deliver(demoAssessmentId(server.db), { resubmitQuestions: true, navigateQuestions: true })
    const replies: unknown[] = []
    // On each question a wrong answer, a right one and a return to it are gathered. The return
    // matters because a question that is shown again brings along what is known of its earlier
    // answer.
    for (; student.question.id; await student.next())
      replies.push(await student.answer(false), await student.answer(), await student.goto(student.question.id))
    replies.push(await student.list())
    // Searches the whole JSON at once, so a verdict is found at any depth. The quotation marks
    // keep it to whole values and names: the word correct in the text of a question doesn't count.
    // Nor does the field `feedBack`, since capitals matter.
    expect(JSON.stringify(replies)).not.toMatch(
      /"(IN|PARTIALLY_)?CORRECT"|"correct(Options|Answer)?"|Feedbacks?"|kitten/,
    )
  })
})

describe('the way through the questions', () => {
  test('nothing is passed over that the settings do not allow, and a repeated request skips none', async () => {
    const { student, quiz } = await runQuiz({ scored: true }, 'ab', 'c')
    // Leaves out b: a is where the student stands, and c is two steps away in another section.
    const [a, , c] = questionsOf(quiz)
    const notAllowed = refused(ENGINE_REFUSALS.notAllowed)
    await expect(student.submit({ skipped: true })).rejects.toEqual(notAllowed)
    await expect(student.next()).rejects.toEqual(notAllowed)
    await expect(student.goto(c!.id)).rejects.toEqual(notAllowed)
    await expect(student.submit({ activityId: c!.id, ...sampleAnswer(c!) })).rejects.toEqual(notAllowed)
    // An empty body is another kind of mistake than a forbidden skip: the question may be
    // answered, but there is no answer in it.
    await expect(student.submit({})).rejects.toEqual(refused(ENGINE_REFUSALS.invalidAnswer))
    await student.answer()
    await student.next()
    // As from another device, which still shows the first.
    await student.submit({ activityId: a!.id, skipped: true })
    // Names the first question although the student is at the second. The reply is b again and not
    // c: a step is counted from the question named, so a doubled request moves nobody on twice.
    const again = await student.send<QuestionStep>('nextQuestion', { questionId: a!.id })
    expect(again.questionData).toMatchObject({ instructions: 'b', questionNumber: 2 })
    // The text of c is missing, as it hasn't been reached and may not be opened. The list still
    // has an entry for it.
    expect((await student.list()).map(({ questionText }) => questionText)).toEqual(['a', 'b', undefined])
  })

  test('order, place, skips and bookmarks are there again at the next start', async () => {
    const options = { navigateQuestions: true, skipQuestions: true, randomizeQuestions: true }
    // With twelve questions in the first section, a fair shuffle leaves the stored order unchanged
    // once in 479,001,600 runs, so the comparison below can hardly fail by chance. With two, it
    // would fail half the time.
    const { server, maya, student, assessmentToken, quiz } = await runQuiz(options, 'abcdefghijkl', 'z')
    const skipped = student.question.id!
    await student.submit({ skipped: true })
    await student.send('flagQuestion', { questionId: skipped, flagged: true })
    await student.next()
    const again = await sit(server, maya.ask, assessmentToken, maya.userToken)
    // The second start is compared with the state after the skip: it brings the question that came
    // next, not the first one.
    expect(again.start).toMatchObject({ questionData: student.question, flaggedQuestionIds: [skipped] })
    const list = await again.list()
    const stored = questionsOf(quiz).map(({ id }) => id)
    expect(list[0]).toMatchObject({ questionId: skipped, skipped: true, numberOfRetriesRemaining: 1 })
    expect(list.map(({ questionId }) => questionId)).not.toEqual(stored)
    // Questions are mixed within their section: z is alone in the second and has to stay at the
    // end.
    expect(list.at(-1)?.questionId).toBe(stored.at(-1))
    expect(await again.goto(skipped)).not.toHaveProperty('feedBack')
  })

  // In the second column each group of signs is what is done on one question, plus for right and
  // minus for wrong. The third is the expected way by the questions' texts, with an exclamation
  // mark where one returned.
  test.each([
    ['a met threshold opens the next level', '+ - + +', 'abhz'],
    ['open questions return until it is met, and it is said', '- - - + + +', 'aba!b!hz'],
    ['with none open the section ends', '--- --- +', 'abz'],
  ])('%s', async (_, doings, way) => {
    const { teacher, deliver } = await openClass()
    const quiz = await makeAssessment(teacher, 'ab', 'z')
    const { id } = quiz.assessmentSections[0]!
    // One right answer opens the next level. In `- - - + + +` a and b are missed and return, a is
    // missed again, and b is right at its second showing; only then do h and z follow: `aba!b!hz`.
    const levels = QUESTION_LEVELS.map((level) => ({ level, correctAnswersForNextLevel: 1 }))
    await teacher('POST /assessmentSection/saveProperties', { id, assessmentId: quiz.id, leveled: true, levels })
    const hard = await saveQuestion(teacher, id, 'h', { level: QUESTION_LEVELS[1] })
    const options = { resubmitQuestions: true, showAnswerFeedback: true, navigateQuestions: true }
    const { student } = await deliver(quiz.id, options)
    // Free navigation doesn't reach into a level that isn't open yet, even with
    // `navigateQuestions` on.
    await expect(student.goto(hard.id)).rejects.toEqual(refused(ENGINE_REFUSALS.notAllowed))
    let asked = ''
    for (const signs of doings.split(' ')) {
      asked += student.question.instructions + (student.isReturned ? '!' : '')
      // Three signs on one question use up its attempts. After `--- ---` neither a nor b can
      // return, so the section ends without h.
      for (const sign of signs) await student.answer(sign === '+')
      await student.next()
    }
    // Compares the end as well: a way that went on after the last expected question would have the
    // right beginning and still an id.
    expect([asked, student.question.id]).toEqual([way, undefined])
  })

  test.each([
    ['a level asks for no more right answers than can be judged', true, 'h'],
    ['an essay doesn’t return for them', false, undefined],
  ])('%s', async (_, isRight, following) => {
    const { teacher, deliver } = await openClass()
    const quiz = await makeAssessment(teacher, 'a')
    const { id } = quiz.assessmentSections[0]!
    // Two right answers are asked for, but beside the essay there is only a to give one. Right on
    // a is therefore enough for h. When a is wrong, nothing that could be judged is left, and the
    // way ends without the essay coming back.
    const levels = QUESTION_LEVELS.map((level) => ({ level, correctAnswersForNextLevel: 2 }))
    await teacher('POST /assessmentSection/saveProperties', { id, assessmentId: quiz.id, leveled: true, levels })
    await saveQuestion(teacher, id, 'Why?', ESSAY)
    await saveQuestion(teacher, id, 'h', { level: QUESTION_LEVELS[1] })
    const { student } = await deliver(quiz.id, { skipQuestions: true })
    await student.answer(isRight)
    await student.next()
    await student.submit({ skipped: true })
    expect((await student.next()).instructions).toBe(following)
  })

  test.each([
    ['a wrong answer for which the teacher has given all points counts towards its level', false, 1, 'h'],
    ['a right one for which she has given none doesn’t', true, 0, undefined],
  ])('%s', async (_, isRight, score, following) => {
    const { teacher, deliver } = await openClass()
    const quiz = await makeAssessment(teacher, 'a')
    const [{ id } = { id: '' }] = quiz.assessmentSections
    const levels = QUESTION_LEVELS.map((level) => ({ level, correctAnswersForNextLevel: 1 }))
    await teacher('POST /assessmentSection/saveProperties', { id, assessmentId: quiz.id, leveled: true, levels })
    await saveQuestion(teacher, id, 'h', { level: QUESTION_LEVELS[1] })
    // There are no retries in this delivery, so the teacher's points alone decide whether the
    // level is met: 1 point for a wrong answer opens h, and 0 for a right one ends the way.
    const { student, manage } = await deliver(quiz.id, { scored: true })
    await student.answer(isRight)
    const scores = [{ studentAssessmentToken: student.token, questionId: student.question.id, score }]
    // Has to come before the next step, since the way is chosen from the scores at that moment.
    await manage('scoreStudentActivity', { scores })
    expect((await student.next()).instructions).toBe(following)
  })

  test.each([
    ['skipped', true],
    ['wrongly answered', false],
  ])('a %s question that its level needs is known for it after a reload, too', async (_, skipped) => {
    const { server, maya, teacher, deliver } = await openClass()
    const quiz = await makeAssessment(teacher, 'ab')
    const { id } = quiz.assessmentSections[0]!
    const levels = QUESTION_LEVELS.map((level) => ({ level, correctAnswersForNextLevel: 1 }))
    await teacher('POST /assessmentSection/saveProperties', { id, assessmentId: quiz.id, leveled: true, levels })
    await saveQuestion(teacher, id, 'h', { level: QUESTION_LEVELS[1] })
    const options = { skipQuestions: true, resubmitQuestions: true }
    const { student, assessmentToken } = await deliver(quiz.id, options)
    // Sits down anew as after a reload and reads only the reply to the start. The first `student`
    // object stays as it is and goes on from its own question.
    const isReturned = async () => (await sit(server, maya.ask, assessmentToken, maya.userToken)).start.isReturned
    const told = [await isReturned()]
    for (const _ of 'ab') {
      await (skipped ? student.submit({ skipped }) : student.answer(false))
      await student.next()
      told.push(await isReturned())
    }
    // The first showing of a and of b is no return. After both, the level still lacks its right
    // answer, so a comes back, and the reload has to say so.
    expect(told).toEqual([false, false, true])
  })

  test('it is known before a question is skipped whether it comes back', async () => {
    const { teacher, deliver } = await openClass()
    const quiz = await makeAssessment(teacher, 'a', 'z')
    const { id } = quiz.assessmentSections[0]!
    const levels = QUESTION_LEVELS.map((level) => ({ level, correctAnswersForNextLevel: 1 }))
    await teacher('POST /assessmentSection/saveProperties', { id, assessmentId: quiz.id, leveled: true, levels })
    await saveQuestion(teacher, id, 'h', { level: QUESTION_LEVELS[1] })
    const { student } = await deliver(quiz.id, { skipQuestions: true })
    const told: object = {}
    for (const _ of 'ahz') {
      const { instructions = '', isSkipFinal } = student.question
      // Read before answering. Skipping a would bring it back, as its level needs one right
      // answer; h has no level after it, and z is in a section without levels, so skipping those
      // is final. The right answers lead past all three.
      Object.assign(told, { [instructions]: isSkipFinal })
      await student.answer(true)
      await student.next()
    }
    expect(told).toEqual({ a: false, h: true, z: true })
  })

  test('a question that was jumped over in a level is offered at the end, and may be skipped', async () => {
    const { teacher, deliver } = await openClass()
    const quiz = await makeAssessment(teacher, 'ab')
    const [{ id } = { id: '' }] = quiz.assessmentSections
    const levels = QUESTION_LEVELS.map((level) => ({ level, correctAnswersForNextLevel: 1 }))
    await teacher('POST /assessmentSection/saveProperties', { id, assessmentId: quiz.id, leveled: true, levels })
    const { student } = await deliver(quiz.id, { navigateQuestions: true, skipQuestions: true })
    await student.goto(questionsOf(quiz)[1]!.id)
    await student.answer()
    // The step has to stand first in the array: its entries are evaluated in order, and
    // `isReturned` is set by `next`. It is false, for a was jumped over and never shown as missed.
    expect([await student.next(), student.isReturned]).toMatchObject([{ instructions: 'a' }, false])
  })
})

test('a pause halts the clock; at the end the server stops it and takes what was begun for half a minute', async () => {
  const { server, teacher, maya, deliver } = await openClass()
  const quiz = await makeAssessment(teacher, '')
  await saveQuestion(teacher, quiz.assessmentSections[0]!.id, 'Why?', ESSAY)
  const { student, manage, result } = await deliver(quiz.id, {
    timed: true,
    timedMin: 1,
    resubmitQuestions: true,
    navigateQuestions: true,
  })
  // Thirteen words against the 12 of `ESSAY`, with an attribute that must not be stored. While the
  // clock runs it is refused for its length, and the same text serves again after the end.
  const tooLong = { answer: `<p onclick="x()">${'word '.repeat(13)}</p>` }
  await expect(student.submit(tooLong)).rejects.toEqual(refused(ENGINE_REFUSALS.invalidAnswer))
  server.wait(10_000)
  await manage('pauseAssessment')
  await expect(student.answer()).rejects.toEqual(refused(ENGINE_REFUSALS.paused))
  server.wait(20_000)
  await manage('resumeAssessment')
  // Only running time counts: 10 seconds before the pause and 49 after it make 59 of the 60, so
  // one is left. The 20 seconds of the pause are not in it.
  server.wait(49_000)
  expect(await student.send('getQuestionSet')).toMatchObject({ remainingTime: 1, isOver: false })
  server.wait(1000)
  // The stop is sent by the server without a request from anyone, so the message is waited for in
  // real time, for at most five seconds.
  await vi.waitFor(() => expect(maya.heard.at(-1)?.body.data.timeIsUp).toBe(true), 5000)
  expect(maya.heard.map(({ body }) => body.type)).toEqual(['pause', 'resume', 'assessmentStop'])
  server.wait(30_000)
  // Exactly 30 seconds after the end, the last moment that is still in time. The text that was too
  // long before is taken now, as its writer can no longer shorten it.
  await student.submit(tooLong)
  // One more millisecond, and an answer is late. It is kept under `retries` and doesn't replace
  // the one that came in time.
  server.wait(1)
  expect(await student.answer()).toMatchObject({ isLate: true })
  // The stored text begins with a bare `<p>`: the attribute was taken out, although the length was
  // let through.
  expect((await result()).responses[0]).toMatchObject({
    answer: expect.stringMatching(/^<p>word /),
    retries: [{ isLate: true }],
  })
})

test('when time runs out, what a student has begun on a second device counts although the first has finished', async () => {
  const { server, student, result } = await runQuiz({ scored: true, timed: true, timedMin: 1 }, 'a')
  server.wait(60_000)
  await student.send('finishAssessment')
  // Finishing on one device doesn't close the half minute for the other. The answer arrives right
  // at the end of the 60 seconds, and its point is counted.
  expect(await student.answer()).not.toHaveProperty('isLate')
  expect(await result()).toMatchObject({ totalScore: 1 })
})

test('whom the teacher’s stop has interrupted hasn’t finished, though the page ends its work', async () => {
  const { student, manage, result } = await runQuiz({}, 'ab')
  await student.answer()
  await manage('stopAssessment')
  // The page sends this by itself after a stop, too. It must not turn somebody who had b still
  // open into one who has completed the test.
  await student.send('finishAssessment')
  expect(await result()).toMatchObject({ hasStarted: true, hasCompleted: false })
})

test('a late answer to an open question is kept, and counts once the teacher has scored it', async () => {
  const { server, student, manage, result } = await runQuiz({ scored: true, timed: true, timedMin: 1 }, 'ab')
  const [first, activityId] = [student.question.id, (await student.list())[1]!.questionId]
  await student.answer()
  await student.next()
  // 100 seconds is more than the minute and the 30 seconds after it, so the answer to b is late.
  // It is right, but gets no points on its own: the total stays at 1 until the teacher scores it
  // and makes it 2.
  server.wait(100_000)
  expect(await student.answer()).toMatchObject({ isLate: true, isOver: true })
  const late = { isLate: true, scoreStatus: 'SCORABLE', responseStatus: 'ANSWERED', score: '' }
  expect(await result()).toMatchObject({ totalScore: 1, responses: [{ questionId: first }, late] })
  await manage('scoreStudentActivity', {
    scores: [{ studentAssessmentToken: student.token, questionId: activityId, score: 1 }],
  })
  expect(await result()).toMatchObject({ totalScore: 2 })
})

test('a changed key, a deleted assessment and the end of the session change no result', async () => {
  const { teacher, session, student, quiz, result } = await runQuiz({ scored: true }, 'a')
  const [question] = questionsOf(quiz)
  // Turns the key around. The student's answer is built from the delivery's copy of the question,
  // and it must still be right by that copy after the original has changed.
  const activityOptions = question!.activityOptions!.map((option) => ({ ...option, correct: !option.correct }))
  await dataOf(teacher, 'POST /activity/save', { ...question, activityOptions })
  await dataOf(teacher, 'POST /assessmentSection/delete', { id: quiz.assessmentSections[0]!.id })
  await teacher('POST /session/stop', { sessionToken: session })
  await student.answer()
  expect(await result()).toMatchObject({ totalScore: 1 })
  // The assessment itself has lost its only section by now, so a new start fails, while the
  // delivery made from it earlier goes on.
  const empty = engine(teacher, 'startPreview', { assessmentId: quiz.id })
  await expect(empty).rejects.toEqual(refused(ENGINE_REFUSALS.noQuestions))
})

test('tokens that the class knows, or a classmate’s, prove nobody', async () => {
  const { server, student, assessmentToken, manage, quiz } = await runQuiz({ scored: true }, 'a')
  const noor = await attend(server, server.visitor(), { userName: 'Noor' })
  const absent = await server.signIn('student1')
  const notFound = refused(ENGINE_REFUSALS.notFound)
  // A student's token and a valid proof of somebody else don't go together. The reply is the same
  // as for a token that doesn't exist, so it doesn't tell that the work is there.
  await expect(student.send('getQuestionSet', { userToken: noor.userToken })).rejects.toEqual(notFound)
  await expect(engine(absent, 'getQuestionSet', { studentAssessmentToken: student.token })).rejects.toEqual(notFound)
  // The token of the delivery alone lets nobody in, neither a signed-in student who isn't in the
  // session nor a visitor without a name.
  for (const ask of [absent, server.visitor()])
    await expect(engine(ask, 'joinAssessment', { assessmentToken })).rejects.toEqual(notFound)
  const colleague = await server.signIn('teacher2')
  for (const operation of ['getAssessmentResultSnapshot', 'stopAssessment', 'deleteDeliveredAssessment'])
    await expect(manage(operation, {}, colleague)).rejects.toEqual(refused(MESSAGE_KEYS.accessDenied))
  await expect(engine(colleague, 'startPreview', { assessmentId: quiz.id })).rejects.toThrow('403')
})

test('a guest sees the pictures, goes on under the same name, and is known to the presenter by the same id', async () => {
  const server = await startTestServer()
  const teacher = await server.signIn('teacher')
  const quiz = await makeAssessment(teacher, '')
  const picture = server.files.add(Buffer.from('<svg/>'), { type: 'image/svg+xml', name: 'a.svg', isPublic: true })
  const path = `/resource/downloadResourceFile?resourceId=${picture.id}`
  await saveQuestion(teacher, quiz.assessmentSections[0]!.id, 'a', { metadata: { resourceUrl: `/fundara${path}` } })
  // Takes the file back from the public after the question was saved with it. From here on, a
  // guest who gets it can only have got it through the test: 403 before sitting down, 200 after.
  server.db.run('UPDATE resource_file SET is_public = 0 WHERE id = ?', picture.id)
  const { sessionCode, sessionToken, assessmentToken } = await deliverToGuests(teacher, quiz.id)

  const phone = server.visitor()
  const { userToken } = await join(phone, { userName: 'Kim', sessionCode })
  expect((await phone.download(path)).status).toBe(403)
  const first = await sit(server, phone, assessmentToken, userToken)
  expect((await phone.download(path)).status).toBe(200)
  // Makes the guest's arrival look very old. The name is still taken for another visitor, so age
  // alone doesn't free it.
  server.db.run('UPDATE class_session_member SET came_at = 0')
  expect((await server.visitor()('POST /classroom/session/join', { userName: 'Kim', sessionCode })).status).toBe(409)
  // Only now is the name free again, and the old `userToken` stops working for the assessment.
  // Whoever joins as kim next gets Kim's work: the names are compared without regard to capitals.
  await teacher('POST /session/disconnect', { userToken })
  await expect(first.list()).rejects.toEqual(refused(ENGINE_REFUSALS.notFound))
  const back = await attend(server, server.visitor(), { userName: 'kim', sessionCode })
  expect((await sit(server, back.ask, assessmentToken, back.userToken)).token).toBe(first.token)
  const { users } = await dataOf<{ users: ConnectedUser[] }>(teacher, 'POST /session/getusers', { sessionToken })
  const students = await engine(teacher, 'findStudents', { assessmentToken })
  // The presenter's list of connected users and the assessment's list of students must agree on
  // the id, or results could not be matched to the people in the session.
  expect(students).toMatchObject([{ id: users[0]?.sourceSystemUserId, firstName: 'Kim' }])
})

test('a game on a question’s card is open to those who take the test, as far as its teacher may play it', async () => {
  const server = await startTestServer()
  const [teacher, colleague] = [await server.signIn('teacher'), await server.signIn('teacher2')]
  const makeGame = (ask: Ask) =>
    dataOf<{ id: string }>(ask, 'POST /learningActivity', { name: 'Words', activityType: 'FLASH_CARD' })
  // One game of the teacher who gives the test and one of a colleague. Both are on the card, but
  // the test can pass on no more than its own teacher may open, so the second stays at 403.
  const games = [await makeGame(teacher), await makeGame(colleague)].map(({ id }) => id)
  const components = games.map((learningActivityId) => ({ type: 'learningActivity', blob: { learningActivityId } }))
  const cardJson = JSON.stringify({ id: 'card', components })
  const quiz = await makeAssessment(teacher, '')
  const creative = { activityType: QUESTION_TYPES.CREATIVE_RESPONSE, activityOptions: [{ cardJson }], score: 5 }
  await saveQuestion(teacher, quiz.assessmentSections[0]!.id, 'a', creative)
  const { sessionCode, assessmentToken } = await deliverToGuests(teacher, quiz.id)

  const phone = server.visitor()
  const { userToken } = await join(phone, { userName: 'Kim', sessionCode })
  // Gives the statuses in the order of `games`. It is called twice, before and after sitting down,
  // so that the 200 can be put down to taking the test.
  const open = () => Promise.all(games.map(async (id) => (await phone(`GET /learningActivity/${id}`)).status))
  expect(await open()).toEqual([403, 403])
  await sit(server, phone, assessmentToken, userToken)
  expect(await open()).toEqual([200, 403])
})

test('a guest who has sent as much as a student may in a day stores no more drawings, and others write by hand for a whole lesson', async () => {
  const server = await startTestServer()
  const teacher = await server.signIn('teacher')
  const quiz = await makeAssessment(teacher, '')
  const drawing = { activityType: QUESTION_TYPES.CREATIVE_RESPONSE, activityOptions: [], score: 5 }
  await saveQuestion(teacher, quiz.assessmentSections[0]!.id, 'a', drawing)
  const { sessionCode, assessmentToken } = await deliverToGuests(teacher, quiz.id)
  const come = async (ask: Ask, userName: string) =>
    sit(server, ask, assessmentToken, (await join(ask, { userName, sessionCode })).userToken)
  const guest = await come(server.visitor(), 'Kim')
  const student = await come(await server.signIn('student1'), 'Amara')
  const draw = (one: typeof guest, size: number) =>
    one.submit({ jsonAnswer: { components: [{ type: 'scribble', blob: { ink: 'a'.repeat(size) } }] } })

  // Books two gibibytes on the guest's token without sending them. After that even a drawing of
  // 100,000 characters is too much.
  spendAsLearner({ db: server.db, now: server.now() }, guest.token, 2 * 1024 ** 3)
  await expect(draw(guest, 100_000)).rejects.toEqual(refused(TOO_MUCH_SENT))
  // The amount belongs to one learner: Amara takes the same test and still sends nine million
  // characters at once. The line checks something by not being rejected.
  await draw(student, 9_000_000)
})

test('time in which the school was away is taken from nobody', async () => {
  const { server, teacher, student, quiz } = await runQuiz({ timed: true, timedMin: 2 }, 'a')
  const { db } = server
  const pupil = await server.signIn('student1')
  const idOf = (login: string) => db.value<string>('SELECT id FROM account WHERE login = ?', login)!
  // Homework has no delivery form here, so its two minutes come from the assessment's own
  // `allowedTime`; the one given in class has `timedMin`.
  await dataOf(teacher, 'POST /assessment/saveProperties', { id: quiz.id, title: 'Quiz', allowedTime: 2 })
  const actor = { db, now: 0, user: findUser(db, idOf('teacher'))!, newId: generateHouseId }
  const wish = { assessmentId: quiz.id, classId: classIdOf(server), studentIds: [idOf('student1')] }
  const homework = startSelfPaced(actor, wish)
  const own = await sit(server, pupil, homework.token)
  server.wait(30_000)
  // Has to be the same moment that the test server's clock shows after the wait, because these two
  // functions get their time from the caller and not from the server.
  const now = Date.UTC(2026, 8, 1, 8) + 30_000
  notePulse(db, now)
  server.wait(600_000)
  // The gap between the last pulse and now, 600 seconds, is given back to both kinds of delivery.
  // Of the 120 seconds 30 were used before it, so 90 are left; without it both would be long over.
  giveBackAwayTime(db, now + 600_000)
  expect(await student.answer()).toMatchObject({ remainingTime: 90, isOver: false })
  expect(await own.answer()).toMatchObject({ remainingTime: 90, isOver: false })
})

test.each([
  ['sleeps', 600_000],
  ['has its clock put back', -600_000],
])('a running test keeps its time while the school’s computer %s', async (_, leap) => {
  // The clock is held still from before the server starts, so the leap is the only change it sees.
  // It is put back when the test has ended, also after a failure.
  const start = Date.now()
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => start)
  onTestFinished(() => clock.mockRestore())
  const { teacher, deliver } = await openClass({ now: undefined })
  const { student } = await deliver((await makeAssessment(teacher, 'a')).id, { timed: true, timedMin: 2 })
  // Ten minutes forward would end a test of two minutes, and ten back would lengthen it. All 120
  // seconds are still there, so the remaining time can't simply be a difference of two `Date.now`
  // values.
  clock.mockImplementation(() => start + leap)
  expect(await student.send('getQuestionSet')).toMatchObject({ remainingTime: 120, isOver: false })
})

test('a pause holds from when it was pressed, and not from when a lost network let it through', async () => {
  const { server, teacher, student, assessmentToken, manage } = await runQuiz({ timed: true, timedMin: 2 }, 'a')
  // The header says how many milliseconds ago the button was pressed. Received at 60 seconds with
  // an age of 40, the pause holds from 20, and 100 of the 120 seconds remain.
  const pause = () =>
    teacher('POST /assessmentEngine/pauseAssessment', { assessmentToken }, { [REQUEST_HEADERS.age]: '40000' })
  server.wait(60_000)
  await pause()
  server.wait(600_000)
  await manage('resumeAssessment')
  expect(await student.send('getQuestionSet')).toMatchObject({ remainingTime: 100 })
  // Another device has paused and resumed it since.
  await pause()
  // No time has passed since the clock was resumed, so there is none for the late pause to give
  // back. Counted the full 40 seconds back, it would raise the rest to 140.
  await manage('resumeAssessment')
  expect(await student.send('getQuestionSet')).toMatchObject({ remainingTime: 100 })
  // The time away has been given back already.
  const now = Date.UTC(2026, 8, 1, 8) + 660_000
  // Pulse and return are at the same moment, so no time is given back here. What is tested is the
  // pause after it, which may not reach back beyond this point either.
  notePulse(server.db, now)
  giveBackAwayTime(server.db, now)
  await pause()
  await manage('resumeAssessment')
  expect(await student.send('getQuestionSet')).toMatchObject({ remainingTime: 100 })
})

test('at their own pace each student has their own clock, and can be reset', async () => {
  const server = await startTestServer()
  const { db } = server
  const [teacher, amara, ben] = await Promise.all((['teacher', 'student1', 'student2'] as const).map(server.signIn))
  const quiz = await makeAssessment(teacher!, 'a')
  await dataOf(teacher!, 'POST /assessment/saveProperties', { id: quiz.id, title: 'Quiz', allowedTime: 2 })
  const idOf = (login: string) => db.value<string>('SELECT id FROM account WHERE login = ?', login)!
  const actor = { db, now: 0, user: findUser(db, idOf('teacher'))!, newId: generateHouseId }
  const wish = { assessmentId: quiz.id, classId: classIdOf(server), studentIds: [idOf('student1')] }
  const { token } = startSelfPaced(actor, wish)
  // Ben belongs to the school but not to `studentIds`, and gets the same reply as for a delivery
  // that doesn't exist.
  await expect(sit(server, ben!, token)).rejects.toEqual(refused(ENGINE_REFUSALS.notFound))
  const student = await sit(server, amara!, token)
  server.wait(30_000)
  expect(await student.answer()).toMatchObject({ remainingTime: 90 })
  // Only the chosen student is counted, and not the whole class.
  expect(await countResponses(server, token)).toMatchObject({ numCorrect: 1, numStudentsDeliveredAssessment: 1 })
  // With the 30 seconds before, this uses up the two minutes. A new start then still succeeds, but
  // says that it is over and brings no question.
  server.wait(90_000)
  expect((await sit(server, amara!, token)).start).toMatchObject({ isOver: true, questionData: {} })
  // Empties the work and gives a full clock, while the token stays valid. That is why answers from
  // before have to be told apart by their `round`.
  resetStudent(db, student.token)
  expect((await sit(server, amara!, token)).start).toMatchObject({ remainingTime: 120 })
  // What was still on its way from before is no answer to the new round.
  const { round } = student.start
  // The round is the one from the first start. The answer is refused although the question and the
  // token are the same, and the counts after it show that nothing was stored.
  await expect(student.answer(true, { round })).rejects.toEqual(refused(ENGINE_REFUSALS.notAllowed))
  expect(await countResponses(server, token)).toMatchObject({ numCorrect: 0, numSkippedOrNotAnswered: 1 })
  // A page that is open from before finds its question refused, and goes on to the first one.
  resetStudent(db, student.token)
  // Nobody has sat down again after this reset, so there is no open question yet and the answer is
  // refused without any `round` in it. The step that follows opens the first one, and the clock is
  // full from there.
  await expect(student.answer()).rejects.toEqual(refused(ENGINE_REFUSALS.notAllowed))
  await student.next()
  expect(await student.answer()).toMatchObject({ remainingTime: 120 })
})

test('a teacher finds the assessments that were given without a class again, and nobody else does', async () => {
  const server = await startTestServer()
  const [teacher, colleague] = [await server.signIn('teacher'), await server.signIn('teacher2')]
  const quiz = await makeAssessment(teacher, 'a')
  // The preview is started first and must not appear in the list, which is checked to hold the
  // guests' delivery alone.
  await engine(teacher, 'startPreview', { assessmentId: quiz.id })
  const { assessmentToken } = await deliverToGuests(teacher, quiz.id)
  const list = async (ask: Ask) => (await dataOf<PollSessions>(ask, 'POST /class/getSessions')).assessments
  expect(await list(teacher)).toMatchObject([{ assessmentToken, isRunning: true }])
  await engine(teacher, 'stopAssessment', { assessmentToken })
  // Stopping changes only `isRunning`; the delivery stays in the list, so its results can still be
  // found.
  expect(await list(teacher)).toMatchObject([{ assessmentToken, isRunning: false }])
  expect(await list(colleague)).toEqual([])
})

test('a preview counts nowhere and goes after a day; the demo delivery stays', async () => {
  const server = await startTestServer()
  const teacher = await server.signIn('teacher')
  const { id: assessmentId } = await loadAssessment(teacher, demoAssessmentId(server.db))
  const { assessmentToken } = await engine<{ assessmentToken: string }>(teacher, 'startPreview', { assessmentId })
  await (await sit(server, teacher, assessmentToken)).answer()
  // The preview has an answer by now and is still not among the deliveries of the class. The one
  // that is listed came with the demo data.
  const listed = listClassDeliveries({ ...server, now: server.now() }, [classIdOf(server)])
  expect(listed).toMatchObject([{ assessmentName: 'Nature and numbers' }])
  const counts = await countResponses(server, listed[0]!.assessmentToken)
  // The product is above 0 only if both counts are, so the demo has something to show in each.
  expect(counts.numCorrectWithRetries * counts.numToBeManuallyScored).toBeGreaterThan(0)
  // 25 hours after the time at which the test server's clock starts, so the preview is more than a
  // day old. The older demo delivery has to survive the same call.
  endOverdue({ ...server, now: Date.UTC(2026, 8, 2, 9) })
  expect(server.db.all('SELECT token FROM delivery')).toEqual([{ token: listed[0]?.assessmentToken }])
})
