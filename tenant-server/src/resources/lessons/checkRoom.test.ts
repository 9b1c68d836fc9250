/*
 * Checks, against a test server, how much a lesson and its cards can hold and what still works
 * once they are full. startOwnLesson makes a lesson with one text, and its fill writes strokes
 * straight into the store, past the limits that the tests then meet through an editor's page. The
 * sizes are chosen to fit those limits, so they must change along with them.
 */
import { expect, test } from 'vitest'
import { LESSON_REFUSAL } from '#lesson/model/messages/findRefusal.ts'
import type { AssignmentResource } from '../../../contract/assignments.ts'
import { startTestServer } from '../../testServer.ts'
import { startWithAssignment } from '../assignments/testAssignments.ts'
import { dataOf } from '../classes/testClasses.ts'
import { loadLesson, openEditor } from './testLessons.ts'

/** A lesson with a word on its card. */
async function startOwnLesson(login: 'student1' | 'teacher' = 'student1') {
  const server = await startTestServer()
  const amara = await server.signIn(login)
  const components = [{ id: 'words', ...text('<p>Wrold</p>') }]
  const { id: lessonId } = await dataOf<{ id: string }>(amara, 'POST /lesson/saveLesson', { cards: [{ components }] })
  const cardId = (await loadLesson(amara, lessonId)).cards.at(-1)!.id
  /** With so many strokes, as the store has them. */
  const fill = (strokes: number, length = 900_000) => {
    const { type, ...content } = ink(length, 'blue')
    for (let index = 1; index <= strokes; index++) {
      const values = [`old${index}`, cardId, index, type, JSON.stringify(content)]
      server.db.run('INSERT INTO component VALUES (?, ?, ?, ?, ?)', ...values)
    }
    // The rows went in past the server, so the revision is raised by hand to mark the lesson as
    // changed.
    server.db.run('UPDATE lesson SET revision = revision + 1 WHERE id = ?', lessonId)
  }
  return { server, amara, lessonId, cardId, fill }
}

const text = (content: string) => ({ type: 'text', blob: { content } })
/**
 * Without a fill the stroke serves as an eraser, which may go a quarter beyond the limits for ink.
 */
const ink = (length: number, fill?: string) => ({
  type: 'scribble',
  blob: { __groups: [{ fill, angles: 'a'.repeat(length) }] },
})
const { NO_ROOM } = LESSON_REFUSAL

test('a worksheet that its teacher has filled by hand leaves its students all their room', async () => {
  const { server, teacher, amara, add, deliver, open } = await startWithAssignment()
  // The teacher's 32 strokes of 1,000,000 characters are more than the 30,000,000 bytes that
  // students may bring. The answer of 900,000 would be refused if they counted as the student's.
  const components = Array.from({ length: 32 }, (_, index) => ({ id: `given${index}`, ...ink(1_000_000, 'blue') }))
  await dataOf(teacher, 'POST /lesson/saveLesson', { name: 'Worksheet', cards: [{ type: 'TEACHER', components }] })
  await add('Worksheet')
  const { id, assignmentTracker } = await open(amara, await deliver())
  const wish = { ...assignmentTracker.resources[0], studentAssignmentTrackerId: id }
  const copy = await dataOf<AssignmentResource>(amara, 'POST /assignment/student/resource/download', wish)
  const { cards } = await loadLesson(amara, copy.objectId)
  const page = await openEditor(server, amara, copy.objectId)
  const stroke = { cardId: cards.at(-1)!.id, components: [{ id: 'answer', ...ink(900_000, 'red') }] }
  expect(await page.send('cardAddAnnotations', stroke)).not.toHaveProperty('isError')
})

test('a card takes what a page shows soon, and can be changed and made lighter when it has more', async () => {
  const server = await startTestServer()
  const teacher = await server.signIn('teacher')
  const films = Array.from({ length: 70 }, (_, index) => ({ id: `film${index}`, type: 'video' }))
  // The second card gets 65 films, without ids, so that 'film0' and the rest name components of
  // the first card alone.
  const cards = [films, films.slice(5).map(({ type }) => ({ type }))].map((components) => ({
    type: 'TEACHER',
    components,
  }))
  const { id } = await dataOf<{ id: string }>(teacher, 'POST /lesson/saveLesson', { cards })
  const [heavy, light] = (await loadLesson(teacher, id)).cards.slice(1).map((card) => card.id)
  const page = await openEditor(server, teacher, id)
  const send = async (type: string, data: object) => (await page.send(type, data))?.errorMsg
  const addFilm = (cardId: string | undefined, id: string) =>
    send('componentCreate', { cardId, component: { id, type: 'video' } })
  // The light card takes its 66th film and refuses the 67th, so the order of the calls matters.
  // The heavy one has 70 from the start, as a save may bring them.
  expect([await addFilm(light, 'a'), await addFilm(light, 'b'), await addFilm(heavy, 'c')]).toEqual([
    undefined,
    NO_ROOM,
    NO_ROOM,
  ])
  const styles = [{ property: 'left', value: 120 }]
  expect(await send('componentStylesUpdate', { id: 'film0', styles })).toBeUndefined()
  expect(await send('componentRemove', { id: 'film0' })).toBeUndefined()
  // A clone has no twin in the lesson before it, so its weight isn't held against it, though it
  // still has 69 films.
  expect(await send('cardClone', { id: heavy, cloneId: 'copy' })).toBeUndefined()
})

test('on a card that is full of strokes, a teacher can still erase', async () => {
  const { server, lessonId, cardId, fill } = await startOwnLesson('teacher')
  // A teacher isn't held to the total for students, so the refusal comes from the card's own
  // limit: 10,000 tiny strokes leave no room for ink, but some for an eraser.
  fill(10_000, 10)
  const page = await openEditor(server, await server.signIn('teacher'), lessonId)
  const add = (id: string, fill?: string) =>
    page.send('cardAddAnnotations', { cardId, components: [{ id, ...ink(1, fill) }] })
  expect(await add('stroke', 'red')).toMatchObject({ errorMsg: NO_ROOM })
  expect(await add('eraser')).not.toHaveProperty('isError')
})

test('a student whose own lesson is full still erases, moves things and corrects a word, and goes on once something is deleted', async () => {
  const { server, amara, lessonId, cardId, fill } = await startOwnLesson()
  fill(33)
  const page = await openEditor(server, amara, lessonId)
  const draw = (fill?: string) =>
    page.send('cardAddAnnotations', { cardId, components: [{ id: `stroke${fill}`, ...ink(400_000, fill) }] })
  // 33 strokes of 900,000 make 29,700,000. Another 400,000 of ink would pass 30,000,000, while an
  // eraser has room up to 37,500,000. Once old1 is gone, 28,800,000 and the eraser's 400,000 leave
  // room for the blue stroke: 29,600,000.
  expect(await draw('red')).toMatchObject({ errorMsg: NO_ROOM })
  expect(await draw()).not.toHaveProperty('isError')
  const blob = [{ property: 'content', old: '<p>Wrold</p>', value: '<p>World</p>' }]
  const changes = [
    ['componentUpdate', { id: 'words', blob }],
    ['componentStylesUpdate', { id: 'words', styles: [{ property: 'left', value: 120 }] }],
  ] as const
  for (const [type, data] of changes) expect(await page.send(type, data)).not.toHaveProperty('isError')
  expect(await page.send('componentRemove', { id: 'old1' })).not.toHaveProperty('isError')
  expect(await draw('blue')).not.toHaveProperty('isError')
})

test('a student copies the full lessons of a unit together', async () => {
  const { server, amara, lessonId, fill } = await startOwnLesson()
  fill(33)
  const { name } = await loadLesson(amara, lessonId)
  const copyAll = async () => {
    // Copies are found by the start of their name. The first round copies the original alone; the
    // second finds the original and its copy, so two full lessons go into one request.
    const sql = "SELECT id FROM drive_entry WHERE object_type = 'LESSON' AND deleted = 0 AND name LIKE ? || '%'"
    const idList = server.db.values<string>(sql, name!)
    return dataOf<object[]>(amara, 'POST /drive/copy', { idList })
  }
  expect(await copyAll()).toHaveLength(1)
  expect(await copyAll()).toHaveLength(2)
})
