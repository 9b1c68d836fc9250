/*
 * Checks how far lessons and their cards may be filled, mostly by students who share one. Pages
 * send real editor messages, and tests go on adding until the answer is a refusal, then compare
 * the counts with the shares that takeRoom grants. Where a lesson has to be nearly full from the
 * start, strokes are written straight into the store instead. The order of steps matters: who
 * wrote what stays noted from one step to the next, even after a removal.
 */
import { expect, test } from 'vitest'
import { LESSON_REFUSAL } from '#lesson/model/messages/findRefusal.ts'
import type { AssignmentResource } from '../../../contract/assignments.ts'
import { type Ask, startTestServer } from '../../testServer.ts'
import { startWithAssignment } from '../assignments/testAssignments.ts'
import { dataOf } from '../classes/testClasses.ts'
import LONG_BEFORE from './202612301112-long-before.sql?raw'
import { loadLesson, openEditor } from './testLessons.ts'

/** Three students with the lesson of their group, or one alone with the same. */
async function startGroup(...numbers: number[]) {
  const { server, amara, ben, chloe, students, tables, deliver, open } = await startWithAssignment()
  const studentGroups = [{ groupId: tables[0]!.groupId, studentList: students(...numbers) }]
  const trackerId = await deliver({ groupAssignment: true, studentGroups })
  const { id, cards } = await loadLesson(amara, (await open(amara, trackerId)).groupAssignmentDTO!.lesson!.id)
  const cardId = cards.at(-1)!.id
  // Each page opens the same lesson and writes to the same card, so what one member adds takes
  // room from the others.
  const openPage = async (ask: Ask) => {
    const page = await openEditor(server, ask, id)
    const send = async (type: string, data: object) => {
      const echo = await page.send(type, data)
      // Only an echo marked as an error counts as a refusal; a message without an echo counts as
      // stored.
      return echo?.isError ? echo.errorMsg : 'stored'
    }
    return {
      add: (...components: object[]) => send('cardAddAnnotations', { cardId, components }),
      remove: (...components: string[]) => send('componentBatchRemove', { components }),
      write: (id: string, value: string, old = '') =>
        send('componentUpdate', { id, blob: [{ property: 'content', old, value }] }),
    }
  }
  /** Answers with what the school refuses it for. */
  const saveCards = async (ask: Ask, ids: string[]) => {
    const more = ids.map((id) => ({ id, type: 'TEACHER' }))
    return (await ask('POST /lesson/saveLesson', { id, cards: [...cards, ...more] })).errorMsgKeys
  }
  return { openPage, saveCards, amara, ben, chloe }
}

/** A lesson that a student has made, with a word on its card. */
async function startOwnLesson() {
  const server = await startTestServer()
  const amara = await server.signIn('student1')
  const components = [{ id: 'words', ...text('<p>Wrold</p>') }]
  const { id: lessonId } = await dataOf<{ id: string }>(amara, 'POST /lesson/saveLesson', { cards: [{ components }] })
  // The card was sent without a type and isn't a segment, so storing puts a segment before it. The
  // words are therefore on the last card, not the first.
  const cardId = (await loadLesson(amara, lessonId)).cards.at(-1)!.id
  /** With so many strokes of 900 kB, as the store has them. */
  const fill = (strokes: number) => {
    // The rows bypass the messages and their checks of room, so a lesson can get longer than a
    // page could make it: fill(12) brings 10.8 million bytes.
    const { type, ...content } = ink(900_000, 'blue')
    for (let index = 1; index <= strokes; index++) {
      const values = [`old${index}`, cardId, index, type, JSON.stringify(content)]
      server.db.run('INSERT INTO component VALUES (?, ?, ?, ?, ?)', ...values)
    }
  }
  return { server, amara, lessonId, cardId, fill }
}

const text = (content: string) => ({ type: 'text', blob: { content } })
/**
 * The length of `angles` sets the size of the stroke, one byte for each letter. Without `fill` the
 * stroke has no colour, and isEraser takes it for one of the eraser.
 */
const ink = (length: number, fill?: string) => ({
  type: 'scribble',
  blob: { __groups: [{ fill, angles: 'a'.repeat(length) }] },
})
const { NO_ROOM } = LESSON_REFUSAL

/** Each takes a little less than a twentieth of what there is room for. */
test.each([
  ['texts', 1, text(`<p>${'a<br>'.repeat(800)}</p>`)],
  ['dots', 240, ink(1, 'red')],
  ['long strokes', 1, ink(725_000, 'red')],
])('whoever fills the card of a group leaves room for the others: %s', async (_, count, component) => {
  const { openPage, amara, ben, chloe } = await startGroup(1, 2, 3)
  const [first, second, third] = [await openPage(amara), await openPage(ben), await openPage(chloe)]
  // Ids differ by batch, as in a0x0 and a1x0, so a later batch never replaces an earlier one, and
  // a removed batch can return under its old ids.
  const idsOf = (name: string) => Array.from({ length: count }, (_, index) => `${name}x${index}`)
  const add = (page: typeof first, name: string) => page.add(...idsOf(name).map((id) => ({ id, ...component })))
  const addUntilRefused = async (page: typeof first, name: string) => {
    // The loop ends only with a refusal. The refused batch isn't counted.
    for (let added = 0; ; added++) {
      const answer = await add(page, `${name}${added}`)
      if (answer !== 'stored') return [added, answer]
    }
  }
  // With long strokes, ten make 7.25 of 15 million bytes. An eleventh would take the member past
  // half of the room, 7.5 million.
  expect(await addUntilRefused(first, 'a')).toEqual([10, NO_ROOM])
  // Ben is far below his half, but together they may fill only three quarters, 11.25 million: 15
  // strokes make 10.875 million, and 16 would make 11.6.
  expect(await addUntilRefused(second, 'b')).toEqual([5, NO_ROOM])
  expect(await third.add({ id: 'note', ...text('') })).toBe('stored')
  expect(await third.write('note', '<p>My note</p>')).toBe('stored')
  // The kept quarter is shared by three, 1.25 million each. Chloe's first stroke fits into her
  // part though the lesson is past three quarters; a second would bring her to 1.45 million.
  expect(await addUntilRefused(third, 'c')).toEqual([1, NO_ROOM])

  // What one member deletes and brings back is still its writer's.
  const junk = [...idsOf('a0'), ...idsOf('a1')]
  expect(await third.remove(...junk)).toBe('stored')
  // The notes about writers outlast the removal and are found by the same ids. If these strokes
  // counted as Chloe's, she would have three, about 2.2 million, and the second batch would be
  // refused.
  for (const name of ['a0', 'a1']) expect(await add(third, name)).toBe('stored')
  expect(await add(first, 'd')).toBe(NO_ROOM)
  expect(await third.remove(...junk)).toBe('stored')
  // Without the junk, 14 strokes are left. One more makes 15, which is within three quarters
  // again, so Chloe no longer depends on her kept part.
  expect(await add(third, 'c1')).toBe('stored')
})

test('whoever has no room left can still erase and clear, but fills nothing by it', async () => {
  const { openPage, amara, ben } = await startGroup(1, 2, 3)
  const [page, other] = [await openPage(amara), await openPage(ben)]
  const addUntilRefused = async (name: string, component: object) => {
    for (let added = 0; ; added++)
      if ((await page.add({ id: `${name}${added}`, ...component })) !== 'stored') return added
  }
  expect(await addUntilRefused('long', ink(725_000, 'red'))).toBe(10)
  // Small strokes use up what the long ones leave of her half, so that the eraser's strokes can
  // only pass by the allowance for erasing.
  await addUntilRefused('short', ink(50_000, 'red'))
  // That allowance is a quarter of the room divided by three members, 1.25 million bytes. 25
  // strokes of 50,000 would fill it exactly, but each has some bytes beside its angles, so 24 fit.
  expect(await addUntilRefused('eraser', ink(50_000))).toBe(24)
  // A change that doesn't make the lesson longer passes before any share is looked at.
  expect(await page.remove('long0')).toBe('stored')
  expect(await other.add({ id: 'stroke', ...ink(725_000, 'blue') })).toBe('stored')
})

test('no member adds so many cards that the others can add none', async () => {
  const { saveCards, amara, ben } = await startGroup(1, 2)
  const ids = Array.from({ length: 600 }, (_, index) => `card${index}`)
  expect(await saveCards(amara, ids)).toEqual([NO_ROOM])
  expect(await saveCards(amara, ids.slice(0, 490))).toEqual([])
  // Ben's list includes the 490 cards that are noted as Amara's. Only the other 110 count as his,
  // so the length that was refused to her is open to him.
  expect(await saveCards(ben, ids)).toEqual([])
})

test('what one member writes into the text of another is their own', async () => {
  const { openPage, amara, ben } = await startGroup(1, 2)
  const [first, second] = [await openPage(amara), await openPage(ben)]
  const junk = 'a<br>'.repeat(2900)
  expect(await first.add({ id: 'ours', ...text('<p>Ideas</p>') }, { id: 'long', ...text(junk) })).toBe('stored')
  // Only the growth of the text is noted as Ben's; the first words stay Amara's. His part of its
  // work follows from his part of its bytes.
  expect(await second.write('ours', `<p>Ideas</p>${junk}`, '<p>Ideas</p>')).toBe('stored')
  expect(await second.add({ id: 'more', ...text(junk) })).toBe('stored')
  // This would be Ben's third long text, counting the one inside Amara's, and takes him past half.
  // For Amara the same text is only the second, so hers is stored.
  expect(await second.add({ id: 'most', ...text(junk) })).toBe(NO_ROOM)
  expect(await first.add({ id: 'most', ...text(junk) })).toBe('stored')
})

test('who works alone has all the room', async () => {
  const { openPage, amara } = await startGroup(1)
  const page = await openPage(amara)
  // Together that is 16,000 lines, twice the 8,000 at which a member of a group is stopped above.
  // With fewer than two members takeRoom returns at once.
  for (const id of ['a', 'b', 'c', 'd']) expect(await page.add({ id, ...text('a<br>'.repeat(4000)) })).toBe('stored')
})

test('a worksheet that its teacher has filled by hand leaves its students all their room', async () => {
  const { server, teacher, amara, add, deliver, open } = await startWithAssignment()
  // These 14 million bytes are more than a student's own lesson takes: in a test below, one is
  // refused at about 11.2 million. The answer can be stored only if what was given isn't counted.
  const components = Array.from({ length: 14 }, (_, index) => ({ id: `given${index}`, ...ink(1_000_000, 'blue') }))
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

test('on a card that is full of strokes, a teacher can still erase', async () => {
  const server = await startTestServer()
  const teacher = await server.signIn('teacher')
  const components = Array.from({ length: 5000 }, (_, index) => ({ id: `dot${index}`, ...ink(1, 'red') }))
  const { id } = await dataOf<{ id: string }>(teacher, 'POST /lesson/saveLesson', { cards: [{ components }] })
  const cardId = (await loadLesson(teacher, id)).cards.at(-1)!.id
  const page = await openEditor(server, teacher, id)
  const add = (id: string, fill?: string) =>
    page.send('cardAddAnnotations', { cardId, components: [{ id, ...ink(1, fill) }] })
  expect(await add('stroke', 'red')).toMatchObject({ errorMsg: NO_ROOM })
  expect(await add('eraser')).not.toHaveProperty('isError')
})

test('a student whose own lesson is full still moves things and corrects a word', async () => {
  const { server, amara, lessonId, cardId, fill } = await startOwnLesson()
  fill(12)
  const page = await openEditor(server, amara, lessonId)
  const stroke = { cardId, components: [{ id: 'stroke', ...ink(400_000, 'red') }] }
  expect(await page.send('cardAddAnnotations', stroke)).toMatchObject({ errorMsg: NO_ROOM })
  const blob = [{ property: 'content', old: '<p>Wrold</p>', value: '<p>World</p>' }]
  // As constants these stay pairs of a type and its data; otherwise each element could be either,
  // and `send` wouldn't accept it. The corrected word is exactly as long as the old one, and
  // moving adds a few bytes at most.
  const changes = [
    ['componentUpdate', { id: 'words', blob }],
    ['componentStylesUpdate', { id: 'words', styles: [{ property: 'left', value: 120 }] }],
  ] as const
  for (const [type, data] of changes) expect(await page.send(type, data)).not.toHaveProperty('isError')
})

test('a lesson that was longer than its bound before there was one can be gone on with', async () => {
  const { server, amara, lessonId, cardId, fill } = await startOwnLesson()
  fill(30)
  // Runs after the filling, so that it finds the lesson with its 27 million bytes already there.
  server.db.run(LONG_BEFORE)
  const page = await openEditor(server, amara, lessonId)
  const stroke = { cardId, components: [{ id: 'stroke', ...ink(900_000, 'red') }] }
  expect(await page.send('cardAddAnnotations', stroke)).not.toHaveProperty('isError')
})

test('a student copies the full lessons of a unit together', async () => {
  const { server, amara, lessonId, fill } = await startOwnLesson()
  fill(11)
  const { name } = await loadLesson(amara, lessonId)
  const copyAll = async () => {
    // Copies are found by a name that begins like the original's, so each round copies the earlier
    // copies too and doubles the number. The last request copies four lessons of 9.9 million
    // bytes, almost 40 million together.
    const sql = "SELECT id FROM drive_entry WHERE object_type = 'LESSON' AND deleted = 0 AND name LIKE ? || '%'"
    const idList = server.db.all<{ id: string }>(sql, name!).map(({ id }) => id)
    return dataOf<object[]>(amara, 'POST /drive/copy', { idList })
  }
  expect(await copyAll()).toHaveLength(1)
  expect(await copyAll()).toHaveLength(2)
  expect(await copyAll()).toHaveLength(4)
})
