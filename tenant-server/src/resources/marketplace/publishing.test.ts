/*
 * Drives the marketplace through requests to a test server, signed in as different users, and
 * compares what each one gets back. A test usually opens a market holding one lesson, publishes it
 * under some terms, then asks for the product as a colleague, student, visitor or administrator.
 * The database is read or changed directly where no request is used for a step, such as marking a
 * row or following a copy. Adding a product copies it in a background job, so a test has to wait
 * for the jobs to be idle before it looks at the copies.
 */
import { setImmediate } from 'node:timers/promises'
import { expect, test } from 'vitest'
import type { NewCard } from '#lesson/model/Lesson.ts'
import { MARKET_KEYS } from '../../../contract/marketplace.ts'
import { type Ask, startTestServer } from '../../testServer.ts'
import { addEntry } from '../drive/core/addEntry.ts'
import { addFileEntry } from '../drive/core/addFileEntry.ts'
import { nameFiles } from '../drive/core/files.ts'
import { findEntry } from '../drive/core/findEntry.ts'
import { linkEntry } from '../drive/core/linkEntry.ts'
import { selectEntries } from '../drive/core/rows.ts'
import { actorFor } from '../drive/testDrive.ts'
import { findActivityIds } from '../learningActivities/activityIds.ts'
import { readContent, writeContent } from '../learningActivities/records.ts'
import { readLesson } from '../lessons/records.ts'
import { storeLesson } from '../lessons/storeLesson.ts'
import { asCodes } from '../users/testUsers.ts'
import { fileStatus, LISTING, marketOf, openMarket, settle } from './testMarket.ts'

/**
 * Only the parts of a details answer that these tests read. The type is reached by a cast, so a
 * missing field is noticed by an expectation and not by the compiler.
 */
interface Details {
  driveEntry: {
    objectId: string
    name: string
    cards: NewCard[]
    convertedPages: number
    assessmentSections: { activities: { id: string }[] }[]
  }
}

/**
 * The answer can also be null, whatever the cast says: that is what a colleague gets for a revoked
 * product.
 */
const detailsOf = async (ask: Ask, id: string) => (await ask(`GET /store/product/${id}/details`)).data as Details
const PAID = { priceType: 'PAID', price: 2.5 }

/** The teacher, who can sell, with a lesson whose every card has a picture and a note of its own. */
async function openWithLesson(length = 12) {
  const market = await openMarket()
  const { db, files, signIn } = market.server
  const [teacher, colleague, actor] = [await signIn('teacher'), await signIn('teacher2'), actorFor(db, 'teacher')]
  // The index makes each picture's markup different, and the teacher owns them all. Picture and
  // card share an index, so pictures[4] belongs to the card marked card-5-end.
  const pictures = Array.from(
    { length },
    (_, index) =>
      files.add(`<svg id="p${index}"/>`, { type: 'image/svg+xml', name: 'p.svg', ownerId: actor.user.id }).id,
  )
  // The "-end" in the marker keeps numbers apart: "card-1" would also be found in "card-12-end",
  // but "card-1-end" is not. The picture is named only inside a style's url, so the preview's
  // files have to be found by searching its text for ids.
  const cards = pictures.map((id, index) => ({
    type: 'TEACHER' as const,
    notes: '<p>for teachers</p>',
    styles: { backgroundImage: `url(/fundara/resource/downloadResourceFile?resourceId=${id})` },
    components: [{ type: 'text', blob: { content: `<p>card-${index + 1}-end</p>` } }],
  }))
  // Needed before anything can be sold. The colleague has not done it and is refused with
  // vendorSetupRequired in the table of refusals below.
  await teacher('POST /storeservice/vendor/save', { payPalEmail: 'maya@example.org' })
  return { ...market, teacher, colleague, actor, pictures, lesson: storeLesson(actor, { name: 'Rain', cards }) }
}

test('a product is a frozen copy, which republishing renews under the same id and with its reviews', async () => {
  const { server, teacher, colleague, lesson, publish } = await openWithLesson(2)
  const id = await publish(teacher, lesson.id)
  const first = await detailsOf(colleague, id)
  // The review names the frozen copy, not the product. That copy is replaced further down, yet the
  // review must still be counted afterwards.
  await colleague('POST /social/LESSON/product/review', { foundationObjectId: first.driveEntry.objectId, rating: 4 })
  // Renames only the author's entry, so the colleague must go on seeing "Rain" until the lesson is
  // published again.
  await teacher('POST /drive/updateMetaData', { idList: [lesson.id], name: 'Snow' })
  expect((await detailsOf(colleague, id)).driveEntry.name).toBe('Rain')

  // offerCopy finds the earlier product by its source and updates that row in place, which is why
  // the id stays the same while name and comment change.
  expect(await publish(teacher, lesson.id, { comment: 'It is winter.' })).toBe(id)
  expect(await detailsOf(colleague, id)).toMatchObject({
    driveEntry: { name: 'Snow' },
    comment: 'It is winter.',
    reviewSummary: { totalReviews: 1 },
  })
  // The first copy is removed only after the product row points to the new one, so a product is
  // not left without a copy in between.
  expect(findEntry(server.db, first.driveEntry.objectId)).toBeUndefined()

  // A function, because the same request is made twice: it is denied while the lesson is listed
  // and passes once the lesson has been withdrawn.
  const remove = () => teacher('POST /drive/delete', [{ id: lesson.id }])
  expect((await remove()).errorMsgKeys).toEqual(['drive.item.delete.denied.published'])
  expect((await colleague('POST /drive/unpublish', { driveEntryId: lesson.id })).status).toBe(403)
  // Withdrawing twice must succeed both times, as a second window may still show the lesson as
  // published.
  for (const _ of ['one window', 'another']) {
    expect((await teacher('POST /drive/unpublish', { driveEntryId: lesson.id })).status).toBe(200)
  }
  // Renewing by product id fails once the product is withdrawn, and the two requests after it show
  // that it can be neither found nor added.
  const renewed = await teacher('POST /drive/publish', { ...LISTING, driveEntryId: lesson.id, productId: id })
  expect(renewed.errorMsgKeys).toEqual([MARKET_KEYS.notFound])
  expect((await colleague('POST /store/list', { searchString: 'snow' })).data).toEqual([])
  expect((await colleague(`POST /store/product/${id}/add`)).errorMsgKeys).toEqual([MARKET_KEYS.notFound])
  expect((await remove()).status).toBe(200)
})

test("the activity on a product's card is frozen with it", async () => {
  const { server, teacher, colleague, actor, publish, copiesOf } = await openWithLesson(1)
  const { db, jobs } = server
  // Looked up before anything is published, because the frozen copies bear the same name and the
  // query would then match several rows.
  const activity = findEntry(db, db.value<string>("SELECT id FROM drive_entry WHERE name = 'Animals in French'")!)!
  const cards = [{ components: [{ type: 'learningActivity', blob: { learningActivityId: activity.objectId } }] }]
  const id = await publish(teacher, storeLesson(actor, { cards }).id)
  await colleague(`POST /store/product/${id}/add`)
  await jobs.whenIdle()
  const remove = () => teacher('POST /drive/delete', [{ id: activity.id }])
  // The activity gets a listing of its own here. Deleting it is denied for that listing alone:
  // once it is withdrawn the deletion passes, although the published lesson uses the activity.
  await publish(teacher, activity.id)
  expect((await remove()).errorMsgKeys).toEqual(['drive.item.delete.denied.published'])
  await teacher('POST /drive/unpublish', { driveEntryId: activity.id })
  expect((await remove()).status).toBe(200)

  // Follows the id on the colleague's copy of the card. It must lead to an activity that came with
  // the lesson's product, and it must still open now that the author's activity is deleted. The
  // empty default only satisfies the type when no id is found.
  const [held = ''] = findActivityIds(JSON.stringify(readLesson(db, copiesOf(id)[0]!.objectId)))
  const { data } = await colleague('POST /drive/item/details', { categoryObjectId: held })
  expect(data).toMatchObject({ driveEntry: { name: 'Animals in French', fromProduct: id } })
})

test('what may not be published is refused, and leaves the entry as it was', async () => {
  const { server, teacher, colleague, actor, lesson, publish, productOf, copiesOf } = await openWithLesson(1)
  const { db, jobs } = server
  const quiz = productOf('a quick check')
  // Protection is written straight into the rows, for all entries that came with this product,
  // whatever its listing says.
  db.run('UPDATE drive_entry SET protected = 1 WHERE from_product = ?', quiz)
  for (const name of ['water cycle', 'practice sheets']) await teacher(`POST /store/product/${productOf(name)}/add`)
  await jobs.whenIdle()
  // The pack is new and the teacher's own, so a refusal can only come from the member put into it.
  // This shows that members are checked along with the entry itself.
  const packOf = (member: string) => {
    const pack = addEntry(actor, { objectType: 'LEARNINGPACK', name: 'Pack' })
    linkEntry(actor, member, pack.id)
    return pack.id
  }
  const add = (objectType: string) => addEntry(actor, { objectType, name: 'Thing' }).id
  const shared = db.value<string>("SELECT id FROM drive_entry WHERE name = 'Angles around us'")!
  // Published as free, so that the table can try to turn it into a paid product, which is refused.
  const free = storeLesson(actor, { name: 'Free' }).id
  await publish(teacher, free)
  // The colleague's own lesson. With the teacher's lesson the request would already fail for want
  // of a right, before the missing vendor setup mattered.
  const own = storeLesson(actorFor(db, 'teacher2'), { name: 'Rain' }).id
  const withSheets = storeLesson(actor, { name: 'Sheets' })
  // The lesson is the teacher's, but it names a file that was taken from a product, and that is
  // enough to make it count as not the teacher's own work.
  nameFiles(actor, withSheets, [copiesOf(productOf('practice sheets'))[0]!.objectId])
  const { id: withQuestion } = (await teacher('POST /assessment/saveProperties', { title: 'Mine' })).data as {
    id: string
  }
  const section = await teacher('POST /assessmentSection/saveProperties', { assessmentId: withQuestion })
  // Does the same with a question: one cloned from the quiz into the teacher's own assessment
  // blocks the whole assessment.
  await teacher('POST /activity/cloneAndSave', {
    activityIds: [(await detailsOf(teacher, quiz)).driveEntry.assessmentSections[0]!.activities[0]!.id],
    assessmentSectionId: (section.data as { id: string }).id,
  })
  const revoked = storeLesson(actor, { name: 'Revoked' }).id
  // Revoking marks the author's entry as revoked. requirePublishable looks for that mark before it
  // asks whose work the content is, so the pack around this lesson is refused as revoked.
  await (await server.signIn('admin'))(`POST /store/product/${await publish(teacher, revoked)}/revoke`)

  // Each row holds who asks, what differs from a listing of the teacher's lesson, and a text the
  // answer must contain. Prices are tried just outside both ends of the range, 0.89 and
  // 100,000.01, and both give the same message.
  for (const [ask, changes, said] of [
    [colleague, {}, 'error.access.denied'],
    [teacher, { gradeLevels: [] }, 'gradeRequired'],
    [teacher, { name: '  ' }, 'titleRequired'],
    [teacher, { ...PAID, price: 0.89 }, 'minPriceError'],
    [teacher, { ...PAID, price: 100_000.01 }, 'minPriceError'],
    [colleague, { ...PAID, driveEntryId: own }, 'vendorSetupRequired'],
    [teacher, { ...PAID, driveEntryId: free }, MARKET_KEYS.priceType],
    [teacher, { ...PAID, driveEntryId: add('URL') }, MARKET_KEYS.priceType],
    [teacher, { priceType: 'SUBSCRIPTION' }, MARKET_KEYS.priceType],
    [teacher, { driveEntryId: add('CATEGORY') }, 'error.access.denied'],
    [teacher, { driveEntryId: add('FLIPCHART') }, MARKET_KEYS.flipchartWithoutPictures],
    [teacher, { driveEntryId: packOf(copiesOf(productOf('water cycle'))[0]!.id) }, MARKET_KEYS.notOwnWork],
    [teacher, { driveEntryId: packOf(shared) }, MARKET_KEYS.notOwnWork],
    [teacher, { driveEntryId: withSheets.id }, MARKET_KEYS.notOwnWork],
    [teacher, { driveEntryId: withQuestion }, MARKET_KEYS.notOwnWork],
    [teacher, { driveEntryId: packOf(revoked) }, MARKET_KEYS.revoked],
  ] as const) {
    // The order of the spreads matters: the row's changes come last, so they can replace the name
    // and the entry. "Renamed" is sent so that a refused request that had still saved something
    // would show in the last expectation.
    const answer = await ask('POST /drive/publish', {
      ...LISTING,
      name: 'Renamed',
      driveEntryId: lesson.id,
      ...changes,
    })
    // The answer is searched as text, so it does not matter in which field the message stands. The
    // second argument names the failing row in the report.
    expect(JSON.stringify(answer), JSON.stringify(changes)).toContain(said)
  }
  expect(findEntry(db, lesson.id)).toMatchObject({ name: 'Rain', productId: null })
})

test('who may not share with the school publishes nothing more, and takes back what is published', async () => {
  const { server, teacher, actor, lesson, publish } = await openWithLesson()
  await publish(teacher, lesson.id)
  const admin = await server.signIn('admin')
  // Takes the permission away after the teacher has signed in and published, so the requests below
  // show that it is looked up anew and not kept from the sign-in.
  const withheld = await admin('POST /staff/save', {
    id: actor.user.id,
    user: {},
    excludes: asCodes('COMMUNITY_SHARE'),
  })
  expect(withheld.status).toBe(200)
  const { id } = storeLesson(actor, { name: 'New' })
  // Tries a new lesson and the one already listed: without the permission, renewing is refused
  // just as a first publication is.
  for (const driveEntryId of [id, lesson.id]) {
    expect((await teacher('POST /drive/publish', { ...LISTING, driveEntryId })).status).toBe(403)
  }
  expect((await teacher('POST /drive/unpublish', { driveEntryId: lesson.id })).status).toBe(200)
  // A lesson that had vanished would give undefined here, not null, so this also proves that the
  // entry is still there.
  expect(findEntry(server.db, lesson.id)?.productId).toBeNull()
})

test('a free product shows whole to everybody, and its notes and answers only to staff', async () => {
  const { server, teacher, colleague, lesson, pictures, publish, productOf, copiesOf } = await openWithLesson()
  // A free product is protected only when the author asks for it; the copies are checked for that
  // mark at the end.
  const id = await publish(teacher, lesson.id, { protectItem: true })
  const quiz = productOf('a quick check')
  for (const [ask, isStaff] of [
    [server.visitor(), false],
    [await server.signIn('student1'), false],
    [colleague, true],
  ] as const) {
    const text = JSON.stringify([await detailsOf(ask, id), await detailsOf(ask, quiz)])
    // The three texts stand for the last card, the teacher's notes and the right answers.
    // Everybody must get the first; the other two depend on the role.
    expect(['card-12-end', 'for teachers', '"correct":true'].map((part) => text.includes(part))).toEqual([
      true,
      isStaff,
      isStaff,
    ])
    expect(await fileStatus(ask, pictures[11]!)).toBe(200)
    // Compares success with the role, so a visitor and a student may be refused with different
    // codes. For the colleague this request also makes the first of the two copies counted below.
    expect((await ask(`POST /store/product/${id}/add`)).status === 200).toBe(isStaff)
  }
  await server.jobs.whenIdle()
  // The drive's own way of copying gives nothing else than adding does.
  await colleague('POST /drive/copy', { idList: [(await detailsOf(colleague, id)).driveEntry.objectId] })
  expect(copiesOf(id)).toMatchObject([{ protected: 1 }, { protected: 1 }])
})

// With 9 cards and 3 shown, card-3-end must be in the answers and card-4-end must not. Counted
// from 0, pictures[2] can then be fetched and pictures[3] is refused.
test.each([
  [12, 5],
  [9, 3],
])('of a paid lesson of %i cards only %i leave the server before it is bought', async (length, shown) => {
  const { teacher, colleague, lesson, pictures, publish, checkOut } = await openWithLesson(length)
  const id = await publish(teacher, lesson.id, PAID)
  const details = await detailsOf(colleague, id)
  const { objectId } = details.driveEntry
  // The content is reachable by product and by entry, so both answers are searched together; a cut
  // made in only one of them would fail here.
  const text = JSON.stringify([details, await colleague(`GET /store/item/details/${objectId}`)])
  expect(text).toContain(`card-${shown}-end`)
  expect(text).not.toMatch(new RegExp(`card-${shown + 1}-end|for teachers|${pictures[shown]}`))
  // Asks for the last picture shown and the first one held back. It is a function because the same
  // pair is asked for again after the purchase.
  const files = () => Promise.all([shown - 1, shown].map((index) => fileStatus(colleague, pictures[index]!)))
  expect(await files()).toEqual([200, 403])
  // Other ways to the full content: the drive's details, the drive's copy, adding without paying,
  // and the export. All must be refused until the order is settled.
  for (const answer of [
    await colleague('POST /drive/item/details', { categoryObjectId: objectId }),
    await colleague('POST /drive/copy', { idList: [objectId] }),
    await colleague(`POST /store/product/${id}/add`),
    await colleague.download(`/lesson/export?lessonId=${objectId}`),
  ]) {
    expect(answer.status).toBe(403)
  }

  await settle(colleague, await checkOut(colleague, id))
  expect(JSON.stringify(await detailsOf(colleague, id))).toMatch(new RegExp(`for teachers.*card-${length}-end`))
  expect(await files()).toEqual([200, 200])
})

test('paid questions, pages, sounds and the members of a pack are cut too', async () => {
  const { server, teacher, colleague, actor, publish, productOf } = await openWithLesson(1)
  const { db, files } = server
  // A frozen copy has no place, so this condition picks the author's entry and not the copy of the
  // same name.
  const source = db.one<{ id: string }>(
    "SELECT id FROM drive_entry WHERE name = 'Nature and numbers' AND place IS NOT NULL",
  )!
  const quiz = await publish(teacher, source.id, PAID)
  const questionsOf = async (ask: Ask) =>
    (await detailsOf(ask, quiz)).driveEntry.assessmentSections.flatMap(({ activities }) => activities)
  // The author and the colleague ask for the same product, which gives the full list to compare
  // with the cut one.
  const [all, shown] = [await questionsOf(teacher), await questionsOf(colleague)]
  expect([all.length, shown.length]).toEqual([15, 5])
  // Indexes 4 and 5 are the fifth and sixth of the 15 questions, on either side of the cut. Asking
  // for a single question must respect the same limit as the list.
  const [fifth, sixth] = await Promise.all([4, 5].map((index) => colleague(`GET /store/activity/${all[index]!.id}`)))
  expect([fifth!.status, sixth!.status]).toEqual([200, 403])
  expect(JSON.stringify([shown, fifth])).not.toContain('"correct"')

  // A sound has no part that could be shown, so the answer offers only a cover and the file itself
  // is refused.
  const sound = addFileEntry(actor, files.add('RIFF', { type: 'audio/wav', name: 'song.wav' }))
  const { driveEntry: song } = await detailsOf(colleague, await publish(teacher, sound.id, PAID))
  expect(song).toMatchObject({ isCoverOnly: true })
  expect(await fileStatus(colleague, song.objectId)).toBe(403)

  const pack = (await detailsOf(colleague, productOf('A week on'))).driveEntry
  const members = (await colleague('POST /store/list', { categoryObjectId: pack.objectId })).data as { id: string }[]
  // Relies on the order in which the pack lists its members: the lesson first, then the sheets.
  const [lesson, sheets] = await Promise.all(
    members.map(async ({ id }) => ((await colleague(`GET /store/item/details/${id}`)).data as Details).driveEntry),
  )
  // Counts only cards that have components, so it makes no difference whether a card that is held
  // back is missing or sent empty.
  expect(lesson!.cards.filter(({ components }) => components?.length)).toHaveLength(4)
  expect(sheets!.convertedPages).toBe(3)
  // Page 4 is the first one after the 3 that are shown. The whole file is asked for as well, since
  // it would contain the held back pages.
  const page = await colleague.download(`/resource/downloadResourcePage?resourceId=${sheets!.objectId}&pageNumber=4`)
  expect([page.status, await fileStatus(colleague, sheets!.objectId)]).toEqual([403, 403])
})

test('a game that is for sale shows its background', async () => {
  const { server, teacher, colleague, actor, pictures, publish } = await openWithLesson(1)
  const [game] = selectEntries(server.db, "entry.name = 'Animals in French'")
  // The background is a bare id in a field of its own, which previewFilesOf adds to the ids it
  // finds in the preview's text.
  const content = { ...readContent(server.db, game!.objectId), backgroundResourceId: pictures[0]! }
  writeContent(server.db, game!.objectId, { ...content, metadata: '{"themeMode":"CUSTOM"}' })
  // Without this the background would not be released: previewFilesOf keeps only ids that are
  // recorded as files of the entry.
  nameFiles(actor, game!, pictures)
  const id = await publish(teacher, game!.id, PAID)
  const { data } = await colleague('POST /store/list', { searchString: 'animals' })
  const [listed] = data as { productId: string; learningActivityBackgroundResourceId: string }[]
  expect(listed!.productId).toBe(id)
  expect(await fileStatus(colleague, listed!.learningActivityBackgroundResourceId)).toBe(200)
})

// Both requests can make their copy before a product exists, each with a new id, say A and B. If A
// is stored first, offerCopy finds it by the source, moves the second copy from B to A and updates
// the one row.
test('what two windows publish at once is one product', async () => {
  const { teacher, lesson, publish } = await openWithLesson(1)
  const [first, second] = await Promise.all([publish(teacher, lesson.id), publish(teacher, lesson.id)])
  expect(second).toBe(first)
})

test('a lesson that several units of a course use is listed once', async () => {
  const { teacher, colleague, actor, lesson, publish } = await openWithLesson(1)
  const course = addEntry(actor, { objectType: 'COURSE', name: 'Weather' })
  for (const name of ['Autumn', 'Spring'])
    linkEntry(actor, lesson, addEntry(actor, { objectType: 'UNIT', name, folderId: course.id }).id)
  const { driveEntry } = await detailsOf(colleague, await publish(teacher, course.id))
  const listed = await colleague('POST /store/list', { categoryObjectId: driveEntry.objectId })
  // The match also compares the length of the list, so a second "Rain" from the other unit would
  // fail.
  expect(listed.data).toMatchObject([{ name: 'Rain' }])
})

test('others get their turn while a course is published and added to a drive', async () => {
  const { server, teacher, colleague, actor, publish } = await openWithLesson(1)
  const { db, jobs } = server
  const course = addEntry(actor, { objectType: 'COURSE', name: 'Weather' })
  for (let week = 1; week <= 300; week++)
    addEntry(actor, { objectType: 'UNIT', name: `Week ${week}`, folderId: course.id })
  // Counts the entries again and again while the work runs and returns how many different counts
  // it saw. Work done in one go would show two at most, before and after.
  const statesDuring = async <Result>(work: Promise<Result>) => {
    const seen = new Set<number>()
    let isDone = false
    // The flag is set on failure too, so the loop ends in either case and awaiting this promise
    // then passes the error on.
    const end = work.finally(() => (isDone = true))
    while (!isDone) {
      seen.add(db.value<number>('SELECT count(*) FROM drive_entry')!)
      // Gives the event loop a turn. Without it the loop would block the very work it is watching.
      await setImmediate()
    }
    return [seen.size, await end] as const
  }
  const [states, id] = await statesDuring(publish(teacher, course.id))
  // The request is answered before the copying is done, so the job has to be included in what is
  // watched.
  const take = () => colleague(`POST /store/product/${id}/add`).then(() => jobs.whenIdle())
  // Taking the smaller number demands that both publishing and adding let others in between.
  expect(Math.min(states, (await statesDuring(take()))[0])).toBeGreaterThan(2)
})

test('an administrator dismisses flags or revokes, and what is revoked stays out', async () => {
  const { server, teacher, colleague, lesson, publish, productOf } = await openWithLesson(1)
  const admin = await server.signIn('admin')
  const id = await publish(teacher, lesson.id)
  // The colleague flags twice, but the expected entry has a count of 1 and the first reason only.
  for (const reason of ['Copied from a book.', 'Twice.']) await colleague(`POST /store/product/${id}/flag`, { reason })
  expect((await admin('GET /store/flagged/pending?pageSize=1')).data).toEqual([
    expect.objectContaining({
      productId: id,
      authorName: 'Maya Lindqvist',
      reasons: ['Copied from a book.'],
      count: 1,
    }),
  ])
  expect(await detailsOf(colleague, id)).toMatchObject({ currentUserFlagged: true })
  expect((await colleague(`POST /store/product/${id}/revoke`)).status).toBe(403)
  expect((await colleague('GET /store/flagged/pending')).status).toBe(403)

  await admin(`POST /store/product/${productOf('practice sheets')}/dismissFlags`)
  // Puts time between the two decisions, as the reviewed list is expected with the later one
  // first.
  server.wait(1000)
  await admin(`POST /store/product/${id}/revoke`)
  expect((await admin('GET /store/flagged/pending')).totalElements).toBe(0)
  expect((await admin('GET /store/flagged/reviewed')).data).toMatchObject([
    { productId: id, outcome: 'REVOKED', reviewedBy: 'Tomas Okafor' },
    { outcome: 'DISMISSED' },
  ])
  expect([await detailsOf(colleague, id), (await detailsOf(admin, id)).driveEntry.name]).toEqual([null, 'Rain'])
  // The author can neither withdraw nor renew a revoked product. Withdrawing would otherwise clear
  // the product from the entry and open the way to a new listing.
  for (const path of ['/drive/unpublish', '/drive/publish'] as const) {
    const answer = await teacher(`POST ${path}`, { ...LISTING, driveEntryId: lesson.id })
    expect(answer.errorMsgKeys).toEqual([MARKET_KEYS.revoked])
  }
})

test('without a payment service nothing is bought or newly sold, and what is on sale can be renewed', async () => {
  // Starts the plain server and not openMarket, because this test needs one on which payments are
  // off.
  const server = await startTestServer()
  const { productOf, publish, returns } = marketOf(server)
  const teacher = await server.signIn('teacher')
  const order = await teacher('POST /storeservice/order/create', { productIds: [productOf('How steep')], ...returns })
  expect(order.errorMsgKeys).toEqual([MARKET_KEYS.paymentsOff])
  const driveEntryId = storeLesson(actorFor(server.db, 'teacher'), {}).id
  const listing = await teacher('POST /drive/publish', { ...LISTING, ...PAID, driveEntryId })
  expect(listing.errorMsgKeys).toEqual([MARKET_KEYS.priceType])
  const productId = productOf('How steep')
  // Renewal starts from the author's entry, so the source of the product already on sale is looked
  // up and published again by the publisher.
  const source = server.db.value<string>('SELECT source_id FROM product WHERE id = ?', productId)!
  expect(await publish(await server.signIn('publisher'), source, PAID)).toBe(productId)
})
