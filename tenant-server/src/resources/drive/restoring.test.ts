/*
 * Deletes things through the routes of a test server, restores them, and compares what database
 * and routes tell afterwards with what they told before. school() starts a fresh server for each
 * test that calls it and signs a teacher in. Its remove() wants the id of a drive entry, while
 * restore() takes that or the id of the object behind it, which is why entryOf() translates
 * between them. Tests that let time pass call server.wait and then sign in anew.
 */
import { expect, test } from 'vitest'
import { SETUP_REFUSALS } from '../../../contract/setup.ts'
import { type Ask, formWith, startTestServer } from '../../testServer.ts'
import { dataOf, makeAssessment } from '../assessments/testAssessments.ts'
import { rubricOf } from '../assignments/testAssignments.ts'
import { classIdOf, idOf } from '../classes/testClasses.ts'
import { demoBankIds } from '../itemBanks/testBanks.ts'
import { forgetDeleted } from './core/restoreEntry.ts'

const DAY = 24 * 60 * 60_000
const PICTURE = Buffer.from('89504e470d0a1a0a0000000d4948445200000001000000010806000000', 'hex')
const BADGE = {
  name: 'Star',
  badgeMetadata: '{}',
  badgeImageData: `data:image/png;base64,${PICTURE.toString('base64')}`,
}
/**
 * The tables that the first test compares row by row; a kind of object kept in another table would
 * have to be added here to be covered.
 */
const TABLES =
  'drive_entry drive_file assessment assessment_section passage question activity_bank assignment rubric badge note'

/**
 * The id is that of the object and categoryObjectId that of its drive entry. A folder's id,
 * however, is used as an entry's, for moving things into it and for deleting it.
 */
interface Made {
  id: string
  categoryObjectId: string
}

async function school() {
  const server = await startTestServer()
  const teacher = await server.signIn('teacher')
  const make = (route: Parameters<Ask>[0], body: object) => dataOf<Made>(teacher, route, body)
  return {
    ...{ server, teacher, make },
    remove: (id: string) => dataOf(teacher, 'POST /drive/delete', [{ id }]),
    restore: (id: string, ask = teacher) => ask('POST /drive/restore', { id }),
    /** The ids of entries, by their objects. */
    entryOf: (objectId: string) => server.db.value<string>('SELECT id FROM drive_entry WHERE object_id = ?', objectId)!,
  }
}

test('whoever has deleted her work in another window has it back as it was, with all that it held', async () => {
  const { server, teacher, make, remove, restore, entryOf } = await school()
  const { db } = server
  const assessment = await makeAssessment(teacher, 'ab', 'c')
  const passage = { assessmentId: assessment.id, title: 'Sea', passageText: 'Deep' }
  const { id: passageId } = await dataOf(teacher, 'POST /passage/save', passage)
  const [question] = assessment.assessmentSections[0]!.activities
  // Ties the passage to a question, so that the restored assessment must bring both back with the
  // bond between them.
  await dataOf(teacher, 'POST /activity/save', { ...question, passageId })
  const rubric = await make('POST /rubric/save', rubricOf(2))
  const badge = await make('POST /badge/save', BADGE)
  const notebook = await make('POST /notebook/createNotebook', { name: 'Diary', sectionName: 'One', pageName: 'First' })
  const cover = await dataOf(teacher, 'POST /drive/uploadCover', formWith(PICTURE, 'cover.png'))
  const assignment = await make('POST /assignment/create', { name: 'Plants', thumbnailResource: cover.id })
  // These two lessons lie elsewhere and are added to the assignment, whereas "Within" below is
  // created inside it. Both ways of holding a resource are thus covered.
  for (const name of ['Fractions', 'Halves and quarters']) {
    const { id } = db.one<Made>("SELECT id FROM drive_entry WHERE name = ? AND object_type = 'LESSON'", name)!
    await dataOf(teacher, 'POST /assignment/addResource', { id, assignmentId: assignment.id })
  }
  const within = { name: 'Within', objectType: 'ASSESSMENT', parentId: assignment.categoryObjectId }
  await dataOf(teacher, 'POST /drive/createEmptyItem', within)
  const ids = [assessment.id, demoBankIds(db).own, rubric.id, badge.id, notebook.id, assignment.id].map(entryOf)

  const { id: folderId } = await dataOf(teacher, 'POST /drive/createFolder', { name: 'Last year' })
  // All six go into a folder, so coming back to the right place means more than landing at the
  // top.
  await dataOf(
    teacher,
    'POST /drive/move',
    ids.map((id) => ({ id, categoryId: folderId })),
  )
  const rows = () =>
    TABLES.split(' ').map((table) => {
      // Links are left out of the comparison by rows; what they show is compared through
      // resources() instead. Tables without a link_to column pass the test whole.
      const isLink = (row: object) => 'link_to' in row && row.link_to
      // A fixed order is needed, since equal rows in another order would fail the comparison.
      const order = table === 'drive_file' ? 'entry_id, file_id' : 'id'
      return [table, db.all<{ id: string }>(`SELECT * FROM ${table} ORDER BY ${order}`).filter((row) => !isLink(row))]
    })
  const resources = () => dataOf(teacher, 'POST /assignment/fullyLoaded', { id: assignment.id })
  const [before, given] = [rows(), await resources()]
  for (const id of ids) await remove(id)
  // Makes sure that deleting has changed something; otherwise the comparison after restoring would
  // prove nothing.
  expect(rows()).not.toEqual(before)
  for (const id of ids) expect((await restore(id)).data).toEqual({ isRestored: true, losses: [] })
  expect(rows()).toEqual(before)
  expect(await resources()).toEqual(given)

  // This time the folder itself goes, so the six have no parent to return to and are expected at
  // the top of the drive.
  await remove(folderId)
  for (const id of ids) await restore(id)
  const top = await dataOf<Made[]>(teacher, 'POST /drive/list', {})
  expect(top.map(({ id }) => id)).toEqual(expect.arrayContaining(ids))
  // Restoring what is already there is no error; the answer merely says that nothing was done.
  expect((await restore(ids[0]!)).data).toEqual({ isRestored: false, losses: [] })
})

test('a course comes back with its units and what they link, in its order', async () => {
  const { server, remove, restore } = await school()
  const { id } = server.db.one<Made>("SELECT id FROM drive_entry WHERE object_type = 'COURSE'")!
  // Ids, parents, link targets and order numbers are all compared, so a unit that came back under
  // a new id or in another place would fail.
  const entries = () =>
    server.db.all('SELECT id, parent_id, link_to, sort_seq, name FROM drive_entry WHERE deleted = 0 ORDER BY id')
  const before = entries()
  await remove(id)
  // At least four entries must vanish: of 40, no more than 36 may be left. That shows that the
  // course took its units and links along.
  expect(entries().length).toBeLessThan(before.length - 3)
  expect((await restore(id)).data).toEqual({ isRestored: true, losses: [] })
  expect(entries()).toEqual(before)
})

test('whoever may edit the whole hears which of its parts are gone, and nobody else does', async () => {
  const { server, teacher } = await school()
  const assessment = await makeAssessment(teacher, 'ab', 'c')
  const [first, second] = assessment.assessmentSections
  // The order is the two questions of the first section, the one of the second, then both
  // sections. So parts[0] is the first question and parts[2] the only one of the second section.
  const parts = [...first!.activities, ...second!.activities, first!, second!].map(({ id }) => id!)
  const ask = async (as: Ask) => (await as('POST /drive/restore', { id: assessment.id, parts })).data
  expect(await ask(teacher)).toEqual({ isRestored: false, losses: [], gone: [] })
  await dataOf(teacher, 'POST /activity/delete', { id: parts[0] })
  await dataOf(teacher, 'POST /assessmentSection/delete', { id: second!.id })
  // Two deletions make three parts gone, because the second section takes its question with it.
  expect(await ask(teacher)).toMatchObject({ gone: [parts[0], parts[2], second!.id] })
  const colleague = await server.signIn('teacher2')
  // The colleague can't see the assessment yet, so she gets no data at all, not even that it
  // exists.
  expect(await ask(colleague)).toBeNull()
  await dataOf(teacher, 'POST /drive/share', { idList: [assessment.categoryObjectId], sharing: 'EVERYONE' })
  // Sharing lets her read it but not edit it: she gets the plain answer, without a list of what is
  // gone.
  expect(await ask(colleague)).toEqual({ isRestored: false, losses: [] })
})

test('an assignment goes on for its class, and what can’t come back with it is named', async () => {
  const { server, teacher, make, remove, restore } = await school()
  const { db } = server
  const { id: assignmentId, categoryObjectId: parentId } = await make('POST /assignment/create', { name: 'Plants' })
  const add = (name: string, objectType: string) =>
    dataOf(teacher, 'POST /drive/createEmptyItem', { name, objectType, parentId })
  const resources = () => dataOf(teacher, 'POST /assignment/fullyLoaded', { id: assignmentId })
  await add('Slides', 'LESSON')
  await remove(parentId)
  // The assignment returns although its empty lesson doesn't; the loss is told by name and doesn't
  // stop the rest.
  expect((await restore(assignmentId)).data).toEqual({ isRestored: true, losses: ['Slides'] })

  await add('Quiz', 'ASSESSMENT')
  await dataOf(teacher, 'POST /assignment/assignToClass', {
    ...{ assignmentId, sectionId: classIdOf(db, 'MATH5'), studentList: [{ id: idOf(db, 'student1') }] },
    ...{ startDate: 0, dueDate: Date.UTC(2026, 8, 9) },
  })
  await remove(parentId)
  expect((await restore(assignmentId)).data).toEqual({ isRestored: true, losses: [] })
  // The list must match in length too, so the lesson lost above hasn't slipped back in beside the
  // quiz.
  expect(await resources()).toMatchObject({ resources: [{ name: 'Quiz' }] })
  // The new name must reach the tracker of the class, which shows that the restored assignment is
  // still bound to what the class was given.
  await dataOf(teacher, 'POST /drive/updateItemDetail', { id: parentId, name: 'Trees' })
  expect(db.all('SELECT title FROM assignment_tracker WHERE assignment_id = ?', assignmentId)).toEqual([
    { title: 'Trees' },
  ])
})

test('whoever still writes on what a class has got has it back from the deleted assignment', async () => {
  const { server, teacher, make, remove, restore, entryOf } = await school()
  const { id: assignmentId, categoryObjectId: parentId } = await make('POST /assignment/create', { name: 'Plants' })
  await make('POST /drive/createEmptyItem', { name: 'Slides', objectType: 'LESSON', parentId })
  // The object id is kept from before the deletion, as a page that is still open would know it.
  const { id } = server.db.one<Made>("SELECT object_id AS id FROM drive_entry WHERE name = 'Slides'")!
  await dataOf(teacher, 'POST /assignment/assignToClass', {
    ...{ assignmentId, sectionId: classIdOf(server.db, 'MATH5'), studentList: [{ id: idOf(server.db, 'student1') }] },
    ...{ startDate: 0, dueDate: Date.UTC(2026, 8, 9) },
  })
  await remove(parentId)
  const student = await server.signIn('student1')
  // A student who was given the lesson can ask, but brings nothing back.
  expect((await restore(id, student)).data).toMatchObject({ isRestored: false })
  // The lesson returns alone while its assignment is still deleted. It is as empty as the one lost
  // in the test before, but here a class has been given it.
  expect((await restore(id)).data).toEqual({ isRestored: true, losses: [] })
  await dataOf(teacher, 'POST /drive/updateItemDetail', { id: entryOf(id), name: 'Trees' })
  // The entry is looked up anew for the renaming, and the student still opens the lesson by its
  // old object id.
  expect((await student('POST /drive/item/details', { categoryObjectId: id })).status).toBe(200)

  expect((await restore(assignmentId)).data).toEqual({ isRestored: true, losses: [] })
  const { resources } = await dataOf<{ resources: object[] }>(teacher, 'POST /assignment/fullyLoaded', {
    id: assignmentId,
  })
  // Exactly one resource, under the new name: the assignment takes up the lesson that was restored
  // and changed meanwhile, without a second copy or the old title.
  expect(resources).toMatchObject([{ name: 'Trees' }])
})

test('only who has deleted something has it back, for a day and for herself alone', async () => {
  const { server, teacher, make, remove, restore } = await school()
  const gone = { status: 403, errorMsgKeys: [SETUP_REFUSALS.gone] }
  const { id, categoryObjectId } = await make('POST /rubric/save', rubricOf(2))
  await dataOf(teacher, 'POST /drive/share', { idList: [categoryObjectId], sharing: 'EVERYONE' })
  await remove(categoryObjectId)
  const colleague = await server.signIn('teacher2')
  // Sharing let her read the rubric, but that gives no claim to restore what somebody else has
  // deleted.
  expect(await restore(id, colleague)).toMatchObject(gone)
  expect(await restore(id)).toMatchObject({ status: 200 })
  // The rubric was open to everyone before it was deleted and comes back closed.
  expect((await colleague('POST /rubric/find', { id })).status).toBe(403)

  const folder = await make('POST /drive/createFolder', { name: 'Bought' })
  await dataOf(teacher, 'POST /drive/move', [{ id: categoryObjectId, categoryId: folder.id }])
  // Set straight in the database, to mark the rubric as coming from a product.
  server.db.run('UPDATE drive_entry SET from_product = 1 WHERE id = ?', categoryObjectId)
  await remove(categoryObjectId)
  // The folder is shared while the rubric is away. On its return the rubric must not become
  // readable through the folder, which the 403 below checks.
  await dataOf(teacher, 'POST /drive/share', { idList: [folder.id], sharing: 'EVERYONE' })
  await restore(id)
  expect((await colleague('POST /rubric/find', { id })).status).toBe(403)

  await remove(categoryObjectId)
  server.wait(DAY)
  // The fresh sign-in keeps the age of the old session out of it: what is refused is the
  // restoring, after a full day.
  expect(await restore(id, await server.signIn('teacher'))).toMatchObject(gone)
})

test('what another assignment shows, too, stays there and comes back to its own', async () => {
  const { teacher, make, remove, restore, entryOf } = await school()
  const [first, second] = [
    await make('POST /assignment/create', { name: 'Plants' }),
    await make('POST /assignment/create', { name: 'Trees' }),
  ]
  // The quiz is created inside the first assignment and only linked into the second, so deleting
  // the first takes away the original.
  const quiz = { name: 'Quiz', objectType: 'ASSESSMENT', parentId: first.categoryObjectId }
  const { id } = await make('POST /drive/createEmptyItem', quiz)
  await dataOf(teacher, 'POST /assignment/addResource', { id, assignmentId: second.id })
  // Takes one list for each assignment, the first one's first. The lengths must match as well, so
  // a doubled quiz would be noticed.
  const shows = async (...lists: object[][]) => {
    for (const [index, resources] of lists.entries()) {
      const { id } = [first, second][index]!
      expect(await dataOf(teacher, 'POST /assignment/fullyLoaded', { id })).toMatchObject({ resources })
    }
  }
  await remove(entryOf(first.id))
  expect((await restore(first.id)).data).toEqual({ isRestored: true, losses: [] })
  await shows([{ name: 'Quiz' }], [{ name: 'Quiz' }])
  // The page that has brought it back knows it by its old id.
  await dataOf(teacher, 'POST /assignment/removeResource', { id })
  // Only the first assignment loses the quiz, so the old id must lead to its own copy and leave
  // the second's untouched.
  await shows([], [{ name: 'Quiz' }])
})

test('an assignment whose folder was deleted has back its rubric and what it had linked there, in its order', async () => {
  const { teacher, make, remove, restore, entryOf } = await school()
  const folder = await make('POST /drive/createFolder', { name: 'Week 12' })
  const assignment = await make('POST /assignment/create', { name: 'Plants', parentId: folder.id })
  const within = { name: 'Within', objectType: 'ASSESSMENT', parentId: assignment.categoryObjectId }
  const first = await make('POST /drive/createEmptyItem', within)
  const quiz = await make('POST /assessment/saveProperties', { name: 'Quiz', parentCategoryObjectId: folder.id })
  // The quiz lies in the folder beside the assignment and is linked into it, so deleting the
  // folder removes both the link and what it points to.
  await dataOf(teacher, 'POST /assignment/addResource', { id: entryOf(quiz.id), assignmentId: assignment.id })
  const rubric = await make('POST /rubric/save', rubricOf(2))
  await dataOf(teacher, 'POST /drive/move', [{ id: rubric.categoryObjectId, categoryId: folder.id }])
  await dataOf(teacher, 'POST /assignment/saveRubric', { id: assignment.id, rubricId: rubric.id })
  // Asks for the order as well: "Within" was there first and has to stay before "Quiz".
  const isWhole = async () =>
    expect(await dataOf(teacher, 'POST /assignment/fullyLoaded', { id: assignment.id })).toMatchObject({
      ...{ name: 'Plants', rubric: { objectId: rubric.id } },
      resources: [{ name: 'Within' }, { name: 'Quiz' }],
    })
  await remove(folder.id)
  // Only the assignment is asked for; its rubric and the linked quiz have to come along by
  // themselves.
  expect((await restore(assignment.id)).data).toEqual({ isRestored: true, losses: [] })
  await isWhole()

  // The first of the two is removed and restored, so it must return to its old place and not to
  // the end of the list.
  await dataOf(teacher, 'POST /assignment/removeResource', { id: first.id })
  await restore(first.id)
  await isWhole()
})

test('a link that comes back doesn’t open what a colleague has closed meanwhile', async () => {
  const { server, teacher, make, remove, restore } = await school()
  const colleague = await server.signIn('teacher2')
  const { id, categoryObjectId } = await dataOf<Made>(colleague, 'POST /assessment/saveProperties', { name: 'Tests' })
  const share = (sharing: string) => dataOf(colleague, 'POST /drive/share', { idList: [categoryObjectId], sharing })
  const assignment = await make('POST /assignment/create', { name: 'Plants' })
  // Without this the teacher couldn't link the colleague's assessment in the first place.
  await share('EVERYONE')
  await dataOf(teacher, 'POST /assignment/addResource', { id: categoryObjectId, assignmentId: assignment.id })
  await remove(assignment.categoryObjectId)
  // The first round, with the sharing unchanged, brings the link back. The loss in the second
  // round can therefore come only from the sharing that was withdrawn in between.
  expect((await restore(assignment.id)).data).toEqual({ isRestored: true, losses: [] })

  await remove(assignment.categoryObjectId)
  await share('PRIVATE')
  expect((await restore(assignment.id)).data).toEqual({ isRestored: true, losses: ['Tests'] })
  // Being named as a loss isn't enough: the assessment itself must also stay shut for the teacher.
  expect((await teacher('POST /assessment/fullyLoaded', { id })).status).toBe(403)
})

test('a picture outlives a second deletion for as long as its badge can come back', async () => {
  const { server, make, remove, restore } = await school()
  const { id, categoryObjectId } = await make('POST /badge/save', BADGE)
  await remove(categoryObjectId)
  // The first sweep runs while the badge is deleted and must leave its picture alone.
  await server.files.sweep()
  server.wait(DAY / 2)
  const teacher = await server.signIn('teacher')
  await restore(id, teacher)
  // Deleted for the second time half a day after the first. At the next sweep a whole day has
  // passed since the first deletion but only half a day since this one, and this one has to count.
  await dataOf(teacher, 'POST /drive/delete', [{ id: categoryObjectId }])
  server.wait(DAY / 2)
  await server.files.sweep()
  expect((await restore(id, await server.signIn('teacher'))).data).toEqual({ isRestored: true, losses: [] })
})

test('of what was deleted, all of yesterday’s is forgotten', async () => {
  const { db, now } = await startTestServer()
  const account = 'SELECT id FROM account LIMIT 1'
  // Puts every entry of the drive on the list as deleted at time 0, which gives many old rows at
  // once.
  db.run(`INSERT INTO deleted_entry SELECT id, (${account}), 0, '{}' FROM drive_entry`)
  // One row is made fresh, so that forgetting simply everything would fail as well.
  db.run('UPDATE deleted_entry SET deleted_at = ? WHERE entry_id = (SELECT max(id) FROM drive_entry)', now())
  await forgetDeleted(db, now())
  // Just the fresh row may be left; each old one that was passed over would raise the count.
  expect(db.all('SELECT entry_id FROM deleted_entry')).toHaveLength(1)
})
