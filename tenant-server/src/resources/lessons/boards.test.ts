/*
 * Plays through what a class board keeps apart from the written lesson: how long it lasts, who
 * sees it, and which of its changes get into the lesson. Editor pages send changes as played or as
 * kept, and the lesson is then read back over HTTP, with a board or without. The order of
 * preparing, presenting and stopping matters throughout, since it decides whether a board is kept,
 * passed to another session or dropped.
 */
import { expect, test, vi } from 'vitest'
import type { Component } from '#lesson/model/Component.ts'
import { findCardById } from '#lesson/model/findCardById.ts'
import type { Lesson } from '#lesson/model/Lesson.ts'
import { openLesson } from '#lesson/model/openLesson.ts'
import { box } from '#lesson/model/testing/sampleLesson.ts'
import { POLL_KINDS } from '#presenter/polls/service/pollKinds.ts'
import { join, startClass } from '../../bus/testBus.ts'
import type { Ask } from '../../testServer.ts'
import { loadLesson, openEditor, startWithLesson } from './testLessons.ts'

/**
 * Both kinds come from a page on the class board. What is played may stay there alone, while what
 * is kept is meant for the lesson itself.
 */
const [PLAYED, KEPT] = [true, false].map((played) => ({ board: 'class', played }))
const left = (value: number) => [{ property: 'left', value }]

/** Maths 5B before the teacher's lesson, with a page that presents it. */
async function presentLesson() {
  const { server, teacher, colleague } = await startWithLesson()
  const { session, page: presenter } = await startClass(server)
  const classId = server.db.value<string>('SELECT class_id FROM class_session')!
  // Asks as a client does and answers with the components of one card. Without a board it gets the
  // lesson as it is written.
  const read = async (ask: Ask, board?: string, card = 'a1') => {
    const { data } = await ask('POST /lesson/findById', { id: 'lesson', board })
    return findCardById(openLesson(data as Lesson), card)!.components
  }
  const prepare = () => teacher('POST /classroom/session/prepareLesson', { id: 'lesson', classId })
  const present = (lessonId?: string) => teacher('POST /classroom/session/present', { lessonId })
  // Preparing first clears what an earlier session has left, and presenting comes before the first
  // change: a board that is opened takes on the session only if that session is presenting this
  // very lesson, and without it the board would last no longer than its page.
  await prepare()
  const page = await openEditor(server, teacher)
  await present('lesson')
  const onBoard = (card?: string) => read(teacher, 'class', card)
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
    written: (card?: string) => read(teacher, undefined, card),
  }
}

const placesOf = (components: Component[]) => components.map(({ id, styles }) => [id, styles.left])

test('what a class plays with is on its board, and what is written there is in the lesson', async () => {
  const { page, onBoard, written } = await presentLesson()
  const [one, two, ink] = await written()
  const type = (id: string, value: string) =>
    page.send('componentUpdate', { id, blob: [{ property: 'content', value }] }, KEPT)
  await page.send('componentStylesUpdate', { id: 'one', styles: left(700) }, PLAYED)
  // Typing into a component that was moved in play writes the text alone: the lesson's 'one' gets
  // its content but keeps its old place, while the board has it at 700.
  await type('one', '<p>Typed</p>')
  await page.send('componentRemove', { id: 'two' }, PLAYED)
  for (const id of ['copy', 'untouched'])
    await page.send('componentCreate', { cardId: 'a1', component: box(id) }, PLAYED)
  // A new size, though sent as kept, does not bring a component from the board into the lesson, so
  // 'untouched' is missing there below. Typing into 'copy' does, along with the place 300 to which
  // it was played before.
  await page.send('componentStylesUpdate', { id: 'untouched', styles: [{ property: 'height', value: 50 }] }, KEPT)
  await page.send('componentStylesUpdate', { id: 'copy', styles: left(300) }, PLAYED)
  await type('copy', '<p>Copy</p>')
  await page.send('componentCreate', { cardId: 'a1', component: { ...box('line'), type: 'scribble' } }, KEPT)
  // The stroke was made to stay, so even a played move of it is written, and the lesson has it at
  // 5.
  await page.send('componentStylesUpdate', { id: 'line', styles: left(5) }, PLAYED)

  const inLesson = await written()
  expect(inLesson.slice(0, 3)).toEqual([{ ...one, blob: { ...one!.blob, content: '<p>Typed</p>' } }, two, ink])
  expect(placesOf(inLesson.slice(3))).toEqual([
    ['copy', 300],
    ['line', 5],
  ])
  expect(inLesson[3]!.blob.content).toBe('<p>Copy</p>')
  expect(placesOf(await onBoard())).toEqual([
    ['one', 700],
    ['ink', undefined],
    ['copy', 300],
    ['line', 5],
    ['untouched', 100],
  ])
})

test('a note that is pulled off its stack and written on stays in the lesson, and so does the stack', async () => {
  const { page, onBoard, written } = await presentLesson()
  const blob = { targetId: 'place', actions: { builder: { cloneOnDrag: { enabled: true } } } }
  const stack = { ...box('first'), type: 'text', blob: { ...blob, content: '' } }
  await page.send('componentCreate', { cardId: 'a2', component: stack })
  // Plays one drag off the stack in three messages: a twin takes the stack's place first, then the
  // dragged note loses what made it a stack, and then it moves.
  const pull = async (id: string, next: string, to: number) => {
    await page.send('componentCreate', { cardId: 'a2', component: { ...stack, id: next } }, PLAYED)
    const removed = ['targetId', 'actions.builder'].map((property) => ({ property }))
    await page.send('componentUpdate', { id, blob: removed }, PLAYED)
    await page.send('componentStylesUpdate', { id, styles: left(to) }, PLAYED)
  }
  const write = (id: string) =>
    page.send('componentUpdate', { id, blob: [{ property: 'content', value: `<p>${id}</p>` }] }, KEPT)
  // Writing on 'first' takes its replacement 'second' into the lesson as well, as a stack at 100.
  // That 'second' is pulled to 400 afterwards is mere play, so only the board has it there and
  // shows 'fourth' as its stack.
  await pull('first', 'second', 300)
  await write('first')
  await pull('second', 'third', 400)
  await pull('third', 'fourth', 500)
  await write('third')

  const read = (components: Component[]) =>
    components.map(({ id, styles, blob }) => [id, styles.left, blob.content, blob.targetId])
  const [first, third] = [
    ['first', 300, '<p>first</p>', undefined],
    ['third', 500, '<p>third</p>', undefined],
  ]
  expect(read(await written('a2'))).toEqual([first, ['second', 100, '', 'place'], third])
  expect(read(await onBoard('a2'))).toEqual([
    first,
    ['second', 400, '', undefined],
    third,
    ['fourth', 100, '', 'place'],
  ])
})

test('a class finds its board again while its session lasts, and the next one what is written', async () => {
  const { server, teacher, session, page, prepare, present, onBoard, written } = await presentLesson()
  const before = await written()
  await page.send('componentStylesUpdate', { id: 'one', styles: left(700) }, PLAYED)
  await page.send('componentCreate', { cardId: 'a1', component: box('copy') }, PLAYED)
  const solved = await onBoard()
  // Presenting nothing and closing the page both leave the board alone, since the session still
  // runs. Preparing again finds the same tracker id on board and session and keeps it.
  await present()
  page.bus.close()
  await prepare()
  expect(await onBoard()).toEqual(solved)

  // The board stays open while its teacher changes the class.
  const later = await openEditor(server, teacher)
  await present('lesson')
  await later.bodies()
  // With its session over, the board lasts only because the page opened above still shows it.
  await teacher('POST /session/stop', { sessionToken: session })
  expect(await onBoard()).toEqual(solved)
  const sectionId = server.db.value<string>(
    `SELECT class.id FROM class JOIN class_teacher ON class_id = class.id JOIN account ON account.id = account_id
     WHERE login = 'teacher' AND code <> 'MATH5'`,
  )!
  const { sessionCode } = (await teacher('POST /session/create', { sectionId })).data as { sessionCode: string }
  await teacher('POST /session/start', { sessionCode })
  // The new session is of another class than the board's, so presenting drops the board even
  // though a page has it open.
  await present('lesson')
  expect(await onBoard()).toEqual(before)
  // Dropping sends the board's pages the steps back to the written lesson, one to remove 'copy'
  // and one to put 'one' back, each with a revision of its own.
  const types = (await later.bodies()).flatMap(({ type, board }) => (board ? [type] : []))
  expect(types).toEqual(['componentBatchRemove', 'componentBatchStylesUpdate'])
})

test.each(['session', 'page'])('a board goes with its %s, whichever is the last to have it', async (last) => {
  const { server, teacher, session, page, onBoard, written } = await presentLesson()
  await page.send('componentStylesUpdate', { id: 'one', styles: left(700) }, PLAYED)
  const { revision } = await loadLesson(teacher)
  const steps = [() => teacher('POST /session/stop', { sessionToken: session }), async () => page.bus.close()]
  const [first, second] = last === 'page' ? steps : steps.reverse()
  await first!()
  expect(placesOf(await onBoard())[0]).toEqual(['one', 700])
  // The server learns of a closed page a little later. Stopping the session before that would find
  // the page still there and leave the board.
  if (last === 'session') await vi.waitFor(() => expect(server.bus.isHeard('lesson.lesson')).toBe(false))
  await second!()
  await expect.poll(onBoard).toEqual(await written())
  // A page that had loaded the board before would else go on showing it.
  expect((await loadLesson(teacher)).revision).toBeGreaterThan(revision!)
})

test('what a class that is deleted has played with stays on the board that still shows it', async () => {
  const { server, teacher, page, present, onBoard } = await presentLesson()
  await page.send('componentStylesUpdate', { id: 'one', styles: left(700) }, PLAYED)
  const classId = server.db.value<string>('SELECT class_id FROM class_session')!
  await teacher('POST /class/deleteClass', { classId, coTeacherClass: false })
  // No section is named, so there are no two classes to tell apart, and the board passes to the
  // new session with what was played.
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
  const elsewhere = { sessionToken, activityType: { id: POLL_KINDS.text.typeId } }
  // A poll outside the lesson, 20 minutes earlier. The start given below is that of the lesson's
  // own poll, so this one must not count.
  await teacher('POST /poll/startPollQuestion', { pollQuestion: elsewhere })
  server.wait(20 * 60_000)
  const askedAt = server.now()
  await ask()
  await prepare()
  const first = await current()
  expect(await askedIn()).toEqual([first])

  // Nobody has joined, so ceasing to present and preparing anew gives the same session another
  // tracker id, and what was asked before counts as an earlier class.
  await teacher('POST /classroom/session/present')
  await prepare()
  expect(await current()).not.toBe(first)
  const { data } = await teacher('POST /classroom/session/findEarlier', { lessonId: 'lesson' })
  expect(data).toEqual([{ id: first, className: null, startedAt: askedAt }])
  await ask()
  expect(await askedIn()).toEqual([first, await current()])
  // With the polls gone their cards remain, each with an empty string in place of the tracker id.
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

  // The page on the board has just shown the same.
  await other.send('componentStylesUpdate', { id: 'one', styles: left(250) })
  // A change without a board is a written one, and being the later it prevails over the 700 that
  // was played.
  expect((await onBoard()).find(({ id }) => id === 'one')?.styles.left).toBe(250)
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
  // The learners were shown 'a1' but never 'a2', so only the first can still be fetched after both
  // are removed.
  for (const id of ['a1', 'a2']) expect(await other.send('cardRemove', { id })).not.toHaveProperty('isError')
  expect(await fetchCard('a1')).toMatchObject({ status: 200, data })
  expect(await fetchCard('a2')).toMatchObject({ status: 403 })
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
  // The board goes some time after its page closes, and its number is free only when the row is
  // gone.
  await vi.waitFor(() => expect(db.one('SELECT 1 FROM lesson_board')).toBeUndefined())
  // A remembered view of a board is used again when board number and lesson revision both match.
  // One below makes the next revision of 'other' the one that 'lesson' had, so a view left behind
  // would show the wrong cards.
  db.run("UPDATE lesson SET revision = (SELECT revision - 1 FROM lesson WHERE id = 'lesson') WHERE id = 'other'")
  const other = await openEditor(server, teacher, 'other')
  await other.send('componentCreate', { cardId: 'other-1', component: box('new') }, { board: 'preview', played: false })
  const { data } = await teacher('POST /lesson/findById', { id: 'other', board: 'preview' })
  expect((data as Lesson).cards.map(({ id }) => id)).toEqual(['other-S', 'other-1'])
})
