/*
 * Tests the lesson routes from saving and reading to copying, deleting and limits, against a
 * running test server. Users act through signed-in callers, pages opened with openEditor send and
 * receive live changes, and some tests alter or count rows directly to reach states that no
 * request makes quickly. Many start from the sample lesson, which belongs to the teacher and which
 * the colleague can't open until it is shared.
 */
import { setImmediate } from 'node:timers/promises'
import { expect, onTestFinished, test, vi } from 'vitest'
import { downloadPath } from '#drive/services/fileAddresses.ts'
import { findCardById, getAllCards } from '#lesson/model/findCardById.ts'
import type { Lesson } from '#lesson/model/Lesson.ts'
import { box, outline, sampleLesson } from '#lesson/model/testing/sampleLesson.ts'
import { DEFAULT_THEME_ID } from '#lesson/themes/theme.ts'
import { MESSAGE_KEYS, NOBODY, REQUEST_HEADERS } from '../../../contract/paths.ts'
import { packText } from '../../codec/packText.ts'
import { unpackRecord } from '../../codec/unpackText.ts'
import { startTestServer } from '../../testServer.ts'
import { idOf } from '../classes/testClasses.ts'
import { copyEntry } from '../drive/core/copyEntry.ts'
import { findEntry } from '../drive/core/findEntry.ts'
import { removeEntry } from '../drive/core/removeEntry.ts'
import { invite } from '../drive/invitations.ts'
import { actorFor } from '../drive/testDrive.ts'
import { findFile } from '../files/records.ts'
import { readTheme } from '../themes/readTheme.ts'
import { clearDeletedLessons } from './records.ts'
import { INVALID_LESSON } from './rights.ts'
import { loadLesson, openEditor, startWithLesson } from './testLessons.ts'

/**
 * Puts the ids of cards and of their components in one list, so that a copy can be compared with
 * its original.
 */
const idsOf = (lesson: Lesson) =>
  getAllCards(lesson).flatMap((card) => [card.id, ...card.components.map(({ id }) => id)])

test('a lesson comes back from its rows as it was saved, with all that no schema declares', async () => {
  const { server, teacher } = await startWithLesson()
  const styles = { width: '100%', visibility: 'hidden', template: { content: 'x' } } as const
  // The mood and the template within the styles stand for fields that no schema knows. They must
  // survive the way into the rows and back.
  const sent = {
    id: 'other',
    mood: 'calm',
    cards: [{ id: 'S' }, { id: 'c', type: 'TEACHER', layoutName: 'title', components: [box('b', { styles })] }],
  }
  await teacher('POST /lesson/saveLesson', sent)
  // Another revision than the one in memory has the rows read.
  server.db.run('UPDATE lesson SET revision = 7')

  expect(await loadLesson(teacher, 'other')).toMatchObject({
    ...sent,
    revision: 7,
    editAccess: true,
    authorAndOwner: true,
  })
  expect((await loadLesson(teacher)).cards).toEqual(sampleLesson().cards)
  expect(server.db.one("SELECT type FROM component WHERE id = 'b'")).toEqual({
    type: 'cd143698b1c140e4974cc5ca11728cdd',
  })
})

test("nobody reads, joins, saves or takes over what isn't theirs", async () => {
  const { server, teacher, colleague } = await startWithLesson()
  // The colleague needs a lesson of their own as the target below, so that copying a card there
  // can fail only because of the card's source.
  await colleague('POST /lesson/saveLesson', { id: 'own' })
  const before = await loadLesson(teacher)
  for (const [path, body] of [
    ['/lesson/findById', { id: 'lesson' }],
    ['/lesson/findById', { id: 'unknown' }],
    ['/lesson/joinLesson', { lessonId: 'lesson' }],
    ['/lesson/saveLesson', { id: 'lesson', cards: [] }],
    ['/lesson/saveLessonProperties', { id: 'lesson', name: 'Mine' }],
    ['/card/findById', { id: 'a1' }],
    ['/card/findCardComponent', { id: 'one' }],
    ['/card/saveOrUpdate', { lessonId: 'lesson', card: { id: 'a1' }, userToken: 'any' }],
    ['/card/copyToLesson', { cardId: 'a1', lessonId: 'own' }],
  ] as const) {
    // An unknown lesson gets the same refusal as a foreign one, so the answer doesn't tell which
    // ids exist.
    expect(await colleague(`POST ${path}`, body), path).toMatchObject({ status: 403, errorMsgKeys: [INVALID_LESSON] })
  }
  // Both the card a1 and the component one belong to the teacher's lesson already. Sending their
  // ids as parts of one's own lesson must not move them, so it ends in a conflict.
  for (const card of [
    { id: 'a1', type: 'TEACHER' },
    { type: 'TEACHER', components: [box('one')] },
  ]) {
    expect(await colleague('POST /card/saveOrUpdate', { lessonId: 'own', card })).toMatchObject({ status: 409 })
    expect(await colleague('POST /lesson/saveLesson', { id: 'new', cards: [card] })).toMatchObject({ status: 409 })
  }
  // The second save would have made a new lesson. Its entry must not stay behind when the cards
  // are refused.
  expect(findEntry(server.db, 'new')).toBeUndefined()
  expect(await loadLesson(teacher)).toEqual(before)
})

test('saves by request reach open pages, and a property save changes neither owner nor access', async () => {
  const { server, teacher, colleague } = await startWithLesson()
  const page = await openEditor(server, teacher)
  await page.bodies()
  // The name and the cleaned notes are taken over, while openCollaboration and authorId must be
  // ignored: a property save is no way around the sharing routes.
  const properties = { name: 'Renamed', notes: '<p onclick="x()">n</p>', openCollaboration: true, authorId: 'x' }
  // Whoever looks at the lesson would load its pictures from there.
  const serverDomain = '//elsewhere.test'
  await teacher('POST /lesson/saveLessonProperties', { id: 'lesson', ...properties, serverDomain })
  const card = { id: 'a2', type: 'POLL', components: [{ type: 'poll' }] }
  const saved = await teacher('POST /card/saveOrUpdate', {
    lessonId: 'lesson',
    compressedCardData: packText(JSON.stringify(card)),
  })

  // The card was sent without its place. The answer has it filled in, third in the lesson and
  // within the segment A.
  expect(unpackRecord(saved.data as string[])).toMatchObject({
    id: 'a2',
    type: 'POLL',
    ordinal: 2,
    segment: { id: 'A' },
  })
  expect(await loadLesson(teacher)).toMatchObject({
    name: 'Renamed',
    notes: '<p>n</p>',
    openCollaboration: false,
    revision: 3,
  })
  expect(await loadLesson(teacher)).not.toHaveProperty('serverDomain')
  // Two requests led to three revisions. The page hears of each once and in order, and the last
  // number is the one the lesson was loaded with above.
  expect((await page.bodies()).map(({ revision }) => revision)).toEqual([1, 2, 3])
  expect((await colleague('POST /lesson/findById', { id: 'lesson' })).status).toBe(403)

  const [first, ...others] = sampleLesson().cards
  // Sends the first card, then everything from the fourth on, then the second. The third is left
  // out, so the save has to remove it as well as move a1 and its track to the end.
  await teacher('POST /lesson/saveLesson', { id: 'lesson', cards: [first, ...others.slice(2), others[0]] })
  expect(outline(await loadLesson(teacher))).toBe('A B b1 a1(s1)')
})

test('the pictures in the notes of a lesson stay as long as it does', async () => {
  const { server, teacher } = await startWithLesson()
  const { db, files, wait } = server
  // Adds a file that belongs to the teacher and that nothing refers to yet.
  const addPicture = (name: string) => files.add(name, { type: 'image/png', name, ownerId: idOf(db, 'teacher') }).id
  const pictures = [addPicture('chalk'), addPicture('sponge')]
  const [first, second] = pictures.map((id) => `<p><img src="${downloadPath(id)}"></p>`)
  // One picture is named in a whole save and the other in a property save, as either way of saving
  // has to record that the notes use it.
  await teacher('POST /lesson/saveLesson', { id: 'other', notes: first })
  await teacher('POST /lesson/saveLessonProperties', { id: 'lesson', notes: second })
  await files.sweep()
  // Moves the server's clock on by a week, so that the second sweep meets files old enough to go
  // if nothing held them.
  wait(7 * 24 * 60 * 60_000)
  await files.sweep()
  // Lists the pictures that are lost, so an empty list means that both are still there.
  expect(pictures.filter((id) => !findFile(db, id))).toEqual([])
})

test("a card is copied to the end of another lesson, in that lesson's ratio", async () => {
  const { teacher } = await startWithLesson()
  // This lesson is sent without cards but gets two when it is made, which is why the copy is
  // looked for at index 2.
  await teacher('POST /lesson/saveLesson', { id: 'wide', styles: { cardAspectRatio: '16:9' }, temporary: true })
  await teacher('POST /card/copyToLesson', { cardId: 'a1', lessonId: 'wide' })
  const wide = await loadLesson(teacher, 'wide')
  // The copy is fitted to a width of 1280, and what lies on its track moves along. The position
  // may differ from 224.3 by less than 0.05.
  expect(wide.cards[2]).toMatchObject({
    styles: { width: 1280 },
    tracks: [{ components: [{ styles: { left: expect.closeTo(224.3, 1) } }] }],
  })
  // No id of the copied card, its track or their components may equal one in the original.
  expect(idsOf(wide).filter((id) => idsOf(sampleLesson()).includes(id))).toEqual([])
})

test('the cards of a lesson go only where a copy of it could, and those of a protected one nowhere', async () => {
  const { server, colleague } = await startWithLesson()
  const { db } = server
  await colleague('POST /lesson/saveLesson', { id: 'own' })
  const copyCard = async () => (await colleague('POST /card/copyToLesson', { cardId: 'a1', lessonId: 'own' })).status
  // An invitation lets the colleague read the card, hence 200, but not copy it, hence 403.
  invite(db, findEntry(db, 'lesson')!, 'teacher2@demo-school.example')
  expect([(await colleague('POST /card/findById', { id: 'a1' })).status, await copyCard()]).toEqual([200, 403])
  // Sharing with everyone would allow a copy, but protection outweighs it. Once the next update
  // takes the protection away, the same request succeeds.
  db.run("UPDATE drive_entry SET sharing = 'EVERYONE', protected = 1 WHERE object_id = 'lesson'")
  expect(await copyCard()).toBe(403)
  db.run("UPDATE drive_entry SET protected = 0 WHERE object_id = 'lesson'")
  expect(await copyCard()).toBe(200)
})

test('the drive copies a lesson with new ids and the same target ids, and tells of one that it has deleted', async () => {
  const { server, teacher } = await startWithLesson()
  const actor = actorFor(server.db, 'teacher')
  const entry = findEntry(server.db, 'lesson')!
  // Calls the drive's own functions rather than a route, so this covers what lessonKind does for
  // them when an entry is copied or removed.
  const { objectId } = copyEntry(actor, entry)
  removeEntry(actor, entry)

  const copy = await loadLesson(teacher, objectId)
  // Counts the copy's ids that are new. As many as the original has means that none was kept and
  // no part was lost.
  expect(idsOf(copy).filter((id) => !idsOf(sampleLesson()).includes(id))).toHaveLength(idsOf(sampleLesson()).length)
  expect(getAllCards(copy).map(({ styles }) => styles)).toEqual(getAllCards(sampleLesson()).map(({ styles }) => styles))
  // The old id is answered with an empty lesson marked as deleted, not with a refusal.
  expect(await loadLesson(teacher)).toMatchObject({ deleted: true, cards: [] })
})

test('deleted lessons are gone at once and their rows later, a few at a time, but for what a page saves again', async () => {
  // The server clears them each second, too, and a busy machine needs longer for what follows.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  // Gives the real timers back even if a check fails, or later tests would run without intervals.
  onTestFinished(() => void vi.useRealTimers())
  const { server, teacher } = await startWithLesson()
  const { db } = server
  const ids = ['long', 'longer']
  for (const id of ids) {
    // With 1500 components in each of the two lessons, there are 3000 rows to clear, enough for
    // the work to need several rounds.
    const components = Array.from({ length: 1500 }, (_, index) => box(`${id}-${index}`))
    await teacher('POST /lesson/saveLesson', { id, cards: [{ id: `${id}-S` }, { id: `${id}-card`, components }] })
  }
  // The pattern matches the components of both lessons, as longer begins with long too.
  const count = () => db.value<number>("SELECT count(*) FROM component WHERE id LIKE 'long%'")!
  // The sample lesson gets messages and removal notes as well. It isn't deleted, so its own must
  // outlast the clearing.
  for (const id of [...ids, 'lesson']) {
    for (let revision = 0; revision < 100; revision++) {
      db.run("INSERT INTO lesson_message VALUES (?, ?, ?, 0, 'page', NULL)", id, `${revision}`, revision)
      db.run("INSERT INTO lesson_removed VALUES (?, ?, 'page', 0, '[]')", id, revision)
    }
  }
  const remembered = () =>
    db.all('SELECT lesson_id AS id FROM lesson_message UNION SELECT lesson_id FROM lesson_removed ORDER BY id')
  const entries = ids.map((id) => ({ id: findEntry(db, id)!.id }))
  const before = db.changes
  expect((await teacher('POST /drive/delete', entries)).status).toBe(200)
  // Fewer changes than there are components shows that the request itself doesn't delete them row
  // by row.
  expect(db.changes - before).toBeLessThan(3000)
  expect(await loadLesson(teacher, 'long')).toMatchObject({ deleted: true, cards: [] })
  // The rows of the card and its components still exist at this point, but nobody may reach them
  // through their ids.
  expect((await teacher('POST /card/findById', { id: 'long-card' })).status).toBe(403)
  expect((await teacher('POST /card/findCardComponent', { id: 'long-1' })).status).toBe(403)

  // A page saves a card and two components under ids whose rows still belong to the deleted
  // lessons. Unlike in a living lesson, this is no conflict: the new lesson takes them over, and
  // the clearing must spare them.
  const cards = [{ id: 'S2' }, { id: 'long-card', components: [box('long-7'), box('longer-7')] }]
  expect((await teacher('POST /lesson/saveLesson', { id: 'again', cards })).status).toBe(200)
  const seen = new Set<number>()
  // Counts the rows at each turn of the event loop until two are left, and so sees the states
  // between the rounds of clearing.
  const look = async () => {
    while (!seen.has(2)) {
      seen.add(count())
      await setImmediate()
    }
  }
  const clear = async () => {
    // Two components, long-7 and longer-7, now belong to the new lesson, so the count can't go
    // below 2.
    while (count() > 2) await clearDeletedLessons(db)
  }
  await Promise.all([clear(), look()])
  // Clearing everything in one go would show at most the counts 3000 and 2. A third value proves
  // that others get their turn in between.
  expect(seen.size).toBeGreaterThan(2)
  // The components may be gone before the messages and removal notes are, so this goes on until no
  // deleted lesson is left on the list.
  while (db.one('SELECT 1 FROM deleted_lesson')) await clearDeletedLessons(db)
  expect(remembered()).toEqual([{ id: 'lesson' }])
  expect(idsOf(await loadLesson(teacher, 'again'))).toEqual(['S2', 'long-card', 'long-7', 'longer-7'])
  expect((await loadLesson(teacher)).cards).toEqual(sampleLesson().cards)
})

test("a lesson's readers load the files on its cards, but a card opens no file that its editor can't read", async () => {
  const { server, teacher, colleague } = await startWithLesson()
  const upload = (login: string) =>
    server.files.add(login, { type: 'text/plain', name: 'a.txt', ownerId: actorFor(server.db, login).user.id }).id
  // The first file is the teacher's own, and the second is the admin's, which the teacher can't
  // read.
  const paths = [upload('teacher'), upload('admin')].map((id) => `/resource/downloadResourceFile?resourceId=${id}`)
  const page = await openEditor(server, teacher)
  await page.send('lessonShareUpdate', { openCollaboration: true })
  // The teacher puts both addresses on the card. Naming a file there must not open it unless the
  // one who edits could read it already.
  await page.send('componentUpdate', { id: 'one', blob: { url: paths[0], thumbnail: paths[1] } })
  expect(findCardById(await loadLesson(colleague), 'a1')?.components[0]?.blob.url).toBe(paths[0])
  // The colleague gets the first file by way of the shared lesson. The second stays closed, though
  // its address stands on the same card.
  expect(await Promise.all(paths.map(async (path) => (await colleague.download(path)).status))).toEqual([200, 403])
})

test("a teacher's own theme opens to others only with a lesson that uses it", async () => {
  const { server, teacher, colleague } = await startWithLesson()
  const { content } = readTheme(server.db, DEFAULT_THEME_ID)!
  const id = (await teacher('PUT /theme', { name: 'Mine', content })).data
  // The colleague names the foreign theme in a lesson of their own. This must not give them access
  // to it, as the 403 below shows.
  await colleague('POST /lesson/saveLesson', { theme: { id } })
  const page = await openEditor(server, teacher)
  await page.send('lessonThemeUpdate', { themeId: id })
  // The teacher's lesson uses the theme by now, but the colleague can't read that lesson until it
  // is shared.
  expect((await colleague('POST /theme/findOne', { id })).status).toBe(403)

  await page.send('lessonShareUpdate', { openCollaboration: true })
  expect((await colleague('POST /theme/findOne', { id })).status).toBe(200)
  expect((await colleague('POST /lesson/findTheme', { lessonId: 'lesson' })).data).toMatchObject({ id, name: 'Mine' })
})

test('whoever tries another theme can go back to one that only the lesson had', async () => {
  const { server, teacher, colleague } = await startWithLesson()
  const content = { title: { backgroundColor: '#ff9900', elements: {} } }
  const id = (await teacher('PUT /theme', { name: 'Mine', content: JSON.stringify(content) })).data
  const owner = await openEditor(server, teacher)
  await owner.send('lessonShareUpdate', { openCollaboration: true })
  await owner.send('lessonThemeUpdate', { themeId: id })
  const page = await openEditor(server, colleague)
  // Keeps the theme as the lesson delivered it, since the colleague must send it back once the
  // lesson no longer uses it.
  const { theme } = await loadLesson(colleague)
  await page.send('lessonThemeUpdate', { themeId: DEFAULT_THEME_ID })
  // The same theme with one field added. If this were accepted, a page could store any content
  // under the id of somebody else's theme.
  const back = { themeId: id, theme: { ...theme, content: { ...content, forged: 'x' } } }
  expect(await page.send('lessonThemeUpdate', back)).toMatchObject({ isError: true })
  expect(await page.send('lessonThemeUpdate', { themeId: id, theme })).not.toHaveProperty('isError')
  // Makes the lesson in memory outdated, so the theme is read from the rows and not from what the
  // page sent.
  server.db.run('UPDATE lesson SET revision = revision + 1')
  expect((await loadLesson(colleague)).theme).toEqual(theme)
})

test('a lesson full of text is cleaned while others get their answers, and a student’s has its limit', async () => {
  const { signIn } = await startTestServer()
  const [teacher, student] = [await signIn('teacher'), await signIn('student1')]
  // One text has 29 times 2000, or 58,000, characters. So 20 texts make about 1.2 million, 60
  // about 3.5 million and 80 about 4.6 million.
  const content = '<p onclick="steal()">Rain</p>'.repeat(2000)
  const lessonOf = (count: number) => ({
    cards: [
      { type: 'TEACHER', components: Array.from({ length: count }, () => ({ type: 'text', blob: { content } })) },
    ],
  })
  const told: string[] = []
  // Isn't awaited, so that the student's request arrives while the server is still cleaning the
  // texts.
  const saving = teacher('POST /lesson/saveLesson', lessonOf(20)).finally(() => told.push('saved'))
  await student('POST /login/user').then(() => told.push('answered'))
  const { cards } = (await saving).data as Lesson
  // The student's answer came first although the save was sent first, so cleaning doesn't hold the
  // server up.
  expect(told).toEqual(['answered', 'saved'])
  // The sent card is at index 1, as the server puts another in front of it.
  expect(cards[1]!.components[0]!.blob.content).toBe('<p>Rain</p>'.repeat(2000))

  const tooLarge = { status: 400, errorMsgKeys: ['error.request.too.large'] }
  expect(await student('POST /lesson/saveLesson', lessonOf(80))).toMatchObject(tooLarge)
  // This is far below the 32 megabytes that the route takes from teachers, so it is another limit
  // that refuses it, one between 60 and 80 of these texts.
  expect(await teacher('POST /lesson/saveLesson', lessonOf(80))).toMatchObject(tooLarge)
  expect((await teacher('POST /lesson/saveLesson', lessonOf(60))).status).toBe(200)
}, 90_000)

test('no card grows so large that each of its changes keeps others waiting', async () => {
  const { server, teacher } = await startWithLesson()
  const page = await openEditor(server, teacher)
  // The count is part of each id, so the batches of one test don't clash with each other.
  const add = (count: number) => {
    const components = Array.from({ length: count }, (_, index) => ({ id: `${count}x${index}`, type: 'text' }))
    return page.send('componentBatchCreate', { cardId: 'a2', components })
  }
  expect(await add(6000)).not.toHaveProperty('isError')
  // With the 6000 already there, this would bring the card to 10,001 components.
  expect(await add(4001)).toMatchObject({ isError: true, errorMsg: 'lesson.error.noRoom' })
  expect(await add(1)).not.toHaveProperty('isError')
  const { cards } = await loadLesson(teacher)
  // These are the 6000 and the single one. A refused batch must leave nothing behind, not even the
  // part that would have fitted.
  expect(cards.find(({ id }) => id === 'a2')?.components).toHaveLength(6001)
})

test('a student adds no cards without end, as each change of a lesson looks through them', async () => {
  const server = await startTestServer()
  const student = await server.signIn('student1')
  // These 999 and the card that the server puts in front of them make 1000, so there is no room
  // for one more.
  const cards = Array.from({ length: 999 }, (_, index) => ({ id: `card${index}`, type: 'TEACHER' }))
  await student('POST /lesson/saveLesson', { id: 'own', cards })
  const page = await openEditor(server, student, 'own')
  const noRoom = { isError: true, errorMsg: 'lesson.error.noRoom' }
  expect(await page.send('cardCreate', { card: { id: 'new', type: 'TEACHER' } })).toMatchObject(noRoom)
  // Removing a card makes room again: the very request that was refused before now succeeds.
  expect(await page.send('cardRemove', { id: 'card1' })).not.toHaveProperty('isError')
  expect(await page.send('cardCreate', { card: { id: 'new', type: 'TEACHER' } })).not.toHaveProperty('isError')
})

test('a lesson sends no page to a file server, by whatever part of a card', async () => {
  const { signIn } = await startTestServer()
  const [teacher, url] = [await signIn('teacher'), 'file://thief/picture.png']
  const card = {
    type: 'TEACHER',
    styles: { backgroundImage: `url(${url})` },
    components: [{ type: 'image', blob: { url } }],
  }
  // The card is also used as its own track, so the address occurs in the background and the
  // picture of both levels.
  const { data } = await teacher('POST /lesson/saveLesson', { cards: [{ ...card, tracks: [card] }] })
  const emptied = { components: [{ blob: { url: '' } }] }
  expect((data as Lesson).cards[1]).toMatchObject({ ...emptied, tracks: [emptied] })
  // Searches the whole answer, which covers the backgrounds that the check above doesn't look at.
  expect(JSON.stringify(data)).not.toContain('thief')
})

test('a page whose user’s sign-in has ended is told so when it opens a lesson, and a guest’s that it may not', async () => {
  const { server } = await startWithLesson()
  const open = async (pageUser: string) => {
    // The page states whose it is in a header, while the request itself comes from a visitor
    // without a sign-in.
    const headers = { [REQUEST_HEADERS.user]: pageUser }
    return (await server.visitor()('POST /lesson/findById', { id: 'lesson' }, headers)).errorMsgKeys
  }
  // For a page that names the teacher, signing in again may help, so it hears that the session is
  // over. A page that names nobody gets the plain refusal.
  expect([await open(idOf(server.db, 'teacher')), await open(NOBODY)]).toEqual([
    [MESSAGE_KEYS.sessionInvalid],
    [INVALID_LESSON],
  ])
})
