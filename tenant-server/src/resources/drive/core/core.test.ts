/*
 * Checks the rules of the drive's core, from rights and copies to moves, deletions and shared
 * folders, by calling its functions against a new store for each test. Two modules are replaced,
 * so that grants and kinds come from tables that a test fills itself. Small builders set up a
 * situation through the same functions that are being tested, and write rows directly where only
 * the row matters. The results are then read back from the store, mostly as a line of rights or as
 * the children of a folder. The contents of lessons live in a map beside the store, which shows
 * whether objects were copied and removed along with their entries.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { Store } from '../../../store/Store.ts'
import { insertFile } from '../../files/records.ts'
import renewWords from '../202612280855-search-words.sql?raw'
import { changeMembers } from '../changeMembers.ts'
import { copyEntries } from '../copyEntries.ts'
import { actorFor } from '../testDrive.ts'
import { addEntry, type NewEntry } from './addEntry.ts'
import { copyEntry } from './copyEntry.ts'
import { type Actor, COMMUNITY_ID, type Entry } from './Entry.ts'
import { mayReadFile, nameFiles } from './files.ts'
import { findEntry } from './findEntry.ts'
import type { Kind } from './Kind.ts'
import { linkEntry } from './linkEntry.ts'
import { listChildren } from './listChildren.ts'
import { addSharedFolder, setMembers } from './members.ts'
import { moveEntry } from './moveEntry.ts'
import type { Grant } from './Rights.ts'
import { readersOf } from './readersOf.ts'
import { removeEntry } from './removeEntry.ts'
import { rightsOf } from './rightsOf.ts'
import { rootOf } from './rootOf.ts'
import { toWire } from './toWire.ts'
import { ancestorsOf, topsOf } from './tree.ts'
import { type EntryChanges, updateEntry } from './updateEntry.ts'

/**
 * Vitest lifts the calls of `vi.mock` above the imports, so what their factories refer to has to
 * be lifted as well.
 */
const tables = vi.hoisted(() => ({ grants: [] as Grant[], kinds: {} as Record<string, Kind> }))
// The array is read at each call. That is why `beforeEach` can replace it, and a test can push a
// grant after its entries exist.
vi.mock('../grants.ts', () => ({ grants: () => tables.grants }))
// Only LESSON gets a kind here. Folders, packs, courses and documents have none, and are copied
// and removed as mere entries.
vi.mock('../kinds.ts', () => ({ kinds: () => tables.kinds }))

let db: Store
let who: Record<'author' | 'colleague' | 'trainee' | 'admin' | 'student', Actor>
let lessons: Map<string, string>

beforeEach(() => {
  db = new Store()
  who = {
    author: actorFor(db, 'author'),
    colleague: actorFor(db, 'colleague'),
    trainee: actorFor(db, 'trainee', 'STAFF', []),
    admin: actorFor(db, 'admin', 'STAFF', ['COMMUNITY_ADMIN', 'USER_MANAGE']),
    student: actorFor(db, 'student', 'STUDENT'),
  }
  lessons = new Map()
  tables.grants = []
  tables.kinds.LESSON = {
    describe: () => ({}),
    // Returning undefined says that the copy is finished at once, so `copyInto` has no further
    // steps to take from it.
    copy: (_, original, copy) => void lessons.set(copy.objectId, lessons.get(original.objectId)!),
    remove: (_, entry) => void lessons.delete(entry.objectId),
  }
  // Vitest runs a function that `beforeEach` returns after the test, so each store is closed even
  // when a test fails.
  return () => db.close()
})

const idOf = ({ id }: Entry) => id

/**
 * Adds an entry as `actor`, with all the checks of `addEntry`, then applies the changes in a
 * second step. The name is the object type unless `changes` brings another, which some tests rely
 * on to find entries again. The object id differs from the entry's id, so a copy gets a new one of
 * its own.
 */
function add(objectType: string, folder?: Entry, changes: EntryChanges = {}, actor = who.author): Entry {
  const entry = addEntry(actor, { objectType, objectId: actor.newId(), name: objectType, folderId: folder?.id })
  if (objectType === 'LESSON') lessons.set(entry.objectId, 'cards')
  return updateEntry(actor, entry, changes)
}

/**
 * The author's shared folder. The admin is left out of it on purpose of the tests below: they
 * stand for staff who can only come in by sharing, links or mail. The student is named as a
 * member, and still gets nothing from it.
 */
function team(): Entry {
  const folder = addSharedFolder(who.author, 'Team')
  setMembers(
    db,
    folder,
    [who.colleague, who.trainee, who.student].map(({ user }) => user.id),
  )
  return folder
}

/**
 * Folder and lesson have the same maker, so nobody else's work in it limits what the maker may do
 * with the folder.
 */
function folderOf(maker: Actor): Entry {
  const folder = add('CATEGORY', team(), {}, maker)
  add('LESSON', folder, {}, maker)
  return folder
}

/** A colleague's copy of the author's, in a folder of their own that they open to the school. */
function protectedCopy(): Entry {
  // The copy keeps the author and the protection of the original, so the open folder around it
  // must not open it to the school.
  const exam = add('LESSON', team(), { protected: true })
  return copyEntry(who.colleague, exam, { folderId: add('CATEGORY', undefined, everyone, who.colleague).id })
}

function protectedInLinkedPack(): Entry {
  const exam = protectedIn('LEARNING_PACK')
  // `exam.parentId` is the colleague's pack. The admin may link it because it is open to everyone,
  // which must not reach the protected entry in it.
  linkEntry(who.admin, exam.parentId!, add('COURSE', undefined, {}, who.admin).id)
  return exam
}

/** The author's, in what a colleague has made in the shared folder and opens to the school. */
function protectedIn(holder: string, objectType = 'LESSON'): Entry {
  // The author can add to what the colleague made because it lies in the folder that they share.
  const shared = add(holder, team(), everyone, who.colleague)
  return add(objectType, shared, { protected: true })
}

function granted(entry: Entry, gives: ReturnType<Grant> = {}): Entry {
  // Anybody but the student, and any entry but this one, gets `false`. The default `{}` is an
  // answer too, and gives reading alone. What lies in the entry is reached because grants are
  // asked about its holders as well.
  tables.grants.push(({ user }, asked) => user === who.student.user && asked.id === entry.id && gives)
  return entry
}

/**
 * The lesson itself stays private in the author's drive, and it is the lesson that is returned,
 * not the link. Any right that others have to it must therefore come by way of the pack.
 */
function linkedFrom(pack: Entry): Entry {
  const lesson = add('LESSON')
  linkEntry(who.author, lesson, pack.id)
  return lesson
}

/**
 * The lesson has to be open while the colleague links it, since linking asks for a right to it.
 * Made private again, it leaves the course as the only ground on which the colleague can read it.
 */
function linkedByColleague(): Entry {
  const lesson = add('LESSON', undefined, everyone)
  linkEntry(who.colleague, lesson, add('COURSE', undefined, {}, who.colleague).id)
  return updateEntry(who.author, lesson, { sharing: 'PRIVATE' })
}

function mail(folder: Entry, { user }: Actor): Entry {
  // An invitation for one account, written directly. The folder is returned so that the call can
  // be nested in `add`.
  db.run('INSERT INTO drive_invitation (entry_id, account_id) VALUES (?, ?)', folder.id, user.id)
  return folder
}

function givePhoto({ id }: Entry): void {
  const file = { hash: 'bytes', type: 'image/png', size: 1, name: 'photo.png', isPublic: false, createdAt: 0 }
  // Without an owner, the file can be read only through entries that hold it. Its fixed id lets
  // later rows name it, so a test can call this only once.
  insertFile(db, { ...file, id: 'photo', ownerId: null })
  db.run("INSERT INTO drive_file (entry_id, file_id) VALUES (?, 'photo')", id)
}

/**
 * Reads the entry anew, since the caller's object may be older than the last change, and finds it
 * even when deleted. The rights that are given are joined in their order: reading, answers and
 * copying become "read answers copy", and no rights at all become an empty string.
 */
const may = (actor: Actor, entry: Entry) =>
  Object.entries(rightsOf(actor, findEntry(db, entry.id, { evenDeleted: true })!))
    .flatMap(([right, given]) => (given ? right : []))
    .join(' ')

const everyone = { sharing: 'EVERYONE' } as const

// Each row holds a description, who asks, how the entry is made, and the rights expected. The
// entries are made by functions because the table is built before `beforeEach` has opened a store.
// An empty string means that not even reading is allowed.
test.each<[string, keyof typeof who, () => Entry, string]>([
  ['their own', 'author', () => add('LESSON'), 'read answers edit copy share move'],
  [
    'their own, protected',
    'author',
    () => add('LESSON', team(), { protected: true }),
    'read answers edit copy share move',
  ],
  ['a private one', 'colleague', () => add('LESSON'), ''],
  ['a private one', 'admin', () => add('LESSON'), ''],
  ['one in a shared folder', 'colleague', () => add('LESSON', add('CATEGORY', team())), 'read answers edit copy move'],
  ['a protected one there', 'colleague', () => add('LESSON', team(), { protected: true }), 'read answers copy'],
  ['the shared folder itself', 'colleague', team, 'read answers edit copy'],
  ['a lesson there, without that right', 'trainee', () => add('LESSON', team()), 'read answers copy'],
  ['a document there', 'trainee', () => add('PDF', team()), 'read answers edit copy move'],
  [
    'a folder there with a colleague’s lesson',
    'trainee',
    () => findEntry(db, add('LESSON', add('CATEGORY', team())).parentId!)!,
    'read answers edit copy',
  ],
  ['a folder there with their own', 'trainee', () => folderOf(who.trainee), 'read answers edit copy share move'],
  ['one that a colleague has protected in a shared subfolder', 'admin', () => protectedIn('CATEGORY'), ''],
  ['one that a colleague has protected in a shared course', 'admin', () => protectedIn('COURSE'), ''],
  ['one that a colleague has protected in a pack that they use', 'admin', protectedInLinkedPack, ''],
  ['a copy of a protected one in a shared folder', 'admin', protectedCopy, ''],
  [
    'what is in a pack that a colleague has protected there',
    'admin',
    () => add('LESSON', protectedIn('CATEGORY', 'LEARNING_PACK')),
    '',
  ],
  [
    'the same once its author shares it',
    'admin',
    () => updateEntry(who.author, protectedIn('CATEGORY'), everyone),
    'read answers copy',
  ],
  [
    'the same, mailed with the folder',
    'admin',
    () => add('LESSON', mail(add('CATEGORY', team(), {}, who.colleague), who.admin), { protected: true }),
    '',
  ],
  ['one in a shared folder that names them', 'student', () => add('LESSON', team()), ''],
  ['one shared with everyone', 'colleague', () => add('LESSON', undefined, everyone), 'read answers copy'],
  ['one shared with everyone', 'student', () => add('LESSON', undefined, everyone), ''],
  ['one in such a folder', 'admin', () => add('LESSON', add('CATEGORY', undefined, everyone)), 'read answers copy'],
  [
    'one linked from such a pack',
    'admin',
    () => linkedFrom(add('LEARNING_PACK', undefined, everyone)),
    'read answers copy',
  ],
  ['an open one', 'colleague', () => add('LESSON', undefined, { openCollaboration: true }), 'read answers edit copy'],
  ['an open one', 'student', () => add('LESSON', undefined, { openCollaboration: true }), ''],
  [
    'an open, protected one',
    'admin',
    () => add('LESSON', undefined, { openCollaboration: true, protected: true }),
    'read answers',
  ],
  ['a granted one', 'student', () => granted(add('LESSON')), 'read'],
  [
    'a member of a granted assignment',
    'student',
    () => linkedFrom(granted(add('ASSIGNMENT'), { copy: true })),
    'read copy',
  ],
  ['their own', 'student', () => add('LESSON', undefined, {}, who.student), 'read answers edit copy move'],
  ["nobody's", 'author', () => addEntry(who.author, { objectType: 'CATEGORY', name: 'x', outside: 'unowned' }), ''],
  [
    'a folder of the community',
    'colleague',
    () => add('CATEGORY', findEntry(db, COMMUNITY_ID), {}, who.admin),
    'read answers',
  ],
])('on %s, the %s', (_, role, make, rights) => {
  expect(may(who[role], make())).toBe(rights)
})

describe('naming an id opens nothing', () => {
  // Each action gets a private lesson of the author, or a private folder in the first row.
  // `toThrow` looks for the text within the message, so any other refusal would fail the test.
  test.each<[string, (secret: Entry) => unknown]>([
    ['as the folder of a new entry', () => add('LESSON', add('CATEGORY'), {}, who.colleague)],
    [
      'as a member of a pack',
      (secret) => linkEntry(who.colleague, secret.id, add('UNIT', undefined, {}, who.colleague).id),
    ],
    ['to copy it', (secret) => copyEntry(who.colleague, secret)],
    ['to move it', (secret) => moveEntry(who.colleague, secret.objectId)],
    ['to delete it', (secret) => removeEntry(who.colleague, secret)],
  ])('%s', (_, act) => expect(() => act(add('LESSON'))).toThrow('error.access.denied'))

  test('as the id of a new object', () => {
    const { objectId } = add('LESSON')
    // `addEntry` looks the id up among the entries before it stores anything, deleted ones
    // included. Otherwise the colleague's entry would lead to the author's lesson.
    expect(() => addEntry(who.colleague, { objectType: 'LESSON', objectId, name: 'Mine' })).toThrow('item.exists')
  })

  test('as a file of an own entry, or its cover', () => {
    givePhoto(add('LESSON'))
    const own = add('LESSON', undefined, {}, who.colleague)
    expect(nameFiles(who.colleague, own, ['photo'])).toEqual(['photo'])
    expect(() => updateEntry(who.colleague, own, { properties: { thumbnailResource: 'photo' } })).toThrow('denied')
    // Whoever holds a file in an entry of their own may read it. This would be true if one of the
    // attempts above had tied the photo to the colleague's entry.
    expect(mayReadFile(who.colleague, 'photo')).toBe(false)
  })
})

/**
 * Ties the photo to one more entry without a right to the original being asked, as `copyEntry`
 * would do. `start` decides where it lies: in the actor's own drive, or under a trusted parent.
 */
function copyIn(start: Partial<NewEntry>, actor: Actor): void {
  const copy = addEntry(actor, { objectType: 'LESSON', objectId: actor.newId(), name: 'Copy', ...start })
  db.run("INSERT INTO drive_file (entry_id, file_id) VALUES (?, 'photo')", copy.id)
}

test('a picture is judged by the reader’s own copy or the original, however many have it in their homework', () => {
  const original = add('LESSON', undefined, everyone)
  givePhoto(original)
  const response = addEntry(who.student, { objectType: 'CATEGORY', name: 'Response', outside: 'unowned' })
  const asked = vi.fn()
  // The mock returns undefined, so this grant gives nothing and only records which entries are
  // asked about.
  tables.grants.push((_, { id }) => asked(id))
  copyIn({ trustedParent: response }, who.student)
  expect(mayReadFile(who.colleague, 'photo')).toBe(true)
  // The original and the folder above it were asked about, but not the student's copy or the
  // response that holds it.
  expect(asked.mock.calls).toEqual([[original.id], [original.parentId]])
  copyIn({}, who.colleague)
  expect(mayReadFile(who.colleague, 'photo')).toBe(true)
  // Still the two calls from before: the colleague's own copy settles the matter before any grant
  // is asked.
  expect(asked).toHaveBeenCalledTimes(2)
})

test.each(['the original', 'homework'])(
  'a student’s many copies keep nobody waiting who sees a picture in %s',
  (place) => {
    givePhoto(add('LESSON', undefined, place === 'homework' ? {} : everyone))
    const response = addEntry(who.student, { objectType: 'CATEGORY', name: 'Response', outside: 'unowned' })
    copyIn({ trustedParent: response }, who.student)
    // With the lesson and the copy in the response, 22 entries hold the photo now. Asking about
    // each of them would exceed the limit of ten calls below.
    for (let count = 0; count < 20; count++) copyIn({}, who.student)
    const asked = vi.fn()
    tables.grants.push((_, { id }) => {
      asked()
      // The grant is for the response, not for the copy in it, so reading has to be found one
      // level up. In the other case it is false, and the sharing of the original has to do.
      return place === 'homework' && id === response.id && {}
    })
    expect(mayReadFile(who.colleague, 'photo')).toBe(true)
    expect(asked.mock.calls.length).toBeLessThan(10)
  },
)

test('whoever may not read a picture of thousands of entries is told so after one look at their folder', () => {
  const folder = add('CATEGORY')
  const entries = [add('LESSON', folder), add('LESSON', folder), add('LESSON', folder)]
  givePhoto(entries[0]!)
  for (const { id } of entries.slice(1)) db.run("INSERT INTO drive_file (entry_id, file_id) VALUES (?, 'photo')", id)
  const asked: string[] = []
  // `push` returns the new length, which would count as an answer. `void` turns it into undefined,
  // which gives nothing.
  tables.grants.push((_, { id }) => void asked.push(id))
  expect(mayReadFile(who.student, 'photo')).toBe(false)
  // Five calls: three lessons, their folder and the root, each once. Climbing from each lesson
  // separately would take nine. Sorting both sides leaves the order of the looks open.
  expect(asked.toSorted()).toEqual([...entries, folder, rootOf(who.author)].map(idOf).toSorted())
})

test.each(['author', 'colleague'] as const)(
  'a picture in an open folder can be seen there, also once a copy beside it is protected, in a folder of the %s',
  (maker) => {
    const year = add('CATEGORY', team(), everyone, who.colleague)
    const week = add('CATEGORY', year, {}, who[maker])
    const lesson = add('LESSON', week)
    givePhoto(lesson)
    // The copy holds the same photo, so one of its two holders is now closed to the admin. The
    // other still lies in the open folder, and one readable holder is enough.
    updateEntry(who.author, copyEntry(who.author, lesson, { folderId: week.id }), { protected: true })
    expect(mayReadFile(who.admin, 'photo')).toBe(true)
  },
)

test('a copy is deep, keeps its files when the original goes, and keeps author and protection', () => {
  // The pack is open so that the colleague may copy it. The copy must not take over that sharing,
  // which is checked below.
  const pack = add('LEARNING_PACK', undefined, everyone)
  const locked = updateEntry(who.author, linkedFrom(pack), { protected: true })
  givePhoto(locked)
  add('LESSON', pack)
  const copy = copyEntry(who.colleague, pack)
  // The pack still links the lesson, so its object and its photo have to outlive this.
  removeEntry(who.author, locked)
  // What a pack links stays in it.
  expect(listChildren(db, pack).map(({ id }) => id)[0]).toBe(locked.id)
  removeEntry(who.author, pack)

  const members = listChildren(db, copy)
  // The first copy still has the author's name and protection, so the colleague can neither edit
  // nor share it. The second counts as the colleague's own work.
  expect(members.map((member) => may(who.colleague, member))).toEqual([
    'read answers copy move',
    'read answers edit copy share move',
  ])
  // Both originals are gone from the map and both copies are there, each under its own object id.
  expect(new Set(lessons.keys())).toEqual(new Set(members.map(({ objectId }) => objectId)))
  expect(copy.sharing).toBe('PRIVATE')
  // No entry of the author holds the photo any more, while the colleague's copy keeps it readable
  // for them.
  expect([mayReadFile(who.colleague, 'photo'), mayReadFile(who.author, 'photo')]).toEqual([true, false])
})

test.each<[string, (folder: Entry) => Entry[] | Promise<Entry[]>]>([
  ['of their folder', (folder) => listChildren(db, copyEntry(who.author, folder))],
  ['of all that is in it', (folder) => copyEntries(who.author, listChildren(db, folder).map(idOf))],
])('a lesson and the packs that link it stay together in a copy %s', async (_, copy) => {
  const folder = add('CATEGORY')
  // One pack comes before the lesson and one after it, so one link is met before the lesson has a
  // copy, and the other after.
  const [before, lesson, after] = [add('LEARNING_PACK', folder), add('LESSON', folder), add('LEARNING_PACK', folder)]
  for (const pack of [before, after]) {
    linkEntry(who.author, lesson, pack.id)
    add('LESSON', pack)
  }
  const [first, own, last] = await copy(folder)
  const linksIn = (pack?: Entry) => listChildren(db, pack!).map(({ linkTo }) => linkTo)
  // Each copied pack links the copied lesson, and has its own lesson as a plain entry. Links are
  // made after everything else, yet stand first again, because each member gets the `sortSeq` of
  // its original.
  expect([first, last].map(linksIn)).toEqual(Array(2).fill([own!.id, null]))
})

test('a folder of courses and the folder of their lessons stay together when both are copied at once', async () => {
  const [courses, lessonsOf] = [add('CATEGORY'), add('CATEGORY')]
  const [course, lesson] = [add('COURSE', courses), add('LESSON', lessonsOf)]
  linkEntry(who.author, lesson, course.id)
  // The courses are named first, so the link is met before the folder with its lesson is reached.
  // It has to wait until the last folder is copied, or the course would get a second copy of the
  // lesson.
  const copies = await copyEntries(who.author, [courses.id, lessonsOf.id])
  const [copiedCourse, copiedLesson] = copies.map((folder) => listChildren(db, folder)[0]!)
  expect(listChildren(db, copiedCourse!).map(({ linkTo }) => linkTo)).toEqual([copiedLesson!.id])
})

test('a course keeps the lessons that it uses, whatever becomes of the course that they were made in', () => {
  const [unit, other] = [add('UNIT', add('COURSE')), add('UNIT', add('COURSE'))]
  const lessons = ['First', 'Second'].map((name) => add('LESSON', unit, { name }))
  for (const lesson of [...lessons, add('LESSON')]) linkEntry(who.author, lesson, other.id)
  // Removes the whole course around `unit`, and with it the place where the first two lessons lie.
  removeEntry(who.author, findEntry(db, unit.parentId!)!)
  // The two lessons have taken the places of their links, in the same order. The third still lies
  // in the author's drive, so it remains a link.
  expect(listChildren(db, other).map(({ name, linkTo }) => [name, !!linkTo])).toEqual([
    ['First', false],
    ['Second', false],
    ['LESSON', true],
  ])
})

test.each<[string, (exam: Entry, folder: Entry) => Entry]>([
  ['as a copy', (exam, folder) => copyEntry(who.colleague, exam, { folderId: folder.id })],
  ['by way of their own drive', (exam, folder) => moveEntry(who.colleague, copyEntry(who.colleague, exam), folder.id)],
  ['in a course', (exam, folder) => linkEntry(who.colleague, exam, add('COURSE', folder, {}, who.colleague).id)],
])('what a colleague has protected comes into no shared folder of others, %s', (_, bring) => {
  const [exam, other] = [add('LESSON', team(), { protected: true }), addSharedFolder(who.colleague, 'Other')]
  expect(() => bring(exam, other)).toThrow('protected.shared')
  // The folder where the exam lies already is no new audience, so the same three ways are open
  // there.
  expect(() => bring(exam, findEntry(db, exam.parentId!)!)).not.toThrow()
})

test('what lives on in a colleague’s course is deleted for everybody else', () => {
  const lesson = linkedByColleague()
  // Opens the lesson in every other way as well, by sharing, collaboration and mail. None of these
  // may count once the author has deleted it.
  updateEntry(who.author, lesson, { ...everyone, openCollaboration: true })
  mail(lesson, who.admin)
  removeEntry(who.author, lesson)
  // The colleague keeps the lesson through the course, without the right to share it, since it is
  // still the author's.
  expect([may(who.admin, lesson), may(who.colleague, lesson)]).toEqual(['', 'read answers edit copy move'])
})

test('a moved entry takes the rights of its new place', () => {
  const folder = add('CATEGORY')
  const lesson = add('LESSON', folder)
  moveEntry(who.author, folder, team().id)
  expect(may(who.colleague, lesson)).toContain('edit')
  // Without a folder, an entry goes to the drive of whoever moves it. A colleague who may move
  // things within the shared folder still can't take the author's work out of it.
  expect(() => moveEntry(who.colleague, folder.id)).toThrow('move.colleague')
  moveEntry(who.author, folder.id)
  expect(may(who.colleague, lesson)).toBe('')
})

describe('whoever loses a shared folder keeps their own work', () => {
  const namesAbove = ({ id }: Entry) => ancestorsOf(db, findEntry(db, id)!).map(({ name }) => name)

  // The number is what remains in the week's folder: nothing after a deletion, one copy when only
  // the members change.
  test.each<[string, (folder: Entry, lesson: Entry) => unknown, number]>([
    ['when a colleague deletes it', (_, lesson) => removeEntry(who.author, lesson), 0],
    ['when the folder around it is deleted', (folder) => removeEntry(who.author, folder), 0],
    ['when they are taken out, and the folder keeps a copy', (folder) => changeMembers(who.author, folder, []), 1],
  ])('%s', async (_, lose, left) => {
    const folder = team()
    const week = add('CATEGORY', folder, { name: 'Week' })
    const lesson = add('LESSON', week, {}, who.colleague)
    await lose(folder, lesson)
    // The folders around the lesson are made again in the colleague's drive, so that they find it
    // where they are used to.
    expect(namesAbove(lesson)).toEqual([rootOf(who.colleague).name, 'Team', 'Week'])
    expect(may(who.colleague, lesson)).toContain('share')
    expect(listChildren(db, week)).toHaveLength(left)
  })

  test('when the server ends before all of it has left the folder', async () => {
    const folder = team()
    const lessons = ['First', 'Second'].map((name) => add('LESSON', folder, { name }, who.colleague))
    const rights = () => lessons.map((lesson) => may(who.colleague, lesson))
    const change = changeMembers(who.author, folder, [])
    // The change has begun and isn't awaited yet, so this sees the state that a stopped server
    // would leave behind. The colleague must still reach both lessons in it.
    expect(rights()).toEqual(Array(2).fill(expect.stringContaining('edit')))
    await change
    expect(rights()).toEqual(Array(2).fill(expect.stringContaining('share')))
  })

  test('only once, also what they have protected', async () => {
    const folder = team()
    add('LESSON', folder, { protected: true }, who.colleague)
    await changeMembers(who.author, folder, [])
    // Two objects, the colleague's and the folder's copy, and only one entry in the folder.
    // Protection neither prevents the copy nor leads to a second one.
    expect([lessons.size, listChildren(db, folder).length]).toEqual([2, 1])
  })

  test('and the folder no copy of what they take out meanwhile', async () => {
    const folder = team()
    const lesson = add('LESSON', folder, {}, who.colleague)
    const change = changeMembers(who.author, folder, [])
    // Happens while the change is under way, so the lesson has left the folder by the time its
    // turn comes.
    moveEntry(who.colleague, lesson.id)
    await change
    expect(lessons.size).toBe(1)
  })

  test('with a pack whose copy takes long', async () => {
    const folder = team()
    const pack = add('LEARNING_PACK', folder, {}, who.colleague)
    for (let count = 0; count < 30; count++) add('LESSON', pack, {}, who.colleague)
    await changeMembers(who.author, folder, [])
    expect(namesAbove(pack)).toEqual([rootOf(who.colleague).name, 'Team'])
    const [copy, ...others] = listChildren(db, folder)
    // The pack and its copy are both complete. Any further entry in the folder would add a number
    // to the list and fail the test.
    expect([pack, copy!, ...others].map((one) => listChildren(db, one).length)).toEqual([30, 30])
  })

  test('and the way home is looked for once, however much lay side by side', () => {
    // Counts the queries on invitations while a folder with so many works is deleted. The spy is
    // taken off again, so that each count starts from nothing.
    const countLooks = (works: number) => {
      const folder = team()
      for (let count = 0; count < works; count++) add('LESSON', folder, {}, who.colleague)
      const asked = vi.spyOn(db, 'all')
      removeEntry(who.author, folder)
      const looks = asked.mock.calls.filter(([sql]) => sql.includes('drive_invitation'))
      asked.mockRestore()
      return looks.length
    }
    // This count is thrown away. It makes sure that both counts compared below start when the
    // colleague has already got work back from such a folder.
    countLooks(1)
    expect(countLooks(9)).toBe(countLooks(1))
  })

  test('of a course that they have made together, each has their own, and the course stays whole', async () => {
    const folder = team()
    const course = add('COURSE', folder)
    const unit = add('UNIT', course, {}, who.colleague)
    add('LESSON', unit, { name: 'First' })
    const theirs = add('LESSON', unit, { name: 'Theirs' }, who.colleague)
    add('LESSON', unit, { name: 'Last' })
    await changeMembers(who.author, folder, [])
    // The copy of the colleague's lesson stands between the other two, where the original was. No
    // member is a link, so the course doesn't depend on what the colleague does with theirs.
    expect(listChildren(db, unit).map(({ name, linkTo }) => [name, linkTo])).toEqual([
      ['First', null],
      ['Theirs', null],
      ['Last', null],
    ])
    expect(namesAbove(theirs)).toEqual([rootOf(who.colleague).name, 'Team'])
    removeEntry(who.author, course)
    expect(may(who.colleague, theirs)).toContain('share')
  })

  test('and the courses of the folder go on with its own lessons', async () => {
    const folder = team()
    const [theirs, others] = [add('LESSON', folder, {}, who.colleague), add('LESSON', folder)]
    const [course, theirCourse] = [add('COURSE', folder), add('COURSE', folder, {}, who.colleague)]
    linkEntry(who.author, theirs, course.id)
    linkEntry(who.colleague, others, theirCourse.id)
    await changeMembers(who.author, folder, [])
    // Without the two entries that belong to the author, only the copies of the colleague's works
    // remain.
    const copies = listChildren(db, folder).filter(({ id }) => id !== others.id && id !== course.id)
    const [lesson, courseCopy] = ['LESSON', 'COURSE'].map(
      (type) => copies.find(({ objectType }) => objectType === type)!,
    )
    const linked = [course, courseCopy!].map((one) => listChildren(db, one).map(({ linkTo }) => linkTo))
    // The author's course now links the folder's copy of the lesson, no longer the colleague's
    // own. The copy of the colleague's course links the author's lesson itself, which has stayed
    // in the folder.
    expect(linked).toEqual([[lesson!.id], [others.id]])
  })

  test.each([
    ['before', ['LESSON', 'COURSE']],
    ['after', ['COURSE', 'LESSON']],
  ])('and so does their own course with theirs, which were made %s it', async (_, types) => {
    const folder = team()
    const works = types.map((type) => add(type, folder, { name: type }, who.colleague))
    const [lesson, course] = ['LESSON', 'COURSE'].map((type) => works.find(({ name }) => name === type)!)
    linkEntry(who.colleague, lesson!, course!.id)
    await changeMembers(who.author, folder, [])
    const copyOf = ({ name }: Entry) => listChildren(db, folder).find((copy) => copy.name === name)!
    expect(listChildren(db, course!)).toMatchObject([{ linkTo: lesson!.id }])
    // The copied course must link the copied lesson even when the course was made first, and so
    // may be copied before there is a copy to link.
    expect(listChildren(db, copyOf(course!))).toMatchObject([{ linkTo: copyOf(lesson!).id }])
    expect(may(who.colleague, lesson!)).toContain('share')
  })
})

test.each<[string, () => Entry, object]>([
  ['in a folder shared with the school', () => add('LESSON', add('CATEGORY', undefined, everyone)), { school: {} }],
  ['part of a shared course', () => linkedFrom(add('COURSE', undefined, everyone)), { school: {} }],
  ['open for editing', () => add('LESSON', undefined, { openCollaboration: true }), { isOpenToEdit: true }],
  ['in a shared folder', () => add('LESSON', team()), { colleagues: [{}, { name: 'colleague Test' }, {}] }],
  ['in a course of a colleague', linkedByColleague, { colleagues: [{}, { name: 'colleague Test', invitedTo: null }] }],
  [
    'in a folder that was mailed',
    () => add('LESSON', mail(add('CATEGORY'), who.colleague)),
    { colleagues: [{}, { name: 'colleague Test' }] },
  ],
])('what is %s isn’t private', (_, make, readers) => {
  const entry = make()
  // An empty object stands for a reader about whom nothing is checked. It still counts, since
  // `toMatchObject` compares the lengths of arrays.
  expect(readersOf(db, entry)).toMatchObject(readers)
  // What is said about the readers has to agree with the rights: the colleague can in fact read
  // each of these.
  expect(may(who.colleague, entry)).toContain('read')
})

test('nothing comes to lie in itself, and nothing bought in a shared folder', () => {
  const outer = add('CATEGORY')
  expect(() => moveEntry(who.author, outer, add('CATEGORY', outer).id)).toThrow('into.itself')
  const [a, b] = [add('LEARNING_PACK'), add('LEARNING_PACK')]
  linkEntry(who.author, a, b.id)
  // The second pack holds the first by a link, so this link would close a circle, in which a walk
  // down the tree finds no end.
  expect(() => linkEntry(who.author, b, a.id)).toThrow('into.itself')
  expect(() => linkEntry(who.author, a, b.id)).toThrow('item.exist')

  copyEntry(who.author, add('LESSON'), { folderId: outer.id, fromProduct: 'p7' })
  // The folder itself wasn't bought, only a lesson in it. The check has to look at everything
  // below what is moved or copied.
  expect(() => moveEntry(who.author, outer, team().id)).toThrow('bought')
  expect(() => copyEntry(who.author, outer, { folderId: team().id })).toThrow('bought')
})

test('what is chosen twice, or beside the folder around it, counts once', () => {
  // The inner folder and its lesson both lie below `folder`, which is chosen twice. Of the five,
  // only `folder` and the lesson beside it are left.
  const [folder, other] = [add('CATEGORY'), add('LESSON')]
  const inner = add('CATEGORY', folder)
  const chosen = [add('LESSON', inner), folder, inner, folder, other]
  expect(topsOf(db, chosen).map(({ id }) => id)).toEqual([folder.id, other.id])
})

test('a folder with something published in it stays whole', () => {
  const folder = add('CATEGORY')
  add('LESSON', folder)
  add('LESSON', folder, { productId: 'p7' })
  expect(() => removeEntry(who.author, folder)).toThrow('drive.item.delete.denied.published')
  // The map isn't part of the store, so undoing a transaction would not bring a lesson back into
  // it. Two lessons there show that the refusal came before any object was removed.
  expect([listChildren(db, folder).length, lessons.size]).toEqual([2, 2])
})

test('others see neither private folder names nor, by a grant, the notes', () => {
  const shared = add('CATEGORY', add('CATEGORY', undefined, { name: 'Private' }), { ...everyone, name: 'Open' })
  // The grant gives the student reading alone. Notes are for those who may also see the answers,
  // as the colleague may through the open folder.
  const lesson = granted(add('LESSON', shared, { properties: { notes: 'Ask Ben' } }))
  const seen = toWire(who.colleague, lesson)
  expect([seen.notes, ...seen.drivePath.map(({ name }) => name)]).toEqual([
    'Ask Ben',
    'drive.tree.nodeNames.community',
    'Open',
  ])
  expect(toWire(who.student, lesson)).toMatchObject({ notes: '', drivePath: [] })
})

test('older entries get the words by which new ones are found', () => {
  // Text on which SQL and TypeScript could easily differ: a dotless i, tags without a space
  // between words, a line break, a Thai vowel sign, Polish letters and quotes. The name below has
  // a "<" that opens no tag.
  const properties = { description: '<p>Isı, <b>ısı</b>\n\u0e1b\u0e35</p>', tags: 'Łódź, "two" words,ı' }
  add('URL', undefined, { name: 'Ćwik <3 10', properties })
  add('CATEGORY')
  const read = () => db.all('SELECT id, sort_name, search_text FROM drive_entry ORDER BY id')
  const written = read()
  // Emptied first, so that the comparison can't succeed with values that the SQL has left alone.
  db.run("UPDATE drive_entry SET sort_name = '', search_text = ''")
  db.run(renewWords)
  expect(read()).toEqual(written)
})
