/*
 * Tests packs, courses and units through the server's own routes, with a new server for each test.
 * A teacher and a colleague sign in, so that one's entries can be tried against the other's
 * rights. Entries of the seeded school are found by name in the database, and the outcome is read
 * back through the drive or straight from its table.
 */
import { expect, test } from 'vitest'
import { type Ask, startTestServer } from '../../testServer.ts'
import { DENIED, dataOf } from '../classes/testClasses.ts'
import { findEntry } from '../drive/core/findEntry.ts'

/**
 * Joins the fields of several answers in one shape, so a given answer need not have them all:
 * units are read from a course, resources from a pack or unit.
 */
interface Item {
  id: string
  name: string
  sortSeq: number
  isLink: boolean
  protectedObject: boolean
  resources: Item[]
  units: Item[]
}

const read = (ask: Ask, id: string) => dataOf<Item>(ask, 'POST /drive/getItemDetail', { id })
/**
 * The position 7 is sent on purpose: members must still be numbered from 0 in the order in which
 * they came.
 */
const into = ({ id }: Item, sourceCategoryObjectId: string) => ({
  sourceCategoryObjectId,
  destinationCategoryObjectId: id,
  sortSeq: 7,
})

async function openSchool() {
  const server = await startTestServer()
  // A name can occur more than once. Entries in the community place are passed over, and of the
  // others the one with the lowest rowid is meant.
  const sql = "SELECT id FROM drive_entry WHERE name = ? AND place <> 'user_community' ORDER BY rowid"
  return {
    server,
    teacher: await server.signIn('teacher'),
    colleague: await server.signIn('teacher2'),
    idOf: (name: string) => server.db.value<string>(sql, name)!,
  }
}

/**
 * The course comes first, because a unit can't be created without the id of its parent.
 */
async function createUnit(ask: Ask, name: string) {
  const course = await dataOf<Item>(ask, 'POST /course/create', { name })
  const unit = await dataOf<Item>(ask, 'POST /unit/create', {
    name: 'Unit 1',
    sortSeq: 1,
    parentCategoryObjectId: course.id,
  })
  return { course, unit }
}

test('a pack takes each item once and in order, and removing one leaves its original', async () => {
  const { server, teacher, idOf } = await openSchool()
  const pack = await dataOf<Item>(teacher, 'POST /learningpack/create', { name: 'Rain' })
  // The second "Fractions" is there to be refused as a duplicate, the next two for their type. The
  // last shows that the list goes on after refusals.
  const names = ['Fractions', 'Fractions', 'Science', 'Forecast week', 'The water cycle']
  const items = names.map((name) => into(pack, idOf(name)))
  const refused = (key: string) => ({ errorDTO: { errorMsgKeys: [`error.drive.item.attach.${key}`] } })
  // Answers keep the order of the request, but positions count only what was taken: the fifth item
  // gets position 1, not 4.
  expect(await dataOf(teacher, 'POST /learningpack/attach/learningobjectlist', { items })).toMatchObject([
    { isLink: true, sortSeq: 0 },
    refused('item.exist'),
    refused('type'),
    refused('type'),
    { driveEntrySlimDetailsDTO: { name: 'The water cycle', sortSeq: 1 } },
  ])
  const empty = { objectType: 'LESSON', name: 'Puddles', parentId: pack.id }
  const lesson = await dataOf<Item>(teacher, 'POST /drive/createEmptyItem', empty)
  // The first member is the link to "Fractions". Without it the others move up, so "Puddles" goes
  // from position 2 to 1.
  await teacher('POST /drive/removeItem', { id: (await read(teacher, pack.id)).resources[0]!.id })
  expect((await read(teacher, pack.id)).resources).toMatchObject([
    { name: 'The water cycle', sortSeq: 0 },
    { name: 'Puddles', sortSeq: 1 },
  ])

  // Deleting the pack takes along the lesson that was made inside it, while the entries that it
  // only linked stay.
  await teacher('POST /drive/delete', [{ id: pack.id }])
  const isThere = (id: string) => findEntry(server.db, id) !== undefined
  expect([idOf('Fractions'), idOf('The water cycle'), lesson.id].map(isThere)).toEqual([true, true, false])
})

test('attaching needs editing of the container and copying of the item', async () => {
  const { server, teacher, colleague, idOf } = await openSchool()
  const [own, theirs] = [await createUnit(teacher, 'Mine'), await createUnit(colleague, 'His')]
  const path = 'POST /unit/attach/learningobject'
  // The colleague may not edit the teacher's unit here. In the next two requests the container is
  // the colleague's own, and it is the teacher's item that may not be copied.
  expect(await colleague(path, into(own.unit, idOf('Angles around us')))).toMatchObject(DENIED)
  expect(await colleague(path, into(theirs.unit, idOf('The water cycle')))).toMatchObject(DENIED)
  expect(await colleague('POST /course/deep/copy/unit', into(theirs.course, own.unit.id))).toMatchObject(DENIED)
  // A student is turned away from creating a course at all.
  expect((await (await server.signIn('student1'))('POST /course/create', { name: 'Mine' })).status).toBe(403)
})

test('a course holds only units, and only a course holds them', async () => {
  const { teacher, idOf } = await openSchool()
  const { course, unit } = await createUnit(teacher, 'Autumn')
  // Each request breaks the nesting in its own way: a resource linked, copied or created right in
  // a course, a unit inside a unit, and a pack inside a course.
  const refusals = [
    await teacher('POST /unit/attach/learningobject', into(course, idOf('Fractions'))),
    await teacher('POST /course/shallow/copy/unit', into(course, idOf('Fractions'))),
    await teacher('POST /drive/createEmptyItem', { objectType: 'LESSON', name: 'Loose', parentId: course.id }),
    await teacher('POST /unit/create', { name: 'Inner', parentCategoryObjectId: unit.id }),
    await teacher('POST /learningpack/create', { name: 'Inner', parentCategoryObjectId: course.id }),
  ]
  expect(refusals.map(({ status }) => status)).toEqual([400, 400, 400, 400, 400])
  // No refused request has added a second unit or put anything into the first.
  expect((await read(teacher, course.id)).units).toMatchObject([{ name: 'Unit 1', sortSeq: 0, resources: [] }])
})

test('a shallow copy of a unit links the same originals; a deep one keeps their protection and outlives them', async () => {
  const { server, teacher, colleague, idOf } = await openSchool()
  const [own, theirs] = [await createUnit(teacher, 'Mine'), await createUnit(colleague, 'His')]
  const angles = idOf('Angles around us')
  await colleague('POST /unit/attach/learningobject', into(theirs.unit, angles))
  // Shares the colleague's course directly in the table, so that the teacher may copy the unit in
  // it.
  server.db.run("UPDATE drive_entry SET sharing = 'EVERYONE' WHERE id = ?", theirs.course.id)

  const shallow = await dataOf<Item>(
    teacher,
    'POST /course/shallow/copy/unit',
    into(own.course, idOf('Parts of a whole')),
  )
  // The seeded unit holds "Halves and quarters" and then "Fractions", so the second member of the
  // copy must point at the original "Fractions".
  expect(findEntry(server.db, shallow.resources[1]!.id)?.linkTo).toBe(idOf('Fractions'))
  await teacher('POST /course/deep/copy/unit', into(own.course, theirs.unit.id))
  // Both the copied unit's course and the original resource go, so the deep copy has nothing left
  // to lean on.
  expect((await colleague('POST /drive/delete', [{ id: theirs.course.id }, { id: angles }])).status).toBe(200)
  // The first unit is the empty one from the setup. The copies follow it in the order in which
  // they were made.
  expect((await read(teacher, own.course.id)).units.slice(1)).toMatchObject([
    { name: 'Parts of a whole', sortSeq: 1 },
    { sortSeq: 2, resources: [{ name: 'Angles around us', isLink: false, protectedObject: true }] },
  ])
})
