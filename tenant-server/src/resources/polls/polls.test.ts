/*
 * Drives polls from the question to the deleted results on a test server, with a teacher over
 * HTTP, the teacher's page on the bus, and learners on both ways. Most tests begin with openClass,
 * whose helpers share one server and one running session: ask starts a poll, answer and send speak
 * over the bus, and read shows what the teacher gets. The server's clock is moved by server.wait,
 * so time limits can be met to the millisecond. A few tests call answerPoll or deletePolls
 * directly, with a call that they put together themselves.
 */
import { once } from 'node:events'
import { request } from 'node:http'
import { expect, test, vi } from 'vitest'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { POLL_KINDS, type PollKind } from '#presenter/polls/service/pollKinds.ts'
import type { PollSessions } from '../../../contract/classes.ts'
import { POLL_REFUSALS } from '../../../contract/polls.ts'
import type { UserSessionStatus } from '../../../contract/sessions.ts'
import { attend, startClass } from '../../bus/testBus.ts'
import { packText } from '../../codec/packText.ts'
import { unpackRecord } from '../../codec/unpackText.ts'
import { plansOf } from '../../store/testPlans.ts'
import { type Ask, formWith, startTestServer } from '../../testServer.ts'
import { dataOf, idOf } from '../classes/testClasses.ts'
import type { Reader } from '../drive/core/Entry.ts'
import { findEntry } from '../drive/core/findEntry.ts'
import { removeEntry } from '../drive/core/removeEntry.ts'
import { rightsOf } from '../drive/core/rightsOf.ts'
import { updateEntry } from '../drive/core/updateEntry.ts'
import { actorFor } from '../drive/testDrive.ts'
import { write } from '../feed/testFeed.ts'
import { EMPTY_CONTENT } from '../learningActivities/records.ts'
import { createActivity } from '../learningActivities/saveActivity.ts'
import { spendAsLearner } from '../sessions/spendAsLearner.ts'
import { endExpired } from '../sessions/stopSession.ts'
import { answerPoll } from './answerPoll.ts'
import { deletePolls } from './deletePolls.ts'
import { readSentAnswer } from './readSentAnswer.ts'

const PHOTO = 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg=='
const PICTURE = '<svg xmlns="http://www.w3.org/2000/svg" width="4" height="4"/>'
const OPTIONS = ['A', 'B', 'C'].map((optionText) => ({ id: `option-${optionText}`, optionText }))

interface ReadPoll {
  status: string
  card: object
  responses: { id: string; answer?: string; userName: string; from: string; responseTime: number }[]
  silentUsers: { userName: string }[]
}

/** A running class with Maya and Noor in it. */
async function openClass() {
  const server = await startTestServer()
  const { teacher, page, session } = await startClass(server)
  page.listen(session, `${session}.presenter`)
  const maya = await attend(server, server.visitor(), { userName: 'Maya' })
  const noor = await attend(server, server.visitor(), { userName: 'Noor' })
  // What is in more comes last and replaces the usual fields, so a test can send options or a type
  // that the server must refuse. Without it, only a multiple poll has options.
  const start = (kind: PollKind, more: object = {}) => {
    const activityOptions = kind === 'multiple' ? OPTIONS : []
    const pollQuestion = {
      sessionToken: session,
      activityType: { id: POLL_KINDS[kind].typeId },
      activityOptions,
      ...more,
    }
    return teacher('POST /poll/startPollQuestion', { pollQuestion })
  }
  const ask = async (kind: PollKind, more?: object) => ((await start(kind, more)).data as { pollId: string }).pollId
  // Packs the data as text, as hearPollMessage unpacks it. The answer helper reads the last
  // message heard right after this, so the confirmation has to be awaited here.
  const send = async ({ bus }: Pick<typeof page, 'bus'>, type: string, data: object) => {
    bus.send(`${session}.SERVER`, { type, data: packText(JSON.stringify(data)) })
    await bus.confirm()
  }
  /** The refusal that a learner hears for an answer over the bus, or "stored". */
  const answer = async (learner: typeof maya, activityId: string, data: object) => {
    const id = generateHouseId()
    // The spread comes last, so data may bring its own id, to send one answer twice, or another
    // from, to pose as a classmate.
    await send(learner, 'questionResponse', { id, activityId, from: learner.userToken, ...data })
    // The receipt is the last message that the learner has heard. A refusal is given back by its
    // key, a receipt without one as stored, and any other message as false.
    const { type, data: receipt } = learner.heard.at(-1)!.body
    return type === 'pollResponseSaved' && (receipt.refusal ?? 'stored')
  }
  const read = async (pollId: string, latestResponsesOnly = false) =>
    (await teacher('POST /lessonSession/findPollById', { pollId, latestResponsesOnly })).data as ReadPoll
  // Published on the session's own channel, by the teacher's page unless a learner is handed in to
  // show that this changes nothing.
  const pause = async (type: 'pause' | 'resume', { bus } = page) => {
    bus.publish(session, { type, data: {} })
    await bus.confirm()
  }
  const statusOf = async ({ ask: visitor, userToken }: typeof maya) => {
    const status = (await visitor('POST /classroom/session/getUserSessionStatus', { userToken }))
      .data as UserSessionStatus
    return { paused: status.paused, poll: status.compressedPollData && unpackRecord(status.compressedPollData) }
  }
  const share = (pollId: string) => {
    const sql = 'SELECT id FROM post WHERE seq IN (SELECT post_seq FROM post_attachment WHERE id = ?)'
    return teacher('POST /feed/shareActivity', server.db.one(sql, pollId))
  }
  return { server, teacher, page, session, maya, noor, start, ask, send, answer, read, pause, statusOf, share }
}

const typesHeard = ({ heard }: { heard: { body: { type?: string } }[] }) => heard.map(({ body }) => body.type)

test('two children at one device, each in a tab, both get the question', async () => {
  const { server, maya, ask } = await openClass()
  // Dana attends with Maya's cookies, which makes both members of one device. The userToken in the
  // request then says which of the two asks.
  const dana = await attend(server, maya.ask, { userName: 'Dana' })
  const id = await ask('text')
  const fetchAs = async ({ userToken }: typeof maya) =>
    (await maya.ask('POST /poll/findPollQuestion', { id, userToken })).status
  expect([await fetchAs(maya), await fetchAs(dana)]).toEqual([200, 200])
})

test('an answer that a button on the card brings out comes only to learners who have that button', async () => {
  const { maya, ask } = await openClass()
  const components = [
    { type: 'text', styles: {}, blob: { content: '<p>How much is green?</p>' } },
    { type: 'text', styles: { visibility: 'hidden' }, blob: { content: '<p>Two fifths</p>' } },
  ]
  const read = async (kind: PollKind) => {
    const id = await ask(kind, { card: { components } })
    return JSON.stringify((await maya.ask('POST /poll/findPollQuestion', { id })).data)
  }
  // The JSON is one line, so the look-ahead covers all that follows the question. A text poll
  // loses the hidden component on the way to the learner, and a creative one keeps it.
  expect(await read('text')).toMatch(/How much(?!.*Two fifths)/)
  expect(await read('creative')).toMatch(/How much.*Two fifths/)
})

test('a poll is announced by its id, and learners fetch it with their own answers and without notes', async () => {
  const { maya, noor, ask, answer, statusOf, server } = await openClass()
  const id = await ask('multiple', {
    lessonId: 'offline',
    card: { type: 'STANDALONE', notes: 'It is B', name: 'Angles' },
  })
  // Noor answers before Maya fetches, so that there is an answer which could show up in Maya's
  // question.
  await answer(noor, id, { optionAnswers: [{ activityOptionId: 'option-B' }] })
  await maya.bus.confirm()
  expect(maya.heard.map(({ body }) => body)).toMatchObject([{ type: 'questionStart', data: { id } }])
  const { data } = await maya.ask('POST /poll/findPollQuestion', { id })
  expect(data).toMatchObject({ id, activityOptions: OPTIONS, card: { name: 'Angles' }, responses: [] })
  expect(JSON.stringify(data)).not.toMatch(/It is B|Noor/)
  expect((await noor.ask('POST /poll/findPollQuestion', { id })).data).toMatchObject({
    responses: [{ optionAnswers: [{ activityOptionId: 'option-B' }] }],
  })
  // toEqual allows no further field, so the status can carry neither the card nor answers.
  expect((await statusOf(maya)).poll).toEqual({
    id,
    lessonId: 'offline',
    status: 'STARTED',
    isPaused: false,
    presenterVersion: '5.3.0',
  })
  expect((await server.visitor()('POST /poll/findPollQuestion', { id })).status).toBe(403)
})

test.each<[string, PollKind, object]>([
  ['one option', 'multiple', { activityOptions: OPTIONS.slice(0, 1) }],
  ['options with one id', 'multiple', { activityOptions: [OPTIONS[0], OPTIONS[0]] }],
  ['a scale of three', 'scale', { activityOptions: OPTIONS }],
  ['a type that is no poll', 'text', { activityType: { id: 'essay' } }],
])('a poll with %s is refused, and the running one goes on', async (_, kind, more) => {
  const { start, ask, read } = await openClass()
  // Starting a poll ends the one before, so the refusal has to come before that happens; the last
  // line checks it on this one.
  const running = await ask('text')
  expect(await start(kind, more)).toMatchObject({ status: 400, errorMsgKeys: [POLL_REFUSALS.invalidPoll] })
  expect((await read(running)).status).toBe('STARTED')
})

test('the server says who has answered and when, and stores an answer once', async () => {
  const { server, page, maya, noor, ask, answer, read } = await openClass()
  const pollId = await ask('multiple')
  server.wait(5000)
  // All that a learner could claim about sender and time. None of it may reach the results, where
  // Maya stands with 5000 milliseconds, the wait above, and not with 1e9.
  const forged = { from: noor.userToken, userIdentifier: noor.userToken, userName: 'Noor', responseTime: 1e9 }
  const first = { id: 'first', optionAnswers: [{ activityOptionId: 'option-A' }], ...forged }
  expect(await answer(maya, pollId, first)).toBe('stored')
  // Only id is given here, and the answer is read back with both id and activityOptionId. It comes
  // at the same moment as the first and is stored at 5001, which keeps the two in order.
  await answer(maya, pollId, { optionAnswers: [{ id: 'option-C' }] })
  // The id is Maya's and known already, so the reply is stored and no row is added. From Noor the
  // same id is refused, as it belongs to somebody else's answer.
  expect(await answer(maya, pollId, first)).toBe('stored')
  expect(await answer(noor, pollId, first)).toBe(POLL_REFUSALS.invalidAnswer)

  const mayas = { from: maya.userToken, userIdentifier: maya.userToken, userName: 'Maya' }
  const last = { ...mayas, responseTime: 5001, optionAnswers: [{ id: 'option-C', activityOptionId: 'option-C' }] }
  expect((await read(pollId)).responses).toMatchObject([{ ...mayas, id: 'first', responseTime: 5000 }, last])
  expect((await read(pollId, true)).responses).toMatchObject([last])
  await page.bus.confirm()
  // Maya sent three messages, but the repeated one is not announced again.
  expect(typesHeard(page).filter((type) => type === 'questionResponse')).toHaveLength(2)
  expect(typesHeard(noor)).not.toContain('questionResponse')
})

test('for a minute after a poll has ended, answers that had no way to the school still count', async () => {
  const { server, page, maya, noor, ask, send, answer, read } = await openClass()
  const id = await ask('text')
  await send(page, 'pollStop', { id })
  // The stop brings the presenter no receipt, so the test asks until it shows.
  await vi.waitFor(async () => expect((await read(id)).status).toBe('STOPPED'))
  server.wait(59_000)
  expect(await answer(maya, id, { answer: 'On its way' })).toBe('stored')
  // 59,000 and 1,000 make exactly 60,000 milliseconds since the stop, which is already too late:
  // the minute excludes its end.
  server.wait(1000)
  expect(await answer(noor, id, { answer: 'Too late' })).toBe(POLL_REFUSALS.stopped)
  expect((await read(id)).responses).toMatchObject([{ answer: 'On its way' }])
})

test('of what wasn’t submitted only a drawing counts, and only for a student without an answer', async () => {
  const { maya, noor, ask, answer, read } = await openClass()
  const text = await ask('text')
  expect(await answer(maya, text, { answer: 'Half ty', isDraft: true })).toBe(POLL_REFUSALS.stopped)
  const creative = await ask('creative')
  const draw = (learner: typeof maya, name: string, isDraft: boolean) =>
    answer(learner, creative, { jsonAnswer: { name }, isDraft })
  await draw(maya, 'Pond', false)
  // Maya's draft comes after Pond was submitted and leaves it standing. Noor has given nothing
  // else, so that draft becomes the answer.
  for (const learner of [maya, noor]) await draw(learner, 'In progress', true)
  expect((await read(creative)).responses).toMatchObject([
    { jsonAnswer: { name: 'Pond' }, userName: 'Maya' },
    { jsonAnswer: { name: 'In progress' }, userName: 'Noor' },
  ])
})

test('when the class ends with a poll, answers that are on their way still count for a minute, from their writer alone', async () => {
  const { server, teacher, session, maya, noor, ask, read } = await openClass()
  const activityId = await ask('text')
  // The first learner lends the cookies and the second the token in from, so the two can differ.
  // Noor's cookies with Maya's token must not write in Maya's name.
  const send = async ({ ask: visitor }: typeof maya, { userToken: from }: typeof maya) => {
    const pollQuestionResponse = { id: generateHouseId(), activityId, from, answer: 'A heron' }
    return (await visitor('POST /poll/sendPollResponse', { pollQuestionResponse })).status
  }
  server.wait(10_000)
  await teacher('POST /session/stop', { sessionToken: session })
  server.wait(30_000)
  // The sweep for expired sessions runs 30 seconds after the stop and must leave the members
  // alone, as late answers still need them. server.now is a function, while the call takes a
  // number.
  endExpired({ ...server, now: server.now() })
  expect([await send(noor, maya), await send(maya, maya)]).toEqual([403, 200])
  expect((await read(activityId)).responses).toMatchObject([{ answer: 'A heron', userName: 'Maya' }])
  expect((await maya.ask('POST /session/rejoin', { userToken: maya.userToken })).status).toBe(403)
  server.wait(30_000)
  // With 30 + 30 seconds the minute is over, and the same sweep takes the last members away.
  endExpired({ ...server, now: server.now() })
  expect(server.db.one('SELECT 1 FROM class_session_member')).toBeUndefined()
})

test('when the class ends with a poll, the long drawing of a guest still counts', async () => {
  const { server, teacher, session, maya, ask, read } = await openClass()
  const activityId = await ask('creative')
  server.wait(10_000)
  await teacher('POST /session/stop', { sessionToken: session })
  // As a learner's page does at once.
  await maya.ask('POST /classroom/session/leave', { userToken: maya.userToken })
  // 300,000 characters are more than the 256 × 1024 = 262,144 of a message on the bus, so this
  // goes by a request. The guest has left by then, and the cookies still have to identify the
  // writer.
  const jsonAnswer = { components: [{ type: 'scribble', blob: { ink: 'a'.repeat(300_000) } }] }
  const pollQuestionResponse = { id: generateHouseId(), activityId, from: maya.userToken, jsonAnswer }
  expect((await maya.ask('POST /poll/sendPollResponse', { pollQuestionResponse })).errorMsgKeys).toEqual([])
  expect((await read(activityId)).responses).toMatchObject([{ userName: 'Maya' }])
})

test('a drawing that takes more than a minute over a weak network counts as given when it left the phone', async () => {
  const { server, page, maya, ask, send, read } = await openClass()
  const activityId = await ask('creative')
  server.wait(10_000)
  await send(page, 'pollStop', { id: activityId })
  await vi.waitFor(async () => expect((await read(activityId)).status).toBe('STOPPED'))
  // The server answers 100 Continue once the headers are there, before any of the body. That marks
  // the moment at which the drawing left the phone.
  const headers = { Cookie: maya.ask.readCookies(), Expect: '100-continue' }
  const sending = request(`${server.url}/fundara/poll/sendPollResponse`, { method: 'POST', headers })
  // Without this Node would hold the headers back until the body is written, and the test would
  // wait for continue in vain.
  sending.flushHeaders()
  await once(sending, 'continue')
  // The body ends 90 seconds after the stop, beyond the minute, while the headers came right after
  // it. The answer counts by the headers.
  server.wait(90_000)
  const jsonAnswer = { components: [{ type: 'scribble', blob: { ink: 'a' } }] }
  sending.end(JSON.stringify({ pollQuestionResponse: { activityId, from: maya.userToken, jsonAnswer } }))
  const [{ statusCode }] = await once(sending, 'response')
  expect(statusCode).toBe(200)
})

test('what is no answer is refused with its reason', async () => {
  const { maya, ask, answer, read } = await openClass()
  // Each row is a kind, what is sent and what comes of it. The multiple poll takes one option, and
  // one that exists. A number may be written with a comma or come as a number, and 0 is not taken
  // for empty.
  const cases: [PollKind, object, string][] = [
    ['multiple', { optionAnswers: [{ activityOptionId: 'option-D' }] }, POLL_REFUSALS.invalidAnswer],
    ['multiple', { optionAnswers: [{ id: 'option-A' }, { id: 'option-B' }] }, POLL_REFUSALS.invalidAnswer],
    ['text', { answer: '  ' }, POLL_REFUSALS.empty],
    ['text', { answer: 'a'.repeat(1001) }, POLL_REFUSALS.tooLong],
    ['text', { answer: { text: 'a' } }, 'error.invalid.request'],
    ['number', { answer: '1e' }, POLL_REFUSALS.notANumber],
    ['creative', { answer: 'a cat' }, POLL_REFUSALS.empty],
    ['number', { answer: '-0,5' }, 'stored'],
    ['number', { answer: 0 }, 'stored'],
    ['text', { answer: 'x<y' }, 'stored'],
  ]
  let pollId = ''
  for (const [kind, sent, outcome] of cases) {
    // Each question ends the one before, so Maya answers a new poll every time. After the loop
    // pollId is that of the last row, whose text must come back with its < unchanged.
    pollId = await ask(kind)
    expect(await answer(maya, pollId, sent), JSON.stringify(sent)).toBe(outcome)
  }
  expect((await read(pollId)).responses).toMatchObject([{ answer: 'x<y' }])
})

test('only presenters pause and stop a poll, and a stop lifts the pause and notes who was silent', async () => {
  const { page, maya, noor, ask, send, answer, read, pause, statusOf } = await openClass()
  const id = await ask('word-seed')
  // Maya's pause and stop go out before the answers. That both words are stored afterwards shows
  // that neither did anything.
  await pause('pause', maya)
  await send(maya, 'pollStop', { id })
  for (const word of ['sun', 'rain']) expect(await answer(maya, id, { id: word, answer: word })).toBe('stored')
  await pause('pause')
  expect(await statusOf(noor)).toMatchObject({ paused: true, poll: { status: 'PAUSED', isPaused: true } })
  expect(await answer(noor, id, { answer: 'snow' })).toBe(POLL_REFUSALS.paused)

  // Kim has a handset and is no member, so the silence has to be reported by the presenter. Noor,
  // whose word was refused during the pause, is added without a report.
  await send(page, 'pollUnRespondedUsers', { id, users: [{ userToken: '77', userName: 'Kim' }] })
  await send(page, 'pollStop', { id })
  // Nobody sent a resume: the stop alone ends the pause.
  expect(await statusOf(noor)).toEqual({ paused: false, poll: '' })
  await vi.waitFor(() => expect(typesHeard(noor)).toContain('pollStop'))
  // Its confirmation may have been lost.
  expect(await answer(maya, id, { id: 'rain', answer: 'rain' })).toBe('stored')
  // In a word-seed poll both words stay, also when only the latest are asked for. The second rain
  // came with a known id after the stop and added nothing.
  expect(await read(id, true)).toMatchObject({
    status: 'STOPPED',
    responses: [{ answer: 'sun' }, { answer: 'rain' }],
    silentUsers: [{ userName: 'Kim' }, { userName: 'Noor' }],
  })

  // The late stop names the old poll, which is stopped already, so hearPresenter passes it over
  // and the new one goes on.
  const next = await ask('text')
  await send(page, 'pollStop', { id })
  expect((await read(next)).status).toBe('STARTED')
})

test('a drawing that came before the stop counts, also when it was read only after it', async () => {
  const { server, page, maya, ask, send, read } = await openClass()
  const activityId = await ask('creative')
  // Holds the time at which the drawing came. The server's own clock moves on and the poll is
  // stopped a second later, before answerPoll is called.
  const call = { ...server, now: Date.UTC(2026, 8, 1, 8) }
  server.wait(1000)
  await send(page, 'pollStop', { id: activityId })
  const drawing = readSentAnswer({ activityId, jsonAnswer: { name: 'Pond' } })
  answerPoll(call, { ...maya, studentId: null }, drawing)
  expect(await read(activityId)).toMatchObject({
    status: 'STOPPED',
    responses: [{ jsonAnswer: { name: 'Pond' } }],
    silentUsers: [{ userName: 'Noor' }],
  })
  // 61 seconds after that time is a minute after the stop, which came one second in, and the same
  // drawing is refused.
  expect(() => answerPoll({ ...call, now: call.now + 61_000 }, { ...maya, studentId: null }, drawing)).toThrow()
})

test('a presenter speaks for handsets, but not for learners, and two presenting pages count a press once', async () => {
  const { server, page, maya, ask, send, read } = await openClass()
  const activityId = await ask('word-seed')
  // from is the device id of a handset. With a learner's token in it, readHandset finds the member
  // and gives nothing, so the message is dropped.
  const press = (from: string) => send(page, 'questionResponse', { activityId, from, userName: 'Kim', answer: 'sun' })
  await press('77')
  // The second press comes at the same moment, as from another presenting page, and adds no
  // answer. After 5 seconds the same word from the same handset counts again, which makes two.
  await press('77')
  await press(maya.userToken)
  expect((await read(activityId)).responses).toMatchObject([{ from: '77', userName: 'Kim' }])
  server.wait(5000)
  await press('77')
  expect((await read(activityId)).responses).toHaveLength(2)
})

test('a guest’s drawing with a photo is taken, cleaned and told by its id; its pictures are open to few', async () => {
  const { server, teacher, page, maya, noor, ask, send, read } = await openClass()
  const teacherId = server.db.value<string>("SELECT id FROM account WHERE login = 'teacher'")!
  // foreign is added without an owner. Both files go on the card, but the question opens to
  // learners only the one that is the teacher's.
  const addFile = (ownerId?: string) => server.files.add(PICTURE, { type: 'image/svg+xml', name: 'a.svg', ownerId }).id
  const [onCard, foreign] = [addFile(teacherId), addFile()]
  const components = [onCard, foreign].map((resourceId) => ({ type: 'image', blob: { resourceId } }))
  const activityId = await ask('creative', { card: { components } })
  const photoBytes = Buffer.from(PHOTO, 'base64')
  const upload = (cookie: string, content: Buffer | string = photoBytes) =>
    fetch(`${server.url}/api/poll/v1/uploadResponseFile/any`, {
      method: 'POST',
      body: formWith(content, 'photo.png'),
      headers: { cookie },
    })
  expect((await upload('')).status).toBe(403)
  const huge = Buffer.from(photoBytes)
  // In a PNG the width stands in four bytes from 16. At 5,000,000 it passes the 4,000,000 pixels
  // that isPhoto allows, however low the picture is.
  huge.writeUInt32BE(5_000_000, 16)
  const frame = ',\0\0\0\0\x01\0\x01\0\0\x02\x02D\x01\0'
  // The same frame twice makes a GIF that moves, and isPhoto takes one frame at most.
  const moving = Buffer.from(`GIF89a\x01\0\x01\0\0\0\0${frame}${frame};`, 'latin1')
  for (const unfit of ['no picture', PICTURE, huge, moving]) {
    expect((await upload(maya.ask.readCookies(), unfit)).status).toBe(400)
  }
  const { url } = (await (await upload(maya.ask.readCookies())).json()) as { url: string }
  const photo = url.split('=')[1]!

  const text = { type: 'text', blob: { content: '<p onclick="steal()">Mine</p>' } }
  const jsonAnswer = {
    components: [{ type: 'image', blob: { url } }, text, { type: 'scribble', blob: { ink: 'a'.repeat(2e6) } }],
  }
  // The ink has 2,000,000 characters. A visitor who is in no class hears that the request is too
  // large, while the same body from Maya is taken.
  const sending = { pollQuestionResponse: { id: 'drawing', activityId, jsonAnswer } }
  expect((await server.visitor()('POST /poll/sendPollResponse', sending)).errorMsgKeys).toEqual([
    'error.request.too.large',
  ])
  const asMaya = { pollQuestionResponse: { ...sending.pollQuestionResponse, from: maya.userToken } }
  expect((await noor.ask('POST /poll/sendPollResponse', asMaya)).status).toBe(403)
  // Sent twice, as after a lost reply. The id is the same, so both succeed and a single response
  // is stored.
  for (const _ of [1, 2]) expect((await maya.ask('POST /poll/sendPollResponse', sending)).status).toBe(200)
  await page.bus.confirm()
  expect(page.heard.at(-1)?.body.data).toEqual({ id: 'drawing', activityId, presenterVersion: '5.3.0' })
  const { data } = await teacher('POST /poll/findPollResponse', { id: 'drawing' })
  expect(data).toMatchObject({
    userName: 'Maya',
    jsonAnswer: { components: [{}, { blob: { content: '<p>Mine</p>' } }, {}] },
  })
  expect((await read(activityId)).responses).toHaveLength(1)

  // The results below stand in this order: the teacher, Maya, Noor and a colleague who doesn't
  // teach the class.
  const readers = [teacher, maya.ask, noor.ask, await server.signIn('teacher2')]
  const opens = (id: string) =>
    Promise.all(readers.map(async (one) => (await one.download(`/resource/downloadResourceFile?resourceId=${id}`)).ok))
  expect(await opens(onCard)).toEqual([true, true, true, false])
  expect(await opens(foreign)).toEqual([false, false, false, false])
  // A learner's photo opens to the teacher and to the one who sent it, not to a classmate. The
  // card's file is open to learners while the poll runs, and after the stop to the teacher alone
  // of these four.
  expect(await opens(photo)).toEqual([true, true, false, false])
  await send(page, 'pollStop', { id: activityId })
  expect(await opens(onCard)).toEqual([true, false, false, false])
})

test('a class draws on a large picture and a long text of its teacher, which come back with each answer', async () => {
  const { maya, ask } = await openClass()
  const picture = { id: 'picture', type: 'image', blob: { url: `data:image/webp;base64,${'A'.repeat(600_000)}` } }
  // Each paragraph has 15 characters but 31 bytes in UTF-8, as the eight Chinese ones take three
  // each, so 8,000 make 248,000 bytes. With the picture and the path of 600,000 each, the answer
  // comes to about 1.45 million.
  const text = { id: 'text', type: 'text', blob: { content: '<p>光合作用需要阳光</p>'.repeat(8000) } }
  const activityId = await ask('creative', { card: { type: 'STANDALONE', components: [picture, text] } })
  const drawn = { id: 'drawn', type: 'scribble', blob: { svgPath: 'L1 1|'.repeat(120_000) } }
  const jsonAnswer = { id: 'answer', components: [picture, text, drawn] }
  const pollQuestionResponse = { id: generateHouseId(), activityId, jsonAnswer }
  expect((await maya.ask('POST /poll/sendPollResponse', { pollQuestionResponse })).errorMsgKeys).toEqual([])
})

test('a drawing lies on the card of its question, whatever background a script sends with it', async () => {
  const { maya, ask, read } = await openClass()
  const styles = { backgroundColor: '#cdf', backgroundImage: 'url(images/defaultbg.jpg)', width: 1280, height: 720 }
  const components = [{ id: 'frog', type: 'text', blob: { content: '<p>Frog</p>' } }]
  const activityId = await ask('creative', { card: { styles } })
  const huge = '/fundara/resource/downloadResourceFile?resourceId=huge'
  // The sent background, the width of 9 and _bgLocalPath must all give way to the styles of the
  // asked card, while the components are kept.
  const jsonAnswer = { styles: { backgroundImage: `url(${huge})`, width: 9 }, _bgLocalPath: huge, components }
  await maya.ask('POST /poll/sendPollResponse', { pollQuestionResponse: { activityId, jsonAnswer } })
  expect((await read(activityId)).responses).toMatchObject([{ jsonAnswer: { styles, components } }])
  expect(JSON.stringify(await read(activityId))).not.toContain(huge)
})

test('a student whose phone loads the page again goes on with the drawing that she has submitted', async () => {
  const { maya, noor, ask } = await openClass()
  const id = await ask('creative')
  for (const name of ['Frog', 'Frog and newt']) {
    const pollQuestionResponse = { id: generateHouseId(), activityId: id, jsonAnswer: { id: 'card', name } }
    await maya.ask('POST /poll/sendPollResponse', { pollQuestionResponse })
  }
  const read = async (learner: typeof maya) =>
    ((await learner.ask('POST /poll/findPollQuestion', { id })).data as ReadPoll).responses
  expect(await read(maya)).toMatchObject([{ jsonAnswer: { id: 'card', name: 'Frog and newt' } }])
  expect(await read(noor)).toEqual([])
})

test('short drawings come with their poll, and whoever reads its results reads a long one by itself', async () => {
  const { server, teacher, page, maya, noor, ask, send, share } = await openClass()
  const activityId = await ask('creative')
  const draw = (learner: typeof maya, id: string, size: number) => {
    const jsonAnswer = { components: [{ type: 'scribble', blob: { ink: 'a'.repeat(size) } }] }
    return learner.ask('POST /poll/sendPollResponse', { pollQuestionResponse: { id, activityId, jsonAnswer } })
  }
  for (const [learner, id, size] of [
    [maya, 'first', 10],
    [maya, 'long', 200_000],
    [noor, 'short', 10],
  ] as const)
    await draw(learner, id, size)
  const read = async (reader: Ask, more: object) => {
    const { data } = await reader('POST /lessonSession/findPollById', { pollId: activityId, ...more })
    const { responses } = data as { responses: { id: string; from: string; jsonAnswer?: object }[] }
    return responses.map(({ id, from, jsonAnswer }) => [jsonAnswer ? id : `without ${id}`, from])
  }
  const readLong = (reader: Ask) => reader('POST /poll/findPollResponse', { id: 'long' })
  const [ofMaya, ofNoor] = [maya.userToken, noor.userToken]
  // The drawing of first is as small as that of short, but Maya's later one has replaced it, so it
  // is left out too. long is left out for its 200,000 characters.
  const inShort = (one: string, other: string) => [
    ['without first', one],
    ['without long', one],
    ['short', other],
  ]
  expect((await read(teacher, {})).map(([id]) => id)).toEqual(['first', 'long', 'short'])
  expect(await read(teacher, { shortDrawingsOnly: true })).toEqual(inShort(ofMaya, ofNoor))
  expect((await readLong(teacher)).data).toMatchObject({ from: ofMaya, userName: 'Maya', jsonAnswer: {} })
  const announced = ['long', 'short'].map((id) =>
    teacher('POST /poll/findPollResponse', { id, shortDrawingsOnly: true }),
  )
  expect((await Promise.all(announced)).map(({ data }) => 'jsonAnswer' in (data as object))).toEqual([false, true])

  const student = await server.signIn('student1')
  await send(page, 'pollStop', { id: activityId })
  expect((await readLong(student)).status).toBe(403)
  await share(activityId)
  // With shared results, from no longer holds a token. Both of Maya's responses get the id of the
  // first one, so they can be seen to belong together without saying whose they are.
  expect(await read(student, { shortDrawingsOnly: true })).toEqual(inShort('first', 'short'))
  expect((await readLong(student)).data).toMatchObject({ from: 'first', userName: '', jsonAnswer: {} })
  expect((await readLong(await server.signIn('publisher'))).status).toBe(403)
})

test('a student who posts a lesson under the id of a poll gets none of its answers', async () => {
  const { server, page, maya, ask, answer, send } = await openClass()
  const pollId = await ask('text')
  await answer(maya, pollId, { answer: 'A secret' })
  await send(page, 'pollStop', { id: pollId })

  const student = await server.signIn('student1')
  // The lesson takes the poll's id, and the post then has an attachment with that id, as a post
  // with shared results would. Being attached under the id must not be enough to read the poll.
  await dataOf(student, 'POST /lesson/saveLesson', { id: pollId, name: 'Mine' })
  const { attachments } = await write(student, [idOf(server.db, 'teacher')], '', {
    attachments: [{ id: pollId, type: 'LESSON' }],
  })
  expect(attachments.attachmentList).toMatchObject([{ id: pollId, title: 'Mine' }])
  expect((await student('POST /lessonSession/findPollById', { pollId })).status).toBe(403)
})

test('who has sent as much as a student may in a day stores no more, and the others go on', async () => {
  const { server, maya, noor, ask } = await openClass()
  const activityId = await ask('creative')
  const draw = async (learner: typeof maya) => {
    const jsonAnswer = { components: [{ type: 'scribble', blob: { ink: 'a'.repeat(3_900_000) } }] }
    return (await learner.ask('POST /poll/sendPollResponse', { pollQuestionResponse: { activityId, jsonAnswer } }))
      .status
  }
  // Books 2 GiB, 2,147,483,648 bytes, to Maya without sending them. The next drawing of 3.9
  // million is then refused, and Noor's is counted apart.
  spendAsLearner({ db: server.db, now: server.now() }, maya.userToken, 2 * 1024 ** 3)
  expect([await draw(maya), await draw(noor)]).toEqual([403, 200])
})

test('a class changes its drawings on a large picture as often as it likes: it is kept once, and the teacher sees it under each', async () => {
  const { server, teacher, maya, ask } = await openClass()
  const picture = { id: 'picture', type: 'image', blob: { url: `data:image/webp;base64,${'A'.repeat(1_200_000)}` } }
  const background = { backgroundImage: `url(data:image/png;base64,${'B'.repeat(5000)})` }
  const activityId = await ask('creative', { card: { styles: background, components: [picture] } })
  const draw = async (id: string, drawn: object) => {
    const jsonAnswer = { styles: background, components: [picture, drawn] }
    const pollQuestionResponse = { id, activityId, jsonAnswer }
    return (await maya.ask('POST /poll/sendPollResponse', { pollQuestionResponse })).status
  }
  const ink = (length: number) => ({ id: 'ink', type: 'scribble', blob: { ink: 'a'.repeat(length) } })
  const answers = [await draw('1', ink(50_000)), await draw('2', ink(50_000)), await draw('3', ink(10))]
  expect(answers).toEqual([200, 200, 200])
  const stored = server.db.one<{ size: number }>("SELECT length(answer) AS size FROM poll_response WHERE id = '3'")
  // The picture of over 1,200,000 characters and the background of over 5,000 have become marks
  // such as given-picture:0; and little else remains beside the ink.
  expect(stored!.size).toBeLessThan(1000)
  const read = (id: string, more = {}) => teacher('POST /poll/findPollResponse', { id, ...more })
  expect((await read('3')).data).toMatchObject({ jsonAnswer: { styles: background, components: [picture, ink(10)] } })
  const { data } = await teacher('POST /poll/getPollResponses', { pollId: activityId, shortDrawingsOnly: true })
  // The ink of 3 has only 10 characters, yet its drawing would bring the card's pictures back with
  // it. So it isn't sent as a short one.
  expect(JSON.stringify(data).length).toBeLessThan(2000)

  // Taking out the inner given-picture:0; would join given-pic and ture:0; to a new mark.
  // leaveOutGiven writes a space for its colon instead, so nothing joins up. The limit below
  // leaves no room for a second copy of the large picture.
  await draw('4', { id: 'mark', type: 'scribble', blob: { ink: 'given-picgiven-picture:0;ture:0;'.repeat(20) } })
  expect(JSON.stringify((await read('4')).data).length).toBeLessThan(1_300_000)
})

test('a student’s answers to a poll have a number', async () => {
  const { server, maya, noor, ask } = await openClass()
  const say = async ({ ask: visitor }: typeof maya, activityId: string, answer = 'rain') =>
    (await visitor('POST /poll/sendPollResponse', { pollQuestionResponse: { activityId, answer } })).status
  // Counts n from 1 to count in SQL and makes the id from poll, member and n, so that no two are
  // the same. That saves sending up to 199 answers one by one.
  const fill = (pollId: string, member: string, count: number) =>
    server.db.run(
      `WITH RECURSIVE counted (n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM counted WHERE n < ?)
       INSERT INTO poll_response (id, poll_id, member, name, response_time, answer)
       SELECT ? || ? || n, ?, ?, 'Maya', n, '{"answer":"sun"}' FROM counted`,
      ...[count, pollId, member, pollId, member],
    )
  for (const [kind, most] of [
    ['text', 200],
    ['word-seed', 50],
  ] as const) {
    const pollId = await ask(kind)
    fill(pollId, maya.userToken, most - 1)
    // Moves past the response times of the filled rows, which are 1 to 199 milliseconds.
    server.wait(1000)
    // The rows stand one short of the limit: rain is the 200th text or the 50th word, snow is one
    // too many, and Noor's count is separate.
    expect([await say(maya, pollId), await say(maya, pollId, 'snow'), await say(noor, pollId)]).toEqual([200, 409, 200])
  }
})

test('the game on a polled card opens to guests, and with the shared results to the class, but none that its teacher may not open', async () => {
  const { server, page, maya, ask, send, share } = await openClass()
  const addGame = (login: string) =>
    createActivity(actorFor(server.db, login), { ...EMPTY_CONTENT, name: 'Pairs' }).objectId
  const games = [addGame('teacher'), addGame('teacher2')]
  const now = server.db.value<number>('SELECT started_at FROM class_session')!
  // Gives one truth value for each game, the teacher's first and the colleague's second. The
  // session's start serves as the time unless the reader brings another.
  const readable = (reader: Partial<Reader>) =>
    games.map((id) => rightsOf({ db: server.db, now, user: null, ...reader }, findEntry(server.db, id)!).read)
  const guest = { headers: { cookie: maya.ask.readCookies() } }
  const [student, stranger] = ['student1', 'publisher'].map((login) => actorFor(server.db, login))
  expect(readable(guest)).toEqual([false, false])
  const components = games.map((learningActivityId) => ({ type: 'learningActivity', blob: { learningActivityId } }))
  const id = await ask('multiple', { card: { components } })
  // The guest is known by the cookies of a member of the running session. The signed-in student
  // comes without them and has to wait until the results are shared.
  expect([readable(guest), readable(student!)]).toEqual([
    [true, false],
    [false, false],
  ])
  await send(page, 'pollStop', { id })
  await share(id)
  expect([readable(student!), readable(stranger!)]).toEqual([
    [true, false],
    [false, false],
  ])

  // The results show it for as long as there are any.
  removeEntry(actorFor(server.db, 'teacher'), findEntry(server.db, games[0]!)!)
  // Removed by the teacher, the game is kept while a poll's card uses it. Deleting that poll
  // releases it, and then findEntry finds nothing.
  expect(readable(student!)).toEqual([true, false])
  deletePolls({ ...server, ...actorFor(server.db, 'teacher'), now }, [id])
  expect(findEntry(server.db, games[0]!)).toBeUndefined()
})

test('a colleague who may present the lesson gets the question, but no answer', async () => {
  const { server, teacher, maya, ask, answer } = await openClass()
  await teacher('POST /lesson/saveLesson', { id: 'shared', cards: [{ id: 'lesson-card', name: 'Pond' }] })
  // The first card is one of the lesson. The second has an id that isn't in it, and its name plays
  // the part of content taken from an answer, which the colleague must not see.
  const [asked, ofAnswer] = [
    { id: 'lesson-card', name: 'Pond' },
    { id: 'other', name: 'What Maya said' },
  ]
  const first = await ask('text', { lessonId: 'shared', card: asked })
  await answer(maya, first, { answer: 'A frog' })
  const second = await ask('text', { lessonId: 'shared', card: ofAnswer })
  const colleague = await server.signIn('teacher2')
  const read = (pollId: string) => colleague('POST /lessonSession/findPollById', { pollId })
  expect(await read(first)).toMatchObject({ status: 403 })

  updateEntry(actorFor(server.db, 'teacher'), findEntry(server.db, 'shared')!, { sharing: 'EVERYONE' })
  // The colleague's right comes from the shared lesson: the card comes along, but responses and
  // silent users are empty although Maya has answered.
  const question = { isQuestionOnly: true, card: { name: 'Pond' }, responses: [], silentUsers: [] }
  expect((await read(first)).data).toMatchObject(question)
  expect(JSON.stringify((await read(second)).data)).not.toMatch(/Maya/)
  expect(await (await server.signIn('student1'))('POST /lessonSession/findPollById', { pollId: first })).toMatchObject({
    status: 403,
  })
})

test('who answered and who didn’t go by what they are called now, not by a name that a classmate has been given', async () => {
  const { server, page, maya, noor, ask, answer, send, read } = await openClass()
  const poll = await ask('text')
  // Changes the student's account and nothing in the session or the poll, so a new name shows only
  // if it is read from the account.
  const rename = (from: string, to: string) =>
    server.db.run("UPDATE account SET first_name = ? WHERE first_name = ? AND type = 'STUDENT'", to, from)
  await answer(maya, poll, { answer: 'From the first' })
  // In this order: were Noor renamed first, the other call would turn both into Mia.
  rename('Maya', 'Mia')
  rename('Noor', 'Maya')
  await answer(noor, poll, { answer: 'From the second' })
  expect((await read(poll)).responses).toMatchObject([
    { userName: 'Mia', answer: 'From the first' },
    { userName: 'Maya', answer: 'From the second' },
  ])
  await send(page, 'pollStop', { id: poll })
  const next = await ask('text')
  await answer(maya, next, { answer: 'From the first' })
  await send(page, 'pollStop', { id: next })
  rename('Mia', 'Noor')
  // The child who was Maya, then Mia, is Noor by now and has answered; the one who was Noor is
  // Maya and was silent. A name noted when the answer came would say Mia.
  const named = { responses: [{ userName: 'Noor' }], silentUsers: [{ userName: 'Maya' }] }
  expect(await read(next)).toMatchObject(named)
  server.db.run('DELETE FROM class_student')
  expect(await read(next)).toMatchObject(named)
})

test('a teacher finds the polls of sessions without a class again by the times at which they were asked', async () => {
  // The session has to last through the two idle hours below.
  const server = await startTestServer({ sessionIdle: 24 * 60 * 60_000 })
  const [teacher, colleague] = [await server.signIn('teacher'), await server.signIn('teacher2')]
  const asked: number[] = []
  for (let group = 0; group < 3; group++) {
    const { sessionCode } = (await teacher('POST /session/create')).data as { sessionCode: string }
    const { sessionToken } = (await teacher('POST /session/start', { sessionCode })).data as { sessionToken: string }
    server.wait(2 * 60 * 60_000)
    const pollQuestion = { sessionToken, activityType: { id: POLL_KINDS.text.typeId }, activityOptions: [] }
    // Newest first, as the list comes. The time is that of the questions, two hours after the
    // session began, and two polls in one session make one entry.
    asked.unshift(server.now())
    await teacher('POST /poll/startPollQuestion', { pollQuestion })
    await teacher('POST /poll/startPollQuestion', { pollQuestion })
    await teacher('POST /session/stop', { sessionToken })
  }
  const timesFor = async (ask: Ask) =>
    ((await ask('POST /class/getSessions')).data as PollSessions).sessionTrackers.map(({ startDate }) => startDate)
  expect([await timesFor(teacher), await timesFor(colleague)]).toEqual([asked, []])
})

test('the polls on a lesson are found without a walk through all that the school has held', async () => {
  const { db, signIn } = await startTestServer()
  const teacher = await signIn('teacher')
  const plans = await plansOf(db, () => teacher('POST /poll/findPollsByLesson', { lessonId: 'lesson' }))
  expect(plans).toContainEqual(expect.stringContaining('poll_by_lesson'))
  // SCAN poll is how SQLite's plan names a walk through the whole table. The \b keeps
  // poll_response out, since an underscore counts as part of the word.
  expect(plans.filter((step) => /^SCAN poll\b/.test(step))).toEqual([])
})

test('polls outlive their session, for their teachers alone', async () => {
  const { server, teacher, session, maya, ask, answer } = await openClass()
  const first = await ask('text', { lessonId: 'lesson' })
  await answer(maya, first, { id: 'said', answer: 'Hello' })
  const second = await ask('number')
  // Names no poll, and goes to the one that runs, the second.
  await teacher('POST /poll/bindPollCardToSession', { cardId: 'card' })
  const { sessionTrackerId, sectionId } = server.db.one<Record<string, string>>(
    'SELECT tracker_id AS sessionTrackerId, class_id AS sectionId FROM class_session',
  )!
  const list = async (path: string, body: object) => (await teacher(`POST /poll/${path}`, body)).data
  // Newest first. The first is STOPPED without a request for it, because asking the second ended
  // it.
  const both = [
    { id: second, cardId: 'card' },
    { id: first, status: 'STOPPED' },
  ]
  expect(await list('findPollsByLesson', {})).toMatchObject(both)
  // The second was asked on no lesson and comes along because it runs. After the session has
  // stopped, the same request gives the first alone.
  expect(await list('findPollsByLesson', { lessonId: 'lesson', sectionId })).toMatchObject(both)

  await teacher('POST /session/stop', { sessionToken: session })
  expect(await list('findPollsByLesson', { lessonId: 'lesson', sectionId })).toMatchObject([{ id: first }])
  expect(await list('findPollsBySession', { sessionTrackerId })).toMatchObject([{ status: 'STOPPED' }, {}])
  expect(await list('getPollCountForSession', { sessionTrackerId })).toEqual({ count: 2 })

  // One list for all callers: the requests that are refused to others succeed for the colleague
  // later, so a refusal can't come from a malformed request.
  const reads: Parameters<Ask>[] = [
    ['POST /lessonSession/findPollById', { pollId: first }],
    ['POST /poll/getPollResponses', { pollId: first }],
    ['POST /poll/findPollResponse', { id: 'said' }],
    ['POST /poll/findPollsBySession', { sessionTrackerId }],
    ['POST /poll/findPollsByLesson', { lessonId: 'lesson', sectionId }],
    ['POST /poll/getAssessmentCountForLesson', { lessonId: 'lesson', sectionId }],
  ]
  const statuses = (caller: Ask) => Promise.all(reads.map(async (request) => (await caller(...request)).status))
  const colleague = await server.signIn('teacher2')
  for (const other of [colleague, await server.signIn('student1')])
    expect(await statuses(other)).toEqual(reads.map(() => 403))
  const id = server.db.value<string>("SELECT id FROM account WHERE login = 'teacher2'")!
  // The same call is made twice: it throws before the colleague teaches the class and succeeds
  // after the row in class_teacher.
  const remove = () => deletePolls({ ...server, ...actorFor(server.db, 'teacher2'), now: Date.now() }, [first])
  expect(remove).toThrow()
  server.db.run('INSERT INTO class_teacher (class_id, account_id) VALUES (?, ?)', sectionId!, id)
  expect(await statuses(colleague)).toEqual(reads.map(() => 200))
  remove()
  expect(await list('findPollsBySession', { sessionTrackerId })).toMatchObject([{ id: second }])
})
