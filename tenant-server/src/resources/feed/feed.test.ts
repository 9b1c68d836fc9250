/*
 * Drives the feed through its HTTP routes, as several people of one demo school, and checks what
 * each of them then gets to see. Every test opens a school of its own with openFeed, so nothing
 * carries over from one to the next. Where no route brings about a state, such as a closed account
 * or a parent with two children, the test writes it into the database directly. Mail is caught by
 * a sendMail that the test hands in, and time passes by server.wait. Most checks compare the texts
 * of a whole feed, newest first, so a post too many fails them just as one too few does.
 */
import { readFileSync } from 'node:fs'
import sharp from 'sharp'
import { describe, expect, test, vi } from 'vitest'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import type { Grouping } from '../../../contract/classes.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { spendMessage } from '../../http/DailyAllowance.ts'
import { type Mail, RefusedAddress } from '../../mail/outbox.ts'
import type { Ask } from '../../testServer.ts'
import { createClass, DENIED, dataOf, idOf } from '../classes/testClasses.ts'
import { STOCK_AVATARS } from '../profile/STOCK_AVATARS.ts'
import type { Member } from './members.ts'
import { comment, feedOf, openFeed, postBody, textsOf, upload, write } from './testFeed.ts'
import type { WirePost } from './toWire.ts'

const WEEK = 7 * 24 * 60 * 60_000

describe('who reads a post', () => {
  // One post for each kind of address, then the whole feed of each person. Amara is in both
  // classes and at the blue table, Ben only in maths, Chloe in maths and at the blue table; the
  // second teacher has science alone.
  test('each post reaches exactly its readers, and shows in the classes that they share', async () => {
    const { db, maths, science, blueTable, teacher, teacher2, admin, amara, ben, chloe } = await openFeed()
    await write(teacher, [maths], 'maths')
    await write(teacher2, [science], 'science')
    await write(teacher, [blueTable], 'blue')
    await write(teacher, [idOf(db, 'student2')], 'to Ben')
    await write(amara, [idOf(db, 'teacher')], 'from Amara')
    await write(chloe, [idOf(db, 'teacher')], 'from Chloe')

    // The teacher also gets the colleague's post, since both have the science class.
    expect(await textsOf(teacher)).toEqual(['from Chloe', 'from Amara', 'to Ben', 'blue', 'science', 'maths'])
    expect(await textsOf(teacher, { classId: science })).toEqual(['science'])
    expect(await textsOf(teacher2)).toEqual(['science'])
    expect(await textsOf(amara)).toEqual(['from Amara', 'blue', 'science', 'maths'])
    expect(await textsOf(ben, { classId: maths })).toEqual(['to Ben', 'maths'])
    expect(await textsOf(chloe)).toEqual(['from Chloe', 'blue', 'maths'])
    // The admin shares no class with anybody here, so the role alone opens no post.
    expect(await textsOf(admin)).toEqual([])
    // Asking for a class that one is not in is refused, not answered with an empty list.
    expect(await chloe('POST /feed/getClassFeed', { classId: science })).toMatchObject(DENIED)
  })

  test("a student's feed of a class leaves out what its people wrote to each other before they were in it", async () => {
    const { server, db, science, teacher, chloe } = await openFeed()
    const toChloe = (text: string) => write(teacher, [idOf(db, 'student3')], text)
    await toChloe('in another class')
    // Puts a minute between the first message and the enrolment, so that the two can't bear the
    // same time and the comparison has one clear result.
    server.wait(60_000)
    await dataOf(chloe, 'POST /class/studentEnroll', { classCode: 'SCNC5' })
    await toChloe('in this class')
    expect(await textsOf(chloe, { classId: science })).toEqual(['in this class'])
    // For the teacher nothing is left out: both messages stay in the feed that is not narrowed to
    // a class.
    expect(await textsOf(teacher)).toEqual(['in this class', 'in another class'])
  })

  // Five readers try the same four routes on one post to the blue table. Only the group's member
  // gets through; the others must fail at each route, so a check that is missing from a single one
  // shows up.
  test('post, comments and file are closed to a classmate, a removed student, a foreign teacher and a guest', async () => {
    const { server, db, maths, blueTable, teacher, teacher2, amara, ben, chloe } = await openFeed()
    const file = await upload(teacher, 'first')
    const post = await write(teacher, [blueTable], 'blue', { attachments: [file], correlationId: 'first' })
    // Takes Chloe out of the class only. The statement does not touch her place at the blue table,
    // so the test shows that a group opens nothing to somebody who has left its class.
    db.run('DELETE FROM class_student WHERE class_id = ? AND account_id = ?', maths, idOf(db, 'student3'))

    const readers = { member: amara, classmate: ben, removed: chloe, foreign: teacher2, guest: server.visitor() }
    for (const [who, reader] of Object.entries(readers)) {
      const answers = [
        await reader('POST /feed/getPostComments', { activityId: post.id }),
        await reader('POST /feed/addComment', { activityId: post.id, text: 'Hi' }),
        await reader('POST /feed/addToResources', { baseId: post.id, fileId: file.id }),
        await reader.download(file.path),
      ]
      // A guest has no session, which the API answers with 401 and the download with 403. Whoever
      // is in neither entry of the table gets 403 four times.
      const expected = { member: [200, 200, 200, 200], guest: [401, 401, 401, 403] }[who] ?? [403, 403, 403, 403]
      expect(
        answers.map(({ status }) => status),
        who,
      ).toEqual(expected)
    }
    // An unknown id is answered just as a closed post is, so the answer does not tell whether a
    // post exists.
    expect(await teacher('POST /feed/getPostComments', { activityId: 'unknown' })).toMatchObject(DENIED)
    expect(await ben('POST /feed/directDownload', { url: file.url })).toMatchObject(DENIED)
    // A download by address is refused for anything that is not a file of the feed, even to a
    // teacher.
    expect(await teacher('POST /feed/directDownload', { url: 'http://127.0.0.1/secret' })).toMatchObject(DENIED)
  })

  test('students write only to their teachers, and teachers only to their own classes', async () => {
    const { db, maths, blueTable, parent, teacher2, amara, chloe } = await openFeed()
    const offered = await dataOf<{ lastName: string }[]>(amara, 'POST /feed/findRecipients', {})
    expect(offered.map(({ lastName }) => lastName)).toEqual(['Lindqvist', 'Moreau'])
    // Nine pairs of author and address. Amara may not write to a class, a group, a parent or a
    // classmate; Chloe not to a teacher whose class she is not in; the second teacher not to a
    // class, group or student of others, nor to a colleague.
    const refused = [
      ...[maths, blueTable, parent, idOf(db, 'student2')].map((to) => [amara, to] as const),
      [chloe, idOf(db, 'teacher2')] as const,
      ...[maths, blueTable, idOf(db, 'student3'), idOf(db, 'teacher')].map((to) => [teacher2, to] as const),
    ]
    for (const [author, to] of refused)
      expect(await author('POST /feed/createPost', postBody([to]))).toMatchObject(DENIED)
    // Of Amara's two teachers one is left to choose, since a closed account is no longer offered.
    db.run("UPDATE account SET is_active = 0 WHERE login = 'teacher2'")
    expect(await dataOf(amara, 'POST /feed/findRecipients', {})).toHaveLength(1)
  })

  // A name gets an addition only where another one equals it, upper and lower case being the same:
  // "Maths 5B" and "maths 5b" both show their code, "Science 5" stays bare. Two blue tables of one
  // class need the grouping's name as well.
  test('classes and groups of one name are told apart where their teacher chooses them', async () => {
    const { maths, teacher } = await openFeed()
    const { classCode } = await createClass(teacher, 'maths 5b')
    const quiz = { sectionId: maths, name: 'Quiz', studentGroups: [{ name: 'Blue table' }] }
    await dataOf(teacher, 'POST /studentGrouping/save', quiz)
    const offered = await dataOf<Member[]>(teacher, 'POST /feed/findRecipients', {})
    // People have no displayName and drop out by the flatMap. The sort goes by character code,
    // which puts the lower-case "maths 5b" last.
    expect(offered.flatMap(({ displayName }) => displayName ?? []).toSorted()).toEqual([
      'Blue table (Maths 5B (MATH5), Quiz)',
      'Blue table (Maths 5B (MATH5), Tables)',
      'Green table',
      'Maths 5B (MATH5)',
      'Reading Club',
      'Science 5',
      `maths 5b (${classCode})`,
    ])
  })

  test('people of one name are told apart in the feed for teachers, and students choose a teacher by the class', async () => {
    const { db, maths, teacher, amara } = await openFeed()
    // Both teachers now share one name, and so do Amara and Ben. Only the login or the class can
    // still tell them apart.
    db.run("UPDATE account SET first_name = 'Ida', last_name = 'Moreau' WHERE login IN ('teacher', 'teacher2')")
    db.run("UPDATE account SET first_name = 'Ben', last_name = 'Novak' WHERE login IN ('student1', 'student2')")
    const post = await write(teacher, [maths, idOf(db, 'student2')])
    await comment(amara, post, 'Me')
    // One entry for the author, one for each recipient, one for each comment's author, in this
    // order. Entries without a namesake, such as the class, give undefined.
    const loginsIn = ({ author, recipients, comments }: WirePost) =>
      [author, ...recipients, ...comments.comments.map((one) => one.author)].map((one) => one?.namesakeLogin)
    expect(loginsIn((await feedOf(teacher))[0]!)).toEqual(['teacher', undefined, 'student2', 'student1'])
    // Students never get a login to see. There are three entries instead of four, because the
    // second recipient, a classmate, is left out for Amara altogether.
    expect(loginsIn((await feedOf(amara))[0]!)).toEqual([undefined, undefined, undefined])
    const latest = await teacher('GET /social/findOwnerCommentFeed')
    expect(latest.data).toMatchObject({ comments: [{ authorNamesakeLogin: 'student1' }] })
    const offered = await dataOf<Member[]>(amara, 'POST /feed/findRecipients', {})
    expect(offered.map(({ namesakeLogin }) => namesakeLogin).toSorted()).toEqual(['Maths 5B, Science 5', 'Science 5'])
  })

  // Two students are addressed by name in one post. Each must take it for a letter to them alone:
  // no other recipient, no comment of the other, and no count that gives one away.
  test('students who are named learn nothing of each other', async () => {
    const { db, teacher, amara, ben } = await openFeed()
    const post = await write(teacher, [idOf(db, 'student1'), idOf(db, 'student2')])
    await comment(amara, post, 'Amara')
    await comment(ben, post, 'Ben')
    await comment(teacher, post, 'Teacher')

    const [seen] = await feedOf(amara)
    // Three comments exist, but Amara's count is 2, her own and the teacher's. The count has to
    // follow the same rule as the list, or the difference would tell her of a third.
    expect(seen).toMatchObject({ commentCount: 2, recipients: [{ firstName: 'Amara' }] })
    expect(JSON.stringify(seen)).not.toContain('Ben')
    // A search for the other student comes back empty, although that student did get the very same
    // post.
    expect(await textsOf(amara, { memberId: idOf(db, 'student2') })).toEqual([])
    expect((await feedOf(teacher))[0]?.commentCount).toBe(3)
  })

  // A comment is heard by those who have the post by way of the same class or group. Further
  // recipients, such as a parent or a named student, must not narrow that circle and must not
  // widen it.
  test('members of a class or a group hear each other, whoever else has got the post', async () => {
    const mail = { sendMail: () => undefined }
    const { db, maths, blueTable, parent, teacher, amara, ben, chloe } = await openFeed(mail)
    const heard = async (reader: Ask) => (await feedOf(reader))[0]?.comments.comments.map(({ text }) => text)
    const toParent = await write(teacher, [maths, parent])
    await comment(amara, toParent, 'Amara')
    expect(await heard(ben)).toEqual(['Amara'])

    // Ben is not at the blue table and has this post by his name alone. So he hears only himself,
    // while Amara and Chloe hear each other but not him.
    const toBen = await write(teacher, [blueTable, idOf(db, 'student2')])
    for (const [text, author] of Object.entries({ Amara: amara, Ben: ben, Chloe: chloe }))
      await comment(author, toBen, text)
    expect([await heard(amara), await heard(ben), await heard(chloe)]).toEqual([
      ['Amara', 'Chloe'],
      ['Ben'],
      ['Amara', 'Chloe'],
    ])
  })

  // Who belongs to a post by way of a group is held with the post, apart from the group's present
  // members. The test changes the groups twice and then checks that the old circle still reads and
  // talks, as long as its people are in the class.
  test('who was in a group keeps what was written to it, and goes on with it, when the groups are made anew', async () => {
    const { db, maths, blueTable, teacher, amara, ben, chloe } = await openFeed()
    const [amaraId, benId] = [idOf(db, 'student1'), idOf(db, 'student2')]
    const plan = await write(teacher, [blueTable, benId], 'plan')
    await comment(amara, plan, 'Amara')
    const { id } = (await dataOf<Grouping[]>(teacher, 'POST /studentGrouping/get', { sectionId: maths }))[0]!
    const regroup = (studentGroups: object[]) =>
      dataOf(teacher, 'POST /studentGrouping/save', { id, sectionId: maths, name: 'Tables', studentGroups })

    // Keeps the group's id but swaps its people: Ben is in, Amara and Chloe are out. The post
    // "later" therefore reaches Ben only, while Amara keeps "plan".
    await regroup([{ id: blueTable, name: 'Blue table', students: [{ id: benId }] }])
    await write(teacher, [blueTable], 'later')
    expect([await textsOf(amara), await textsOf(ben)]).toEqual([['plan'], ['later', 'plan']])

    // Sent without an id, so this makes a new group that merely has the old name, and the one that
    // "plan" was written to is no longer in the list. Chloe is in no group now and may still
    // comment.
    await regroup([{ name: 'Blue table', students: [{ id: amaraId }] }])
    await comment(chloe, plan, 'Chloe')
    const [seen] = await feedOf(amara, { classId: maths })
    expect(seen).toMatchObject({ text: 'plan', recipients: [{ displayName: 'Blue table' }] })
    expect(seen!.comments.comments.map(({ text }) => text)).toEqual(['Amara', 'Chloe'])
    // Leaving every class ends it: the record of having been in the group does not carry Amara any
    // further.
    db.run('DELETE FROM class_student WHERE account_id = ?', amaraId)
    expect(await textsOf(amara)).toEqual([])
  })

  // Reading and answering part ways here. Letters to and from Amara stay in her feed after she has
  // left the classes, but neither side can add to them.
  test('a message to a person is kept, but not gone on with, once the two share no class', async () => {
    const { db, teacher, amara, ben } = await openFeed()
    const [amaraId, benId] = [idOf(db, 'student1'), idOf(db, 'student2')]
    const toBoth = await write(teacher, [amaraId, benId], 'to both')
    const toAmara = await write(teacher, [amaraId], 'to Amara')
    const fromAmara = await write(amara, [idOf(db, 'teacher')], 'from Amara')
    await comment(amara, toAmara, 'Thanks')
    db.run('DELETE FROM class_student WHERE account_id = ?', amaraId)

    // Each row has an author, a post and the status that is expected. The post to both stays open
    // to the teacher and Ben, who still share a class, and is closed to Amara.
    const attempts = [
      ...[toAmara, fromAmara, toBoth].map((post) => [amara, post, 403] as const),
      ...[toAmara, fromAmara].map((post) => [teacher, post, 403] as const),
      ...[teacher, ben].map((author) => [author, toBoth, 200] as const),
    ]
    for (const [author, { id: activityId }, status] of attempts)
      expect(await author('POST /feed/addComment', { activityId, text: 'Hi' })).toMatchObject({ status })
    // Her own letter can't be reworded either; editing would be a way to go on writing.
    expect(await amara('POST /feed/updatePost', { id: fromAmara.id, content: 'Hi' })).toMatchObject(DENIED)
    expect([...(await feedOf(amara))]).toMatchObject([
      { text: 'from Amara', permissions: { commentingEnabled: false } },
      { text: 'to Amara', permissions: { commentingEnabled: false }, commentCount: 1 },
      { text: 'to both', permissions: { commentingEnabled: false } },
    ])
  })

  // Covers both directions, a letter from the teacher and one to the teacher. The comments before
  // the account is closed show that each could be answered until then, so the refusal comes from
  // the closing alone.
  test('nobody answers a teacher whose account is closed', async () => {
    const { db, teacher2, amara } = await openFeed()
    const letters = [await write(teacher2, [idOf(db, 'student1')]), await write(amara, [idOf(db, 'teacher2')])]
    for (const letter of letters) await comment(amara, letter, 'Read')
    db.run("UPDATE account SET is_active = 0 WHERE login = 'teacher2'")
    for (const { id: activityId } of letters)
      expect(await amara('POST /feed/addComment', { activityId, text: 'Lost' })).toMatchObject(DENIED)
  })

  test('a parent gets the words by mail; without mail nothing is posted', async () => {
    const mails: Mail[] = []
    const { db, parent, teacher, amara } = await openFeed({ sendMail: (mail) => mails.push(mail) })
    const send = () => write(teacher, [parent], '<p>Well done &amp; thanks.</p><p>Maya</p>')
    await send()
    // The text version has its entities decoded and a blank line between paragraphs. The subject
    // starts with the child's first name, so that a parent sees at once whom it is about.
    expect(mails).toMatchObject([
      {
        to: 'ilka.novak@family.example',
        subject: 'Amara: Maya Lindqvist, Maths 5B, Science 5, Demo School',
        text: 'Well done & thanks.\n\nMaya',
        html: expect.stringContaining('<p>Maya</p>'),
        replyTo: 'teacher@demo-school.example',
        attachments: [],
      },
    ])
    // The child does not get to see what was written to the parent.
    expect(await textsOf(amara)).toEqual([])

    // Copies the parent's row for a second student, with the same address and name: one mother of
    // two children, who is two recipients but has one mailbox.
    const sql =
      "INSERT INTO parent (id, student_id, email, name) SELECT 'again', ?, email, name FROM parent WHERE id = ?"
    db.run(sql, idOf(db, 'student2'), parent)
    await write(teacher, ['again'], '<p>Please fetch your child.</p>')
    await write(teacher, [parent, 'again'], '<p>To a mother of two</p>')
    // The post to both rows leaves as a single mail that names both children. With the first mail
    // cut off, two are left for two posts; one mail per row would make three.
    expect(mails.slice(1).map(({ subject }) => subject.split(':')[0])).toEqual(['Ben', 'Amara, Ben'])
    // With a new address, she is in the list twice.
    db.run(sql.replace("'again', ?, email", "'moved', ?, 'ilka@new.example'"), idOf(db, 'student2'), parent)
    const offered = await dataOf<{ firstName: string; namesakeLogin?: string }[]>(
      teacher,
      'POST /feed/findRecipients',
      {},
    )
    // The child's name tells the rows apart where it can. Ben has two rows for his mother, so
    // those two get the address added, and Amara's doesn't.
    const mother = offered.filter(({ firstName }) => firstName === 'Ilka').map(({ namesakeLogin }) => namesakeLogin)
    const ofBen = ['ilka.novak@family.example', 'ilka@new.example'].map((address) => `Ben Castillo, ${address}`)
    expect(mother.toSorted()).toEqual(['Amara Novak', ...ofBen])

    // This school is opened without mail. The post is refused with 409 before it is stored, so the
    // teacher is not left with a post that no parent got.
    const silent = await openFeed()
    expect(await silent.teacher('POST /feed/createPost', postBody([silent.parent]))).toMatchObject({ status: 409 })
    expect(await textsOf(silent.teacher)).toEqual([])
  })
})

test('parents get the files and links of a post too, and whom no mail reaches is named', async () => {
  const mails: Mail[] = []
  const { db, parent, maths, teacher } = await openFeed({
    sendMail: (mail) => {
      // Stands for a mail server that turns one recipient down. The other two must still get
      // theirs, though the refused one comes first in the list.
      if (mail.to.startsWith('lost')) throw new RefusedAddress()
      mails.push(mail)
    },
  })
  const add = 'INSERT INTO parent (id, student_id, email, name) VALUES (?, ?, ?, ?)'
  for (const name of ['lost', 'found']) db.run(add, name, idOf(db, 'student2'), `${name}@family.example`, name)
  const attachments = [
    await upload(teacher, 'slip', 'slip.txt', 'Sign here'),
    { id: '1', type: 'URL', url: 'https://zoo.example/', title: 'The zoo' },
    { id: '2', type: 'URL', url: 'https://bus.example/', title: 'bus.example' },
  ]
  const words = '<p><a href="https://zoo.example/bus">Tell us</a> until Friday. See https://bus.example</p>'
  const post = await write(teacher, ['lost', parent, 'found'], words, { attachments, correlationId: 'slip' })
  // The parent who was not reached is named by id, which here equals the start of the address. A
  // post that went to parents alone has nobody who could comment.
  expect(post).toMatchObject({ unreached: ['lost'], permissions: { commentingEnabled: false } })
  expect(mails.map(({ to }) => to.split('@')[0]).toSorted()).toEqual(['found', 'ilka.novak'])
  // A link whose words differ from its target gets the address in brackets, while a bare address
  // stays as it is. The zoo link is listed below the words; the bus link, whose address they
  // already contain, is not repeated.
  expect(mails[0]?.text).toBe(
    'Tell us (https://zoo.example/bus) until Friday. See https://bus.example\n\nThe zoo (https://zoo.example/)',
  )
  expect(mails[0]?.attachments?.map(({ filename, path }) => [filename, readFileSync(path, 'utf8')])).toEqual([
    ['slip.txt', 'Sign here'],
  ])
  // As soon as a class is among the recipients too, commenting is open.
  expect((await write(teacher, [maths, parent])).permissions.commentingEnabled).toBe(true)
})

test('parents get photos without the place where they were taken, and small enough for a mail', async () => {
  const mails: Mail[] = []
  const { parent, teacher } = await openFeed({ sendMail: (mail) => mails.push(mail) })
  // Noise hardly compresses, so the JPEG comes out large; a plain white picture of this size would
  // be tiny and prove little about mail.
  const noise = { type: 'gaussian', mean: 128, sigma: 60 } as const
  const photo = await sharp({ create: { width: 3000, height: 2250, channels: 3, background: 'white', noise } })
    .withExif({ IFD3: { GPSLatitude: '52/1 31/1 0/1' } })
    .jpeg({ quality: 95 })
    .toBuffer()
  // Guards the test itself: without position data in the original, its absence from the mailed
  // copy would mean nothing.
  expect((await sharp(photo).metadata()).exif).toBeDefined()
  const names = ['bus.jpg', 'zoo.jpg', 'lunch.jpg']
  const attachments = await Promise.all(names.map((name) => upload(teacher, 'trip', name, photo)))
  await write(teacher, [parent], '', { attachments, correlationId: 'trip' })
  const sent = await Promise.all(mails[0]!.attachments!.map(({ path }) => sharp(path).metadata()))
  // All three are scaled from a width of 3000 down to 2048 and carry no metadata.
  expect(sent.map(({ width, exif }) => [width, exif])).toEqual(names.map(() => [2048, undefined]))
})

// The first request is held at the moment its mail is on the way, and the same draft arrives again
// with a corrected word. Both have to end in one post, with one mail.
test('a post that is sent anew while its mails are leaving is corrected, and no parent gets it twice', async () => {
  const mails: Mail[] = []
  const { promise: isSent, resolve: letLeave } = withResolvers<void>()
  const { parent, teacher } = await openFeed({
    sendMail: (mail) => {
      mails.push(mail)
      // The mail counts as sent only when letLeave is called, which keeps the first request open
      // until then.
      return isSent
    },
  })
  // Not awaited on purpose: the answer can't come before letLeave, so awaiting it here would hang
  // the test.
  const first = write(teacher, [parent], 'Trip on Tuseday', { draftId: 'trip' })
  await vi.waitFor(() => expect(mails).toHaveLength(1))
  const second = write(teacher, [parent], 'Trip on Tuesday', { draftId: 'trip' })
  // Its result is not used. The round trip gives the second request time to reach the server while
  // the first is still waiting for its mail.
  await textsOf(teacher)
  letLeave()
  // One id for both answers shows that the second try changed the first post and did not add
  // another.
  expect((await second).id).toBe((await first).id)
  expect([mails.length, await textsOf(teacher)]).toEqual([1, ['Trip on Tuesday']])
})

// The post has to be stored before its mail leaves. The other way round, each failed try would
// send the parent one more mail about a post that does not exist.
test('a post for which the disk has no room reaches no parent, however often it is sent', async () => {
  const mails: Mail[] = []
  const { db, parent, teacher } = await openFeed({ sendMail: (mail) => mails.push(mail) })
  const pages = db.value<number>('PRAGMA page_count')!
  // Fixes the database at its present number of pages, so SQLite reports a full disk as soon as it
  // needs one more. The text of 17 × 500 = 8500 characters is there to need it.
  db.one(`PRAGMA max_page_count = ${pages}`)
  const send = () => teacher('POST /feed/createPost', postBody([parent], 'Trip on Tuesday. '.repeat(500)))
  for (let time = 0; time < 3; time++) expect(await send()).toMatchObject({ errorMsgKeys: [MESSAGE_KEYS.noRoom] })
  expect(mails).toEqual([])
})

describe('paging', () => {
  test('cursors stay right while new posts arrive, also in a search that skips many', async () => {
    const { db, maths, teacher, amara } = await openFeed()
    // Makes 12 posts of Amara's with 25 newer class posts on top. A page holds ten, so her first
    // runs from "class 25" to "class 16".
    for (let number = 1; number <= 12; number++) await write(amara, [idOf(db, 'teacher')], `own ${number}`)
    for (let number = 1; number <= 25; number++) await write(teacher, [maths], `class ${number}`)
    const first = await feedOf(amara)
    await write(teacher, [maths], 'newer')
    expect(first[9]?.text).toBe('class 16')
    // The post "newer" came in between. Paging by offset would show "class 16" twice; the cursor
    // goes on at "class 15".
    expect((await textsOf(amara, { cursor: first.cursor }))[0]).toBe('class 15')

    const memberId = idOf(db, 'student1')
    const found = await feedOf(teacher, { memberId })
    const rest = await feedOf(teacher, { memberId, cursor: found.cursor })
    // The search has to pass 26 class posts before the first hit. Then "own 12" to "own 3" fill
    // one page, two are left for the next, and an empty cursor marks the end.
    expect([found.length, rest.map(({ text }) => text), rest.cursor]).toEqual([10, ['own 2', 'own 1'], ''])
  })

  test('a search for a member reads none of the posts of others', async () => {
    const { db, maths, teacher, amara } = await openFeed()
    for (const text of ['one', 'two', 'three']) await write(teacher, [maths], text)
    await write(amara, [idOf(db, 'teacher')], 'own')
    const asked = vi.spyOn(db, 'all')
    expect(await textsOf(teacher, { memberId: idOf(db, 'student1') })).toEqual(['own'])
    // Counts the reads of single posts. One read for one hit shows that the three class posts were
    // ruled out without being loaded; four would mean that the search loads each post and then
    // drops it.
    expect(asked.mock.calls.filter(([sql]) => sql.includes('FROM post WHERE seq = ?'))).toHaveLength(1)
  })

  // The two lists run in opposite directions. Of a to e, the feed shows "cde" as they are read;
  // its cursor stands at c, and from there the older ones come as "ba".
  test('a post brings its newest three comments, oldest first; older ones come newest first', async () => {
    const { maths, teacher, amara } = await openFeed()
    const post = await write(teacher, [maths])
    for (const text of 'abcde') await comment(amara, post, text)
    const { comments, commentCount } = (await feedOf(amara))[0]!
    const wish = { activityId: post.id, cursor: comments.cursor }
    const older = await dataOf<WirePost['comments']>(amara, 'POST /feed/getPostComments', wish)
    const letters = (page: typeof older) => page.comments.map(({ text }) => text).join('')
    expect([commentCount, letters(comments), letters(older)]).toEqual([5, 'cde', 'ba'])
  })

  test('a page that shows a post learns of all its comments from the first on that it shows', async () => {
    const { maths, teacher, amara, ben } = await openFeed()
    const post = await write(teacher, [maths])
    // Awaits each comment before the next, so that their order is the order of the letters. The
    // ids are kept for deleting later.
    const say = async (author: Ask, texts: Iterable<string>) => {
      const ids: string[] = []
      for (const text of texts) ids.push((await comment(author, post, text)).id)
      return ids
    }
    // Asks for the post as a page does that already shows it: everything from the cursor on, put
    // together as one string, with the cursor that comes back.
    const follow = async (from: string) => {
      const wish = { id: post.id, shown: { from } }
      const { comments, cursor } = (await dataOf<WirePost>(amara, 'POST /feed/findPost', wish)).comments
      return [comments.map(({ text }) => text).join(''), cursor]
    }
    const { cursor } = post.comments
    const early = await say(ben, 'ab')
    const late = await say(ben, 'cdefghijklmn')
    // The cursor dates from when the post had no comments, so all 14 come, not just the newest
    // three. It comes back unchanged, and the page can ask with it again and again.
    expect(await follow(cursor)).toEqual(['abcdefghijklmn', cursor])

    const [seen] = await feedOf(amara)
    // Amara's feed showed l, m and n, and its cursor stands at l. The comment at the cursor
    // belongs to the answer, or the first one shown would be missing.
    expect(await follow(seen!.comments.cursor)).toEqual(['lmn', seen!.comments.cursor])

    await teacher('POST /feed/deleteComment', { commentId: early[0] })
    await ben('POST /feed/deleteComment', { commentId: late[0] })
    // The teacher's deletion removes a, the student's only marks c as taken back; for another
    // student both are gone. The cursor still holds, as it is a position and need not be a comment
    // that exists.
    expect(await follow(cursor)).toEqual(['bdefghijklmn', cursor])

    await say(ben, 'x'.repeat(40))
    // With 40 more, 52 comments come in one answer, so no page size cuts off what a page already
    // shows.
    expect(await follow(cursor)).toEqual([`bdefghijklmn${'x'.repeat(40)}`, cursor])
  })
})

test('a student can’t bury what others write, and all others go on', async () => {
  const { server, db, maths, teacher, amara, ben } = await openFeed()
  const post = await write(teacher, [maths])
  const say = async (author: Ask, text = 'Hi') =>
    (await author('POST /feed/addComment', { activityId: post.id, text })).status
  const student = { db, user: { id: idOf(db, 'student1'), type: 'STUDENT' as const }, now: server.now() }
  // Uses up 498 of the day's messages directly, which spares as many requests. The time comes from
  // the server's clock, so they fall on the day that the server counts.
  for (let count = 0; count < 498; count++) spendMessage(student)
  // 498 and the first make 499. The blank one is refused with 400 before it is counted, so the
  // third is number 500 and still passes, and the fourth is refused.
  expect([await say(amara), await say(amara, ' '), await say(amara), await say(amara)]).toEqual([200, 400, 200, 403])
  // Posts draw on the same allowance as comments, so there is no switching from one to the other.
  expect(await amara('POST /feed/createPost', postBody([idOf(db, 'teacher')]))).toMatchObject({
    status: 403,
    errorMsgKeys: ['error.too.much.sent'],
  })
  expect([await say(ben), await say(teacher)]).toEqual([200, 200])
})

describe('changing and deleting', () => {
  test('texts are cleaned, and only the author edits', async () => {
    const { science, teacher, teacher2, amara } = await openFeed()
    // The mark x() stands in an attribute, in a script and, in the comment below, in a picture's
    // address. One search of the feed's JSON then covers all three.
    const post = await write(teacher, [science], '<p onclick="x()">Hi<script>x()</script></p>')
    await comment(amara, post, '<img src="https://elsewhere.example/x()">Yes')
    expect(JSON.stringify(await feedOf(amara))).not.toContain('x()')
    // Tags around a blank are no content, so such a post is refused as empty.
    expect(await teacher('POST /feed/createPost', postBody([science], '<p> </p>'))).toMatchObject({ status: 400 })
    // The second teacher has the science class and can read the post, but that gives no right to
    // change it.
    expect(await teacher2('POST /feed/updatePost', { id: post.id, content: 'Mine' })).toMatchObject(DENIED)
    await teacher('POST /feed/updatePost', { id: post.id, content: 'Changed' })
    expect(await textsOf(amara)).toEqual(['Changed'])
  })

  // The draftId marks both tries as the same post. Somebody who got no answer and sends again thus
  // replaces the first version, and the class does not see two.
  test('a post whose answer was lost is corrected by the next try', async () => {
    const { maths, teacher, ben } = await openFeed()
    for (const text of ['Test on Tuseday', 'Test on Tuesday']) await write(teacher, [maths], text, { draftId: 'test' })
    expect(await textsOf(ben)).toEqual(['Test on Tuesday'])
  })

  // Corrects the recipients and not only the words. The second teacher has science alone and Chloe
  // of these two classes only maths, so each feed shows one side of the change.
  test('one that is addressed to others by the next try reaches them, and no longer the first ones', async () => {
    const { maths, science, teacher, teacher2, chloe } = await openFeed()
    for (const to of [science, maths]) await write(teacher, [to], 'Trip', { draftId: 'trip' })
    expect([await textsOf(teacher2), await textsOf(chloe)]).toEqual([[], ['Trip']])
  })

  test('what a student deletes stays for the teacher alone', async () => {
    const { db, maths, teacher, amara, ben } = await openFeed()
    const post = await write(teacher, [maths], 'maths')
    const { id: commentId } = await comment(amara, post, 'Oops')
    const own = await write(amara, [idOf(db, 'teacher')], 'own', { draftId: 'own' })
    expect(await ben('POST /feed/deleteComment', { commentId })).toMatchObject(DENIED)
    expect(await amara('POST /feed/deletePost', { id: post.id })).toMatchObject(DENIED)
    await amara('POST /feed/deleteComment', { commentId })
    await amara('POST /feed/deletePost', { id: own.id })
    // Sending the draft again after it was taken back is refused. Otherwise the harmless text
    // would replace what the teacher can still see.
    const harmless = postBody([idOf(db, 'teacher')], 'harmless', { draftId: 'own' })
    expect(await amara('POST /feed/createPost', harmless)).toMatchObject(DENIED)

    // The teacher sees both entries marked as retracted, and the comment still counts. For the
    // students, the author included, the count is 0 and the post "own" is missing.
    expect([...(await feedOf(teacher))]).toMatchObject([
      { text: 'own', retracted: true },
      { commentCount: 1, comments: { comments: [{ text: 'Oops', retracted: true }] } },
    ])
    for (const student of [amara, ben])
      expect([...(await feedOf(student))]).toMatchObject([{ commentCount: 0, comments: { comments: [] } }])
  })

  test('what a teacher deletes is gone with its files, as is a post with its class', async () => {
    const { server, db, maths, science, teacher, teacher2 } = await openFeed()
    const file = await upload(teacher, 'first')
    const post = await write(teacher, [science], '', { attachments: [file], correlationId: 'first' })
    // The post is a colleague's: a teacher of the class may delete it without having written it.
    await teacher2('POST /feed/deletePost', { id: post.id })
    expect((await teacher.download(file.path)).status).toBe(403)

    await write(teacher, [maths], 'maths')
    await write(teacher, [maths, science], 'both')
    await teacher('POST /class/deleteClass', { classId: maths })
    // The post to maths alone went with the class. The other one still has science as a recipient
    // and stays.
    expect(db.all('SELECT text FROM post')).toEqual([{ text: 'both' }])
    // Sweeps once, lets a week pass and sweeps again; after that not even the file's row may be
    // left.
    await server.files.sweep()
    server.wait(WEEK)
    await server.files.sweep()
    expect(db.one('SELECT 1 FROM resource_file WHERE id = ?', file.id)).toBeUndefined()
  })
})

test('an author has a stock picture, or an own one that only those of their classes get', async () => {
  const { db, maths, teacher, admin, amara } = await openFeed()
  await write(teacher, [maths])
  // Stores the picture for the teacher and gives the path that a student's feed then shows for the
  // author.
  const shownAs = async (avatar: string) => {
    db.run("UPDATE account SET avatar = ? WHERE login = 'teacher'", avatar)
    return (await feedOf(amara))[0]!.author!.avatarPath!
  }
  expect(await shownAs(STOCK_AVATARS[0]!)).toBe(STOCK_AVATARS[0])

  // Only the start of a PNG, with `side` as both width and height; the words after it let the
  // download be recognised. No real picture is needed, since just the header is measured.
  const face = (side: string) => `\x89PNG\r\n\x1a\n\0\0\0\rIHDR\0\0${side}\0\0${side}her face`
  const path = (await shownAs(`data:image/png;base64,${btoa(face('\x01\0'))}`)).replace('/fundara', '')
  expect(await (await amara.download(path)).text()).toContain('her face')
  // The admin is in none of the teacher's classes, so the path alone does not open the picture.
  expect((await admin.download(path)).status).toBe(403)
  // Stored before pictures were measured.
  await shownAs(`data:image/png;base64,${btoa(face('\x60\0'))}`)
  expect((await amara.download(path)).status).toBe(403)
})

// Deletes the account of somebody who wrote a class post with a file, a letter and a comment under
// a colleague's post. All must stay readable, under the author's name.
test('what a teacher has written stays, with everybody’s comments, once the account is gone', async () => {
  const { db, science, teacher, teacher2, admin, amara } = await openFeed()
  const file = await upload(teacher2, 'plan')
  const post = await write(teacher2, [science], 'Plan', { attachments: [file], correlationId: 'plan' })
  await comment(amara, post, 'Great')
  const toAmara = await write(teacher2, [idOf(db, 'student1')], 'to Amara')
  await comment(amara, toAmara, 'Thanks')
  await comment(teacher2, toAmara, 'Welcome')
  await comment(teacher2, await write(teacher, [science], 'Shared'), 'Agreed')
  expect(await admin('POST /staff/delete', { id: idOf(db, 'teacher2') })).toMatchObject({ status: 200 })

  const author = { firstName: 'Ravi', lastName: 'Moreau' }
  const [shared, message, plan] = await feedOf(amara)
  expect(shared).toMatchObject({ comments: { comments: [{ text: 'Agreed', author }] } })
  // Both comments still count for Amara. The writer of one has no account row any more, and a
  // missing account is treated as staff, whom students hear. Nobody is left to answer, so
  // commenting is closed.
  expect(message).toMatchObject({
    text: 'to Amara',
    author,
    commentCount: 2,
    permissions: { commentingEnabled: false },
  })
  // Unlike the letter, this post went to a class, which can go on talking without its author.
  expect(plan).toMatchObject({ text: 'Plan', author, commentCount: 1, permissions: { commentingEnabled: true } })
  expect((await amara.download(file.path)).status).toBe(200)

  const latest = await teacher('GET /social/findOwnerCommentFeed')
  // Newest first, and two entries only: the comments under the letter to Amara are not told to the
  // other teacher.
  expect(latest.data).toMatchObject({
    comments: [{ authorFirstName: 'Ravi', authorLastName: 'Moreau' }, { authorFirstName: 'Amara' }],
  })
})
