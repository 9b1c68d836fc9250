import { expect, test, vi } from 'vitest'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import type { Component } from '#lesson/model/Component.ts'
import { findCardById } from '#lesson/model/findCardById.ts'
import type { Lesson } from '#lesson/model/Lesson.ts'
import { LESSON_REFUSAL } from '#lesson/model/messages/findRefusal.ts'
import { openLesson } from '#lesson/model/openLesson.ts'
import { box } from '#lesson/model/testing/sampleLesson.ts'
import { POLL_KINDS } from '#presenter/polls/service/pollKinds.ts'
import { findUserByLogin } from '../../auth/users.ts'
import { join, startClass } from '../../bus/testBus.ts'
import type { Ask, TestServer } from '../../testServer.ts'
import { findEntry } from '../drive/core/findEntry.ts'
import { bringBackBoard } from './boards.ts'
import { changeLesson } from './changeLesson.ts'
import { clearDeletedLessons } from './records.ts'
import { loadLesson, openEditor, startWithLesson } from './testLessons.ts'

const [PLAYED, KEPT] = [true, false].map((played) => ({ board: 'class', played }))
const left = (value: number) => [{ property: 'left', value }]

/** Maths 5B before the teacher's lesson, with a page that presents it. */
async function presentLesson() {
  const { server, teacher, colleague } = await startWithLesson()
  const { session, page: presenter } = await startClass(server)
  const { classId } = server.db.one<{ classId: string }>('SELECT class_id AS classId FROM class_session')!
  const read = async (ask: Ask, board?: string) => {
    const { data } = await ask('POST /lesson/findById', { id: 'lesson', board })
    return findCardById(openLesson(data as Lesson), 'a1')!.components
  }
  const prepare = () => teacher('POST /classroom/session/prepareLesson', { id: 'lesson', classId })
  const present = (lessonId?: string) => teacher('POST /classroom/session/present', { lessonId })
  await prepare()
  const page = await openEditor(server, teacher)
  await present('lesson')
  const onBoard = () => read(teacher, 'class')
  return {
    server,
    teacher,
    colleague,
    session,
    presenter,
    page,
    prepare,
    present,
    read,
    onBoard,
    written: () => read(teacher),
  }
}

const placesOf = (components: Component[]) => components.map(({ id, styles }) => [id, styles.left])

test('a class plays on its board, and what is typed and added there is in the lesson', async () => {
  const { page, onBoard, written } = await presentLesson()
  const [one, two, ink] = await written()
  await page.send('componentStylesUpdate', { id: 'one', styles: left(700) }, PLAYED)
  await page.send('componentUpdate', { id: 'one', blob: [{ property: 'content', value: '<p>Typed</p>' }] }, KEPT)
  await page.send('componentRemove', { id: 'two' }, PLAYED)
  await page.send('componentCreate', { cardId: 'a1', component: box('clone') }, PLAYED)
  await page.send('componentUpdate', { id: 'clone', blob: [{ property: 'content', value: '<p>Copy</p>' }] }, KEPT)
  await page.send('componentCreate', { cardId: 'a1', component: box('new') }, KEPT)
  await page.send('componentStylesUpdate', { id: 'new', styles: left(5) }, PLAYED)

  const typed = { ...one, blob: { ...one!.blob, content: '<p>Typed</p>' } }
  expect(await written()).toEqual([typed, two, ink, { ...box('new'), styles: { ...box('new').styles, left: 5 } }])
  const shown = await onBoard()
  expect(placesOf(shown)).toEqual([
    ['one', 700],
    ['ink', undefined],
    ['new', 5],
    ['clone', 100],
  ])
  expect([shown[0], shown[3]].map((component) => component?.blob.content)).toEqual(['<p>Typed</p>', '<p>Copy</p>'])
})

test('a class finds its board again in its own session, and the next class begins with the lesson as it is written', async () => {
  const { server, teacher, session, page, prepare, present, onBoard, written } = await presentLesson()
  const before = await written()
  await page.send('componentStylesUpdate', { id: 'one', styles: left(700) }, PLAYED)
  await page.send('componentCreate', { cardId: 'a1', component: { ...box('line'), type: 'scribble' } }, PLAYED)
  const solved = await onBoard()
  await present()
  expect(await onBoard()).toEqual(before)
  await prepare()
  expect(await onBoard()).toEqual(solved)
  await present('lesson')

  // The board stays open while its teacher changes the class.
  await page.bodies()
  await teacher('POST /session/stop', { sessionToken: session })
  expect(await onBoard()).toEqual(solved)
  const { id: sectionId } = server.db.one<{ id: string }>(
    `SELECT class.id FROM class JOIN class_teacher ON class_id = class.id JOIN account ON account.id = account_id
     WHERE login = 'teacher' AND code <> 'MATH5'`,
  )!
  const { sessionCode } = (await teacher('POST /session/create', { sectionId })).data as { sessionCode: string }
  await teacher('POST /session/start', { sessionCode })
  await present('lesson')
  expect(await onBoard()).toEqual(before)
  const types = (await page.bodies()).flatMap(({ type, board }) => (board ? [type] : []))
  expect(types).toEqual(['componentBatchRemove', 'componentBatchStylesUpdate'])

  const { data } = await teacher('POST /classroom/session/findEarlier', { lessonId: 'lesson' })
  expect(data).toEqual([expect.objectContaining({ className: 'Maths 5B', hasBoard: true })])
  const [{ id: sessionTrackerId }] = data as [{ id: string }]
  await teacher('POST /classroom/session/bringBack', { lessonId: 'lesson', sessionTrackerId })
  expect(await onBoard()).toEqual(solved)
  expect(await written()).toEqual(before)
})

test('nobody removes a card on which a colleague is writing with a class', async () => {
  const { server, page, colleague, present } = await presentLesson()
  await page.send('lessonShareUpdate', { openCollaboration: true }, KEPT)
  const editor = await openEditor(server, colleague)
  await page.send('componentCreate', { cardId: 'a1', component: { ...box('line'), type: 'scribble' } }, PLAYED)
  const remove = (id: string) => editor.send('cardRemove', { id })
  expect(await remove('a1')).toMatchObject({ isError: true, errorMsg: LESSON_REFUSAL.CHANGED_SINCE })
  expect(await remove('a2')).not.toHaveProperty('isError')
  await present()
  page.bus.close()
  await vi.waitFor(async () => expect(await remove('a1')).not.toHaveProperty('isError'))
})

test('what a class has left comes back also where a colleague removes some of it meanwhile', async () => {
  const { server, teacher, page, session, present, onBoard } = await presentLesson()
  const { db, bus } = server
  await page.send('componentStylesUpdate', { id: 'one', styles: left(700) }, PLAYED)
  for (const [id, cardId] of Object.entries({ first: 'a1', last: 'a2' }))
    await page.send('componentCreate', { cardId, component: { ...box(id), type: 'scribble' } }, PLAYED)
  await teacher('POST /session/stop', { sessionToken: session })
  await present()
  page.bus.close()
  await expect.poll(onBoard).toHaveLength(3)

  const entry = findEntry(db, 'lesson')!
  const user = findUserByLogin(db, 'teacher')!
  const editor = { db, bus, user, now: server.now(), session: { id: '' }, newId: generateHouseId }
  const remove = () => {
    const message = { type: 'componentRemove', data: { id: 'one' } } as const
    changeLesson(editor, entry, [message], { _uid: 'removal' })
    return generateHouseId()
  }
  const newId = vi.fn(generateHouseId).mockImplementationOnce(remove)
  const { id } = db.one<{ id: string }>('SELECT tracker_id AS id FROM lesson_board')!
  await bringBackBoard({ ...editor, newId }, entry, id)
  const { data } = await teacher('POST /lesson/findById', { id: 'lesson', board: 'class' })
  const shown = ['a1', 'a2'].map((card) => findCardById(openLesson(data as Lesson), card)!.components)
  expect(shown.map((components) => components.at(-1)!.id)).toEqual(['first', 'last'])
})

test('whoever teaches a class too finds what a colleague has written for it, and nobody else does', async () => {
  const { server, colleague, page, present, read, onBoard } = await presentLesson()
  await page.send('lessonShareUpdate', { openCollaboration: true }, KEPT)
  await page.send('componentCreate', { cardId: 'a1', component: { ...box('line'), type: 'scribble' } }, PLAYED)
  const solved = await onBoard()
  await present()
  const findEarlier = async () => (await colleague('POST /classroom/session/findEarlier', { lessonId: 'lesson' })).data
  const { sessionTrackerId } = server.db.one<{ sessionTrackerId: string }>(
    'SELECT tracker_id AS sessionTrackerId FROM class_session',
  )!
  const bringBack = () => colleague('POST /classroom/session/bringBack', { lessonId: 'lesson', sessionTrackerId })
  expect(await findEarlier()).toEqual([])
  expect((await bringBack()).status).toBe(403)
  server.db.run(
    `INSERT INTO class_teacher (class_id, account_id) SELECT class.id, account.id FROM class, account
     WHERE code = 'MATH5' AND login = 'teacher2'`,
  )
  expect(await findEarlier()).toEqual([expect.objectContaining({ id: sessionTrackerId, hasBoard: true })])
  await bringBack()
  expect(await read(colleague, 'class')).toEqual(solved)
})

test('what is written after the class has ended is found with it, and waits where there was none', async () => {
  const { server, teacher, colleague, session, page, onBoard, read } = await presentLesson()
  await page.send('lessonShareUpdate', { openCollaboration: true }, KEPT)
  const draw = (editor: typeof page, id: string) =>
    editor.send('componentCreate', { cardId: 'a1', component: { ...box(id), type: 'scribble' } }, PLAYED)
  const inkOnBoard = async () => (await onBoard()).flatMap(({ id }) => (/during|after/.test(id) ? id : []))
  await draw(page, 'during')
  await teacher('POST /session/stop', { sessionToken: session })
  const leave = async (editor: typeof page) => {
    editor.bus.close()
    await expect.poll(inkOnBoard).toEqual([])
  }
  await leave(page)
  const later = await openEditor(server, teacher)
  const { revision } = (await draw(later, 'after'))!
  await leave(later)
  // A page that had loaded the board before would else go on showing it.
  expect((await loadLesson(teacher)).revision).toBeGreaterThan(revision)
  const { data } = await teacher('POST /classroom/session/findEarlier', { lessonId: 'lesson' })
  expect(data).toEqual([expect.objectContaining({ className: 'Maths 5B', hasBoard: true })])
  const [{ id: sessionTrackerId }] = data as [{ id: string }]
  await teacher('POST /classroom/session/bringBack', { lessonId: 'lesson', sessionTrackerId })
  expect(await inkOnBoard()).toEqual(['during', 'after'])

  const other = await openEditor(server, colleague)
  await draw(other, 'alone')
  await colleague('POST /classroom/session/prepareLesson', { id: 'lesson', classId: null })
  expect((await read(colleague, 'class')).some(({ id }) => id === 'alone')).toBe(true)
})

test('what is written before a class that is deleted stays on the board that still shows it', async () => {
  const { server, teacher, page, present, onBoard } = await presentLesson()
  await page.send('componentStylesUpdate', { id: 'one', styles: left(700) }, PLAYED)
  const { classId } = server.db.one<{ classId: string }>('SELECT class_id AS classId FROM class_session')!
  await teacher('POST /class/deleteClass', { classId, coTeacherClass: false })
  const { data } = await teacher('POST /session/create')
  await teacher('POST /session/start', data as object)
  await present('lesson')
  expect(placesOf(await onBoard())[0]).toEqual(['one', 700])
})

test('whoever comes to a session without a class after all have left is another class', async () => {
  const { server, teacher } = await startWithLesson()
  const { sessionCode } = (await teacher('POST /session/create')).data as { sessionCode: string }
  const { sessionToken } = (await teacher('POST /session/start', { sessionCode })).data as { sessionToken: string }
  const prepare = () => teacher('POST /classroom/session/prepareLesson', { id: 'lesson' })
  const ask = async () => {
    const pollQuestion = { sessionToken, lessonId: 'lesson', activityType: { id: POLL_KINDS.text.typeId } }
    const { pollId } = (await teacher('POST /poll/startPollQuestion', { pollQuestion })).data as { pollId: string }
    server.db.run("UPDATE poll SET status = 'STOPPED'")
    const component = { id: pollId, type: 'poll', blob: { bubbleMetadata: { pollId } } }
    const page = await openEditor(server, teacher)
    await page.send('cardCreate', { card: { id: `card-${pollId}`, type: 'POLL', components: [component] } }, KEPT)
  }
  const askedIn = async () => {
    const { data } = await teacher('POST /lesson/findById', { id: 'lesson' })
    return (data as Lesson).cards.flatMap((card) => card.askedIn ?? [])
  }
  const current = async () =>
    ((await teacher('POST /session/getUserSessionToken')).data as { sessionTrackerId: string }).sessionTrackerId
  await prepare()
  await teacher('POST /classroom/session/present', { lessonId: 'lesson' })
  await ask()
  await prepare()
  const first = await current()
  expect(await askedIn()).toEqual([first])

  await teacher('POST /classroom/session/present')
  await prepare()
  expect(await current()).not.toBe(first)
  const { data } = await teacher('POST /classroom/session/findEarlier', { lessonId: 'lesson' })
  expect(data).toEqual([{ id: first, className: null, startedAt: expect.any(Number), hasBoard: false }])
  await ask()
  expect(await askedIn()).toEqual([first, await current()])
  server.db.run('DELETE FROM poll')
  expect(await askedIn()).toEqual(['', ''])
})

test('colleagues who present one lesson have each their own board, and learners see that of their teacher', async () => {
  const { server, colleague, session, presenter, page, onBoard, read } = await presentLesson()
  await page.send('lessonShareUpdate', { openCollaboration: true }, KEPT)
  const other = await openEditor(server, colleague)
  await other.send('componentCreate', { cardId: 'a1', component: { ...box('cover'), type: 'revealer' } }, PLAYED)
  await page.send('componentStylesUpdate', { id: 'one', styles: left(700) }, PLAYED)
  expect((await onBoard()).some(({ id }) => id === 'cover')).toBe(false)
  expect((await read(colleague, 'class')).find(({ id }) => id === 'one')?.styles.left).toBe(100)

  const guest = server.visitor()
  await join(guest, { userName: 'Maya' })
  presenter.bus.publish(`${session}.learner`, { type: 'showCard', data: { id: 'a1', slim: true }, uncompressed: true })
  await presenter.bus.confirm()
  const { data } = await guest('POST /card/findById', { id: 'a1' })
  expect((data as { components: Component[] }).components.find(({ id }) => id === 'one')?.styles.left).toBe(700)
})

test('a card that a colleague removes stays with the learners who work on it', async () => {
  const { server, colleague, session, presenter, page } = await presentLesson()
  await page.send('lessonShareUpdate', { openCollaboration: true }, KEPT)
  const [other, guest] = [await openEditor(server, colleague), server.visitor()]
  await join(guest, { userName: 'Maya' })
  presenter.bus.publish(`${session}.learner`, { type: 'showCard', data: { id: 'a1', slim: true }, uncompressed: true })
  await presenter.bus.confirm()
  const fetchCard = (id: string) => guest('POST /card/findById', { id })
  const { data } = await fetchCard('a1')
  for (const id of ['a1', 'a2']) expect(await other.send('cardRemove', { id })).not.toHaveProperty('isError')
  expect(await fetchCard('a1')).toMatchObject({ status: 200, data })
  expect(await fetchCard('a2')).toMatchObject({ status: 403 })
})

test.each<[string, Parameters<TestServer['signIn']>[0], Parameters<Ask>[0], string]>([
  ['a lesson', 'teacher', 'POST /drive/delete', "SELECT id FROM drive_entry WHERE object_id = 'lesson'"],
  ['a class', 'teacher', 'POST /class/deleteClass', "SELECT id AS classId FROM class WHERE code = 'MATH5'"],
  ['a teacher', 'admin', 'POST /staff/delete', "SELECT id FROM account WHERE login = 'teacher'"],
])('what classes have written goes bit by bit after %s', async (_, login, path, wanted) => {
  const { server, page, present } = await presentLesson()
  const { db } = server
  await page.send('componentCreate', { cardId: 'a1', component: { ...box('line'), type: 'scribble' } }, PLAYED)
  await present()
  // What goes together with its board would do so in one step, however much it is.
  db.run(`CREATE TEMP TRIGGER stays BEFORE DELETE ON lesson_board_change
    WHEN NOT EXISTS (SELECT 1 FROM lesson_board WHERE id = OLD.board_id) BEGIN SELECT RAISE(ABORT, 'too early'); END`)
  const ask = await server.signIn(login)
  const wish = db.one<object>(wanted)!
  expect((await ask(path, path.startsWith('POST /drive') ? [wish] : wish)).status).toBe(200)
  await clearDeletedLessons(db)
  await vi.waitFor(() => expect(db.all('SELECT * FROM lesson_board')).toEqual([]))
})

test('a board is never that of another lesson which had its number before', async () => {
  const { server, teacher } = await startWithLesson()
  const { db } = server
  await teacher('POST /lesson/saveLesson', {
    id: 'other',
    cards: [{ id: 'other-S' }, { id: 'other-1', components: [box('b')] }],
  })
  const page = await openEditor(server, teacher)
  await page.send('componentStylesUpdate', { id: 'one', styles: left(700) }, { board: 'preview', played: true })
  page.bus.close()
  await vi.waitFor(() => expect(db.one('SELECT 1 FROM lesson_board')).toBeUndefined())
  db.run("UPDATE lesson SET revision = (SELECT revision - 1 FROM lesson WHERE id = 'lesson') WHERE id = 'other'")
  const other = await openEditor(server, teacher, 'other')
  await other.send('componentCreate', { cardId: 'other-1', component: box('new') }, { board: 'preview', played: false })
  const { data } = await teacher('POST /lesson/findById', { id: 'other', board: 'preview' })
  expect((data as Lesson).cards.map(({ id }) => id)).toEqual(['other-S', 'other-1'])
})
