/*
 * Runs the notebook routes against a real test server, mostly as the student Ben. `openNotebook`
 * prepares one notebook and hands out helpers bound to it: `quickSave` writes as from a lesson,
 * `change` calls a route that rearranges, and `read` fetches the stored state afresh. Many tests
 * compare the outline, the names of sections and pages in order, instead of whole answers. Where
 * the routes can't easily bring about a state, such as thousands of sections, rows are written
 * straight into the database.
 */
import { expect, test } from 'vitest'
import { MESSAGE_KEYS } from '../../../contract/paths.ts'
import { findUserByLogin } from '../../auth/users.ts'
import { startTestServer } from '../../testServer.ts'
import { classIdOf, DENIED, dataOf, idOf } from '../classes/testClasses.ts'
import { findEntry } from '../drive/core/findEntry.ts'
import { describeEntry } from '../drive/core/toWire.ts'

interface Notebook {
  id: string
  /**
   * Sections come without `components`, as `noteToWire` leaves these out.
   */
  notes: { id: string; name: string; components?: { blob: { content: string } }[] }[]
}

const withText = (content: string) => ({ components: [{ blob: { content } }] })
/**
 * "One a Two b" means that page a is in section One and page b in section Two.
 */
const outlineOf = ({ notes }: Notebook) => notes.map(({ name }) => name).join(' ')

/** Ben's notebook "Fractions", with the page "a" in the section "One". */
async function openNotebook() {
  const server = await startTestServer()
  const ben = await server.signIn('student2')
  const maths = classIdOf(server.db, 'MATH5')
  // `more` is spread last: with a `notebookId` it writes into that notebook, with another `name`
  // it looks for or creates one.
  const quickSave = (note: object, more: object = {}) =>
    ben('POST /notebook/quickCreateNotebook', {
      name: 'Fractions',
      sectionName: 'One',
      sectionId: maths,
      note,
      ...more,
    })
  // This first call creates the notebook, as Ben has none called "Fractions" in this class yet.
  const { noteBookId: notebookId } = (await quickSave({ name: 'a', ...withText('first') })).data as {
    noteBookId: string
  }
  const read = (id = notebookId) => dataOf<Notebook>(ben, 'POST /notebook/fetchNotebookDetail', { id })
  // Reads again on each call, and answers the first note of that name. Inside this function it
  // hides the imported `idOf`.
  const idOf = async (name: string) => (await read()).notes.find((note) => note.name === name)?.id
  const change = (operation: string, body: object) => ben(`POST /notebook/${operation}`, { notebookId, ...body })
  return { server, ben, maths, notebookId, quickSave, read, idOf, change }
}

test("a notebook is its owner's alone, and is filed only under the owner's classes", async () => {
  const { server, ben, maths, notebookId, quickSave } = await openNotebook()
  for (const login of ['teacher', 'student3'] as const) {
    const other = await server.signIn(login)
    expect(await other('POST /notebook/fetchNotebookDetail', { id: notebookId })).toMatchObject(DENIED)
    expect(await other('POST /notebook/saveNote', { notebookId, note: { name: 'x' } })).toMatchObject(DENIED)
    // Not refused but empty: the route lists the caller's own notebooks, even for someone else in
    // the class.
    expect(await dataOf(other, 'POST /class/getNotebooks', { classId: maths })).toEqual([])
  }
  const foreign = classIdOf(server.db, 'READ5')
  expect(await quickSave({ name: 'x' }, { sectionId: foreign })).toMatchObject(DENIED)
  expect(await ben('POST /drive/updateMetaData', { idList: [notebookId], sections: [foreign] })).toMatchObject(DENIED)

  // Filed under no class, "Diary" is missing when asked by class and is counted only in the list
  // without one.
  await quickSave({ name: 'x' }, { name: 'Diary', sectionId: null })
  expect(await dataOf(ben, 'POST /notebook/findNotebooks', { sectionId: maths })).toEqual([
    { id: notebookId, name: 'Fractions' },
  ])
  expect(await dataOf(ben, 'POST /notebook/findNotebooks', {})).toHaveLength(2)
  expect(await dataOf(ben, 'POST /class/getNotebooks', { classId: maths })).toMatchObject([{ objectId: notebookId }])
})

// Page b is saved while One is the only section, page c when Two has become the last, hence the
// outline "One A b Two c".
test('a new page ends the last section; one saved again keeps its place and its further components', async () => {
  const { server, notebookId, quickSave, read, idOf, change } = await openNotebook()
  await quickSave({ name: 'b' }, { notebookId })
  await change('saveNote', { note: { name: 'Two', type: 'NOTE_SECTION' } })
  await quickSave({ name: 'c' }, { notebookId })
  const id = await idOf('a')
  // Appends a second component to the page, which the routes can't do, as they take only the text
  // of the first.
  server.db.run(
    `UPDATE note SET components = json_insert(components, '$[#]', json(?)) WHERE id = ?`,
    '{"blob":{"content":"more"}}',
    id!,
  )
  // The `ordinal` is no field of `SENT_NOTE` and has no effect: the page stays first in its
  // section although 9 was sent.
  await quickSave({ id, name: 'A', ordinal: 9, ...withText('<p>new<script>x()</script></p>') }, { notebookId })

  const notebook = await read()
  expect(outlineOf(notebook)).toBe('One A b Two c')
  expect(notebook.notes[1]?.components?.map(({ blob }) => blob.content)).toEqual(['<p>new</p>', 'more'])
})

test('pages move across the edges of sections, are copied in place, and go with their section', async () => {
  const { read, idOf, change } = await openNotebook()
  await change('saveNote', { note: { name: 'Two', type: 'NOTE_SECTION' } })
  await change('saveNote', { note: { name: 'b' } })
  // Each step starts from the outline that the one before has left. The first changes nothing, as
  // page a is already at the top of the first section. Going down from One, a lands before b;
  // going up from Two, c and then a land at the end of One. The last is refused because a notebook
  // keeps one section, which shows only in the unchanged outline.
  const steps = [
    ['moveNote', 'a', { direction: 'UP' }, 'One a Two b'],
    ['moveNote', 'a', { direction: 'DOWN' }, 'One Two a b'],
    ['copyNote', 'a', { name: 'c' }, 'One Two a c b'],
    ['moveNote', 'c', { direction: 'UP' }, 'One Two c a b'],
    ['moveNote', 'c', { direction: 'UP' }, 'One c Two a b'],
    ['moveNote', 'a', { direction: 'UP' }, 'One c a Two b'],
    ['moveNote', 'Two', { direction: 'UP' }, 'Two b One c a'],
    ['deleteNote', 'One', {}, 'Two b'],
    ['deleteNote', 'Two', {}, 'Two b'],
  ] as const
  for (const [operation, name, more, outline] of steps) {
    await change(operation, { id: await idOf(name), ...more })
    expect(outlineOf(await read()), `${operation} ${name}`).toBe(outline)
  }
})

test("the drive's copy and delete take sections and pages along", async () => {
  const { server, ben, notebookId, read } = await openNotebook()
  const countNotes = () => server.db.all('SELECT 1 FROM note').length
  const before = countNotes()
  // The copy is read only after the original was deleted, so it must have rows of its own.
  const [copy] = await dataOf<{ objectId: string }[]>(ben, 'POST /drive/copy', { idList: [notebookId] })
  await dataOf(ben, 'POST /drive/delete', [{ id: notebookId }])
  expect((await read(copy?.objectId)).notes).toMatchObject([{ name: 'One' }, { name: 'a', ...withText('first') }])
  // Two notes were added with the copy and two went with the original.
  expect(countNotes()).toBe(before)
})

test('what is written in a lesson means the notebook and the page of its names, and takes nothing from them', async () => {
  const { ben, maths, notebookId, quickSave, read, idOf } = await openNotebook()
  const text = (...paragraphs: string[]) => withText(paragraphs.map((one) => `<p>${one}</p>`).join(''))
  // Leaves out sections, which have no components, and shows each page as its name and first text.
  const stored = async () =>
    (await read()).notes.flatMap(({ name, components }) => (components ? `${name} ${components[0]?.blob.content}` : []))

  // Neither the capital nor the space at the end makes "fractions " another notebook, so there is
  // still one.
  await quickSave({ name: 'Light', ...text('Mirrors') }, { name: 'fractions ' })
  expect(await dataOf(ben, 'POST /notebook/findNotebooks', { sectionId: maths })).toHaveLength(1)
  const id = await idOf('Light')
  const loaded = '<p>Mirrors</p>'
  // At home the student has added homework, of which the page in the classroom knows nothing.
  await quickSave({ id, name: 'Light', ...text('Mirrors', 'Homework') }, { notebookId, loaded })
  // This text was made from `loaded`, which lacks the homework. Only "Lenses" is new in it, so it
  // is added and "Homework" stays, and the answer says that the two were joined.
  const bell = { id, name: 'Light', lastUpdatedOn: 1, ...text('Lenses', 'Mirrors') }
  expect(await quickSave(bell, { notebookId, loaded })).toMatchObject({ data: { id, isJoined: true } })
  // Sent without id or `loaded`, this goes to the page of the same name, after what is there.
  await quickSave({ name: 'light', ...text('Prisms') }, { notebookId })
  expect(await stored()).toEqual(['a first', 'Light <p>Lenses</p><p>Mirrors</p><p>Homework</p><p>Prisms</p>'])
})

test('what has been written in class since a page or a section was seen is not deleted with it', async () => {
  const { server, notebookId, quickSave, read, change } = await openNotebook()
  await change('saveNote', { note: { name: 'Two', type: 'NOTE_SECTION' } })
  const { notes } = await read()
  const [section, page] = notes
  // Moves the server's clock on, so that the next save is dated later than `notes`.
  server.wait(1)
  await quickSave({ id: page?.id, name: 'a', ...withText('first, second') }, { notebookId, loaded: 'first' })
  const refused = { errorMsgKeys: [MESSAGE_KEYS.changedSince] }
  expect(await change('deleteNote', { id: page?.id, notes })).toMatchObject(refused)
  // The section itself is unchanged, but its page would go with it and is newer than the list
  // says.
  expect(await change('deleteNote', { id: section?.id, notes })).toMatchObject(refused)
  // With a list read after the save the same request goes through.
  await change('deleteNote', { id: section?.id, notes: (await read()).notes })
  expect(outlineOf(await read())).toBe('Two')
})

test('pictures from outside the school stay in a student’s notes, and whoever gets these to read loads none', async () => {
  const { server, notebookId, quickSave, read } = await openNotebook()
  const [outside, own] = ['<img src="https://example.com/a.svg" />', '<img src="/fundara/resource/b" />']
  await quickSave({ name: 'a', ...withText(outside + own) }, { notebookId })
  expect(JSON.stringify(await read())).toContain('example.com')
  // The notebook isn't shared, so a request by the teacher would be denied. The description is
  // therefore made directly for a teacher as reader.
  const reader = { db: server.db, now: 0, user: findUserByLogin(server.db, 'teacher')! }
  const shown = JSON.stringify(describeEntry(reader, findEntry(server.db, notebookId)!))
  expect([shown.includes('example.com'), shown.includes('/fundara/resource/b')]).toEqual([false, true])
})

test('a picture on a page opens for colleagues once the notebook is shared, and in their copy when that has gone', async () => {
  const server = await startTestServer()
  const [teacher, colleague] = [await server.signIn('teacher'), await server.signIn('teacher2')]
  const ownerId = idOf(server.db, 'teacher')
  const picture = server.files.add('<svg/>', { type: 'image/svg+xml', name: 'Star.svg', ownerId })
  // The download route takes this path as it is, while the text of a note has it behind
  // "/fundara".
  const path = `/resource/downloadResourceFile?resourceId=${picture.id}`
  const names = { name: 'Fractions', sectionName: 'One', pageName: 'a' }
  const { id } = await dataOf<{ id: string }>(teacher, 'POST /notebook/createNotebook', names)
  const note = { name: 'b', ...withText(`<p><img src="/fundara${path}"></p>`) }
  await dataOf(teacher, 'POST /notebook/saveNote', { notebookId: id, note })
  const open = async () => (await colleague.download(path)).status
  expect(await open()).toBe(403)
  await dataOf(teacher, 'POST /drive/share', { idList: [id], sharing: 'EVERYONE' })
  expect(await open()).toBe(200)
  await dataOf(colleague, 'POST /drive/copy', { idList: [id] })
  await dataOf(teacher, 'POST /drive/delete', [{ id }])
  // The original is gone, so what opens the picture now is the colleague's copy.
  expect(await open()).toBe(200)
})

test('a student’s script can’t go on adding empty sections, each of which makes every change slower', async () => {
  const { server, change, idOf } = await openNotebook()
  const add = async () => (await change('saveNote', { note: { name: 'More', type: 'NOTE_SECTION' } })).status
  const sql = `INSERT INTO note SELECT note.id || value, entry_id, section_id, position + value, name, components
    FROM note, json_each(?) WHERE name = 'One'`
  // Adds 4000 copies of the empty section. Each counts 400 and the 2 characters of its "[]", about
  // 1.6 million together and below the student's limit of 2 million.
  server.db.run(sql, JSON.stringify(Array.from({ length: 4000 }, (_, index) => index)))
  expect(await add()).toBe(200)
  // Doubles all notes to about 3.2 million. One more is refused, as it would exceed even the
  // length before the change, while deleting isn't measured at all.
  server.db.run("INSERT INTO note SELECT id || 'x', entry_id, section_id, position, name, components FROM note")
  expect(await add()).toBe(409)
  expect((await change('deleteNote', { id: await idOf('One') })).status).toBe(200)
})

test('a student’s notebook stays short enough to be opened beside others, and can be shortened again', async () => {
  const { server, quickSave, idOf, change } = await openNotebook()
  await quickSave({ name: 'long', ...withText(`<p>${'a'.repeat(450_000)}</p>`) })
  const id = await idOf('long')
  const copy = async (name: string) => (await change('copyNote', { id, name })).status
  const copied: number[] = []
  // A page counts a little over 450,000, so four fit and a fifth would pass 2 million: the
  // original and three copies are stored, the later ones refused.
  for (let count = 0; count < 8; count++) copied.push(await copy(`copy ${count}`))
  expect([copied[0], copied.at(-1)]).toEqual([200, 409])
  await change('deleteNote', { id: await idOf('copy 0') })
  expect(await copy('again')).toBe(200)

  // It may be the copy of a teacher's, which is as long as it likes.
  server.db.run(
    `INSERT INTO note SELECT 'teacher' AS id, entry_id, section_id, position, name, components FROM note WHERE id = ?`,
    id!,
  )
  const write = async (length: number) =>
    (await change('saveNote', { note: { id, name: 'long', ...withText('a'.repeat(length)) } })).status
  // Five such pages are over the limit. Going from 450,000 to 400,000 letters passes because the
  // notebook gets shorter than it was; going up to 410,000 again makes it longer and is refused.
  expect([await write(400_000), await write(410_000)]).toEqual([200, 409])
})
