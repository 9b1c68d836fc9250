/*
 * Exercises the activity endpoints, and the drive, lesson, card, marketplace and import code that
 * shares, copies or deletes activities. Each test calls startWithActivity for a server with one
 * stored activity, then acts through signed-in callers or directly on the store with an actor.
 * Results are checked from two sides: what a caller may read over HTTP, and which activity ids a
 * stored lesson holds. Order matters within a test, since many steps remove or change the original
 * first to prove that a copy does not depend on it.
 */
import { expect, test } from 'vitest'
import type { LearningActivityRecord } from '#activities/document/LearningActivity.ts'
import { attend, startClass } from '../../bus/testBus.ts'
import type { Store } from '../../store/Store.ts'
import { plansOf } from '../../store/testPlans.ts'
import { type Ask, formWith, startTestServer } from '../../testServer.ts'
import { copyEntries } from '../drive/copyEntries.ts'
import { addEntry } from '../drive/core/addEntry.ts'
import { copyEntry } from '../drive/core/copyEntry.ts'
import { findEntry } from '../drive/core/findEntry.ts'
import { listChildren } from '../drive/core/listChildren.ts'
import { moveEntry } from '../drive/core/moveEntry.ts'
import { removeEntry } from '../drive/core/removeEntry.ts'
import { subtreeOf } from '../drive/core/tree.ts'
import { type EntryChanges, updateEntry } from '../drive/core/updateEntry.ts'
import { actorFor } from '../drive/testDrive.ts'
import { readLesson } from '../lessons/records.ts'
import { loadLesson } from '../lessons/testLessons.ts'
import { previewOf } from '../marketplace/showContent.ts'
import { marketOf } from '../marketplace/testMarket.ts'
import { findActivityIds } from './activityIds.ts'
import { listPictures } from './pictures.ts'
import type { Content } from './shapes.ts'

/**
 * Required drops the optional marks so that tests can use fields unchecked. It is only a cast: a
 * deleted activity comes back with just its id and a deleted flag.
 */
type Stored = Required<LearningActivityRecord>

/**
 * The title carries the name into the file's content, so a picture can still be recognised after a
 * copy has given it another id.
 */
const drawing = (name: string) => `<svg xmlns="http://www.w3.org/2000/svg"><title>${name}</title></svg>`
/**
 * The status is dropped here. A refused read shows as falsy data, which is why tests check for no
 * access with toBeFalsy.
 */
const read = async (ask: Ask, id: string) => (await ask(`GET /learningActivity/${id}`)).data as Stored
const picturesOf = (activity: Stored) => [...listPictures(activity as Content)]
const download = async (ask: Ask, path: string) => Buffer.from(await (await ask.download(path)).arrayBuffer())
/**
 * Reads the lesson straight from the store, without a caller's rights, and searches its JSON text.
 * It therefore tells what a lesson refers to even where nobody may open that activity.
 */
const heldBy = (db: Store, lessonId: string) => findActivityIds(JSON.stringify(readLesson(db, lessonId)))
/**
 * The card's id follows from the activity's: activity "a1" gives "card-a1". Putting one activity
 * on cards in two lessons at once therefore needs an id set by hand, as some tests do.
 */
const onCard = (learningActivityId: string) => ({
  id: `card-${learningActivityId}`,
  type: 'TEACHER',
  components: [{ type: 'learningActivity', styles: {}, blob: { learningActivityId } }],
})

/** What the caller sees of each picture: its title, or nothing. */
const seen = (ask: Ask, activity: Stored) =>
  Promise.all(
    picturesOf(activity).map(async (id) => {
      // A refused download does not throw here: its body has no title, so the picture counts as
      // undefined. Three refusals give three undefined values, not an empty list.
      const file = await download(ask, `/resource/downloadResourceFile?resourceId=${id}`)
      return /<title>(\w+)/.exec(file.toString())?.[1]
    }),
  )
/**
 * The order is that in which listPictures yields them: metadata, cells, background. Tests compare
 * whole arrays, so a change of that order breaks them.
 */
const ALL_PICTURES = ['diagram', 'cell', 'background']

/** The teacher's activity has a picture in its metadata, one in a cell and one behind the game. */
async function startWithActivity() {
  const server = await startTestServer()
  const [teacher, colleague] = [await server.signIn('teacher'), await server.signIn('teacher2')]
  // Puts the file into the store without a request. Passing another login makes a picture that the
  // teacher does not own.
  const addPicture = (name: string, login = 'teacher') =>
    server.files.add(drawing(name), {
      type: 'image/svg+xml',
      name: 'a.svg',
      ownerId: actorFor(server.db, login).user.id,
    }).id
  // Covers the three places where a picture id can stand, one of them nested in metadata, which is
  // itself a JSON string. The second cell has no picture.
  const sent = {
    name: 'Capitals',
    activityType: 'MATCHING',
    theme: 'RED',
    tags: 'europe',
    activityItemDTOs: [
      { sortSeq: 0, columnNumber: 0, text: '<b>France</b>', resourceId: addPicture('cell') },
      { sortSeq: 0, columnNumber: 1, text: 'Paris', resourceId: '' },
    ],
    backgroundResourceId: addPicture('background'),
    metadata: JSON.stringify({ themeMode: 'CUSTOM', labeledImage: { image: addPicture('diagram') } }),
  }
  // The server's answer rather than what was sent, so it includes the id and the times that the
  // server added.
  const activity = (await teacher('POST /learningActivity', sent)).data as Stored
  // Counts entries that lie in a folder, and all files. Entries without a parent are left out.
  // Comparing the counts before and after a request shows whether it left anything behind.
  const count = () =>
    server.db.one(
      'SELECT (SELECT count(*) FROM drive_entry WHERE parent_id NOT NULL) AS entries, count(*) AS files FROM resource_file',
    )
  return { server, teacher, colleague, sent, activity, addPicture, count, owner: actorFor(server.db, 'teacher') }
}

test('an activity is stored as it was sent, in the folder that is named, and changed by its id', async () => {
  const { server, teacher, sent, activity, owner } = await startWithActivity()
  // Matching against all of sent also proves that the picture ids are kept as they were, not
  // replaced by copies.
  expect(await read(teacher, activity.id)).toMatchObject({
    ...sent,
    lastModifiedOn: activity.learningActivityCreatedOn,
  })

  server.wait(1000)
  // The id inside activity makes this a change instead of a new activity. The empty list must
  // replace the two cells, not be taken as "unchanged".
  await teacher('POST /learningActivity', { ...activity, name: 'Cities', activityItemDTOs: [] })
  const changed = await read(teacher, activity.id)
  expect(changed).toMatchObject({
    name: 'Cities',
    activityItemDTOs: [],
    lastModifiedOn: Number(activity.lastModifiedOn) + 1000,
  })

  const folder = addEntry(owner, { objectType: 'CATEGORY', name: 'Games' })
  const { data } = await teacher('POST /learningActivity', { ...sent, parentCategoryObjectId: folder.id })
  expect(findEntry(server.db, (data as Stored).id)?.parentId).toBe(folder.id)

  const student = await server.signIn('student1')
  // Theme and metadata are left out here, so the answer shows the defaults that a new activity
  // gets.
  expect(await student('POST /learningActivity', { name: 'Mine', activityType: 'FLASH_CARD' })).toMatchObject({
    data: { theme: 'BLUE', metadata: '{}' },
  })
})

test('what is malformed or not the sender’s is refused, and leaves nothing', async () => {
  const { teacher, colleague, server, sent, activity, addPicture, count, owner } = await startWithActivity()
  const foreign = addPicture('secret', 'teacher2')
  const folder = addEntry(owner, { objectType: 'CATEGORY', name: 'Games' })
  // Has no pictures, so where the colleague sends it, a 403 can only be due to the activity or the
  // folder, not to a picture that she does not own.
  const bare = { name: 'Mine', activityType: 'MATCHING' }
  const before = count()
  // The 400 cases are an unknown type, metadata that is JSON but no object, and metadata that is
  // no JSON. The 403 cases include a foreign picture nested deep in the metadata and the id of an
  // entry that is a folder, not an activity.
  const cases: [Ask, object, number][] = [
    [teacher, { ...sent, activityType: 'CHESS' }, 400],
    [teacher, { ...sent, metadata: '[1]' }, 400],
    [teacher, { ...sent, metadata: '{' }, 400],
    [teacher, { ...sent, backgroundResourceId: foreign }, 403],
    [teacher, { ...activity, name: 'Taken', metadata: JSON.stringify({ deep: [{ image: foreign }] }) }, 403],
    [teacher, { ...sent, id: folder.id }, 403],
    [colleague, { ...bare, id: activity.id }, 403],
    [colleague, { ...bare, parentCategoryObjectId: folder.id }, 403],
    [server.visitor(), bare, 401],
  ]
  for (const [ask, body, status] of cases) expect(await ask('POST /learningActivity', body)).toMatchObject({ status })
  // Checked once after all the cases: no entry or file was added, and the attempts to overwrite
  // the activity changed none of its fields.
  expect([count(), await read(teacher, activity.id)]).toEqual([before, activity])

  for (const path of [activity.id, `export?learningActivityId=${activity.id}`]) {
    expect(await colleague(`GET /learningActivity/${path}`)).toMatchObject({ status: 403 })
  }
  // The pictures are refused along with the activity, even to a caller who knows their ids.
  expect(await seen(colleague, activity)).toEqual([undefined, undefined, undefined])
})

test('a picture that was uploaded for two cells is one in them, except in a memory game', async () => {
  const { teacher, sent, addPicture } = await startWithActivity()
  // Each call to addPicture stores a file of its own, so the two suns are sent with different ids
  // although their content is equal.
  const activityItemDTOs = ['sun', 'moon', 'sun'].map((name, sortSeq) => {
    return { sortSeq, columnNumber: 0, text: '', resourceId: addPicture(name) }
  })
  // Replaces each id by the position where it first occurs, so sharing can be compared without
  // knowing ids: ids a, b, a give 0, 1, 0, and three different ones give 0, 1, 2.
  const told = async (activityType: string) => {
    const { data } = await teacher('POST /learningActivity', { ...sent, activityType, activityItemDTOs })
    const ids = (data as Stored).activityItemDTOs.map(({ resourceId }) => resourceId)
    return ids.map((id) => ids.indexOf(id))
  }
  expect([await told('SEQUENCING'), await told('PELMANISM')]).toEqual([
    [0, 1, 0],
    [0, 1, 2],
  ])
})

test('a copy has pictures of its own and outlives the original, which then only says that it is deleted', async () => {
  const { server, teacher, colleague, activity, owner } = await startWithActivity()
  // Sharing comes first because the colleague needs to read the activity to copy it.
  const entry = updateEntry(owner, findEntry(server.db, activity.id)!, { sharing: 'EVERYONE' })
  const copy = await read(colleague, copyEntry(actorFor(server.db, 'teacher2'), entry).objectId)
  removeEntry(owner, entry)

  // No picture id may occur in both. Shared ids would tie the copy's pictures to the original's
  // fate.
  expect(picturesOf(copy).filter((id) => picturesOf(activity).includes(id))).toEqual([])
  expect(await seen(colleague, copy)).toEqual(ALL_PICTURES)
  expect(await read(teacher, activity.id)).toEqual({ id: activity.id, deleted: true })
  expect(await teacher('POST /learningActivity', activity)).toMatchObject({ status: 403 })
})

test('a lesson opens an activity to its readers while it holds it, and only if its editor could read it', async () => {
  const { server, teacher, colleague, activity, owner } = await startWithActivity()
  // Saving a lesson with an id that its editor cannot read succeeds but opens nothing; otherwise
  // knowing an id would be enough to get at an activity. The card has its own id, so it differs
  // from the one that the teacher's lesson uses below.
  await colleague('POST /lesson/saveLesson', { id: 'theirs', cards: [{ ...onCard(activity.id), id: 'stolen' }] })
  expect(await read(colleague, activity.id)).toBeFalsy()

  await teacher('POST /lesson/saveLesson', { id: 'lesson', cards: [onCard(activity.id)] })
  updateEntry(owner, findEntry(server.db, 'lesson')!, { sharing: 'EVERYONE' })
  expect(await seen(colleague, await read(colleague, activity.id))).toEqual(ALL_PICTURES)
  // Reading through a lesson gives no right to change the activity.
  expect(await colleague('POST /learningActivity', activity)).toMatchObject({ status: 403 })

  // Emptying the card takes the activity out of the lesson, and the readers' access must end with
  // it.
  await teacher('POST /card/saveOrUpdate', { lessonId: 'lesson', card: { ...onCard(activity.id), components: [] } })
  expect(await read(colleague, activity.id)).toBeFalsy()

  const copy = copyEntry(actorFor(server.db, 'teacher2'), findEntry(server.db, 'theirs')!)
  // The copied lesson still names the teacher's activity, since the colleague could not read it
  // and so got no copy. Copying must not open it either.
  expect(heldBy(server.db, copy.objectId)).toEqual([activity.id])
  expect(await read(colleague, activity.id)).toBeFalsy()
})

test('a lesson keeps the game that it shows when that is deleted in the drive', async () => {
  const { server, teacher, activity, owner } = await startWithActivity()
  await teacher('POST /lesson/saveLesson', { id: 'lesson', cards: [onCard(activity.id)] })
  removeEntry(owner, findEntry(server.db, activity.id)!)
  // The entry still exists but has no place in the drive: the lesson's hold keeps it from being
  // deleted.
  expect(findEntry(server.db, activity.id)).toMatchObject({ place: null })
  expect(await seen(teacher, await read(teacher, activity.id))).toEqual(ALL_PICTURES)
  removeEntry(owner, findEntry(server.db, 'lesson')!)
  // The lesson was the last holder, so removing it deletes the activity for good.
  expect(await read(teacher, activity.id)).toEqual({ id: activity.id, deleted: true })
})

test('a game that is deleted in the drive can be cut in one lesson and pasted in another', async () => {
  const { teacher, colleague, activity } = await startWithActivity()
  await teacher('POST /lesson/saveLesson', { id: 'lesson', cards: [onCard(activity.id)] })
  await teacher('POST /drive/delete', [{ id: activity.id }])
  // From here until the paste, the activity lies in no folder and no lesson holds it. It must last
  // through that gap, or the paste would refer to nothing.
  await teacher('POST /lesson/saveLesson', { id: 'lesson', cards: [] })
  expect(await read(colleague, activity.id)).toBeFalsy()
  await teacher('POST /lesson/saveLesson', { id: 'next', cards: [onCard(activity.id)] })
  // Deleting the lesson it was cut from must not take it along, as the other lesson holds it now.
  await teacher('POST /drive/delete', [{ id: 'lesson' }])
  expect(await read(teacher, activity.id)).toMatchObject({ name: 'Capitals' })
})

test('a game that was cut from a shared lesson is open to its editors alone, and only while they may edit it', async () => {
  const { server, teacher, colleague, activity, owner } = await startWithActivity()
  const student = await server.signIn('student1')
  await teacher('POST /lesson/saveLesson', { id: 'lesson', cards: [onCard(activity.id)] })
  // Looks up the entry afresh on each call, so a second change starts from what the first one
  // stored.
  const share = (changes: EntryChanges) => updateEntry(owner, findEntry(server.db, 'lesson')!, changes)
  const readers = () => Promise.all([colleague, student].map(async (ask) => Boolean(await read(ask, activity.id))))
  share({ openCollaboration: true })
  // The colleague does the cutting herself, which works only because the lesson is open to
  // collaboration.
  await colleague('POST /lesson/saveLesson', { id: 'lesson', cards: [] })
  // The pair is colleague, then student. After the cut no lesson holds the activity, so access
  // rests on the right to edit the lesson it came from.
  expect(await readers()).toEqual([true, false])
  share({ openCollaboration: false, sharing: 'EVERYONE' })
  // Both may read the lesson now, but neither may edit it, and reading alone is not enough for
  // what was cut out.
  expect(await readers()).toEqual([false, false])
})

test('a lesson goes without a look through all that lies nowhere, as the homework of the whole school', async () => {
  const { server, teacher, activity, owner } = await startWithActivity()
  await teacher('POST /lesson/saveLesson', { id: 'lesson', cards: [onCard(activity.id)] })
  const remove = () => removeEntry(owner, findEntry(server.db, 'lesson')!)
  const plans = await plansOf(server.db, remove, 'parent_id IS NULL')
  // The query plans must show a lookup by object id and no search by parent. Searching for entries
  // without a parent would walk through all that lie nowhere, and get slower as these grow in
  // number.
  expect(plans).toContainEqual(expect.stringContaining('object_id=?'))
  expect(plans.filter((step) => step.includes('parent_id=?'))).toEqual([])
})

test('whoever still writes on a game that she has deleted, and a lesson shows, has it back', async () => {
  const { server, teacher, colleague, activity, owner } = await startWithActivity()
  await teacher('POST /lesson/saveLesson', { id: 'lesson', cards: [onCard(activity.id)] })
  updateEntry(owner, findEntry(server.db, 'lesson')!, { sharing: 'EVERYONE' })
  await teacher('POST /drive/delete', [{ id: activity.id }])
  // The owner can still read it, as the lesson shows it, so an open editor may go on and try to
  // save. That is refused until the activity is restored.
  const changed = { ...(await read(teacher, activity.id)), name: 'Cities' }
  expect(await teacher('POST /learningActivity', changed)).toMatchObject({ status: 403 })

  const restore = async (ask: Ask) => (await ask('POST /drive/restore', { id: activity.id })).data
  // For someone else the answer is a plain "not restored" instead of an error, and the activity
  // stays deleted.
  expect(await restore(colleague)).toMatchObject({ isRestored: false })
  expect(await restore(teacher)).toEqual({ isRestored: true, losses: [] })
  // Sends the very body that was refused above, so only the restoring can have made the
  // difference.
  expect(await teacher('POST /learningActivity', changed)).toMatchObject({ status: 200 })
  expect(await read(colleague, activity.id)).toMatchObject({ name: 'Cities' })

  // The activity goes first and the lesson after it, which leaves no holder. Then there is nothing
  // left to restore, and even the owner gets 403.
  for (const id of [activity.id, 'lesson']) await teacher('POST /drive/delete', [{ id }])
  expect(await teacher('POST /drive/restore', { id: activity.id })).toMatchObject({ status: 403 })
})

test('the lessons in a copied folder have activities of their own, which last as long as a lesson holds them', async () => {
  const { server, teacher, colleague, activity, owner } = await startWithActivity()
  const copier = actorFor(server.db, 'teacher2')
  await teacher('POST /lesson/saveLesson', { id: 'lesson', cards: [onCard(activity.id)] })
  const folder = updateEntry(owner, addEntry(owner, { objectType: 'CATEGORY', name: 'Unit' }), { sharing: 'EVERYONE' })
  // Only the lesson moves into the folder; the activity stays outside. The copied folder must
  // therefore get an activity for the lesson's sake alone.
  moveEntry(owner, 'lesson', folder.id)
  const copy = listChildren(server.db, copyEntry(copier, folder))[0]!
  removeEntry(owner, folder)
  // The original lies in the drive in its own right, so it outlasts the lesson that was removed
  // with the folder.
  expect(await read(teacher, activity.id)).toEqual(activity)
  removeEntry(owner, findEntry(server.db, activity.id)!)

  const [id = ''] = heldBy(server.db, copy.objectId)
  expect(await seen(colleague, await read(colleague, id))).toEqual(ALL_PICTURES)
  expect(await read(teacher, id)).toBeFalsy()

  // A second lesson now holds the same activity. Removing the first must leave it alone, and only
  // removing the second deletes it.
  await colleague('POST /lesson/saveLesson', { id: 'next', cards: [onCard(id)] })
  removeEntry(copier, copy)
  expect(await read(colleague, id)).toMatchObject({ name: 'Capitals' })
  removeEntry(copier, findEntry(server.db, 'next')!)
  expect(await read(colleague, id)).toEqual({ id, deleted: true })
})

test('every copy of a lesson has an activity of its own, which lies beside it for whoever made the copy', async () => {
  const { server, teacher, colleague, activity, owner } = await startWithActivity()
  await teacher('POST /lesson/saveLesson', { id: 'lesson', cards: [onCard(activity.id)] })
  const lesson = updateEntry(owner, findEntry(server.db, 'lesson')!, { sharing: 'EVERYONE' })
  // Copies the lesson over HTTP, takes the id that the new lesson holds, and checks that the
  // answer lists that same activity as lying beside the copy.
  const activityOfCopy = async (ask: Ask) => {
    const copies = (await ask('POST /drive/copy', { idList: [lesson.id] })).data
    const [copy] = copies as { objectId: string; beside: { objectId: string }[] }[]
    const [held = ''] = heldBy(server.db, copy!.objectId)
    // An open list takes it up from there.
    expect(copy!.beside).toMatchObject([{ objectId: held }])
    return held
  }
  const second = await read(teacher, await activityOfCopy(teacher))
  expect(second).toMatchObject({ name: 'Capitals (2)', activityItemDTOs: [{ text: '<b>France</b>' }, {}] })
  expect(second.id).not.toBe(activity.id)
  expect(await teacher('POST /learningActivity', { ...second, name: 'For 5B' })).toMatchObject({ status: 200 })
  // The copy was renamed to "For 5B" just before, so the old name here proves that the lessons no
  // longer share one activity.
  expect(await read(teacher, activity.id)).toMatchObject({ name: 'Capitals' })

  const adopted = await activityOfCopy(colleague)
  // Removing the original before reading shows that the adopted activity and its pictures stand on
  // their own.
  removeEntry(owner, findEntry(server.db, activity.id)!)
  const hers = await read(colleague, adopted)
  expect(await seen(colleague, hers)).toEqual(ALL_PICTURES)
  expect(await colleague('POST /learningActivity', hers)).toMatchObject({ status: 200 })
})

test('a card copied to another lesson takes its activity along, as a copy that can be edited', async () => {
  const { server, teacher, colleague, activity, owner } = await startWithActivity()
  await teacher('POST /lesson/saveLesson', { id: 'lesson', cards: [onCard(activity.id)] })
  updateEntry(owner, findEntry(server.db, 'lesson')!, { sharing: 'EVERYONE' })
  await colleague('POST /lesson/saveLesson', { id: 'theirs' })
  const cardId = onCard(activity.id).id
  expect(await colleague('POST /card/copyToLesson', { cardId, lessonId: 'theirs' })).toMatchObject({ status: 200 })
  // Changes the original only after the card was copied. The copy must keep the old name and both
  // cells, which it would not if it pointed to the original.
  await teacher('POST /learningActivity', { ...activity, name: 'Rivers', activityItemDTOs: [] })

  const [id = ''] = heldBy(server.db, 'theirs')
  const copy = await read(colleague, id)
  expect(copy).toMatchObject({ name: 'Capitals', activityItemDTOs: [{ text: '<b>France</b>' }, {}] })
  expect(await colleague('POST /learningActivity', copy)).toMatchObject({ status: 200 })
})

test("a colleague's activity comes onto a card as a copy, and one's own as it is", async () => {
  const { server, teacher, colleague, activity, owner } = await startWithActivity()
  updateEntry(owner, findEntry(server.db, activity.id)!, { sharing: 'EVERYONE' })
  // Creates an empty lesson, then adds the card through the card endpoint. The card id is built
  // from the lesson's, so the two lessons do not share one.
  const addTo = async (ask: Ask, id: string) => {
    await ask('POST /lesson/saveLesson', { id })
    await ask('POST /card/saveOrUpdate', { lessonId: id, card: { ...onCard(activity.id), id: `${id}-card` } })
    return heldBy(server.db, id)
  }
  expect(await addTo(teacher, 'mine')).toEqual([activity.id])
  await colleague('POST /lesson/saveLesson', { id: 'whole', cards: [onCard(activity.id)] })
  // Checks both ways in: a card saved by itself, and a whole lesson saved with the card in it.
  // Either must hold a copy that the colleague can edit.
  for (const [id = ''] of [await addTo(colleague, 'theirs'), heldBy(server.db, 'whole')]) {
    expect(id).not.toBe(activity.id)
    expect(await colleague('POST /learningActivity', await read(colleague, id))).toMatchObject({ status: 200 })
  }
})

test('a lesson and its activity that are copied together stay together', async () => {
  const { server, teacher, activity, owner } = await startWithActivity()
  await teacher('POST /lesson/saveLesson', { id: 'lesson', cards: [onCard(activity.id)] })
  // Copies everything in one request and walks the tree under each copy. It returns the activity
  // ids that the copied lessons hold and those of the copied activities, which must be the same.
  const heldByCopies = async (idList: string[]) => {
    const copies = (await teacher('POST /drive/copy', { idList })).data as { id: string }[]
    const found = copies.flatMap(({ id }) => subtreeOf(server.db, findEntry(server.db, id)!))
    const of = (type: string) => found.filter(({ objectType }) => objectType === type).map(({ objectId }) => objectId)
    return { held: of('LESSON').flatMap((id) => heldBy(server.db, id)), copied: of('LEARNINGACTIVITY') }
  }
  const selected = await heldByCopies(['lesson', activity.id])
  expect(selected.held).toEqual(selected.copied)

  const folder = addEntry(owner, { objectType: 'CATEGORY', name: 'Unit' })
  for (const id of ['lesson', activity.id]) moveEntry(owner, id, folder.id)
  const inFolder = await heldByCopies([folder.id])
  // One activity, not two: a copy made for the lesson and another made for the folder would both
  // turn up here.
  expect(inFolder.copied).toHaveLength(1)
  expect(inFolder.held).toEqual(inFolder.copied)
})

test('a lesson with many activities is copied in steps, and one that fails on the way leaves none of them', async () => {
  const { server, teacher, activity, owner } = await startWithActivity()
  const ids = [activity.id]
  // Runs until there are 21 ids, the first one included. The null id makes each request create a
  // new activity although the rest of the body is that of an existing one.
  while (ids.length <= 20)
    ids.push(((await teacher('POST /learningActivity', { ...activity, id: null })).data as Stored).id)
  await teacher('POST /lesson/saveLesson', { id: 'lesson', cards: ids.map(onCard) })
  const count = () => server.db.one('SELECT count(*) AS count FROM learning_activity')

  const before = count()
  // Allows 30 new ids and throws on the 31st, so the copying breaks off with part of its work
  // done. The count afterwards must equal the one before.
  let left = 30
  const newId = () => (left-- > 0 ? owner.newId() : expect.fail('The disk is full'))
  await expect(copyEntries({ ...owner, newId }, ['lesson'])).rejects.toThrow('The disk is full')
  expect(count()).toEqual(before)

  const [copy] = await copyEntries(owner, ['lesson'])
  const held = heldBy(server.db, copy!.objectId)
  // With 21 originals and 21 copies the set has 42 members. Any id that was reused would make it
  // smaller.
  expect(new Set([...held, ...ids]).size).toBe(2 * ids.length)
  expect(held.map((id) => findEntry(server.db, id)!.parentId)).toEqual(ids.map(() => copy!.parentId))
})

test('whoever leaves a team leaves it a lesson with the activity that lies beside it', async () => {
  const { server, teacher, colleague, activity } = await startWithActivity()
  await teacher('POST /lesson/saveLesson', { id: 'lesson', cards: [onCard(activity.id)] })
  const { data } = await colleague('POST /sharedcategory/create', { name: 'Team', parentCategoryObjectId: '' })
  const { id } = data as { id: string }
  const [maya] = (await colleague('POST /staff/search', { searchString: 'LINDQ', sortField: 'lastName' }))
    .data as object[]
  await colleague('POST /drive/saveMembers', { id, users: [maya] })
  // The teacher can move her entries into the shared folder only once she is a member, so the
  // order of these requests matters.
  for (const item of ['lesson', activity.id]) moveEntry(actorFor(server.db, 'teacher'), item, id)
  await colleague('POST /drive/saveMembers', { id, users: [] })
  const left = listChildren(server.db, findEntry(server.db, id)!)
  const idOf = (type: string) => left.find(({ objectType }) => objectType === type)!.objectId
  // What stays in the team must fit together: the lesson there refers to the activity there, and
  // not to one that left with its owner. The teacher's lesson in turn still holds her own.
  expect(heldBy(server.db, idOf('LESSON'))).toEqual([idOf('LEARNINGACTIVITY')])
  expect(heldBy(server.db, 'lesson')).toEqual([activity.id])
})

test('a guest plays what is on a card that was shown, also when it is put there later', async () => {
  const { server, teacher, activity } = await startWithActivity()
  const { page, session } = await startClass(server)
  const { ask: guest } = await attend(server, server.visitor(), { userName: 'Dana' })
  const card = onCard(activity.id)
  await teacher('POST /lesson/saveLesson', { id: 'lesson', cards: [{ ...card, components: [] }] })
  page.bus.publish(`${session}.learner`, { type: 'showCard', data: { id: card.id, slim: true }, uncompressed: true })
  // Awaited before the guest reads, so the refusal below is about the card's content and not about
  // a message still on its way.
  await page.bus.confirm()
  // The card has been shown but is still empty, so it opens nothing yet.
  expect(await read(guest, activity.id)).toBeFalsy()

  await teacher('POST /card/saveOrUpdate', { lessonId: 'lesson', card })
  // The guest fetches the card again after it was filled, as the activity was put on it without a
  // new showCard message.
  await guest('POST /card/findById', { id: card.id })
  expect(await seen(guest, await read(guest, activity.id))).toEqual(ALL_PICTURES)
})

test('its file comes back as a new activity with new pictures; a damaged one leaves nothing', async () => {
  const { teacher, colleague, activity, count } = await startWithActivity()
  const file = await download(teacher, `/learningActivity/export?learningActivityId=${activity.id}`)

  const before = count()
  // Latin-1 turns each byte into one character and back, so the binary data survives the
  // replacement. Both names have 14 characters, so offsets inside the archive still hold and only
  // the name differs.
  const withoutPictures = Buffer.from(file.toString('latin1').replaceAll('resources.json', 'resources.none'), 'latin1')
  // One file is cut short by 40 bytes, the other is whole but lacks the entry under its expected
  // name. Both must be refused before anything is stored.
  for (const damaged of [file.subarray(0, file.length - 40), withoutPictures]) {
    expect(await colleague('POST /import/learningActivity', formWith(damaged, 'a.ova'))).toMatchObject({ status: 400 })
  }
  expect(count()).toEqual(before)

  const { data } = await colleague('POST /import/learningActivity', formWith(file, 'a.ova'))
  const imported = await read(colleague, (data as { objectId: string }).objectId)
  expect(imported).toMatchObject({
    name: 'Capitals',
    theme: 'RED',
    tags: 'europe',
    activityItemDTOs: [{ text: '<b>France</b>' }, {}],
  })
  expect(await seen(colleague, imported)).toEqual(ALL_PICTURES)
})

test('a lesson’s file carries its activities, which come back as the importer’s own', async () => {
  const { teacher, colleague, activity } = await startWithActivity()
  await teacher('POST /lesson/saveLesson', { id: 'lesson', cards: [onCard(activity.id)] })
  const file = await download(teacher, '/lesson/export?lessonId=lesson')

  const { data } = await colleague('POST /import/lesson', formWith(file, 'a.ovl'))
  const { cards } = await loadLesson(colleague, (data as { objectId: string }).objectId)
  // The activity's card is the second in the loaded lesson. If it were missing, String would give
  // "undefined" and the checks below would fail.
  const imported = await read(colleague, String(cards[1]?.components[0]?.blob.learningActivityId))
  expect(imported.id).not.toBe(activity.id)
  expect(await seen(colleague, imported)).toEqual(ALL_PICTURES)
  expect(await colleague('POST /learningActivity', imported)).toMatchObject({ status: 200 })
})

test('a product shows its game and background to all, and its content to those who may have it', async () => {
  const { server, teacher, colleague, activity } = await startWithActivity()
  const productId = await marketOf(server).publish(teacher, activity.categoryObjectId)
  const { data } = await colleague(`GET /store/product/${productId}/details`)
  const { driveEntry } = data as { driveEntry: { objectId: string } }
  expect(driveEntry).toMatchObject({ activityType: 'MATCHING', theme: 'RED' })
  expect(await seen(colleague, await read(colleague, driveEntry.objectId))).toEqual(ALL_PICTURES)

  const preview = previewOf(actorFor(server.db, 'teacher2'), findEntry(server.db, driveEntry.objectId)!)
  // Of the metadata only the theme mode is left. The labelled image is dropped because it is part
  // of the content.
  expect(preview).toMatchObject({
    activityType: 'MATCHING',
    metadata: '{"themeMode":"CUSTOM"}',
  })
  // Searches the whole preview as text, so cell texts or picture data would be found in any field,
  // also inside the metadata string.
  expect(JSON.stringify(preview)).not.toMatch(/Paris|labeledImage/)
})
