/*
 * Fills the demo class's feed with posts, files, comments and deliveries that lie between eleven
 * days and two hours back. Small helpers shift the clock for one author at a time, so each entry
 * is made as if by that person at that moment. Posts are inserted directly, while comments go
 * through addComment and have to pass its rights and daily allowance. The calls run from the
 * oldest post to the newest, so that the order of insertion and the times agree. The class,
 * lessons, poll and delivery have to be in the database before.
 */
import { generateHouseId as newId } from '#foundation/users/houseIds.ts'
import { findUser } from '../../auth/users.ts'
import type { DemoSchool } from '../../seed/demoSchool.ts'
import { plainPdf } from '../conversions/plainPdf.ts'
import { selectEntries } from '../drive/core/rows.ts'
import pizza from '../lessons/pizza.svg?raw'
import { readPollCard } from '../polls/records.ts'
import { announceDelivery, type Delivered } from './announceDelivery.ts'
import { addComment } from './comments.ts'
import { listAddressees } from './members.ts'
import { titleOfPoll } from './postedPolls.ts'
import { type Attachment, insertPost, PLAIN_ATTACHMENT, type Post } from './records.ts'
import { viewerOf } from './rights.ts'

const HOUR = 60 * 60_000
const DAY = 24 * HOUR

const WORKSHEET = [
  ['Fractions at home', '1. Fold a sheet of paper into quarters.', '2. Colour three of them.', '3. What is left?'],
]

/** A fortnight in the feed of the maths class, beside the posts of its assignments. */
export function addDemoFeed({ db, files, now, teacherId, studentIds }: DemoSchool): void {
  const [amara = '', ben = '', chloe = ''] = studentIds
  // The context of a request that this user would have made `ago` milliseconds before now. The
  // user has to exist, as the result of findUser is not checked.
  const at = (userId: string, ago: number) => ({ db, newId, now: now - ago, user: findUser(db, userId)! })
  // Picks the recipients by name from those whom the author may address, so a misspelt name gives
  // a post to nobody instead of an error.
  const write = (authorId: string, ago: number, to: string, text: string, ...attachments: Attachment[]) => {
    const recipients = listAddressees(viewerOf(at(authorId, ago))).filter(({ name }) => name === to)
    const start = { id: newId(), authorId, postedAt: now - ago, text: `<p>${text}</p>`, recipients }
    return insertPost(db, { ...start, verb: 'post' }, attachments)
  }
  // Comments follow the post ten minutes apart: under one of 20 hours ago, the first is 19 h 50
  // min old and the eighth 18 h 40 min. A post needs to be older than ten minutes for each of its
  // comments, or the last ones lie in the future.
  const discuss = (post: Post, ...comments: [authorId: string, text: string][]) => {
    for (const [turn, [authorId, text]] of comments.entries()) {
      const ago = now - post.postedAt - ((turn + 1) * HOUR) / 6
      addComment(viewerOf(at(authorId, ago)), post, newId(), `<p>${text}</p>`)
    }
  }
  const file = (type: 'IMAGE' | 'PDF', name: string, mediaType: string, bytes: Buffer | string): Attachment => {
    const { id } = files.add(bytes, { type: mediaType, name, ownerId: teacherId })
    return { ...PLAIN_ATTACHMENT, id, type, title: name, fileId: id }
  }
  // The lesson has to be in the drive under exactly this name; otherwise reading objectId throws
  // and the seeding stops.
  const lesson = (name: string) => {
    const [entry] = selectEntries(db, "entry.object_type = 'LESSON' AND entry.name = ?", name)
    return { ...PLAIN_ATTACHMENT, id: entry!.objectId, type: 'LESSON' as const, title: name }
  }
  const classId = db.value<string>("SELECT id FROM class WHERE code = 'MATH5'")!
  const deliver = (ago: number, delivered: Omit<Delivered, 'classId'>, isShared: boolean) => {
    announceDelivery(at(teacherId, ago), { ...delivered, classId })
    // The post that was just announced is found by the highest seq, so no other post may be
    // inserted between the two statements.
    if (isShared) db.run('UPDATE post SET is_private = 0 WHERE seq = (SELECT max(seq) FROM post)')
  }

  const CLASS = 'Maths 5B'
  write(teacherId, 11 * DAY, 'Ilka Novak', 'Amara explained equal parts to the whole class today. You can be proud.')
  const link: Attachment = {
    ...PLAIN_ATTACHMENT,
    ...{ id: String(now), type: 'URL', url: 'https://example.org/fraction-wall', title: 'Build a fraction wall' },
    description: 'Drag the strips and see which fractions are the same size.',
  }
  write(teacherId, 7 * DAY, 'Blue table', 'Blue table: you bring the scissors and the coloured paper on Thursday.')
  const sheet = file(
    'PDF',
    'Fractions at home.pdf',
    'application/pdf',
    plainPdf(WORKSHEET, { width: 595, height: 842 }),
  )
  write(teacherId, 6 * DAY, CLASS, 'Here is the sheet for this week. Ten minutes a day are enough.', sheet, link)
  write(teacherId, 5 * DAY, 'Ben Castillo', 'Your ruler is on my desk, Ben.')
  discuss(write(amara, 4 * DAY, 'Maya Lindqvist', 'May I fold a round piece of paper for question 1?'), [
    teacherId,
    'Of course. Bring it along and show us!',
  ])

  deliver(2 * DAY, lesson('Halves and quarters'), true)
  const poll = db.one<{ id: string }>('SELECT id FROM poll WHERE class_id = ? ORDER BY position', classId)!
  // Ten minutes after the lesson above, as HOUR / 6 less of `ago` means later.
  deliver(2 * DAY - HOUR / 6, { ...poll, type: 'POLL_CARD', title: titleOfPoll('', readPollCard(db, poll.id)) }, true)
  const sql = 'SELECT token AS id, title FROM delivery WHERE class_id = ? ORDER BY rowid'
  // The class's first delivery, by rowid. Its post is not opened to the class here: is_private
  // stays as announceDelivery has set it.
  deliver(DAY, { ...db.one<{ id: string; title: string }>(sql, classId)!, type: 'ASSESSMENT_TRACKER' }, false)

  const picture = file('IMAGE', 'Pizza.svg', 'image/svg+xml', pizza)
  discuss(
    write(teacherId, 20 * HOUR, CLASS, 'Puzzle of the week: how can six friends share this pizza fairly?', picture),
    [ben, 'Cut it into six slices!'],
    [teacherId, 'Good start. How do you know that they are the same size?'],
    [chloe, 'Halve it first, then cut each half into three.'],
    [amara, 'Or twelve slices, and everybody gets two.'],
    [ben, 'Is two twelfths the same as one sixth?'],
    [amara, 'Yes! I drew it.'],
    [chloe, 'Then four twenty-fourths would work too.'],
    [teacherId, 'You have just discovered equivalent fractions. More tomorrow!'],
  )
  const today = 'Here is today’s lesson. Please look at it again, and bring your ruler tomorrow.'
  // The two answers come 10 and 20 minutes after a post of two hours ago, so they still lie in the
  // past.
  discuss(
    write(teacherId, 2 * HOUR, CLASS, today, lesson('Fractions')),
    [ben, 'Is a set square all right too?'],
    [teacherId, 'Yes, if it has a scale.'],
  )
}
