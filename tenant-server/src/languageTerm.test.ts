/*
 * Plays five scenarios through the server's own requests and lesson editor, then reads the results
 * back and compares them with what was sent. The small builders at the top make the texts,
 * drawings and photos that the scenarios send in bulk. Where time matters, `server.wait` moves the
 * server's clock on, so weeks pass within a test, and people sign in again after it. A refused
 * edit fails in `change`.
 */
import { randomBytes } from 'node:crypto'
import sharp from 'sharp'
import { expect, test } from 'vitest'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { sampleAnswer } from '#question-types/rules/sampleAnswer.ts'
import type { AnswerReply, QuestionStep, StudentStart } from '../contract/assessmentEngine.ts'
import type { AssignmentResource, StudentAssignment } from '../contract/assignments.ts'
import { listQuestions } from './resources/assessmentEngine/records.ts'
import { startWithAssignment } from './resources/assignments/testAssignments.ts'
import { dataOf } from './resources/classes/testClasses.ts'
import { comment, feedOf, openFeed, upload, write } from './resources/feed/testFeed.ts'
import { loadLesson, openEditor } from './resources/lessons/testLessons.ts'
import { type Ask, startTestServer, type TestServer } from './testServer.ts'

// What honest people do outside of class in a term, at its largest: none of it is refused, and all of it is there afterwards.

const DAY = 86_400_000
const CHINESE = '我们的老师每天早上都很早到学校，因为她喜欢在安静的教室里准备课程。'
const ARABIC = 'كان المعلم يصل إلى المدرسة مبكرا كل صباح لأنه يحب الهدوء. '
const PICTURE = await sharp({ create: { width: 40, height: 30, channels: 3, background: 'red' } })
  .jpeg()
  .toBuffer()

/**
 * The markup around the text is part of the load, as an editor would send it with each paragraph.
 */
const paragraph = (text: string) =>
  `<p style="text-align: justify;"><span style="font-size: 18px; font-family: 'Noto Sans';">${text.repeat(8)}</span></p>`
/**
 * Takes an even number, since the paragraphs come in pairs: essay(6) is three Chinese and three
 * Arabic ones, and essay(5) would give only four.
 */
const essay = (paragraphs: number) => (paragraph(CHINESE) + paragraph(ARABIC)).repeat(paragraphs / 2)
const addressOf = (id: string) => `/fundara/resource/downloadResourceFile?resourceId=${id}`

/** A page of somebody's notebook, as their phone sends it. */
async function takePhoto(ask: Ask, bytes: number): Promise<string> {
  // The picture comes first, so the data still begins as a JPEG. The random bytes behind it give
  // the photo its size, can't be compressed and make each upload different. Base64 adds a third:
  // 3,000,000 bytes travel as about 4 MB of text.
  const imageURI = Buffer.concat([PICTURE, randomBytes(bytes)]).toString('base64')
  return (await dataOf<{ id: string }>(ask, 'POST /resource/upload/imageURI', { imageURI })).id
}

const text = (content: string) => ({ id: generateHouseId(), type: 'text', blob: { content } })
/**
 * A drawing weighs about 60 KB, nearly all of it in one string.
 */
const ink = () => ({
  id: generateHouseId(),
  type: 'scribble',
  blob: { __groups: [{ fill: 'blue', angles: 'a'.repeat(60_000) }] },
})
const image = (id: string) => ({
  id: generateHouseId(),
  type: 'image',
  blob: { url: addressOf(id), resourceId: id },
  resource: { id },
})

/** Somebody's page with a lesson. Whatever is refused fails the test. */
async function openPage(server: TestServer, ask: Ask, lessonId: string) {
  const { bus, send } = await openEditor(server, ask, lessonId)
  // The answer must repeat the type and the data of the change. The second argument of `expect`
  // names the change in the message when it doesn't.
  const change = async (type: string, data: object) =>
    expect(await send(type, data), type).toMatchObject({ type, data })
  return { change, close: () => bus.close() }
}

const componentsOf = async (ask: Ask, lessonId: string) =>
  (await loadLesson(ask, lessonId)).cards.flatMap(({ components }) => components.map(({ id }) => id))

// Ten rounds, 2.8 days apart, make the 28 days, and the due date after 40 days stays ahead. In
// each round three students add seven components each, so 210 are expected at the end.
test('a group writes, draws and pastes in its lesson for four weeks', { timeout: 60_000 }, async () => {
  const { server, amara, deliver, open, students, tables } = await startWithAssignment()
  const studentGroups = [{ groupId: tables[0]!.groupId, studentList: students(1, 2, 3) }]
  const trackerId = await deliver({ groupAssignment: true, studentGroups, dueDate: server.now() + 40 * DAY })
  const { lesson } = (await open(amara, trackerId)).groupAssignmentDTO!
  const { id: lessonId } = await loadLesson(amara, lesson!.id)
  const made: string[] = []
  for (let day = 0; day < 10; day++) {
    for (const login of ['student1', 'student2', 'student3'] as const) {
      const ask = await server.signIn(login)
      const page = await openPage(server, ask, lessonId)
      const cardId = generateHouseId()
      if (day % 2 === 0) await page.change('cardCreate', { card: { id: cardId, type: 'TEACHER', components: [] } })
      // On even days a student writes on the card just made, on odd days on whichever card is last
      // in the lesson then, so that cards also grow with what several people add.
      const target = day % 2 === 0 ? cardId : (await loadLesson(ask, lessonId)).cards.at(-1)!.id
      const components = [text(essay(6)), ...Array.from({ length: 3 }, () => text(paragraph(ARABIC))), ink(), ink()]
      const all = [...components, image(await takePhoto(ask, 10_000))]
      await page.change('cardAddAnnotations', { cardId: target, components: all })
      made.push(...all.map(({ id }) => id))
      page.close()
    }
    server.wait(2.8 * DAY)
  }
  const ben = await server.signIn('student2')
  const { id } = await open(ben, trackerId)
  await dataOf(ben, 'POST /assignment/turnIn', { id })
  // Sorted, because only the set of ids counts and not their place on the cards. Equality works
  // both ways: nothing is lost, and nothing is there twice or in addition.
  expect((await componentsOf(await server.signIn('teacher'), lessonId)).toSorted()).toEqual(made.toSorted())
})

test('a student who was away sends the homework of three weeks, and gets it back corrected', {
  timeout: 60_000,
}, async () => {
  const { server, teacher, add, deliver, open } = await startWithAssignment()
  const photos = await Promise.all(Array.from({ length: 10 }, () => takePhoto(teacher, 100_000)))
  // Each of the ten cards holds a text, all ten photos and one of them once more: twelve
  // components, and 110 images in the lesson for only ten stored photos.
  const cards = photos.map((photo) => ({
    type: 'TEACHER',
    components: [text(essay(10)), ...photos.map(image), image(photo)],
  }))
  await dataOf(teacher, 'POST /lesson/saveLesson', { name: '第一课', cards })
  await add('第一课')
  const trackers: string[] = []
  for (let day = 1; day <= 12; day++) trackers.push(await deliver({ dueDate: server.now() + day * DAY }))
  // The last of the twelve assignments is due after 12 days, so all of them are overdue when the
  // student begins. She then sends everything without any further wait between them.
  server.wait(21 * DAY)

  const [amara, corrector] = [await server.signIn('student1'), await server.signIn('teacher')]
  for (const trackerId of trackers) {
    const { id, assignmentTracker } = await open(amara, trackerId)
    const worksheet = { ...assignmentTracker.resources[0], studentAssignmentTrackerId: id }
    const copy = await dataOf<AssignmentResource>(amara, 'POST /assignment/student/resource/download', worksheet)
    const page = await openPage(server, amara, copy.objectId)
    const answers = []
    // The first card stays without an answer. The ids of the others are kept for the comparison
    // after the correction.
    for (const card of (await loadLesson(amara, copy.objectId)).cards.slice(1)) {
      const answer = text(essay(4))
      await page.change('componentCreate', { cardId: card.id, component: answer })
      answers.push(answer.id)
    }
    page.close()
    const own = await Promise.all(Array.from({ length: 2 }, () => takePhoto(amara, 3_000_000)))
    const response = essay(40) + own.map((photo) => `<p><img src="${addressOf(photo)}"></p>`).join('')
    await dataOf(amara, 'POST /assignment/saveResponse', { id, response })
    await dataOf(amara, 'POST /assignment/turnIn', { id })

    // One sign of nine is corrected.
    const notes = response.replace(
      /[\u4e00-\u9fff]{9}/g,
      (words) => `<s>${words[0]}</s><strong>字</strong>${words.slice(1)}`,
    )
    // Corrected notes are longer than the response. The Chinese sentence has two runs of nine
    // signs, so the 160 sentences of essay(40) give 320 corrections of 25 more characters each,
    // 8000 in all.
    await dataOf(corrector, 'POST /assignment/updateScoreAndNotes', { studentAssignmentId: id, notes, totalScore: 12 })
    const seen = await dataOf<StudentAssignment>(amara, 'POST /assignment/student/fullyLoaded', {
      studentAssignmentId: id,
    })
    // The notes are kept beside the response: the student's own text must come back unchanged by
    // the correction.
    expect(seen).toMatchObject({ textResponse: response, status: 'COMPLETED' })
    // Only has to contain the answers, since the copy also holds the components of the teacher's
    // lesson.
    expect(await componentsOf(corrector, copy.objectId)).toEqual(expect.arrayContaining(answers))
    for (const photo of own) {
      // `download` is given the path without the prefix that addresses within a text carry.
      const path = addressOf(photo).replace('/fundara', '')
      expect((await corrector.download(path)).status).toBe(200)
    }
  }
})

test('a test at one’s own pace is taken, given back and taken again until all is right', async () => {
  const { server, db, teacher, amara, add, deliver, open } = await startWithAssignment()
  await add('Nature and numbers')
  const trackerId = await deliver({ dueDate: server.now() + 30 * DAY })
  const { id, assignmentTracker } = await open(amara, trackerId)
  const token = assignmentTracker.assessmentTrackersInfo![0]!.assessmentTrackerId
  // Five rounds with four returns between them. The last one isn't given back, so its result is
  // there for scoring.
  for (let round = 0; round < 5; round++) {
    const begun = await dataOf<StudentStart>(amara, 'POST /assessmentEngine/startStudentAssessment', {
      assessmentToken: token,
    })
    const sitting = { studentAssessmentToken: begun.studentAssessmentToken }
    const questions = listQuestions(db, token)
    const answered = new Set<string>()
    // Goes on until a step comes without a question. Each step depends on the answer before it, so
    // the requests can't run side by side.
    for (let step: QuestionStep | undefined = begun; step?.questionData?.id; ) {
      const questionId: string = step.questionData.id
      const question = questions.find((one) => one.id === questionId)!
      // The flag is true for the first `round * 4` questions: for none in round 0, then for 4, 8
      // and 12, and in the last round, with 16, for all 14.
      const answer = sampleAnswer(question, answered.size < round * 4)
      await dataOf<AnswerReply>(amara, 'POST /assessmentEngine/submitAnswer', {
        ...sitting,
        activityId: questionId,
        ...answer,
      })
      answered.add(questionId)
      step = await dataOf<QuestionStep>(amara, 'POST /assessmentEngine/nextQuestion', { ...sitting, questionId })
    }
    await dataOf(amara, 'POST /assessmentEngine/finishAssessment', sitting)
    await dataOf(amara, 'POST /assignment/turnIn', { id })
    if (round < 4) await dataOf(teacher, 'POST /assignment/reDeliver', { id, assessmentTokens: [token] })
  }
  const [result] = await dataOf<object[]>(teacher, 'POST /assignment/getAssessmentsForScoring', { id })
  // Even with everything right only 12 count as correct, because the other 2 of the 14 wait for a
  // person to score them.
  expect(result).toMatchObject({ correctResponsesCount: 12, toBeManuallyScored: 2, totalQuestions: 14 })
})

test('a notebook in Chinese has room for two pages of each of a year’s lessons', async () => {
  const { db, signIn } = await startTestServer()
  const ben = await signIn('student2')
  const names = { name: '中文', sectionName: '第一课', pageName: '生词' }
  const { id: notebookId } = await dataOf<{ id: string }>(ben, 'POST /notebook/createNotebook', names)
  const row = '<tr><td style="width: 50%;">老师</td><td style="width: 50%;">lǎoshī</td></tr>'
  const content = `<table><tbody>${row.repeat(20)}</tbody></table>${paragraph(CHINESE).repeat(4)}`
  // Within this test, this hides the `write` that is imported for the feed.
  const write = (name: string) =>
    dataOf<{ noteId: string }>(ben, 'POST /notebook/saveNote', {
      notebookId,
      note: { name, components: [{ blob: { content } }] },
    })
  const { noteId } = await write('1')
  // `json_each` gives a row for each number, so the one note is copied once per number, with the
  // number added to its id and its position and also stored as a value of its own.
  const sql = `INSERT INTO note SELECT note.id || value, entry_id, section_id, position + value, value, components
    FROM note, json_each(?) WHERE note.id = ?`
  // The 398 copies go straight into the database, which spares as many requests. Only the first
  // note and the last, which meets a notebook that is nearly full, go through the server.
  db.run(sql, JSON.stringify(Array.from({ length: 398 }, (_, index) => index + 1)), noteId)
  await write('400')
  const { notes } = await dataOf<{ notes: unknown[] }>(ben, 'POST /notebook/fetchNotebookDetail', { id: notebookId })
  // 1 + 398 + 1 make the 400 notes of this test; the notebook shows two more besides.
  expect(notes).toHaveLength(402)
})

test('the class feed holds the photos and the talk of a whole year', async () => {
  const { server, maths } = await openFeed()
  const written: string[] = []
  const excursions = 12
  for (let month = 0; month < excursions; month++) {
    const [teacher, ...students] = await Promise.all([
      server.signIn('teacher'),
      ...(['student1', 'student2', 'student3'] as const).map((login) => server.signIn(login)),
    ])
    const correlationId = `excursion${month}`
    const photos = Array.from({ length: 10 }, (_, index) => upload(teacher, correlationId, `${index}.jpg`, PICTURE))
    const attachments = await Promise.all(photos)
    const post = await write(teacher, [maths], essay(6), { attachments, correlationId })
    // Put in front, because the feed is expected to give the newest post first.
    written.unshift(post.id)
    // The three students comment at the same time, and the next turn begins when all three are
    // done: 12 turns make 36 comments on a post.
    for (let turn = 0; turn < 12; turn++)
      await Promise.all(students.map((student) => comment(student, post, paragraph(turn % 2 ? CHINESE : ARABIC))))
    server.wait(25 * DAY)
  }
  const amara = await server.signIn('student1')
  const posts = []
  for (let cursor = ''; posts.length < excursions; ) {
    const page = await feedOf(amara, { classId: maths, cursor })
    // An empty page would leave the number of posts as it is, and the loop would never end; this
    // fails the test instead.
    expect(page).not.toEqual([])
    posts.push(...page)
    cursor = page.cursor
  }
  // Also fails if pages overlap or skip a post, since both the order and the number must agree.
  expect(posts.map(({ id }) => id)).toEqual(written)
  for (const { attachments, commentCount } of posts)
    expect([attachments.attachmentList.length, commentCount]).toEqual([10, 36])
})
