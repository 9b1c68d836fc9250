// @vitest-environment happy-dom
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import type {
  LearnerChannelService,
  LearnerMessageHandler,
  LearnerResponse,
} from '#classes/learner/session/LearnerChannelService.ts'
import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import { lang } from '#foundation/locale/lang.ts'
import { clearNotices } from '#foundation/notices/showNotice.ts'
import { openTestPage } from '#foundation/rest/testPage.ts'
import { root } from '#strings/root.ts'
import { resetStudent } from '#tenant-server/src/resources/assessmentEngine/selfPaced.ts'
import { makeAssessment, saveQuestion } from '#tenant-server/src/resources/assessments/testAssessments.ts'
import { PASSWORD } from '#tenant-server/src/testServer.ts'
import { showLeftText } from '#ui-kit/modals/showLeftText.tsx'
import { SAMPLES } from '../rules/sampleQuestions.ts'
import { AssessmentPlayerStore, type PlayerSetting } from './AssessmentPlayerStore.ts'
import { Drafts } from './Drafts.ts'
import { handInLeftDrafts } from './handInLeftDrafts.ts'
import { playerButtons } from './playerButtons.ts'

// With `spy: true` the real dialog still opens, so one test can read it in the document and
// another can check that it wasn't called.
vi.mock('#ui-kit/modals/showLeftText.tsx', { spy: true })

// Texts and stored drafts outlive a single test. The tests look for English words such as
// 'Finish', and a draft left behind would be taken up by the next player.
beforeEach(() => {
  Object.assign(lang, root)
  localStorage.clear()
})

/**
 * Stands for one open page. Two calls within a test act as two windows of one browser, because
 * they share `localStorage`; a test that wants another device empties the storage in between.
 */
async function play(setting: PlayerSetting) {
  const store = new AssessmentPlayerStore(setting)
  // Registered before the start, so that the line is closed even if starting fails.
  onTestFinished(() => store.line.close())
  await store.startAssessment()
  return store
}

/**
 * Chooses an option of the current question by its index, without submitting it. The `true` marks
 * the answer as one that the question takes; `more` adds fields to the chosen option.
 */
function choose(store: AssessmentPlayerStore, index: number, more: object = {}): void {
  store.setAnswer(true, {
    optionAnswers: [{ activityOptionId: store.currentQuestion.activityOptions![index]!.id, ...more }],
  })
}

/**
 * Looks the drafts up by the student's token, so the store must have been started. Windows of one
 * student get the same drafts.
 */
const draftsOf = ({ studentAssessmentToken }: AssessmentPlayerStore) => new Drafts(studentAssessmentToken!).all

const ESSAY = { activityType: QUESTION_TYPES.LONG_TEXT, activityOptions: [] }

/** A teacher's preview of two questions, or a given one, with a limit of one minute, on the real server. */
async function openPreview(more: object = {}, question?: object) {
  const { server, client } = await openTestPage('#!/drive')
  await client.post('login/submit', { userId: 'teacher', password: PASSWORD })
  const ask = await server.signIn('teacher')
  const { id, assessmentSections } = await makeAssessment(ask, question ? '' : 'ab')
  if (question) await saveQuestion(ask, assessmentSections[0]!.id!, 'Why do leaves fall?', question)
  // `more` comes last and so overrides these defaults. The limit of one minute is what the waits
  // below are measured against: `server.wait(70_000)` is ten seconds past the end.
  const settings = { allottedTime: 1, allowResubmitResponse: true, allowSkipQuestion: true, ...more }
  await client.post('assessment/saveProperties', { id, title: 'Quiz', ...settings })
  const { data } = await client.post<PlayerSetting>('assessmentEngine/startPreview', { assessmentId: id })
  const { assessmentToken } = data!
  // Counts the attempts of all students of this delivery. A second answer to the same question can
  // add a row, so the number is one of attempts and not of answered questions.
  const sql = 'SELECT 1 FROM attempt JOIN student_delivery ON token = student_token WHERE delivery_token = ?'
  return { server, assessmentToken, countAttempts: () => server.db.all(sql, assessmentToken).length }
}

test('an answer whose confirmation is lost is sent again after a reload, and counts once', async () => {
  const { assessmentToken, countAttempts } = await openPreview()
  const first = await play({ assessmentToken })
  choose(first, 0)
  const send = fetch
  // The request reaches the server, but its response never reaches the page. The answer is
  // therefore stored while the page still has to treat it as unconfirmed.
  vi.spyOn(globalThis, 'fetch').mockImplementationOnce(async (...request) => {
    await send(...request)
    return new Promise(() => {})
  })
  // Not awaited, since this promise can't settle. The wait for the stored attempt makes sure that
  // the reload comes after the server has the answer.
  void first.submitAnswer()
  await vi.waitFor(() => expect(countAttempts()).toBe(1))

  // Starting again sends the kept draft once more. The server still has one attempt, the draft is
  // gone, and the student stands at the second question.
  const second = await play({ assessmentToken })
  expect([second.currentQuestion.instructions, countAttempts(), draftsOf(second)]).toEqual(['b', 1, []])
})

test('while the next question is on its way, the student isn’t told that the answer waits', async () => {
  const { assessmentToken } = await openPreview()
  const store = await play({ assessmentToken })
  choose(store, 0)
  expect(store.holdsAnswer()).toBe(true)
  const send = fetch
  // The first request, with the answer, goes through; the second, for the next question, stays
  // open. This holds the store in the short state between the two, in which it is loading but no
  // longer holds an answer.
  const sent = vi
    .spyOn(globalThis, 'fetch')
    .mockImplementationOnce(send)
    .mockReturnValueOnce(new Promise(() => {}))
  void store.submitAnswer()
  await vi.waitFor(() => expect(sent).toHaveBeenCalledTimes(2))
  expect([store.loading, store.holdsAnswer()]).toEqual([true, false])
})

test('a phone on which a question was left open follows the device that has answered it', async () => {
  const { assessmentToken, countAttempts } = await openPreview({ allowResubmitResponse: false })
  // Both pages start before either answers, so the phone still shows the first question when the
  // other page submits it.
  const [phone, borrowed] = [await play({ assessmentToken }), await play({ assessmentToken })]
  choose(borrowed, 0)
  await borrowed.submitAnswer()
  choose(phone, 1)
  // With resubmitting off, the late choice adds no attempt. The phone moves on to 'b' as if its
  // own answer had counted, and its draft is removed rather than kept for another try.
  await phone.submitAnswer()
  expect([phone.currentQuestion.instructions, countAttempts(), draftsOf(phone)]).toEqual(['b', 1, []])
  clearNotices()
})

test.each([
  ['finishes', (store: AssessmentPlayerStore) => store.finishAssessment()],
  ['submits', (store: AssessmentPlayerStore) => store.submitAnswer()],
])(
  'a choice that was left on a phone is dropped when its student %s there after answering elsewhere',
  async (_, end) => {
    const { assessmentToken, countAttempts } = await openPreview()
    const phone = await play({ assessmentToken })
    choose(phone, 1)
    // The copy keeps what the phone has stored. Emptying the storage then lets the next player
    // start like another device, and assigning the copy later gives the phone its old draft back.
    const left = { ...localStorage }
    localStorage.clear()
    const laptop = await play({ assessmentToken })
    choose(laptop, 0)
    await laptop.submitAnswer()
    Object.assign(localStorage, left)
    await end(phone)
    // The one attempt is the laptop's. Had the phone's older choice been handed in as well, there
    // would be two, since this preview allows resubmitting.
    expect(countAttempts()).toBe(1)
    clearNotices()
  },
)

// The first answer is formatted text and is shown without its tags; the second keeps its `<br>` as
// typed characters. The dialog has to show the student's words in both cases, so its text is
// compared exactly.
test.each([
  ['<p>My long essay</p>', 'My long essay'],
  ['It is <br>.', 'It is <br>.'],
])('"%s" from one device is shown once more when an answer of another one counts', async (answer, words) => {
  const { assessmentToken } = await openPreview({ allowResubmitResponse: false })
  const laptop = await play({ assessmentToken })
  laptop.setAnswer(true, { answer })
  const left = { ...localStorage }
  localStorage.clear()
  const phone = await play({ assessmentToken })
  choose(phone, 0)
  await phone.submitAnswer()
  Object.assign(localStorage, left)
  // This player finds the laptop's draft for a question that the phone has already answered. As
  // the answer can't be replaced, finishing shows the text to the student instead of dropping it
  // silently.
  const reloaded = await play({ assessmentToken })
  await reloaded.finishAssessment()
  await vi.waitFor(() => expect(document.querySelector('.ov-left-text')?.textContent).toBe(words))
  document.querySelector<HTMLElement>('[data-answer="close"] button')!.click()
  await vi.waitFor(() => expect(document.querySelector('.ov-left-text')).toBeNull())
})

test('who comes back to a window goes on with what they have written in another one', async () => {
  const { server, assessmentToken } = await openPreview({}, ESSAY)
  const [first, second] = [await play({ assessmentToken }), await play({ assessmentToken })]
  first.setAnswer(true, { answer: '<p>Without light</p>' })
  // `takenUp` counts how often a window has taken over a text from elsewhere. Here it rises to 1,
  // and the text can be submitted as if it had been written in this window.
  second.takeUpAnswer()
  expect(second).toMatchObject({ currentAnswer: { answer: '<p>Without light</p>' }, canSubmit: true, takenUp: 1 })
  second.setAnswer(true, { answer: '<p>Without light they starve</p>' })
  // Taking up its own text changes nothing, so the second window stays at 1. The first one then
  // takes the longer text and submits that, not what it had written itself.
  second.takeUpAnswer()
  first.takeUpAnswer()
  await first.submitAnswer()
  expect([first.takenUp, second.takenUp]).toEqual([1, 1])
  expect(server.db.all('SELECT answer FROM attempt')).toContainEqual({
    answer: JSON.stringify({ answer: '<p>Without light they starve</p>' }),
  })
})

// `reverse` puts the second window, which typed last, in front. The result must not depend on
// which window learns of the end first.
test.each([
  ['typed last', (pages: AssessmentPlayerStore[]) => pages.reverse()],
  ['typed first', (pages: AssessmentPlayerStore[]) => pages],
])('a text that two windows show is handed in once; the one that %s hears of the end first', async (_, inOrder) => {
  const { server, assessmentToken } = await openPreview({}, ESSAY)
  const first = await play({ assessmentToken })
  first.setAnswer(true, { answer: '<p>Typed first</p>' })
  const second = await play({ assessmentToken })
  second.setAnswer(true, { answer: '<p>Typed last</p>' })
  server.wait(70_000)
  // The spy is shared by the whole file, so calls from earlier tests have to be forgotten before
  // this one checks that there were none.
  vi.mocked(showLeftText).mockClear()
  // One after the other, so that the second window meets an answer that has already been handed
  // in. The later text is stored once, and neither window offers a text as left over.
  for (const page of inOrder([first, second])) await page.timeOut()
  const taken = server.db.all('SELECT answer FROM attempt WHERE student_token = ?', first.studentAssessmentToken!)
  expect(taken).toEqual([{ answer: JSON.stringify({ answer: '<p>Typed last</p>' }) }])
  expect(showLeftText).not.toHaveBeenCalled()
})

test('an answer from before its student was let begin anew doesn’t count, and can be submitted once more', async () => {
  const { server, assessmentToken, countAttempts } = await openPreview()
  const before = await play({ assessmentToken })
  choose(before, 0)
  // Unlike a lost confirmation, this request doesn't reach the server at all. The submitted answer
  // exists just as a draft when the student is reset.
  vi.spyOn(globalThis, 'fetch').mockReturnValueOnce(new Promise(() => {}))
  void before.submitAnswer()
  resetStudent(server.db, before.studentAssessmentToken!)
  // The draft belongs to the time before the reset, so it isn't sent by itself. The choice can
  // still be submitted by the student.
  const reloaded = await play({ assessmentToken })
  expect([countAttempts(), reloaded.canSubmit]).toEqual([0, true])

  resetStudent(server.db, before.studentAssessmentToken!)
  localStorage.clear()
  // Another player begins anew after the second reset, while `reloaded` still belongs to the time
  // before it. Its first submission is therefore not counted but leaves the answer ready, and the
  // second one counts.
  await play({ assessmentToken })
  await reloaded.submitAnswer()
  expect([countAttempts(), reloaded.canSubmit]).toEqual([0, true])
  await reloaded.submitAnswer()
  expect(countAttempts()).toBe(1)
  clearNotices()
})

test.each([
  ['comes back to it', (page: AssessmentPlayerStore) => page.refresh()],
  ['skips a question', (page: AssessmentPlayerStore) => page.skipQuestion()],
  ['chooses a question', (page: AssessmentPlayerStore) => page.gotoQuestionById(page.questionSet[0]!.questionId)],
])('a page from before its student was let begin anew begins anew, too, once the student %s', async (_, go) => {
  const { server, assessmentToken, countAttempts } = await openPreview({ allowNavigateQuestionSet: true })
  const page = await play({ assessmentToken })
  // Brings the page to the second question. Without this step the later check for 'a' would hold
  // even if the page had ignored the reset.
  await page.skipQuestion()
  await page.refresh()
  resetStudent(server.db, page.studentAssessmentToken!)
  await go(page)
  expect(page.currentQuestion.instructions).toBe('a')
  choose(page, 0)
  // An answer that counts and leads on to 'b' shows that the page now works with the new run, and
  // doesn't merely display its first question.
  await page.submitAnswer()
  expect([page.currentQuestion.instructions, countAttempts()]).toEqual(['b', 1])
})

test('a summary that is closed once its student has begun anew elsewhere ends nothing there, and hands in nothing', async () => {
  const { server, assessmentToken, countAttempts } = await openPreview({ showSummaryOnAssessmentCompletion: true })
  const before = await play({ assessmentToken })
  // Skipping both questions leads to the summary. The ending is set by then, although the student
  // hasn't closed the summary yet.
  await before.skipQuestion()
  await before.skipQuestion()
  expect(before).toMatchObject({ showSummary: true, ending: 'COMPLETED' })
  resetStudent(server.db, before.studentAssessmentToken!)
  // Both players share the student's drafts, so the choice made here is visible to the old page.
  // Closing its summary must leave that draft alone: no attempt is stored, and one draft remains
  // for `anew` to submit.
  const anew = await play({ assessmentToken })
  choose(anew, 0)
  await before.finishAssessment()
  expect([before.hasFinished, countAttempts(), draftsOf(anew).length]).toEqual([true, 0, 1])
  await anew.submitAnswer()
  expect([anew.currentQuestion.instructions, countAttempts()]).toEqual(['b', 1])
})

test('a player that has gone as its end is confirmed takes nothing from what stands in its place', async () => {
  const { assessmentToken } = await openPreview()
  const onAssessmentFinish = vi.fn()
  const page = await play({ assessmentToken, onAssessmentFinish })
  // Taken before the spy is set. The mock stays in place for all requests, so calling `fetch`
  // inside it would call the mock again without end.
  const send = fetch
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (...request) => {
    const answer = await send(...request)
    // The player goes after the server has confirmed the end but before the page receives the
    // answer. It counts as finished, yet the callback isn't called, because something else may
    // already stand in its place.
    if (String(request[0]).includes('finishAssessment')) await page.exitAssessment()
    return answer
  })
  await page.finishAssessment()
  expect([page.hasFinished, onAssessmentFinish.mock.calls]).toEqual([true, []])
})

test('an answer whose page was closed too early is handed in by another page, which leaves what is only begun', async () => {
  const { assessmentToken, countAttempts } = await openPreview({ allowNavigateQuestionSet: true })
  const closed = await play({ assessmentToken })
  // Leaves two kinds of draft: the choice for the first question is merely begun, whereas the one
  // for the second is submitted but, with its request held up, not stored.
  choose(closed, 0)
  await closed.skipQuestion()
  choose(closed, 1)
  vi.spyOn(globalThis, 'fetch').mockReturnValueOnce(new Promise(() => {}))
  void closed.submitAnswer()
  const drafts = new Drafts(closed.studentAssessmentToken!)
  expect([drafts.hasSubmitted, countAttempts()]).toEqual([true, 0])
  // Of the two drafts the submitted one is handed in, which makes one attempt. The begun one
  // stays, as its student may still be working on it.
  await handInLeftDrafts([closed.studentAssessmentToken!], { withSubmitted: true })
  expect([drafts.hasSubmitted, countAttempts(), drafts.all.length]).toEqual([false, 1, 1])
})

test('the page’s timer ends nothing by itself; at the school’s end every begun answer is handed in', async () => {
  const { server, assessmentToken, countAttempts } = await openPreview()
  // The callback returns the number of attempts at the moment it is called. This checks the order
  // as well: both answers must be stored before the page hears of the end.
  const onAssessmentFinish = vi.fn(countAttempts)
  const store = await play({ assessmentToken, onAssessmentFinish })
  choose(store, 0)
  await store.skipQuestion()
  choose(store, 1)
  server.wait(55_000)
  // Five of the sixty seconds are left by the server's clock, so this call corrects the page's
  // clock and hands in nothing. The same call after five more seconds ends the assessment.
  await store.timeOut()
  expect([store.canSubmit, store.clock.remainingTime, countAttempts()]).toEqual([true, 5, 0])
  server.wait(5000)
  await store.timeOut()
  expect(onAssessmentFinish).toHaveBeenCalledExactlyOnceWith('TIME_IS_UP', false)
  expect(onAssessmentFinish).toHaveReturnedWith(2)
})

// With a limit of 60 seconds, the first page comes back 10 seconds after the end and the second
// 40. Both answers are stored, but the second is marked late, and its student is told so by one
// notice.
test.each([
  ['shortly after', 70_000, 0],
  ['long after', 100_000, 1],
])('a page that is reloaded %s the end hands in what was begun', async (_, wait, late) => {
  const { server, assessmentToken, countAttempts } = await openPreview()
  const left = await play({ assessmentToken })
  choose(left, 0)
  server.wait(wait)
  const onAssessmentFinish = vi.fn()
  // The start itself hands in the draft and reports the end, so everything can be checked as soon
  // as `play` returns.
  const reloaded = await play({ assessmentToken, onAssessmentFinish })
  expect([onAssessmentFinish.mock.calls.length, countAttempts(), draftsOf(reloaded)]).toEqual([1, 1, []])
  expect(server.db.all('SELECT 1 FROM attempt WHERE is_late')).toHaveLength(late)
  // Pages of earlier tests may still say that their school has gone.
  const notices = [...document.querySelectorAll('.ov-notice .ov-grow')].map((notice) => notice.textContent)
  const told = 'Your answer came after the end. Your teacher sees it, and decides whether it counts.'
  expect(notices.filter((text) => text === told)).toHaveLength(late)
  clearNotices()
})

test('a tag that was typed for an answer is handed in, too', async () => {
  const { server, assessmentToken, countAttempts } = await openPreview({}, { activityType: QUESTION_TYPES.SHORT_TEXT })
  const store = await play({ assessmentToken })
  // Read as markup this answer would be empty. In a short text it is what the student typed, so it
  // has to count as an answer.
  store.setAnswer(true, { answer: '<br>' })
  server.wait(70_000)
  await store.timeOut()
  expect(countAttempts()).toBe(1)
})

test('an answer that is submitted after the end says that time is up', async () => {
  const { server, assessmentToken } = await openPreview({ showSummaryOnAssessmentCompletion: true })
  const store = await play({ assessmentToken })
  choose(store, 0)
  server.wait(70_000)
  // No timer has told the page of the end; it learns of it by submitting. The summary then has the
  // ending 'TIME_IS_UP' rather than 'COMPLETED'.
  await store.submitAnswer()
  expect(store).toMatchObject({ showSummary: true, ending: 'TIME_IS_UP' })
})

test('what was chosen and not submitted counts at the end of the way, in place of an earlier answer too', async () => {
  const { assessmentToken, countAttempts } = await openPreview({ allowNavigateQuestionSet: true })
  const onAssessmentFinish = vi.fn(countAttempts)
  const store = await play({ assessmentToken, onAssessmentFinish })
  const first = store.currentQuestion.id!
  choose(store, 0)
  await store.submitAnswer()
  // Begun on the second question and left there, while the student goes back to change the first
  // answer.
  choose(store, 0)
  await store.gotoQuestionById(first)
  choose(store, 1)
  await store.gotoNextQuestion()
  // Moving between the questions stores nothing, so the first submission is still the one attempt.
  expect([store.currentQuestion.instructions, countAttempts()]).toEqual(['b', 1])
  // Skipping the last question ends the way and hands in both drafts. Together with the earlier
  // answer that makes three attempts: two for the first question and one for the second, though it
  // was skipped.
  await store.skipQuestion()
  expect(onAssessmentFinish).toHaveBeenCalledExactlyOnceWith('COMPLETED', false)
  expect(onAssessmentFinish).toHaveReturnedWith(3)
})

test('a text that its question doesn’t take holds its writer back, leaves the earlier answer, and can be copied', async () => {
  const { assessmentToken, countAttempts } = await openPreview({ allowNavigateQuestionSet: true })
  const store = await play({ assessmentToken })
  const first = store.currentQuestion.id!
  choose(store, 0)
  await store.submitAnswer()
  choose(store, 0)
  await store.gotoQuestionById(first)
  // The `false` marks a text that the question doesn't take. It stays open instead of replacing
  // the choice submitted before, which is why the summary counts one open question.
  store.setAnswer(false, { answer: '<p>A much longer ending</p>' })
  await store.gotoNextQuestion()
  await store.submitAnswer()
  expect(store).toMatchObject({ showSummary: true, openCount: 1 })
  const finished = store.finishAssessment()
  // Until the dialog is there, the lookup gives null and the click throws, which makes `waitFor`
  // try again. Finishing waits for this answer, so it can't be awaited earlier.
  await vi.waitFor(() => document.querySelector<HTMLElement>('[data-answer="yes"] button')!.click())
  await finished
  await vi.waitFor(() => expect(document.body.textContent).toContain('A much longer ending'))
  // The two attempts are the submitted choices. The refused text isn't stored but shown, so that
  // it can be copied.
  expect(countAttempts()).toBe(2)
  document.querySelector<HTMLElement>('[data-answer="close"] button')!.click()
})

test('before it is handed in, what was begun is no skipped question to the student', async () => {
  const settings = { allowNavigateQuestionSet: true, showSummaryOnAssessmentCompletion: true }
  const { assessmentToken, countAttempts } = await openPreview(settings)
  const store = await play({ assessmentToken })
  choose(store, 0)
  await store.skipQuestion()
  await store.skipQuestion()
  // The first question was skipped with a choice on it and is told as answered, although the
  // server has no attempt yet. The second had none and is told as skipped.
  const told = store.questionSet.map(({ questionStatus, skipped }) => [questionStatus, skipped])
  expect([store.showSummary, countAttempts(), told]).toEqual([
    true,
    0,
    [
      ['ANSWERED', false],
      [undefined, true],
    ],
  ])
})

test('the authoring application is asked by number, and gets its own forms of answers', async () => {
  const questions = [SAMPLES.trueFalse, SAMPLES.choice, SAMPLES.scale]
  // Stands in for the channel to the authoring application: the store asks for a number, and the
  // question comes back as a message to the listeners.
  const listeners = new Set<LearnerMessageHandler>()
  const [asked, answers]: [number[], unknown[]] = [[], []]
  const presenter: Partial<LearnerChannelService> = {
    listen: (listener) => listeners.add(listener) && (() => void listeners.delete(listener)),
    sendScriboraqAssessmentResponse: async ({ data }: LearnerResponse) => void answers.push(data.optionAnswers),
    getScriboraqQuestion(questionNumber) {
      asked.push(questionNumber)
      const data = { ...questions[questionNumber - 1], questionNumber }
      // The loop runs over a copy, so that a listener added while a message is handled doesn't get
      // the same message.
      for (const listener of [...listeners]) listener('userSession', { type: 'questionGet', data })
    },
  }
  const [onActivitySkipped, onAssessmentFinish] = [vi.fn(), vi.fn()]
  const store = await play({
    ...{ assessmentToken: 'token', sourceSystem: 'Scriboraq', onActivitySkipped, onAssessmentFinish },
    assessmentDetails: { questionCount: 3, allowSkipQuestion: true },
    communicator: presenter as LearnerChannelService,
  })
  choose(store, 1)
  await store.submitAnswer()
  await store.skipQuestion()
  choose(store, 0, { matchingContainerName: 0 })
  await store.submitAnswer()
  // Numbers start at 1. After the third question the store asks for 0, for which the sample list
  // has nothing, so the message carries just the number.
  expect(asked).toEqual([1, 2, 3, 0])
  // Answers are translated on their way out: the second option becomes its letter 'False', and
  // container 0 is sent as 1. The skipped question sends no answer.
  expect(answers).toMatchObject([[{ letter: 'False' }], [{ matchingContainerName: 1 }]])
  expect(onActivitySkipped).toHaveBeenCalledExactlyOnceWith(2)
  expect(onAssessmentFinish).toHaveBeenCalled()
})

test('once the last question has its feedback, the way on says that it finishes', async () => {
  const { assessmentToken } = await openPreview({ allowResubmitResponse: false, showFeedback: true })
  const store = await play({ assessmentToken })
  const found = []
  // One round for each question. With feedback on, submitting keeps the store at its question, so
  // the buttons are read before `gotoNextQuestion` leads on.
  for (const _ of 'ab') {
    choose(store, 0)
    await store.submitAnswer()
    const { showNext, nextFinishes } = playerButtons(store)
    found.push([store.currentQuestion.instructions, showNext, nextFinishes])
    await store.gotoNextQuestion()
  }
  expect(found).toEqual([
    ['a', true, false],
    ['b', true, true],
  ])
})

test('who has left questions out can go back to them, and finishes only by saying so', async () => {
  const { assessmentToken } = await openPreview({ allowNavigateQuestionSet: true })
  const onAssessmentFinish = vi.fn()
  const store = await play({ assessmentToken, onAssessmentFinish })
  await store.skipQuestion()
  // Skipping the last question doesn't finish here. As the student may navigate, the summary opens
  // with both questions still open.
  await store.skipQuestion()
  expect(store).toMatchObject({ showSummary: true, openCount: 2 })
  // Finishes, clicks the button with the given text and returns how often the end has been
  // reported so far. The missing button makes `find()!.click()` throw, so `waitFor` repeats it
  // until the dialog is shown.
  const finish = async (answer: string) => {
    const finished = store.finishAssessment()
    const find = () => Array.from(document.querySelectorAll('button')).find(({ textContent }) => textContent === answer)
    await vi.waitFor(() => find()!.click())
    await finished
    return onAssessmentFinish.mock.calls.length
  }
  // The calls run in this order: going on reports no end and leaves the store able to ask again,
  // after which 'Finish' reports one.
  expect([await finish('Go on answering'), await finish('Finish')]).toEqual([0, 1])
})

test('when time runs out, the student is no longer asked whether to go on answering', async () => {
  const { assessmentToken } = await openPreview({ allowNavigateQuestionSet: true })
  const store = await play({ assessmentToken })
  await store.skipQuestion()
  await store.skipQuestion()
  // Stays pending while the dialog waits for an answer.
  const finished = store.finishAssessment()
  await vi.waitFor(() => expect(document.body.textContent).toContain('Go on answering'))
  // No button is clicked in this test. `timeOut` has to close the dialog itself, or the wait for
  // `finished` would hang.
  void store.timeOut()
  await finished
  await vi.waitFor(() => expect(document.body.textContent).not.toContain('Go on answering'))
})
