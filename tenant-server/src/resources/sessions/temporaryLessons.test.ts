/*
 * Takes lessons through a class session on a test server: a teacher prepares one, presents it,
 * perhaps writes on it and ends the session, and the tests look at what is left in the drive, the
 * feed and the database. Preparing answers with the lesson's own id or with that of a copy, and it
 * is this id that is presented, kept or discarded afterwards. One setup has a colleague's lesson
 * shared with the school, and a second builds on it with a lesson in a team's folder. Time passes
 * only as far as a test moves the server's clock.
 */
import { expect, test, vi } from 'vitest'
import { POLL_KINDS } from '#presenter/polls/service/pollKinds.ts'
import { startClass } from '../../bus/testBus.ts'
import { startTestServer } from '../../testServer.ts'
import { startDelivery } from '../assessmentEngine/startDelivery.ts'
import { saveQuestion } from '../assessments/testAssessments.ts'
import { entryNamed, startWithAssignment } from '../assignments/testAssignments.ts'
import { classIdOf, dataOf, idOf } from '../classes/testClasses.ts'
import { addEntry } from '../drive/core/addEntry.ts'
import { findEntry } from '../drive/core/findEntry.ts'
import { addSharedFolder, setMembers } from '../drive/core/members.ts'
import { updateEntry } from '../drive/core/updateEntry.ts'
import { actorFor } from '../drive/testDrive.ts'
import { feedOf, write } from '../feed/testFeed.ts'
import { loadLesson, openEditor } from '../lessons/testLessons.ts'

/**
 * Types the edits in the table further down, which are declared outside a test and get the whole
 * setup handed in.
 */
type Team = Awaited<ReturnType<typeof startInTeam>>

/** The demo teacher's running class, and a colleague's lesson "theirs" that is shared with the school. */
async function startPresenting({ isProtected = false } = {}) {
  const server = await startTestServer()
  const { teacher, session, page } = await startClass(server)
  const { db } = server
  await (await server.signIn('teacher2'))('POST /lesson/saveLesson', { id: 'theirs', name: 'Angles', cards: [] })
  updateEntry(actorFor(db, 'teacher2'), findEntry(db, 'theirs')!, { sharing: 'EVERYONE', protected: isProtected })
  // A refused request gives undefined here instead of throwing, which lets a test compare the ids
  // of an allowed and a refused lesson in one go.
  const prepare = async (id: string) =>
    ((await teacher('POST /classroom/session/prepareLesson', { id })).data as { lessonId: string })?.lessonId
  // The id may be left out. Tests do so between two presentings, to see which copy the next
  // preparing comes back to.
  const present = async (lessonId?: string) => (await teacher('POST /classroom/session/present', { lessonId })).data
  return {
    server,
    db,
    teacher,
    session,
    page,
    prepare,
    present,
    stop: () => teacher('POST /session/stop', { sessionToken: session }),
  }
}

test('whoever may change a colleague’s lesson by its link presents it on a copy, and can keep that when the link has ended', async () => {
  const { server, db, teacher, prepare, present } = await startPresenting()
  // Sharing with the school is taken away in both cases, so the link alone decides whether the
  // teacher gets at the lesson.
  const share = (openCollaboration: boolean) =>
    updateEntry(actorFor(db, 'teacher2'), findEntry(db, 'theirs')!, { openCollaboration, sharing: 'PRIVATE' })
  share(true)
  const copyId = await prepare('theirs')
  await present(copyId)
  // The link ends after the copy was made but before anything is written, so writing and keeping
  // have to work without any right to the original.
  share(false)
  const board = await openEditor(server, teacher, copyId)
  await board.send('cardCreate', { card: { id: 'written', type: 'TEACHER' } })
  expect(await teacher('POST /classroom/session/keepLesson', { lessonId: copyId })).toMatchObject({ status: 200 })
  const cardIdsOf = async (ask: typeof teacher, id: string) => (await loadLesson(ask, id)).cards.map(({ id }) => id)
  expect(await cardIdsOf(teacher, copyId)).toContain('written')
  // The original is read as its author, since the teacher can no longer open it.
  expect(await cardIdsOf(await server.signIn('teacher2'), 'theirs')).not.toContain('written')
})

test('a lesson that its author takes back during the class can still be read by who presents it, until that is over', async () => {
  const { db, teacher, prepare, present, stop } = await startPresenting({ isProtected: true })
  const share = (openCollaboration: boolean) =>
    updateEntry(actorFor(db, 'teacher2'), findEntry(db, 'theirs')!, { openCollaboration, sharing: 'PRIVATE' })
  share(true)
  // Whoever may change a protected lesson gets it in place and not as a copy, so what the author
  // takes back next is the very lesson on the board.
  expect(await prepare('theirs')).toBe('theirs')
  await present('theirs')
  share(false)
  expect(await loadLesson(teacher, 'theirs')).toMatchObject({ name: 'Angles', editAccess: false })
  await stop()
  // The same read succeeded a moment ago, so it was the running session that allowed it.
  expect(await teacher('POST /lesson/findById', { id: 'theirs' })).toMatchObject({ status: 403 })
})

test('a lesson that its author deletes during the class goes on to the end for who presents it, and is gone for others', async () => {
  const { server, db, teacher, prepare, present, stop } = await startPresenting({ isProtected: true })
  const author = await server.signIn('teacher2')
  const ownerId = idOf(db, 'teacher2')
  const { id: picture } = server.files.add('<svg/>', { type: 'image/svg+xml', name: 'p.svg', ownerId })
  // The picture is named only in a card's background style, so the teacher's right to it hangs on
  // the lesson and not on a component.
  const styles = { backgroundImage: `url(/fundara/resource/downloadResourceFile?resourceId=${picture})` }
  await author('POST /lesson/saveLesson', {
    id: 'theirs',
    cards: [{ id: 'one', type: 'TEACHER', notes: 'Slowly', styles }],
  })
  const assessment = await dataOf<{ id: string }>(author, 'POST /assessment/saveProperties', { lessonId: 'theirs' })
  updateEntry(actorFor(db, 'teacher2'), findEntry(db, 'theirs')!, { openCollaboration: true, sharing: 'PRIVATE' })
  await present(await prepare('theirs'))

  await author('POST /drive/delete', [{ id: findEntry(db, 'theirs')!.id }])
  // Asks for two things that belong to the lesson, a file and an assessment. The same pair is read
  // after the deletion and again after the end of the session, where 200 turns into 403.
  const seeing = async () => [
    (await teacher.download(`/resource/downloadResourceFile?resourceId=${picture}`)).status,
    (await teacher('POST /assessment/fullyLoaded', { id: assessment.id })).status,
  ]
  expect(await seeing()).toEqual([200, 200])
  expect(await prepare('theirs')).toBe('theirs')
  // One card was saved but two are loaded, with the saved one in second place. The empty object
  // lets the first be anything.
  expect(await loadLesson(teacher, 'theirs')).toMatchObject({ editAccess: false, cards: [{}, { notes: 'Slowly' }] })
  expect(await loadLesson(author, 'theirs')).toMatchObject({ deleted: true, cards: [] })
  await present('theirs')
  await stop()
  expect(await seeing()).toEqual([403, 403])
  expect(await loadLesson(author, 'theirs')).toMatchObject({ deleted: true, cards: [] })
  // The lesson's row is gone, yet the author's request just above is still answered as for a
  // deleted lesson and not with an error.
  expect(db.one("SELECT 1 FROM lesson WHERE id = 'theirs'")).toBeUndefined()
})

test('a lesson that is deleted during the class is gone for those to whom it was posted, whom the class doesn’t show it', async () => {
  const { server, db, teacher, present } = await startPresenting()
  const amara = await server.signIn('student1')
  await teacher('POST /lesson/saveLesson', { id: 'own', name: 'Area', cards: [] })
  // The post is what lets the student read the lesson, as the check before the deletion shows.
  await write(teacher, [classIdOf(db, 'MATH5')], '', { attachments: [{ id: 'own', type: 'LESSON' }] })
  await present('own')
  expect(await loadLesson(amara, 'own')).toMatchObject({ name: 'Area' })

  // The drive's requests take the id of the entry, whereas those for lessons take the id of the
  // object, here own.
  const idList = [findEntry(db, 'own')!.id]
  expect((await teacher('POST /drive/findUses', { idList })).data).toMatchObject({ audiences: ['Maths 5B'] })
  await teacher('POST /drive/delete', [{ id: idList[0] }])
  // From here the two readers part: the presenting teacher still has the lesson, while the student
  // gets it as deleted and without cards.
  expect((await loadLesson(teacher, 'own')).isLastShowing).toBe(true)
  expect(await loadLesson(amara, 'own')).toMatchObject({ deleted: true, cards: [] })
  expect((await feedOf(amara))[0]?.attachments.attachmentList).toMatchObject([{ id: 'own', deleted: true }])
})

test('a lesson that outlives its assignment, for it was given to a class, stays one while it is presented', async () => {
  const { db, teacher, deliver } = await startWithAssignment()
  const assignment = entryNamed(db, 'Essay')
  // The lesson is filed inside the assignment, so deleting the assignment would take it along if
  // the class hadn't been given it.
  await teacher('POST /lesson/saveLesson', { id: 'given', name: 'Area', cards: [], driveDirectory: assignment.id })
  await deliver()
  const { sessionToken } = await dataOf<{ sessionToken: string }>(teacher, 'POST /session/start', {
    sessionCode: 'MATH5',
  })
  await dataOf(teacher, 'POST /classroom/session/present', { lessonId: 'given' })
  await teacher('POST /drive/delete', [{ id: assignment.id }])
  await dataOf(teacher, 'POST /session/stop', { sessionToken })
  // Looked up after the session's end, so neither the deletion nor the tidying up at the end may
  // have marked the entry. A missing row would fail as well.
  expect(db.all("SELECT deleted FROM drive_entry WHERE object_id = 'given'")).toEqual([{ deleted: 0 }])
})

test('a teacher presents her own lesson in place and a colleague’s as a copy, which she may keep', async () => {
  const { server, db, teacher, prepare, present, stop } = await startPresenting()
  await teacher('POST /lesson/saveLesson', { id: 'own', name: 'Area', cards: [] })
  await (await server.signIn('teacher2'))('POST /lesson/saveLesson', { id: 'private', cards: [] })
  // The second lesson belongs to the colleague and isn't shared, so there is nothing to prepare.
  expect([await prepare('own'), await prepare('private')]).toEqual(['own', undefined])
  expect(await present('own')).toMatchObject({ bluePrintLessonId: 'own', tempLessonId: null })

  const copyId = await prepare('theirs')
  expect(await loadLesson(teacher, copyId)).toMatchObject({ name: 'Angles', temporary: true, editAccess: true })
  expect(await present(copyId)).toMatchObject({ bluePrintLessonId: 'theirs', tempLessonId: copyId })
  // Once the copy is presented, preparing the original or the copy itself leads back to it, so no
  // copy is made of a copy.
  expect([await prepare('theirs'), await prepare(copyId)]).toEqual([copyId, copyId])
  // What was delivered is recorded for each lesson presented, with the copy under the name of its
  // original.
  const delivered = 'SELECT name FROM delivered_lesson JOIN class_session USING (tracker_id) ORDER BY name'
  expect(db.all(delivered)).toEqual([{ name: 'Angles' }, { name: 'Area' }])

  expect(await teacher('POST /classroom/session/keepLesson', { lessonId: 'own' })).toMatchObject({ status: 403 })
  // Keeping has to come before the stop: a temporary copy on which nothing was written goes with
  // its session.
  await teacher('POST /classroom/session/keepLesson', { lessonId: copyId, name: 'Angles in 5B' })
  await stop()
  expect(findEntry(db, copyId)).toMatchObject({ place: 'user_drive', name: 'Angles in 5B' })
  expect((await loadLesson(teacher, copyId)).temporary).toBeUndefined()
})

/** The same, with a lesson in a shared folder of which the colleague is the author. Its second card has a question. */
async function startInTeam() {
  const presenting = await startPresenting()
  const { server, db, teacher, session, prepare, present } = presenting
  const author = await server.signIn('teacher2')
  const folder = addSharedFolder(actorFor(db, 'teacher2'), 'Team')
  // Membership in the folder gives the teacher the right to edit the lesson, though she isn't its
  // author.
  setMembers(db, folder, [idOf(db, 'teacher')])
  const game = await dataOf<{ id: string }>(author, 'POST /learningActivity', {
    name: 'Pairs',
    activityType: 'MATCHING',
  })
  const components = [{ type: 'learningActivity', blob: { learningActivityId: game.id } }]
  const lesson = { id: 'common', name: 'Angles', cards: [{ id: 'one', components }, { id: 'two' }] }
  await author('POST /lesson/saveLesson', { ...lesson, driveDirectory: folder.id })
  // The lesson has to be saved first, then its assessment, then the set on the second card, since
  // each step needs the id from the one before.
  const { id: assessmentId } = await dataOf<{ id: string }>(author, 'POST /assessment/saveProperties', {
    lessonId: 'common',
  })
  const set = await dataOf<{ id: string }>(author, 'POST /assessmentSection/saveProperties', {
    assessmentId,
    cardId: 'two',
  })
  await saveQuestion(author, set.id, 'Is it?')
  const play = async () => {
    // Moves the clock on so that a copy isn't made at the same instant as an edit or an earlier
    // copy, which could then not be told apart by time.
    server.wait(1000)
    const id = await prepare('common')
    await present(id)
    return id
  }
  // Writes on the second card of the loaded lesson, looking up its id there because a copy's cards
  // needn't have the ids of the original. The page stays open and is returned, so a test that
  // needs the lesson closed has to close it.
  const write = async (id: string) => {
    const component = { id: `${id}-words`, type: 'text', blob: { content: 'Solved' } }
    const page = await openEditor(server, teacher, id)
    await page.send('componentCreate', { cardId: (await loadLesson(teacher, id)).cards[1]!.id, component })
    return page
  }
  // Starts a poll on the lesson and then adds the card that shows it, as the component needs the
  // id the server gave the poll. The session defaults to that of the class, and a test may pass
  // another.
  const poll = async (lessonId: string, sessionToken = session) => {
    const pollQuestion = { sessionToken, lessonId, activityType: { id: POLL_KINDS.text.typeId } }
    const { pollId } = await dataOf<{ pollId: string }>(teacher, 'POST /poll/startPollQuestion', { pollQuestion })
    const component = { id: `${pollId}-poll`, type: 'poll', blob: { bubbleMetadata: { pollId } } }
    const page = await openEditor(server, teacher, lessonId)
    await page.send('cardCreate', { card: { id: `${pollId}-card`, type: 'POLL', components: [component] } })
    return { page, cardId: `${pollId}-card` }
  }
  return { ...presenting, author, game, set, play, write, poll }
}

test('what one teacher presents of the team’s lesson is her own copy, to which her session comes back until she gives it up', async () => {
  const { db, teacher, set, prepare, present, stop } = await startInTeam()
  expect(await loadLesson(teacher, 'common')).toMatchObject({ editAccess: true })

  const unwanted = await prepare('common')
  await present(unwanted)
  expect(await prepare('common')).toBe(unwanted)
  await teacher('POST /classroom/session/discardLesson', { lessonId: unwanted })
  const copyId = await prepare('common')
  // Giving the copy up breaks the tie to the session, so preparing again makes a new one and
  // returns neither the old copy nor the original.
  expect([unwanted, 'common']).not.toContain(copyId)

  await present(copyId)
  await teacher('POST /classroom/session/keepLesson', { lessonId: copyId })
  await present()
  // The copy has been kept and taken off the board by now, and the session still comes back to it.
  expect(await prepare('common')).toBe(copyId)
  expect(await present(copyId)).toMatchObject({ bluePrintLessonId: 'common', tempLessonId: copyId })
  const { assessment, cards } = await loadLesson(teacher, copyId)
  // The set was put on the last card of the original, so its counterpart is on the last card of
  // the copy.
  const copied = { assessmentId: assessment!.id, assessmentSectionId: cards.at(-1)!.assessmentSection!.id }
  const delivery = startDelivery(actorFor(db, 'teacher'), { kind: 'LIVE', ...copied })
  // A delivery from the copy names the original's set as its work but the copy's own section,
  // which ties the answers to both.
  expect([delivery.workId, delivery.assessmentSectionId]).toEqual([set.id, copied.assessmentSectionId])

  await stop()
  expect(findEntry(db, copyId)).toMatchObject({ place: 'user_drive' })
  // The kept copy stays in the drive, but the tie to it ended with the session, so the next
  // preparing makes another.
  expect(await prepare('common')).not.toBe(copyId)
})

test('the author presents the team’s lesson on a copy, too, but for a protected one, whose copy she couldn’t keep', async () => {
  const { db, author } = await startInTeam()
  const prepare = async () =>
    (await dataOf<{ lessonId: string }>(author, 'POST /classroom/session/prepareLesson', { id: 'common' })).lessonId
  expect(await loadLesson(author, await prepare())).toMatchObject({ name: 'Angles', temporary: true })
  updateEntry(actorFor(db, 'teacher2'), findEntry(db, 'common')!, { protected: true })
  // An earlier call already made her a copy, but once the lesson is protected she is given the
  // original itself.
  expect(await prepare()).toBe('common')
})

// Each edit touches something else that belongs to the lesson: a card, a question in its set and
// an activity that a card only refers to. Any one of them has to count as a change to the lesson.
test.each([
  ['a card', ({ author }: Team) => dataOf(author, 'POST /card/saveOrUpdate', { lessonId: 'common', card: {} })],
  ['a question', ({ author, set }: Team) => saveQuestion(author, set.id, 'Or is it?')],
  ['a game', ({ author, game }: Team) => dataOf(author, 'POST /learningActivity', { ...game, name: 'Trios' })],
])('a team’s lesson is presented as it is once %s was edited, and else as its teacher has left it', async (_, edit) => {
  const team = await startInTeam()
  const { db, server, teacher, play, write, present } = team
  const first = await play()
  await write(first)
  await present()
  // Nothing was edited in the team's lesson, so the session comes back to the copy with what the
  // teacher wrote on it.
  expect(await play()).toBe(first)
  await teacher('POST /classroom/session/keepLesson', { lessonId: first })
  expect(await play()).toBe(first)

  // Without this step the edit could fall on the same moment as the copy and not count as later.
  server.wait(1000)
  await edit(team)
  const second = await play()
  expect([first, 'common']).not.toContain(second)
  // The first copy was kept, so it stays in the drive under the lesson's name with that of the
  // class, although the session has moved on to the second.
  expect(findEntry(db, first)).toMatchObject({ place: 'user_drive', name: 'Angles - Maths 5B' })
  expect(await play()).toBe(second)
})

test.each(['by its teacher', 'by the end of the session'])(
  'a copy that is kept %s is in the feed of its class once, where the teacher can share what was written',
  async (way) => {
    const { server, teacher, play, write, present, stop } = await startInTeam()
    const amara = await server.signIn('student1')
    const copyId = await play()
    const page = await write(copyId)
    if (way === 'by its teacher') {
      await dataOf(teacher, 'POST /classroom/session/keepLesson', { lessonId: copyId })
      await present()
      // Presented once more after it was kept, so that a second post would show up below if this
      // added one.
      expect(await play()).toBe(copyId)
    }
    page.bus.close()
    // The server learns of the closed page only after a while. A lesson that is still open is
    // treated differently at the end of a session, so the stop has to wait until nobody listens to
    // it.
    await vi.waitFor(() => expect(server.bus.isHeard(`lesson.${copyId}`)).toBe(false))
    await stop()

    const posts = (await feedOf(teacher)).filter(({ attachments }) => attachments.attachmentList[0]?.id === copyId)
    // The list has to match in length too, so two posts of the same copy would fail here.
    expect(posts).toMatchObject([{ attachments: { attachmentList: [{ title: 'Angles - Maths 5B' }] } }])
    const read = () => amara('POST /lesson/findById', { id: copyId })
    // The post is there for the teacher alone at first: the student can't read the copy until it
    // is shared.
    expect(await read()).toMatchObject({ status: 403 })
    await dataOf(teacher, 'POST /feed/shareActivity', { id: posts[0]!.id })
    expect(JSON.stringify(await read())).toContain('Solved')
  },
)

test('a copy is kept, though its class is gone', async () => {
  const { db, teacher, play, write } = await startInTeam()
  const copyId = await play()
  await write(copyId)
  await dataOf(teacher, 'POST /class/deleteClass', { classId: classIdOf(db, 'MATH5') })
  await dataOf(teacher, 'POST /classroom/session/keepLesson', { lessonId: copyId })
  // With its class deleted, the copy goes by the lesson's plain name and not by one that ends in
  // the class's.
  expect(findEntry(db, copyId)).toMatchObject({ place: 'user_drive', name: 'Angles' })
})

test('a poll that runs on a copy goes on there, though the lesson was edited meanwhile', async () => {
  const { server, db, author, play, poll, present } = await startInTeam()
  const copyId = await play()
  await poll(copyId)
  server.wait(1000)
  await dataOf(author, 'POST /card/saveOrUpdate', { lessonId: 'common', card: {} })
  // The edit would otherwise lead to a new copy, as in the test above, but the running poll holds
  // the session to this one.
  expect(await play()).toBe(copyId)
  // Sets the status in the table directly, which ends the poll without any of the effects that a
  // stop request may have.
  db.run("UPDATE poll SET status = 'STOPPED'")
  await present()
  expect(await play()).not.toBe(copyId)
})

test.each([
  { told: 'a class has it', isKept: false },
  { told: 'no class has it', isOfClass: false, isKept: true },
  { told: 'its teacher has written beside the answers', note: 'Well said', isKept: true },
])('a poll alone isn’t kept with its lesson if $told: $isKept', async ({ isOfClass = true, note, isKept }) => {
  const { db, server, teacher, play, poll, session } = await startInTeam()
  // A session without a class is created with a code of its own and then started by it. Starting
  // it ends the class's session, since a teacher has one running at a time.
  const { sessionCode } = isOfClass
    ? { sessionCode: undefined }
    : await dataOf<{ sessionCode: string }>(teacher, 'POST /session/create')
  const sessionToken = sessionCode
    ? (await dataOf<{ sessionToken: string }>(teacher, 'POST /session/start', { sessionCode })).sessionToken
    : session
  // Prepared only now, so that the copy belongs to whichever session is running.
  const copyId = await play()
  const { page, cardId } = await poll(copyId, sessionToken)
  const component = { id: 'note', type: 'poll_bubble', blob: { bubbleContent: { text: note } } }
  if (note) await page.send('componentCreate', { cardId, component })
  // The lesson already says before the end what will become of it, and the drive has to agree
  // after the stop.
  expect((await loadLesson(teacher, copyId)).isWrittenOn).toBe(isKept)
  page.bus.close()
  await vi.waitFor(() => expect(server.bus.isHeard(`lesson.${copyId}`)).toBe(false))
  await dataOf(teacher, 'POST /session/stop', { sessionToken })
  // Null and not undefined: the copy that isn't kept still has its entry, as it was polled on, but
  // no place in a drive.
  expect(findEntry(db, copyId)?.place).toBe(isKept ? 'user_drive' : null)
})

test('the copy of a protected lesson can be written on, but not kept', async () => {
  const { teacher, prepare } = await startPresenting({ isProtected: true })
  const lessonId = await prepare('theirs')
  // Shared with the school and not by link, the protected lesson comes as a copy. This can be
  // edited but carries the protection along, and so keeping it is refused.
  expect(await loadLesson(teacher, lessonId)).toMatchObject({ editAccess: true, protectedObject: true })
  expect(await teacher('POST /classroom/session/keepLesson', { lessonId })).toMatchObject({ status: 403 })
})

test('an activity is presented on one card', async () => {
  const { db, teacher, prepare } = await startPresenting()
  const { objectId } = addEntry(actorFor(db, 'teacher'), { objectType: 'LEARNINGACTIVITY', name: 'Pairs' })
  const { name, temporary, cards } = await loadLesson(teacher, await prepare(objectId))
  // Two cards are loaded, and the activity is looked for on the second.
  expect([name, temporary, cards.length]).toEqual(['Pairs', true, 2])
  expect(cards[1]!.components).toMatchObject([{ blob: { learningActivityId: objectId } }])
})

test('what was added to a temporary lesson is filed when its session ends, unless its teacher gave it up', async () => {
  const { server, db, teacher, prepare, stop } = await startPresenting()
  const words = { type: 'text', blob: { content: 'Monday' } }
  const addBoard = (id: string, components: object[]) =>
    teacher('POST /lesson/saveLesson', { id, temporary: true, cards: [{ id: `${id}-card`, components }] })
  await Promise.all([addBoard('written', [words]), addBoard('unwanted', [words]), addBoard('blank', [])])
  // None of them is presented in between, so each call gives a copy of its own.
  const [presented, drawnOn, older] = [await prepare('theirs'), await prepare('theirs'), await prepare('theirs')]
  // Takes away this copy's record of its first content. Without it an added card can't be told
  // from the copied ones, and the copy is dropped at the end like an untouched one.
  db.run("UPDATE lesson SET content = json_remove(content, '$.contentAtFirst') WHERE id = ?", older)
  for (const lessonId of [drawnOn, older, 'theirs'])
    db.run("INSERT INTO card VALUES (?, ?, NULL, 2, '{}')", `added-${lessonId}`, lessonId)
  // Gives all lessons the same revision, so that the number can't tell what was written on from
  // what wasn't.
  db.run('UPDATE lesson SET revision = 1')
  await teacher('POST /classroom/session/discardLesson', { lessonId: 'unwanted' })
  const copies = await Promise.all([presented, drawnOn].map((id) => loadLesson(teacher, id)))
  expect(copies.map(({ isWrittenOn }) => isWrittenOn)).toEqual([false, true])
  // Lets two minutes pass so that the lessons don't count as just being opened, which would spare
  // them at the end.
  server.wait(120_000)
  await stop()
  const places = ['written', 'unwanted', 'blank', presented, drawnOn, older].map((id) => findEntry(db, id)?.place)
  // Filed are the board with words on it and the copy with a card added. For the others no entry
  // is left, the empty board and the discarded one included.
  expect(places).toEqual(['user_drive', undefined, undefined, undefined, 'user_drive', undefined])
})

test('temporary lessons go with the session, but not one that was polled on, an open one or one that is just being opened', async () => {
  const { server, db, teacher, session, present, stop } = await startPresenting()
  // A copy also has the cards of polls that were asked on the lesson.
  const add = (id: string) =>
    teacher('POST /lesson/saveLesson', { id, temporary: true, cards: [{ id: `${id}-card`, type: 'POLL' }] })
  await Promise.all([add('earlier'), add('polled'), add('open')])
  const pollQuestion = { sessionToken: session, activityType: { id: POLL_KINDS.text.typeId }, lessonId: 'polled' }
  await dataOf(teacher, 'POST /poll/startPollQuestion', { pollQuestion })
  await openEditor(server, teacher, 'open')
  server.wait(120_000)
  // Added after the wait, so both are new when the session stops. The one that was presented goes
  // all the same, and only the other is spared for its age.
  await Promise.all([add('presented'), add('fresh')])
  await present('presented')
  await stop()
  const ids = ['earlier', 'presented', 'polled', 'open', 'fresh', 'theirs']
  expect(ids.filter((id) => findEntry(db, id))).toEqual(['polled', 'open', 'fresh', 'theirs'])
})

test('once its teacher has left the page without a word, a lesson isn’t said to be presented', async () => {
  const { server, db, teacher, page, present } = await startPresenting()
  await present('theirs')
  const author = await server.signIn('teacher2')
  const idList = [findEntry(db, 'theirs')!.id]
  const ask = async () => (await dataOf<{ audiences: string[] }>(author, 'POST /drive/findUses', { idList })).audiences
  expect(await ask()).toEqual(['Maths 5B'])
  page.bus.close()
  // The session itself still runs. What ends the claim is that the page is no longer connected,
  // which the server notices with a delay.
  await vi.waitFor(async () => expect(await ask()).toEqual([]))
  // It is kept for her all the same, who may have lost the network.
  await author('POST /drive/delete', [{ id: idList[0] }])
  expect((await loadLesson(teacher, 'theirs')).isLastShowing).toBe(true)
})

test('whoever deletes a whole year’s items at once is told of the class that sees one and of those that have it in a post', async () => {
  const { db, teacher, present } = await startPresenting()
  const owner = actorFor(db, 'teacher')
  await teacher('POST /lesson/saveLesson', { id: 'own', name: 'Area', cards: [] })
  await write(teacher, [classIdOf(db, 'MATH5')], '', { attachments: [{ id: 'own', type: 'LESSON' }] })
  await present('own')

  // With the lesson this makes 601 ids in one request, so both the search for uses and the
  // deletion have to cope with a long list.
  const others = Array.from({ length: 600 }, (_, index) =>
    addEntry(owner, { name: `Old ${index}`, objectType: 'CATEGORY' }),
  )
  const idList = [findEntry(db, 'own')!, ...others].map(({ id }) => id)
  const { data } = await teacher('POST /drive/findUses', { idList })
  // The same class is named twice for different reasons: as an audience because the lesson is on
  // its board, and as a reader because of the post.
  expect(data).toEqual({ audiences: ['Maths 5B'], readers: ['Maths 5B'], keepers: [] })
  expect(
    await teacher(
      'POST /drive/delete',
      idList.map((id) => ({ id })),
    ),
  ).toMatchObject({ status: 200 })
})
