/*
 * Exercises the drive through a running test server, mostly by the requests that pages send, with
 * direct calls into the core where a state is quicker to build that way. `school` starts the
 * server and hands out signed-in users and helpers that add entries for the colleague. Later cases
 * measure limits for students, query plans, and how well long work lets others in between. Several
 * of these watch the database while a copy or search is still under way, so the order in which
 * promises are started and awaited matters there.
 */
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import { SHARED_ROOT_ID } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { sum } from '#foundation/utils/numbers.ts'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { SETUP_REFUSALS } from '../../../contract/setup.ts'
import type { Mail } from '../../mail/outbox.ts'
import type { ServerOptions } from '../../server.ts'
import { Store } from '../../store/Store.ts'
import { plansOf } from '../../store/testPlans.ts'
import { type Ask, startTestServer, temporaryFolder } from '../../testServer.ts'
import { letOthersPass } from '../../work/letOthersPass.ts'
import { workingFor } from '../../work/workingFor.ts'
import { classIdOf } from '../classes/testClasses.ts'
import { storeLesson } from '../lessons/storeLesson.ts'
import { EDUCATION_LEVELS } from '../referenceData/referenceCodes.ts'
import { copyEntries, copyInTurns } from './copyEntries.ts'
import { addEntry, type NewEntry } from './core/addEntry.ts'
import { addFileEntry } from './core/addFileEntry.ts'
import { linkEntry } from './core/linkEntry.ts'
import { actorFor } from './testDrive.ts'

/**
 * Fields other than these three are unknown, so a case has to match or cast them.
 */
interface Row {
  id: string
  objectId: string
  name: string
  [field: string]: unknown
}

/**
 * The first two education levels are skipped; the third is the one whose name is `1`.
 */
const [, , GRADE_1, GRADE_2] = EDUCATION_LEVELS.map(({ id }) => id)
const denied = { status: 403, errorMsgKeys: ['error.access.denied'] }
const community = { sourceType: 'user_community' }

/**
 * Both teachers are signed in at once. What `add` and `addPicture` make belongs to `teacher2`, who
 * is the `colleague`; `teacher` is the other person, the one who is mostly refused.
 */
async function school(options?: ServerOptions) {
  const server = await startTestServer(options)
  const [teacher, colleague] = [await server.signIn('teacher'), await server.signIn('teacher2')]
  let now = 0
  // Each call moves the clock on by one, so entries get strictly rising dates and a list by date
  // has exactly one right order.
  const actor = (login = 'teacher2') => ({ ...actorFor(server.db, login), now: ++now })
  const add = (name: string, start: Partial<NewEntry> = {}) => addEntry(actor(), { objectType: 'URL', name, ...start })
  const addPicture = (folderId?: string) =>
    addFileEntry(actor(), server.files.add('<svg/>', { type: 'image/svg+xml', name: 'Star.svg' }), { folderId })
  return { ...server, teacher, colleague, actor, add, addPicture }
}

const rowsOf = async (ask: Ask, body: object = {}) => (await ask('POST /drive/list', body)).data as Row[]
const namesOf = async (ask: Ask, body?: object) => (await rowsOf(ask, body)).map(({ name }) => name)
/**
 * Gives the HTTP status alone: 200 where the file may be read, 403 where it may not.
 */
const fetchFile = async (ask: Ask, id: string) =>
  (await ask.download(`/resource/downloadResourceFile?resourceId=${id}`)).status

test('everybody has a drive of their own, and only staff the community and shared folders', async () => {
  const { signIn, teacher, visitor } = await school()
  const menuOf = async (ask: Ask) => ((await ask('POST /drive/menu', {})).data as [{ orvantaDrives: Row[] }])[0]
  const student = await signIn('student1')
  const own = await menuOf(teacher)
  expect(own).toMatchObject({
    orvantaDrives: [{ sourceType: 'user_drive' }, community],
    teacherSpaces: [{ id: SHARED_ROOT_ID }],
  })
  // The first request may have created the drive. The second has to find that same one, or its id
  // would differ.
  expect(await menuOf(teacher)).toEqual(own)
  // `toEqual` allows no further keys, so a student gets neither the community nor the shared
  // folders, and the one drive listed isn't the teacher's.
  expect(await menuOf(student)).toEqual({
    connectedAccounts: [],
    orvantaDrives: [expect.not.objectContaining({ id: own.orvantaDrives[0]!.id })],
  })
  // The community is closed to students both as a list and as a search, since the filter
  // `allDrive` takes another way through the code.
  expect(await student('POST /drive/list', community)).toMatchObject(denied)
  expect(await student('POST /drive/list', { ...community, filter: { allDrive: true } })).toMatchObject(denied)
  // Knowing the id of somebody else's drive isn't enough to list it.
  expect(await student('POST /drive/list', { categoryObjectId: own.orvantaDrives[0]!.id })).toMatchObject(denied)
  expect(await student('POST /staff/search', {})).toMatchObject({ status: 403 })
  // Somebody who hasn't signed in gets 401, unlike the student's 403.
  expect(await visitor()('POST /drive/menu')).toMatchObject({ status: 401 })
})

test('a folder lists the newest first, or by name with its folders in front, across pages', async () => {
  const { colleague, add } = await school()
  const folderId = add('Term', { objectType: 'CATEGORY' }).id
  // Folders and links are added in mixed order, so that neither list below could come out right by
  // the order of adding alone.
  add('week 10', { folderId })
  for (const name of ['B', 'a', 'c']) add(name, { folderId, objectType: 'CATEGORY' })
  for (const name of ['Week 2', 'Écoles']) add(name, { folderId })
  const list = (more: object) => namesOf(colleague, { categoryObjectId: folderId, ...more })
  // By date, folders get no precedence: the last one added, `Écoles`, comes first.
  expect(await list({})).toEqual(['Écoles', 'Week 2', 'c', 'a', 'B', 'week 10'])
  // Six entries at two a page fill three pages; the fourth is empty rather than an error.
  const pages = [0, 1, 2, 3].map((pageNumber) =>
    list({ sortField: 'name', sortDirection: 'asc', pageSize: 2, pageNumber }),
  )
  // Case and accents don't count, so `a` stands before `B` and `É` sorts as E. Numbers go by
  // value: `Week 2` comes before `week 10`.
  expect(await Promise.all(pages)).toEqual([['a', 'B'], ['c', 'Écoles'], ['Week 2', 'week 10'], []])
})

test('a search goes through the whole drive and honours every filter', async () => {
  const { colleague, add } = await school()
  const folderId = add('Geometry', { objectType: 'CATEGORY' }).id
  // The tag `Units` is here to be found by the word `unit` but not by the tag filter `unit`.
  add('Ångström', { folderId, properties: { description: '<p>Tiny 100% lengths</p>', tags: 'Units, length' } })
  add('Quiz', { objectType: 'LESSON', hasAssessment: true, properties: { tags: 'unit', gradeLevels: [GRADE_1!] } })
  add('Plain', {
    objectType: 'LESSON',
    properties: { tags: 'unit', gradeLevels: [GRADE_2!], subject: 's', notes: 'secret' },
  })
  // Its name holds `unit`, yet it appears in none of the expected lists: an entry made with
  // `outside` isn't found in the drive.
  add('Hidden unit', { objectType: 'LESSON', outside: 'own' })
  // Each case gives the words, the filter and the names expected, newest first. Words may come
  // from name, description or tags, and case and accents don't matter. `%` and `*` are plain
  // characters: the first finds `100%`, the second nothing. `secret` stands only in notes, and
  // `drive` only in the name of the drive's top folder. The tag `UNIT` matches whole tags, so
  // `Units` drops out. Several filters must hold together, while several subjects are
  // alternatives.
  const cases: [string, object, string[]][] = [
    ['angstrom TINY', {}, ['Ångström']],
    ['unit', {}, ['Plain', 'Quiz', 'Ångström']],
    ['%', {}, ['Ångström']],
    ['*', {}, []],
    ['secret', {}, []],
    ['drive', {}, []],
    ['', { tags: ['UNIT'] }, ['Plain', 'Quiz']],
    ['', { tags: ['unit'], gradeLevels: [GRADE_1] }, ['Quiz']],
    ['', { subjects: ['s', 't'] }, ['Plain']],
    ['', { objectTypes: ['WEBPAGE,HTML', 'FOLDER'] }, ['Ångström', 'Geometry']],
    ['', { objectTypes: ['LESSON'], includeNonLbaLesson: false }, ['Quiz']],
    ['', { includeLBA: false, external: false }, ['Plain', 'Geometry']],
  ]
  for (const [searchString, filter, names] of cases) {
    const found = await rowsOf(colleague, { searchString, filter: { ...filter, allDrive: true } })
    // The case is passed as the message, so a failure tells which search went wrong.
    expect(
      found.map(({ name }) => name),
      JSON.stringify([searchString, filter]),
    ).toEqual(names)
    // Even a search that finds `Plain` must not carry its notes along.
    expect(JSON.stringify(found)).not.toContain('secret')
  }
})

test('a search begins with the names that come nearest to its words', async () => {
  const { colleague, add } = await school()
  for (const name of ['My quiz 1', 'Quiz 1', 'Quiz 1: angles', 'Quiz 10', 'Quiz 11']) add(name)
  const found = await namesOf(colleague, {
    searchString: 'quiz 1',
    sortField: 'lastUpdatedOn',
    filter: { allDrive: true },
  })
  // The exact name comes first, then the one that begins with the words, then the one that has
  // them further in. `Quiz 11` and `Quiz 10` match only as parts of a longer number, and between
  // these two the later date decides. The sort field that was asked for doesn't override this.
  expect(found).toEqual(['Quiz 1', 'Quiz 1: angles', 'My quiz 1', 'Quiz 11', 'Quiz 10'])
})

test('each hit of a search tells its own way, and none its notes', async () => {
  const { colleague, add } = await school()
  const outer = add('Outer', { objectType: 'CATEGORY' })
  const inner = add('Inner', { objectType: 'CATEGORY', folderId: outer.id })
  // Two hits share a folder with a hit from another one between them, so a way that was remembered
  // for the wrong folder would show.
  for (const { id } of [inner, outer, inner]) add('Quokka', { folderId: id, properties: { notes: 'Only for me' } })
  const rows = await rowsOf(colleague, { searchString: 'quokka', filter: { allDrive: true } })
  // The first step of each way is the top folder of the drive, which is the same for all and is
  // cut off.
  const ways = rows.map(({ drivePath }) => (drivePath as Row[]).slice(1).map(({ name }) => name))
  expect(ways).toEqual([['Outer', 'Inner'], ['Outer'], ['Outer', 'Inner']])
  // The reader owns these entries and may see the notes, but a list of hits still leaves them out.
  expect(JSON.stringify(rows)).not.toContain('Only for me')
})

test('a link is http or https, whatever the page sends', async () => {
  const { colleague } = await school()
  const addLink = (url: string) => colleague('POST /drive/addLink', { name: 'Guide', url })
  // `http` stands within the address but not at its start, so the scheme still has to be put in
  // front.
  const { data } = await addLink('example.org/http-guide')
  expect(data).toMatchObject({ driveEntry: { url: 'http://example.org/http-guide' } })
  expect(await addLink('javascript:alert(1)')).toMatchObject({ status: 400 })
  // A later change of the address has to pass the same check as a new link.
  const change = { idList: [(data as Row).id], url: 'data:text/html,x' }
  expect(await colleague('POST /drive/updateMetaData', change)).toMatchObject({ status: 400 })
})

test('a renamed file is saved under its new name, with the ending that it needs', async () => {
  const { colleague, addPicture } = await school()
  const { id, objectId } = addPicture()
  const saveAs = async (name: string) => {
    await colleague('POST /drive/updateMetaData', { idList: [id], name })
    const answer = await colleague.download(`/resource/downloadResourceFile?resourceId=${objectId}&forceSave=true`)
    // The name follows the two quotes of the extended `filename*` form of the header.
    return answer.headers.get('content-disposition')?.split("''")[1]
  }
  // The elements are awaited one after the other, so each download sees its own rename. `Volcano`
  // lacks the ending and gets it; `Lava.SVG` has it already, in capitals, and stays as typed.
  expect([await saveAs('Volcano'), await saveAs('Lava.SVG')]).toEqual(['Volcano.svg', 'Lava.SVG'])
})

test('what another window has written in the notes and the description stays beside what an older form adds', async () => {
  const { colleague, add } = await school()
  // This is what both windows have loaded. Each save sends it as `old`, so that the server can
  // tell what the sender has changed from what was changed meanwhile.
  const old = { notes: '<p>Bring scissors.</p>', description: 'Paper' }
  const { id } = add('Folding', { properties: old })
  const save = async (changes: object) =>
    ((await colleague('POST /drive/updateMetaData', { idList: [id], ...changes })).data as Row[])[0]
  await save({ old, notes: '<p>Bring scissors.</p><p>Begin with the crane.</p>', description: 'Paper and cranes' })
  // The two additions to the notes may stand in either order, as long as both are there. In the
  // description they lie at different ends and give one exact result.
  const joined = { notes: expect.stringMatching(/crane.*glue|glue.*crane/s), description: 'Coloured Paper and cranes' }
  expect(await save({ old, notes: 'Bring scissors. And glue.', description: 'Coloured Paper' })).toMatchObject(joined)
  // An `old` that fits nothing does no harm when only the tags are sent; the details read below
  // still show the joined texts.
  expect(await save({ old: { notes: 'Gone', description: '' }, tags: 'art' })).toMatchObject({ tags: 'art' })
  expect((await colleague('POST /drive/item/details', { categoryObjectId: id })).data).toMatchObject({
    driveEntry: joined,
  })
})

test('first notes that are written in two windows at once stay apart, as they were typed', async () => {
  const { colleague, add } = await school()
  const idList = [add('Folding').id]
  // Both windows began with empty notes, so there is no common text by which the second could be
  // fitted into the first.
  await colleague('POST /drive/updateMetaData', { idList, old: { notes: '' }, notes: 'Bring scissors' })
  const { data } = await colleague('POST /drive/updateMetaData', { idList, old: { notes: '' }, notes: 'Glue & rope' })
  // Whitespace alone separates the two, and the `&` must not have turned into an entity, as both
  // were typed as plain text.
  expect((data as Row[])[0]).toMatchObject({ notes: expect.stringMatching(/^Bring scissors\s+Glue & rope$/) })
})

test('several entries change together or not at all, and keep what was not sent', async () => {
  const { colleague, teacher, add } = await school()
  const own = [add('One', { properties: { notes: 'Keep', gradeLevels: [GRADE_1!] } }).id, add('Two').id]
  // This one is the teacher's, so the colleague may neither change nor delete it.
  const foreign = (await rowsOf(teacher, { sortField: 'name' }))[0]!.id
  // A single foreign id refuses the whole selection, including the two entries that the sender
  // does own.
  expect(await colleague('POST /drive/updateMetaData', { idList: [...own, foreign], tags: 'no' })).toMatchObject(denied)
  expect(
    await colleague(
      'POST /drive/delete',
      [...own, foreign].map((id) => ({ id })),
    ),
  ).toMatchObject(denied)
  // The tag `no` was written nowhere, not even on the entries that came before the foreign one.
  expect(await namesOf(colleague, { searchString: 'no' })).toEqual([])
  const gone = add('Three').id
  await colleague('POST /drive/delete', [{ id: gone }])
  // An own entry that has been deleted meanwhile is passed over, whereas the foreign one above
  // stopped everything.
  const { data } = await colleague('POST /drive/updateMetaData', { idList: [gone, ...own], tags: 'yes' })
  // Both entries are still here, so the refused deletion took neither of them.
  expect((data as Row[]).map(({ id }) => id)).toEqual(own)
  // Only tags were sent; the notes and the grade level come back unchanged.
  expect((await colleague('POST /drive/item/details', { categoryObjectId: own[0] })).data).toMatchObject({
    driveEntry: { tags: 'yes', notes: 'Keep', gradeLevels: [{ name: '1' }] },
  })
})

test('a colleague who is taken out of a shared folder loses its list, details and files', async () => {
  const { colleague, teacher, addPicture } = await school()
  const { id } = (await colleague('POST /sharedcategory/create', { name: 'Team', parentCategoryObjectId: '' }))
    .data as Row
  const picture = addPicture(id)
  // Part of a surname in capitals is enough to find her. She is the user signed in as `teacher`.
  const [maya] = (await colleague('POST /staff/search', { searchString: 'LINDQ', sortField: 'lastName' })).data as Row[]
  // The search of staff hands out exactly these fields, so that nothing more of an account reaches
  // other people's pages.
  expect(Object.keys(maya!)).toEqual(['id', 'userId', 'firstName', 'lastName'])
  // These are four separate ways to the same content: the folder's list, an item's details, the
  // file itself and a search. Each has its own check of rights, so all are asked before and after.
  const reach = async () => [
    (await teacher('POST /drive/list', { categoryObjectId: id })).status,
    (await teacher('POST /drive/item/details', { categoryObjectId: picture.id })).status,
    await fetchFile(teacher, picture.objectId),
    await namesOf(teacher, { sourceType: 'shared_category', searchString: 'star', filter: { allDrive: true } }),
  ]
  const saved = await colleague('POST /drive/saveMembers', { id, users: [maya] })
  // The owner of the folder is in the answer although only Maya was sent.
  expect(saved.data).toMatchObject([{ name: 'Maya Lindqvist' }, { name: 'Ravi Moreau' }])
  expect(await reach()).toEqual([200, 200, 200, ['Star.svg']])
  // Being a member gives no right to change who the members are.
  expect(await teacher('POST /drive/saveMembers', { id, users: [] })).toMatchObject(denied)
  // The list that is sent replaces the former one, so an empty list takes everybody out but the
  // owner.
  await colleague('POST /drive/saveMembers', { id, users: [] })
  expect(await reach()).toEqual([403, 403, 403, []])
})

test('what is shared with the school is liked and copied, and a protected copy outlives its original', async () => {
  const { colleague, teacher, signIn, addPicture } = await school()
  const { id, objectId } = addPicture()
  // Here the object's id is sent and the entry's id just below; the routes have to understand
  // both.
  await colleague('POST /drive/protect', { idList: [objectId], protectedState: true })
  await colleague('POST /drive/share', { idList: [id], sharing: 'EVERYONE' })
  expect(await namesOf(teacher, community)).toContain('Star.svg')
  await teacher('POST /drive/like', { id, liked: true })
  // The second like of the same person changes nothing: the count stays at 1.
  expect((await teacher('POST /drive/like', { id, liked: true })).data).toMatchObject({
    likesCount: 1,
    currentUserLiked: true,
  })
  const [copy] = (await teacher('POST /drive/copy', { idList: [id] })).data as [Row]
  // The teacher owns the copy, but its protection holds against her too: she can neither rename it
  // nor lift the protection.
  expect(await teacher('POST /drive/updateMetaData', { idList: [copy.id], name: 'Mine' })).toMatchObject(denied)
  expect(await teacher('POST /drive/protect', { idList: [copy.id], protectedState: false })).toMatchObject(denied)
  // Having it from the community gives no say over the original's sharing.
  expect(await teacher('POST /drive/share', { idList: [id], sharing: 'PRIVATE' })).toMatchObject(denied)

  const admin = await signIn('admin')
  // The second provider in the answer is the community, whose id serves as the parent of a shelf.
  const { id: communityId } = ((await admin('POST /drive/providers', {})).data as Row[])[1]!
  expect(await teacher('POST /drive/createFolder', { name: 'Art', parentId: communityId })).toMatchObject(denied)
  const shelf = (await admin('POST /drive/createFolder', { name: 'Art', parentId: communityId })).data as Row
  // The administrator puts somebody else's item on a shelf by sharing it again with the shelf's
  // id.
  await admin('POST /drive/share', { idList: [id], sharing: 'EVERYONE', categoryId: shelf.id })
  await admin('POST /drive/feature', [{ categoryObjectId: id, featured: true }])
  expect(await rowsOf(teacher, { categoryObjectId: shelf.id })).toMatchObject([{ id, featured: true }])
  await admin('POST /drive/delete', [shelf])
  // Deleting a shelf takes away the place where the item was filed, not its sharing.
  expect(await namesOf(teacher, community)).toContain('Star.svg')

  await colleague('POST /drive/delete', [{ id }])
  expect(await namesOf(teacher, community)).not.toContain('Star.svg')
  // The copy has a file id of its own that goes on working, while the original's id is refused
  // once the entry is deleted.
  expect([await fetchFile(teacher, copy.objectId), await fetchFile(teacher, objectId)]).toEqual([200, 403])
})

test('a mail goes to the staff among its recipients, and opens the item to them for reading only', async () => {
  const mails: Mail[] = []
  // Mails are collected in the array instead of being sent.
  const { colleague, teacher, signIn, add } = await school({ sendMail: async (mail) => void mails.push(mail) })
  const { id } = add('Guide', { properties: { notes: 'Mine' } })
  const share = (ask: Ask, emailIds: string[]) =>
    ask('POST /drive/item/share/email', { categoryObjectId: id, emailIds, comment: 'Look', shouldSendToSelf: true })
  // Only somebody who may share the item can send it around, and the teacher doesn't even have it.
  expect(await share(teacher, ['teacher@demo-school.example'])).toMatchObject(denied)
  // A request with 21 addresses is refused as a whole.
  expect(
    await share(
      colleague,
      Array.from({ length: 21 }, (_, index) => `a${index}@b.org`),
    ),
  ).toMatchObject({ status: 400 })
  const strangers = ['student1@demo-school.example', 'typo@demo-school.example']
  // A student's address and a mistyped one are reported alike, so the answer doesn't give away
  // which of them exists.
  expect((await share(colleague, strangers)).data).toMatchObject({ strangers })
  // With no staff among the recipients nothing goes out, not even the copy that the sender asked
  // for.
  expect(mails).toEqual([])
  expect((await share(colleague, ['Teacher@demo-school.example', ...strangers])).data).toMatchObject({ strangers })
  // The address is recognised in spite of its capital, and the sender's own copy follows after it.
  expect(mails.map(({ to }) => to.split('@')[0])).toEqual(['Teacher', 'teacher2'])
  expect(mails[0]!.text).toContain(`#!/drive/itemId=${id}`)
  // The invitation opens the details, but the sender's notes stay empty and neither editing nor
  // copying is allowed.
  expect((await teacher('POST /drive/item/details', { categoryObjectId: id })).data).toMatchObject({
    driveEntry: { notes: '', rights: { edit: false, copy: false } },
  })
  expect(await (await signIn('student1'))('POST /drive/item/details', { categoryObjectId: id })).toMatchObject(denied)

  const readers = async () =>
    ((await colleague('POST /drive/item/details', { categoryObjectId: id })).data as { driveEntry: Row }).driveEntry
      .readers as { colleagues: { userId: string; invitedTo: string }[] }
  // `invitedTo` names the entry that an invitation was given for; those for this very item are
  // picked and ended one by one.
  const invited = (await readers()).colleagues.filter(({ invitedTo }) => invitedTo === id)
  for (const { userId } of invited) await colleague('POST /drive/item/share/end', { categoryObjectId: id, userId })
  expect(await teacher('POST /drive/item/details', { categoryObjectId: id })).toMatchObject(denied)
})

test('a folder that is moved from a search keeps what was found in it', async () => {
  const { colleague, add } = await school()
  const [archive, fractions] = ['Archive', 'Fractions'].map((name) => add(name, { objectType: 'CATEGORY' }))
  // A search lists the folder and the item in it side by side, and both are sent to the same goal.
  const moved = [fractions!, add('Fractions 1', { folderId: fractions!.id })]
  const moves = moved.map(({ id }) => ({ id, categoryId: archive!.id }))
  expect((await colleague('POST /drive/move', moves)).data).toHaveLength(2)
  const listed = [archive!, fractions!].map(({ id }) => namesOf(colleague, { categoryObjectId: id }))
  // The item stays inside its folder. Moved by itself, it would lie beside `Fractions` in the
  // archive.
  expect(await Promise.all(listed)).toEqual([['Fractions'], ['Fractions 1']])
})

test('what a colleague has deleted holds up no selection, and a copy gets a name of its own', async () => {
  const { colleague, add } = await school()
  const folder = add('Term', { objectType: 'CATEGORY' })
  const [gone, ...left] = ['Star.svg', 'Plan', 'Plan'].map((name) => add(name))
  await colleague('POST /drive/delete', [{ id: gone!.id }])
  const moves = [gone!, ...left].map(({ id }) => ({ id, categoryId: folder.id }))
  // Three are sent and two come back: the deleted one is skipped instead of refusing the rest.
  expect((await colleague('POST /drive/move', moves)).data).toHaveLength(2)
  // The same id six times asks for six copies, and each has to count the names that the ones
  // before it have taken.
  const idList = Array.from({ length: 6 }, () => left[0]!.id)
  const copied = await colleague('POST /drive/copy', { idList, categoryId: folder.id })
  const numbers = [2, 3, 4, 5, 6, 7]
  expect((copied.data as Row[]).map(({ name }) => name)).toEqual(numbers.map((number) => `Plan (${number})`))
  const ofCopy = await colleague('POST /drive/copy', { idList: [(copied.data as Row[])[0]!.id], categoryId: folder.id })
  // The number is replaced rather than added to: a copy of `Plan (2)` takes the next free number,
  // 8, and isn't called `Plan (2) (2)`.
  expect(ofCopy.data).toMatchObject([{ name: 'Plan (8)' }])
  // Deleting something that is already gone counts as done.
  expect(
    (
      await colleague(
        'POST /drive/delete',
        [gone!, folder].map(({ id }) => ({ id })),
      )
    ).status,
  ).toBe(200)
})

test('two windows that make a folder of one name make one, and no other gets its name', async () => {
  const { colleague } = await school()
  const { id: parentId } = (await colleague('POST /drive/createFolder', { name: 'Maths' })).data as Row
  // The rule is checked in the own drive, in a folder of it and among the shared folders, as the
  // last are made by another route.
  for (const [path, place] of [
    ['POST /drive/createFolder', {}],
    ['POST /drive/createFolder', { parentId }],
    ['POST /sharedcategory/create', {}],
  ] as const) {
    const make = (name: string) => colleague(path, { ...place, name })
    await make('Term')
    expect((await make('Term')).errorMsgKeys, path).toEqual([MESSAGE_KEYS.folderExists])
    // `term` differs by its case alone and passes as a name of its own, so it can be used for the
    // attempts to rename below.
    const { data: other } = await make('term')
    const { id } = other as Row
    // There are two routes that can change a folder's name, and both must refuse the taken one.
    const renamed = [
      await colleague('POST /drive/renameFolder', { id, name: 'Term' }),
      await colleague('POST /drive/updateMetaData', { idList: [id], name: 'Term' }),
    ]
    expect(renamed, path).toMatchObject(Array(2).fill({ status: 409, errorMsgKeys: [MESSAGE_KEYS.folderExists] }))
  }
})

test('a folder that is deleted beside what lies in it takes nothing from a course or a colleague', async () => {
  const { colleague, teacher, actor, add } = await school()
  const { id: team } = (await colleague('POST /sharedcategory/create', { name: 'Team' })).data as Row
  const [member] = (await colleague('POST /staff/search', { searchString: 'LINDQ' })).data as Row[]
  await colleague('POST /drive/saveMembers', { id: team, users: [member] })
  const folder = add('Unit', { objectType: 'CATEGORY', folderId: team })
  // The teacher is the author of this one, though it lies in a folder that the colleague has made.
  const theirs = addEntry(actor('teacher'), { objectType: 'URL', name: 'Theirs', folderId: folder.id })
  const linked = add('Linked', { folderId: folder.id })
  const pack = add('Pack', { objectType: 'LEARNING_PACK' })
  linkEntry(actor(), linked, pack.id)
  // All three are named together, as when everything in a search is selected. The folder alone
  // would spare the other two, and naming them as well must not change that.
  await colleague(
    'POST /drive/delete',
    [folder, theirs, linked].map(({ id }) => ({ id })),
  )
  // The pack holds a link, which would lead nowhere if its target had gone.
  expect(await namesOf(colleague, { categoryObjectId: pack.id })).toEqual(['Linked'])
  // The teacher can still find her work after the folder around it is deleted.
  expect(await namesOf(teacher, { searchString: 'theirs', filter: { allDrive: true } })).toEqual(['Theirs'])
})

test('a folder that is shared with the school keeps back what a colleague has protected in it, now and in copies', async () => {
  const { colleague, teacher, signIn, actor, add } = await school()
  const { id: team } = (await colleague('POST /sharedcategory/create', { name: 'Exam team' })).data as Row
  const [member] = (await colleague('POST /staff/search', { searchString: 'LINDQ' })).data as Row[]
  await colleague('POST /drive/saveMembers', { id: team, users: [member] })
  const folder = add('Year 7', { objectType: 'CATEGORY', folderId: team })
  const pack = add('Pack', { objectType: 'LEARNING_PACK', folderId: folder.id })
  add('Open', { folderId: folder.id })
  // The only entry by another author than the folder's. Once protected, it is kept back from those
  // who reach it by way of the folder.
  const exam = addEntry(actor('teacher'), { objectType: 'URL', name: 'Secret', folderId: folder.id })
  await teacher('POST /drive/protect', { idList: [exam.id], protectedState: true })
  // The link inside the pack is a second way to the protected entry, and must be closed as well.
  linkEntry(actor(), exam, pack.id)
  await colleague('POST /drive/share', { idList: [folder.id], sharing: 'EVERYONE' })

  // The administrator isn't a member of the team and sees the folder only because it is shared
  // with the school.
  const stranger = await signIn('admin')
  const find = (ask: Ask) => namesOf(ask, { ...community, searchString: 'secret', filter: { allDrive: true } })
  const [copy] = (await stranger('POST /drive/copy', { idList: [folder.id] })).data as [Row]
  const { data: contents } = await stranger('POST /drive/getItemDetail', { id: pack.id })
  const byName = { sortField: 'name', sortDirection: 'ASC' }
  // Listed in turn are the folder, the pack with the link and the stranger's own copy of the
  // folder.
  const seen = [folder, pack, copy].map(({ id }) => namesOf(stranger, { ...byName, categoryObjectId: id }))
  // On the way up from `Secret` its author, the teacher, becomes a guard. The folder's author is
  // somebody else, so sharing the folder doesn't open the entry. `Open` and `Pack` have no such
  // guard.
  expect(await Promise.all([...seen, find(stranger)])).toEqual([['Open', 'Pack'], [], ['Open', 'Pack'], []])
  expect(JSON.stringify(contents)).not.toContain('Secret')
  // The count leaves out the third item, so that not even its existence shows.
  expect(await rowsOf(stranger, { ...community, searchString: 'year' })).toMatchObject([{ itemCount: 2 }])
  expect(await stranger('POST /drive/item/details', { categoryObjectId: exam.id })).toMatchObject(denied)
  await teacher('POST /drive/share', { idList: [exam.id], sharing: 'EVERYONE' })
  // Shared by its own author, the entry is met before any guard counts, and it is found.
  expect(await find(stranger)).toEqual(['Secret'])
})

test('a pack keeps its order, and a removed member stays in the drive', async () => {
  const { colleague, teacher, add, actor } = await school()
  const pack = add('Pack', { objectType: 'LEARNING_PACK' })
  // These are the ids of the links in the pack, not of the entries A, B and C that they point at.
  const [a, b, c] = ['A', 'B', 'C'].map((name) => linkEntry(actor(), add(name), pack.id).id) as [string, string, string]
  // Only the members named get a position here, counted from 0; the third is left out of each
  // request.
  const swap = (...ids: string[]) => ids.map((categoryObjectId, sortSeq) => ({ categoryObjectId, sortSeq }))
  expect(await teacher('POST /drive/updateItemsOrder', swap(c, a))).toMatchObject(denied)
  await colleague('POST /drive/updateItemsOrder', swap(c, a))
  // Of a window that has loaded the first order.
  await colleague('POST /drive/updateItemsOrder', swap(b, a))
  await colleague('POST /drive/removeItem', { id: a })
  // C stays in front although the later request knew nothing of it, and the positions are closed
  // up to 0 and 1 after A is taken out.
  expect((await colleague('POST /drive/getItemDetail', { id: pack.id })).data).toMatchObject({
    resources: [
      { name: 'C', sortSeq: 0 },
      { name: 'B', sortSeq: 1 },
    ],
  })
  // A pack keeps its own order even when a sort by name is asked for.
  expect(await namesOf(colleague, { categoryObjectId: pack.id, sortField: 'name' })).toEqual(['C', 'B'])
  // Removing A deleted the link alone; the entry remains, and each entry is listed once in spite
  // of the links.
  expect(await namesOf(colleague, { sortField: 'name', sortDirection: 'ASC', filter: { allDrive: true } })).toEqual([
    'A',
    'B',
    'C',
    'Pack',
  ])
})

test('a drive is in the order of the alphabet that the page is read in', async () => {
  const { colleague, add } = await school({ file: join(temporaryFolder(), 'school.sqlite') })
  const names = ['Cyrk', 'Ćwiczenia', 'Czas', 'Chleb']
  for (const name of names) add(name, { objectType: 'CATEGORY' })
  const asked = { sortField: 'name', sortDirection: 'ASC' }
  // The language of the request decides, so the same stored folders can come in two orders at the
  // same time.
  const listIn = async (language: string) =>
    ((await colleague('POST /drive/list', asked, { 'accept-language': language })).data as Row[]).map(
      ({ name }) => name,
    )
  // In Polish `Ć` is a letter of its own after C, so `Ćwiczenia` follows `Czas`.
  expect(await listIn('pl')).toEqual(['Chleb', 'Cyrk', 'Czas', 'Ćwiczenia'])
  // In English the accent doesn't count: `Cw` stands between `Ch` and `Cy`.
  expect(await listIn('en')).toEqual(['Chleb', 'Ćwiczenia', 'Cyrk', 'Czas'])
})

test('what menus and lists ask for is never looked for through the drives of the whole school', async () => {
  const { db, teacher } = await school()
  const plans = await plansOf(db, async () => {
    await teacher('POST /drive/menu')
    await teacher('POST /drive/providers', { includeSharedCategories: true })
    await teacher('POST /drive/list', { searchString: 'water', filter: { allDrive: true } })
    await teacher(`GET /badge/section/${classIdOf(db, 'MATH5')}/user`)
  })
  // Without this, a recorder that saw no queries would let the next check pass on an empty list.
  expect(plans.length).toBeGreaterThan(20)
  // SQLite calls a walk through a whole table SCAN and a look-up by index SEARCH. `entry` and
  // `real` are the names under which the queries read the same table.
  expect(plans.filter((step) => /^SCAN (drive_entry|entry|real)\b/.test(step))).toEqual([])
})

test.each(['user_drive', 'user_community'])('a folder of %s is never sorted as a whole', async (sourceType) => {
  const { db, teacher } = await school()
  const list = async () => {
    for (const sortField of ['lastModifiedOn', 'name']) await teacher('POST /drive/list', { sourceType, sortField })
  }
  const plans = await plansOf(db, list, 'id FROM drive_entry real')
  // The exact number makes sure that the queries in question were seen at all.
  expect(plans).toHaveLength(3)
  // SQLite reports a sort that no index spares as a temporary B-tree for ORDER BY, so none of the
  // steps may mention it.
  expect(plans.filter((step) => step.includes('ORDER BY'))).toEqual([])
})

const LONG_TEXT = 'a'.repeat(4_000_000)

test.each([
  { full: 'ink', components: [{ type: 'scribble', blob: { __groups: [{ fill: 'blue', angles: LONG_TEXT }] } }] },
  // Lists show only its beginning.
  { full: 'text', components: [{ type: 'text', blob: { content: LONG_TEXT } }] },
  // And none of these.
  { full: 'notes', notes: LONG_TEXT },
])('a list shows lessons by first cards until these would hold everybody up: $full', async ({ full: _, ...card }) => {
  const teacher = await (await startTestServer()).signIn('teacher')
  const { data: folder } = await teacher('POST /drive/createFolder', { name: 'Full cards' })
  const cards = [{ type: 'TEACHER', ...card }]
  const driveDirectory = (folder as { id: string }).id
  for (const name of ['a', 'b', 'c', 'd']) await teacher('POST /lesson/saveLesson', { name, driveDirectory, cards })
  const wish = { categoryObjectId: driveDirectory, sortField: 'name', sortDirection: 'ASC' }
  const rows = (await teacher('POST /drive/list', wish)).data as { name: string; coverCard?: object }[]
  // Three cards of 4,000,000 characters make 12,000,000, and the fourth would bring 16,000,000. It
  // is left out even where a list shows little or nothing of the text, so it is the size of the
  // stored card that counts.
  expect(rows.map(({ name, coverCard }) => name + (coverCard ? ' shown' : ''))).toEqual([
    'a shown',
    'b shown',
    'c shown',
    'd',
  ])
})

test('a folder shows all its lessons by their first cards, however full of handwriting these are', async () => {
  const teacher = await (await startTestServer()).signIn('teacher')
  const { data: folder } = await teacher('POST /drive/createFolder', { name: 'Boards' })
  // Ten strokes of 100,000 characters make a card of about 1,000,000, and twelve lessons about
  // 12,000,000.
  const stroke = { type: 'scribble', blob: { __groups: [{ fill: 'blue', angles: 'a'.repeat(100_000) }] } }
  const cards = [{ type: 'TEACHER', components: Array(10).fill(stroke) }]
  const driveDirectory = (folder as { id: string }).id
  for (const name of 'abcdefghijkl') await teacher('POST /lesson/saveLesson', { name, driveDirectory, cards })
  const covers = (await rowsOf(teacher, { categoryObjectId: driveDirectory })).map(({ coverCard }) => coverCard)
  // Each of the twelve lessons has a cover, which holds three of its card's ten strokes.
  expect(covers).toEqual(Array(12).fill(expect.objectContaining({ components: Array(3).fill(expect.anything()) })))
})

test('a search that takes long keeps nobody waiting, and finds the same', async () => {
  const { colleague, teacher, add, db } = await school({ file: join(temporaryFolder(), 'school.sqlite') })
  // The search text is 400 times `a` and then `b`. In these descriptions nearly every position
  // begins like a match and fails only at the end, which is some 100 × 19,000 × 400 steps for a
  // plain comparison.
  const description = 'a'.repeat(19_000)
  db.together(() => {
    for (let index = 0; index < 100; index++) add(`Long ${index}`, { properties: { description } })
    add('Needle', { properties: { description: `${'a'.repeat(400)}b` } })
  })
  // Notes the order in which the two requests end.
  const told: string[] = []
  // The search is started first and not awaited, so that the other request has to get its answer
  // while it runs.
  const search = namesOf(colleague, { searchString: `${'a'.repeat(400)}b`, filter: { allDrive: true } })
  const found = search.finally(() => told.push('found'))
  await teacher('POST /login/user').then(() => told.push('answered'))
  expect(await found).toEqual(['Needle'])
  // The small request overtakes the search; the other way round, the search would have held the
  // server until it was done.
  expect(told).toEqual(['answered', 'found'])
}, 90_000)

test('a large folder is copied whole while others get their answers', async () => {
  const { teacher, colleague, add, addPicture, db } = await school()
  const year = add('Year', { objectType: 'CATEGORY' })
  const week = add('Week', { objectType: 'CATEGORY', folderId: year.id })
  db.together(() => {
    for (let index = 0; index < 600; index++) add(`Sheet ${index}`, { folderId: week.id })
  })
  addPicture(year.id)
  const told: string[] = []
  // Started without waiting, so that the next request falls into the middle of the copying.
  const copying = colleague('POST /drive/copy', { idList: [year.id] }).then((answer) => {
    told.push('copied')
    return answer.data as Row[]
  })
  await teacher('POST /login/user').then(() => told.push('answered'))
  const [copy] = await copying
  expect(told).toEqual(['answered', 'copied'])
  // The copy lies beside its original and needs another name.
  expect(copy!.name).toBe('Year (2)')
  const [copiedWeek, picture] = await rowsOf(colleague, { categoryObjectId: copy!.id, sortField: 'name' })
  // All 600 sheets have arrived, and the picture beside the folder too.
  expect([copiedWeek, picture]).toMatchObject([{ name: 'Week', itemCount: 600 }, { name: 'Star.svg' }])
  // One is the original and one the copy, so each sheet was copied exactly once.
  expect(await namesOf(colleague, { searchString: 'Sheet 599', filter: { allDrive: true } })).toHaveLength(2)

  // From here on the same drive is measured by the limits for students.
  db.run("UPDATE account SET type = 'STUDENT' WHERE login = 'teacher2'")
  const double = async () => (await colleague('POST /drive/copy', { idList: [year.id] })).errorMsgKeys
  // Original and copy have 603 entries each, 1,206 together. Six more copies make 4,824, and a
  // seventh would pass the 5,000 of `STUDENT_ROOM.entries`.
  for (let copies = 0; copies < 6; copies++) await double()
  expect(await double()).toEqual(['error.drive.full'])
})

test('a class that copies a large folder at once holds others up hardly longer than one of it', async () => {
  const { add, actor, db } = await school()
  const year = add('Year', { objectType: 'CATEGORY' })
  db.together(() => {
    for (let index = 0; index < 600; index++) add(`Sheet ${index}`, { folderId: year.id })
  })
  // One row for each folder that holds sheets, with their number. A copy that has grown gives
  // another text than before, which is all that `watch` compares.
  const sizes = "SELECT count(*) AS sheets, parent_id FROM drive_entry WHERE name LIKE 'Sheet%' GROUP BY parent_id"
  const look = () => db.all(sizes).map((copy) => JSON.stringify(copy))
  let before = look()
  /** How many copies have grown from one turn of the others to the next. */
  const grown: number[] = []
  const watch = () => {
    const now = look()
    // The original never changes, so what is new here are copies that were begun or continued
    // since the last look.
    const count = now.filter((copy) => !before.includes(copy)).length
    if (count > 0) grown.push(count)
    before = now
    // The handle is replaced each time, so that `clearImmediate` at the end stops the look that is
    // still to come.
    watching = setImmediate(watch)
  }
  let watching = setImmediate(watch)
  // Each copy runs under another pupil's name, so that the server can tell for whom it works,
  // though one account makes all of them.
  const copyAs = (name: string) => workingFor.run({ name, isStaff: false }, () => copyEntries(actor(), [year.id]))
  await Promise.all(Array.from({ length: 12 }, (_, index) => copyAs(`pupil ${index}`)))
  clearImmediate(watching)
  // If each of the twelve took its share in every turn, the average would come close to 12. Below
  // 4, most of them wait while a few go on.
  expect(sum(grown) / grown.length).toBeLessThan(4)
})

test('others get their turns while copies that found no room are taken back', async () => {
  const { actor, add, db } = await school()
  const sheet = add('Sheet')
  const count = () => db.all("SELECT 1 FROM drive_entry WHERE name = 'Sheet' AND deleted = 0").length
  const seen: number[] = []
  const watch = async () => {
    // One sheet left means that the original alone remains.
    while (seen.at(-1) !== 1) {
      seen.push(count())
      await letOthersPass()
    }
  }
  let watching: Promise<void> | undefined
  // The callback runs when the copies exist. It starts the watch, which counts at once, and then
  // fails so that they have to be taken back.
  const copying = copyInTurns(actor(), [sheet, sheet, sheet], {}, () => {
    watching = watch()
    throw new Error('no room')
  })
  await expect(copying).rejects.toThrow('no room')
  // The copying may be rejected before the watch has made its last count.
  await watching
  // Three copies and the original make four. Each number in between was seen, so the others had a
  // turn after every single removal.
  expect(new Set(seen)).toEqual(new Set([4, 3, 2, 1]))
})

test('whoever copies a folder while its owner deletes it hears so, and gets no part of it for the whole', async () => {
  const { teacher, colleague, add, db } = await school()
  const year = add('Year', { objectType: 'CATEGORY' })
  const week = add('Week', { objectType: 'CATEGORY', folderId: year.id })
  db.together(() => {
    for (let index = 0; index < 600; index++) add(`Sheet ${index}`, { folderId: week.id })
  })
  await colleague('POST /drive/share', { idList: [year.id], sharing: 'EVERYONE' })
  // Originals and copies are counted alike, and what is deleted drops out.
  const sheets = () => db.all("SELECT 1 FROM drive_entry WHERE name LIKE 'Sheet%' AND deleted = 0").length
  const copying = teacher('POST /drive/copy', { idList: [year.id] })
  // The originals are 600, so a higher number shows that the copying has begun; the deletion then
  // comes in its midst.
  await expect.poll(sheets, { interval: 1 }).toBeGreaterThan(600)
  expect((await colleague('POST /drive/delete', [{ id: year.id }])).status).toBe(200)
  expect((await copying).errorMsgKeys).toEqual([SETUP_REFUSALS.gone])
  // The originals went with their folder, and the part that was already copied has been taken away
  // again.
  expect(sheets()).toBe(0)
})

test('a student can’t fill the school with copies of long texts', async () => {
  const { colleague, add, db } = await school()
  const texts = add('Texts', { objectType: 'CATEGORY' })
  const description = 'a'.repeat(19_000)
  // Sixty descriptions of 19,000 characters make 1,140,000, which is below the 2,000,000 that a
  // student may have.
  for (let index = 0; index < 60; index++) add(`${index}`, { folderId: texts.id, properties: { description } })
  const copy = async () => (await colleague('POST /drive/copy', { idList: [texts.id] })).errorMsgKeys
  // The first copy is made as staff, for whom the limit doesn't hold: the drive now has 2,280,000.
  expect(await copy()).toEqual([])
  db.run("UPDATE account SET type = 'STUDENT' WHERE login = 'teacher2'")
  expect(await copy()).toEqual(['error.drive.full'])
})

test('a student deletes a drive full of long notebooks in pieces, as others wait for each', async () => {
  const { signIn, db } = await school()
  const student = await signIn('student1')
  const actor = actorFor(db, 'student1')
  const folder = addEntry(actor, { objectType: 'CATEGORY', name: 'Notes' })
  // Eleven notebooks with 6,000,000 characters each make 66,000,000, more than the 60,000,000 that
  // may be deleted at once.
  const page = JSON.stringify([{ id: 'text', type: 'TEXT', blob: { content: 'a'.repeat(6_000_000) } }])
  const ids = Array.from({ length: 11 }, (_, index) => {
    const { id } = addEntry(actor, { objectType: 'NOTEBOOK', name: `${index}`, folderId: folder.id })
    // The page is written straight into the table, as only its size matters here.
    db.run("INSERT INTO note (id, entry_id, position, name, components) VALUES (?, ?, 1, 'Page', ?)", id, id, page)
    return id
  })
  const remove = async (...gone: string[]) =>
    (
      await student(
        'POST /drive/delete',
        gone.map((id) => ({ id })),
      )
    ).errorMsgKeys
  // The folder counts with all that lies in it, and naming the notebooks one by one in a single
  // request leads to the same sum.
  expect(await remove(folder.id)).toEqual(['error.request.too.large'])
  expect(await remove(...ids)).toEqual(['error.request.too.large'])
  expect(await namesOf(student, { categoryObjectId: folder.id })).toHaveLength(11)
  // Two of them are 12,000,000 and go through.
  expect(await remove(ids[0]!, ids[1]!)).toEqual([])
})

test('a student can’t fill the school with long texts or endless folders one by one', async () => {
  const { signIn, db } = await school()
  const student = await signIn('student1')
  // The notes of twenty links make 2,000,000 bytes, and the address and the field names in each
  // take the sum over the limit.
  const link = { url: 'https://a.example', notes: 'a'.repeat(100_000) }
  const links: string[][] = []
  for (let index = 0; index < 20; index++)
    links.push((await student('POST /drive/addLink', { ...link, name: `${index}` })).errorMsgKeys)
  // Only the ends are checked: the first link fits and the twentieth doesn't.
  expect(links[0]).toEqual([])
  expect(links.at(-1)).toEqual(['error.drive.full'])

  const addFolder = async (name: string) => (await student('POST /drive/createFolder', { name })).errorMsgKeys
  // A folder brings no texts, so it still fits when the room for descriptions is used up.
  expect(await addFolder('One')).toEqual([])
  const actor = actorFor(db, 'student1')
  db.together(() => {
    const addMany = () => {
      // The loop has no end of its own and stops only by the refusal.
      for (;;) addEntry(actor, { objectType: 'CATEGORY', name: 'Another' })
    }
    // The error is caught inside `together`, so the callback itself ends normally.
    expect(addMany).toThrow('drive.full')
  })
  // The limit on entries is reached now, so the folder that was possible before is refused as
  // well.
  expect(await addFolder('Two')).toEqual(['error.drive.full'])
})

test('each folder is read once for all that are listed or moved below it', async () => {
  const { signIn, db } = await school()
  const student = await signIn('student1')
  const actor = actorFor(db, 'student1')
  const addFolder = (name: string, folderId?: string) => addEntry(actor, { objectType: 'CATEGORY', name, folderId }).id
  const [top, goal] = [addFolder('Top'), addFolder('Goal')]
  const below = addFolder('Below', top)
  // The inner call runs first, so each `Inner` lies in a numbered folder of its own and the nine
  // share only `Below` and what is above it.
  const ids = Array.from({ length: 9 }, (_, index) => addFolder('Inner', addFolder(`${index}`, below)))
  const countReads = async (work: () => Promise<unknown>) => {
    const reads = vi.spyOn(db, 'all')
    await work()
    // Counts the queries that have the id of `Top` among their bound values, whatever their text
    // is.
    const count = reads.mock.calls.filter(([, ...values]) => values.includes(top)).length
    reads.mockRestore()
    return count
  }
  const list = () => rowsOf(student, { filter: { allDrive: true }, searchString: 'Inner' })
  // The way to each hit is the drive, `Top`, `Below` and its numbered folder: four steps.
  expect((await list()).map(({ drivePath }) => (drivePath as Row[]).length)).toEqual(ids.map(() => 4))
  // Nine hits would make nine reads if each climbed up by itself.
  expect(await countReads(list)).toBe(1)
  const places = ids.map((id) => ({ id, categoryId: goal }))
  // The nine are moved out from below `Top`, whose way is needed for every one of them.
  expect(await countReads(() => student('POST /drive/move', places))).toBe(1)
  expect((await list()).map(({ categoryId }) => categoryId)).toEqual(ids.map(() => goal))
})

test('others have their turn while a few long lessons are copied', async () => {
  const { db } = await school()
  const actor = actorFor(db, 'teacher')
  // One card has about 500,000 characters, so few entries are already much work.
  const card = {
    components: Array.from({ length: 5 }, () => ({ type: 'text', blob: { content: 'a'.repeat(100_000) } })),
  }
  const ids = Array.from({ length: 3 }, () => storeLesson(actor, { cards: [card] }).id)
  let turns = 0
  // Counts how often the event loop comes round while the copying runs.
  const count = () => {
    turns++
    counting = setImmediate(count)
  }
  let counting = setImmediate(count)
  expect(await copyEntries(actor, ids)).toHaveLength(3)
  clearImmediate(counting)
  // That is at least one turn for each lesson; a limit on the number of entries alone wouldn't
  // give way for three.
  expect(turns).toBeGreaterThanOrEqual(3)
})

test('what a crash has left of a large copy is gone when the server starts again', async () => {
  const file = join(temporaryFolder(), 'school.sqlite')
  const { add, db, close } = await school({ file })
  const year = add('Year', { objectType: 'CATEGORY' })
  db.together(() => {
    for (let index = 0; index < 600; index++) add(`Sheet ${index}`, { folderId: year.id })
  })
  // A second connection to the same file plays the server that crashes, while the first goes on
  // and can look at what was written.
  const crashed = new Store(file)
  // The expectation is attached before the connection is closed, so that the rejection doesn't go
  // unhandled.
  const copying = expect(copyEntries(actorFor(crashed, 'teacher2'), [year.id])).rejects.toThrow('not open')
  const sheets = () => db.all("SELECT 1 FROM drive_entry WHERE name LIKE 'Sheet%' AND deleted = 0").length
  // More sheets than the 600 originals: part of the copy is in the file when the connection
  // closes.
  await expect.poll(sheets, { interval: 1 }).toBeGreaterThan(600)
  crashed.close()
  await copying
  await close()

  const teacher = await (await startTestServer({ file })).signIn('teacher2')
  // No `Year (2)` is found, although its beginnings were in the file.
  expect(await namesOf(teacher, { searchString: 'Year', filter: { allDrive: true } })).toEqual(['Year'])
  // The original sheet has survived, and no stray copy of it turns up.
  expect(await namesOf(teacher, { searchString: 'Sheet 599', filter: { allDrive: true } })).toEqual(['Sheet 599'])
})
