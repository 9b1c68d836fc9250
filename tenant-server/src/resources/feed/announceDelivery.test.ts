/*
 * Checks what reaches the feeds of teachers and students when something is run with a class or
 * assigned to it. Posts arise either from the requests of a running class session or from a direct
 * call with an actor made for the teacher. The tests then compare the feeds with what each reader
 * can open, before and after sharing, changing or deleting.
 */
import { expect, test } from 'vitest'
import { POLL_KINDS } from '#presenter/polls/service/pollKinds.ts'
import { NOW, startWithAssignment } from '../assignments/testAssignments.ts'
import { DENIED, dataOf, idOf } from '../classes/testClasses.ts'
import { actorFor } from '../drive/testDrive.ts'
import { clearDeletedLessons, deleteLesson, findLessonIdOfCard, readLesson, writeLesson } from '../lessons/records.ts'
import { insertResponse } from '../polls/records.ts'
import { announceDelivery } from './announceDelivery.ts'
import { feedOf, openFeed } from './testFeed.ts'

const MINUTE = 60_000

test('what is run with a class is announced to its teachers, a lesson once, and to its students when shared', async () => {
  const { db, maths, lessonId, teacher, amara } = await openFeed()
  const prepared = await dataOf(teacher, 'POST /session/create', { sectionId: maths })
  const { sessionToken } = await dataOf<{ sessionToken: string }>(teacher, 'POST /session/start', prepared)
  const id = lessonId('Fractions')
  // Three presentations of two lessons: the repeated one must not add a second post.
  for (const shown of [id, lessonId('Angles around us'), id])
    await dataOf(teacher, 'POST /classroom/session/present', { lessonId: shown })
  const pollQuestion = { sessionToken, activityType: { id: POLL_KINDS.text.typeId }, instructions: 'Why?' }
  await dataOf(teacher, 'POST /poll/startPollQuestion', { pollQuestion })
  const assessment = db.one<{ id: string }>(
    "SELECT object_id AS id FROM drive_entry WHERE name = 'Nature and numbers'",
  )!
  const wish = { assessmentId: assessment.id, sectionId: maths }
  const { assessmentToken } = await dataOf<{ assessmentToken: string }>(
    teacher,
    'POST /assessmentEngine/startAssessment',
    wish,
  )
  await dataOf(teacher, 'POST /assessmentEngine/bindAssessmentTokenToSession', { assessmentToken, sessionToken })

  const posts = await feedOf(teacher)
  // Newest first. Five deliveries give four posts, and the lesson shown twice keeps the place of
  // its first showing, at the end. The one with false is a colleague's lesson, which this teacher
  // can't share.
  expect(
    posts.map(
      ({
        attachments: {
          attachmentList: [one],
        },
        permissions,
      }) => [one?.title, permissions.sharingEnabled],
    ),
  ).toEqual([
    ['Nature and numbers', true],
    ['Why?', true],
    ['Angles around us', false],
    ['Fractions', true],
  ])
  expect(await feedOf(amara)).toHaveLength(0)
  expect((await teacher('POST /feed/shareActivity', { id: posts[2]?.id })).status).toBe(403)

  // Sharing a post also opens the lesson itself, and unsharing closes it again, so both the feed
  // and the lesson are checked after each step.
  const readsLesson = async () => (await amara('POST /lesson/findById', { id })).status === 200
  await teacher('POST /feed/shareActivity', { id: posts[3]?.id })
  expect([(await feedOf(amara)).length, await readsLesson()]).toEqual([1, true])
  await teacher('POST /feed/unshareActivity', { id: posts[3]?.id })
  expect([(await feedOf(amara)).length, await readsLesson()]).toEqual([0, false])
})

test('a shared poll shows its answers to the class, but not whose they are', async () => {
  const { db, maths, teacher, amara } = await openFeed()
  const pollId = db.value<string>('SELECT id FROM poll ORDER BY position')!
  announceDelivery(actorFor(db, 'teacher'), { type: 'POLL_CARD', id: pollId, title: '', classId: maths })
  // Announcing alone opens nothing to students: until the teacher shares the post, the poll is
  // refused by both routes.
  expect(await amara('POST /lessonSession/findPollById', { pollId })).toMatchObject(DENIED)
  expect((await amara('POST /card/findById', { id: pollId })).status).toBe(403)

  await teacher('POST /feed/shareActivity', { id: (await feedOf(teacher))[0]?.id })
  const poll = await dataOf<{ responses: unknown[] }>(amara, 'POST /lessonSession/findPollById', { pollId })
  expect(poll.responses).toHaveLength(5)
  // The whole reply is searched as text, so a name or an id in any nested field would fail the
  // test.
  for (const secret of ['Castillo', idOf(db, 'student2')]) expect(JSON.stringify(poll)).not.toContain(secret)
  expect(await dataOf(amara, 'POST /card/findById', { id: pollId })).toMatchObject({ type: 'POLL' })
})

// Deleting the answer that is added below takes two from the count for 'multiple' (6 to 4), as the
// member's earlier answer goes with it, but one for 'word-seed' (9 to 8), where a member's words
// stand side by side.
test.each([
  ['and so does what it had replaced', 'multiple', { all: 6, left: 4 }],
  ['but not the student’s other words', 'word-seed', { all: 9, left: 8 }],
] as const)(
  'an answer that the teacher has deleted from the board stays away from the class, %s',
  async (_, kind, { all, left }) => {
    const { db, maths, teacher, amara } = await openFeed()
    const { pollId, cardId, ...answered } = db.one<Record<'pollId' | 'cardId' | 'member' | 'answer', string>>(
      `SELECT poll.id AS pollId, card_id AS cardId, member, answer
     FROM poll JOIN poll_response ON poll_id = poll.id WHERE type_id = ?`,
      POLL_KINDS[kind].typeId,
    )!
    // Takes member and answer from a response that is already there, so the poll now holds two by
    // the same member.
    insertResponse(db, { id: 'rude', pollId, ...answered, studentId: null, name: '', responseTime: 1e6 })
    announceDelivery(actorFor(db, 'teacher'), { type: 'POLL_CARD', id: pollId, title: '', classId: maths })
    await teacher('POST /feed/shareActivity', { id: (await feedOf(teacher))[0]?.id })
    const countFor = async (reader: typeof amara) =>
      (await dataOf<{ responses: unknown[] }>(reader, 'POST /lessonSession/findPollById', { pollId })).responses.length
    const readsIt = async () => (await amara('POST /poll/findPollResponse', { id: 'rude' })).status === 200
    expect([await countFor(amara), await readsIt()]).toEqual([all, true])

    const content = { blob: { bubbleMetadata: { pollId, responseIds: ['rude'], deleted: true } } }
    // The deletion is recorded as a component on the poll's card that names the response; the
    // response's own row stays.
    db.run("INSERT INTO component VALUES ('bubble', ?, 9, 'poll_bubble', ?)", cardId, JSON.stringify(content))
    // The class loses the answer both in the poll and when asking for it by id, while the teacher
    // still gets the full number.
    expect([await countFor(amara), await readsIt(), await countFor(teacher)]).toEqual([left, false, all])

    const lesson = readLesson(db, findLessonIdOfCard(db, cardId)!)!
    // With its whole lesson, or by itself.
    if (kind === 'multiple') deleteLesson(db, lesson.id)
    else writeLesson(db, lesson, { ...lesson, cards: lesson.cards.filter(({ id }) => id !== cardId) })
    await clearDeletedLessons(db)
    // Makes sure that the card which carried the deletion mark is really gone. Only then does the
    // next check show that the answer stays hidden without it.
    expect(db.one('SELECT 1 FROM card WHERE id = ?', cardId)).toBeUndefined()
    expect([await countFor(amara), await readsIt()]).toEqual([left, false])
  },
)

test('an assignment shows to exactly its assignees from its start, follows a change, and is marked once deleted', async () => {
  const { server, db, teacher, amara, ben, students, wish, deliver } = await startWithAssignment()
  // Removes the posts made during setup, so that the counts below concern this assignment alone.
  db.run('DELETE FROM post')
  const counts = () => Promise.all([teacher, amara, ben].map(async (reader) => (await feedOf(reader)).length))
  // With a start one minute ahead, the post is hidden from everyone, its teacher included, until
  // the clock has moved on by that minute.
  const id = await deliver({ studentList: students(2), startDate: NOW + MINUTE })
  expect(await counts()).toEqual([0, 0, 0])
  server.wait(MINUTE)
  expect(await counts()).toEqual([1, 0, 1])

  // The student is out of the class while the new list is delivered and back before the feeds are
  // counted. Being in the class must not be enough to see a post meant for the listed assignees.
  db.run('DELETE FROM class_student WHERE account_id = ?', idOf(db, 'student2'))
  await deliver({ id, studentList: students(1, 3, 4, 5) })
  db.run('INSERT INTO class_student (class_id, account_id) VALUES (?, ?)', wish.sectionId, idOf(db, 'student2'))
  expect(await counts()).toEqual([1, 1, 0])

  await dataOf(teacher, 'POST /assignment/tracker/delete', { id })
  // The post outlives its tracker: the attachment keeps its title and is marked as deleted. Its
  // recipient is shown as the class, though single students were listed.
  expect([...(await feedOf(teacher))]).toMatchObject([
    { recipients: [{ displayName: 'Maths 5B' }], attachments: { attachmentList: [{ title: 'Essay', deleted: true }] } },
  ])
})
