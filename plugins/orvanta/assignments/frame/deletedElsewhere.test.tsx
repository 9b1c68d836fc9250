// @vitest-environment happy-dom

import { act, type ComponentType, createRef } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { render } from '#builder/testing/render.ts'
import NotebookBuilderPage from '#classes/ui-notebook/builder/NotebookBuilderPage.ts'
import { NotebookService } from '#classes/ui-notebook/model/NotebookService.ts'
import type { WireNotebook } from '#classes/ui-notebook/model/notebookSchemas.ts'
import { clearNotices } from '#foundation/notices/showNotice.ts'
import type { User } from '#foundation/records/UserSchema.ts'
import { LaterSaves } from '#foundation/rest/laterSaves.ts'
import { openTestPage } from '#foundation/rest/testPage.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { withResolvers } from '#foundation/utils/withResolvers.ts'
import { root as texts } from '#strings/root.ts'
import type { Assignment } from '#tenant-server/contract/assignments.ts'
import { dataOf } from '#tenant-server/src/resources/assessments/testAssessments.ts'
import { entryNamed } from '#tenant-server/src/resources/assignments/testAssignments.ts'
import type { ThreeColumnModulePage } from '#ui-kit/layout/ThreeColumnModulePage.tsx'
import AssignmentBuilderPage from '../assignments/builder/AssignmentBuilderPage.ts'
import type { InstructionsPanel } from '../assignments/builder/InstructionsPanel.tsx'
import { BadgeBuilderPage } from '../badges/designer/BadgeBuilderPage.tsx'
import CourseBuilderPage from '../courses/CourseBuilderPage.ts'
import PackBuilderPage from '../packs/PackBuilderPage.ts'
import { RubricBuilderPage } from '../rubrics/builder/RubricBuilderPage.tsx'
import { changeCell, insertRow } from '../rubrics/model/editGrid.ts'
import type { GroomedRubric, Rubric } from '../rubrics/model/Rubric.ts'
import type { BuilderPage } from './BuilderPage.tsx'
import type { BuilderPropertyForm } from './BuilderPropertyForm.tsx'

vi.mock('#ui-kit/header/NetworkCheckIndicator.tsx', () => ({ NetworkCheckIndicator: () => null }))

vi.mock('../badges/designer/BadgeCanvas.tsx', () => ({ BadgeCanvas: () => null }))
// The factory may name `PICTURE` before its declaration has run, because the constant is read only
// once `renderBadge` is called. Reading it directly in the factory would fail, since `vi.mock` is
// hoisted.
vi.mock('../badges/designer/drawBadge.ts', () => ({ renderBadge: async () => PICTURE }))

const PICTURE = 'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAA='
const BADGE = { name: 'Star', badgeMetadata: '{}', badgeImageData: PICTURE }
/**
 * The entry marked `header` describes the columns, and the entries after it are the rows. An
 * opened rubric's `table` holds only the rows, so this one has a single row there.
 */
const RUBRIC = {
  name: 'Essays',
  criteriaList: [
    { header: true, ratingList: [{ teacherText: 'Good', value: 1 }] },
    { teacherText: 'Spelling', ratingList: [{ teacherText: 'No mistakes', value: 1 }] },
  ],
}

/**
 * Each test begins with a server, a signed-in page and a second session named `teacher`. Requests
 * through `teacher` go straight to the server, past the page's own state, which is how the tests
 * play the other window.
 */
async function begin() {
  const { server, signIn } = await openTestPage()
  await signIn()
  UserStore.user = { permissions: ['TEACHER_ASSIGNMENT_ACCESS'] } as User
  // Notices would otherwise still be on show when the next test counts them.
  onTestFinished(clearNotices)
  const teacher = await server.signIn('teacher')
  return {
    ...{ server, teacher },
    /** As another window does. */
    deleteEntry: (id: string) => dataOf(teacher, 'POST /drive/delete', [{ id }]),
  }
}

/**
 * For pages that are a `BuilderPage`. The right panel appears only after the entity has been
 * fetched and loaded into the module, so a test that gets the page back can type at once.
 */
async function show<Page extends BuilderPage>(page: Page): Promise<Page> {
  // Registered before rendering, so that the page is destroyed even if the wait below fails.
  onTestFinished(() => act(async () => page.destroy()))
  await act(async () => void page.render())
  await act(() => vi.waitFor(() => expect(page.module.rightPanel).toBeDefined()))
  return page
}

const notices = () => [...document.querySelectorAll('.ov-notice')].map(({ textContent }) => textContent)

test('an assignment that another window has deleted is there again with its parts and the new instructions', async () => {
  const { server, teacher, deleteEntry } = await begin()
  const made = await dataOf<Assignment>(teacher, 'POST /assignment/create', { name: 'Plants', tags: 'green' })
  const lesson = server.db.one<{ id: string }>(
    "SELECT id FROM drive_entry WHERE name = 'Fractions' AND object_type = 'LESSON'",
  )!
  await dataOf(teacher, 'POST /assignment/addResource', { id: lesson.id, assignmentId: made.id })
  // This lesson lies in the assignment's own folder and is deleted with it, whereas 'Fractions'
  // stays in the drive and is only linked. That is why the one is reported as lost below and the
  // other is among the resources again.
  const within = { name: 'Within', objectType: 'LESSON', parentId: made.categoryObjectId }
  await dataOf(teacher, 'POST /drive/createEmptyItem', within)
  const rubric = await dataOf(teacher, 'POST /rubric/save', RUBRIC)
  await dataOf(teacher, 'POST /assignment/saveRubric', { id: made.id, rubricId: rubric.id })
  await dataOf(teacher, 'POST /assignment/saveInstructions', { id: made.id, instructions: '<p>Read</p>' })
  const page = await show(new AssignmentBuilderPage({ params: [made.id!] }))
  await act(async () => page.module.leftPanel.selectItem('instructions'))
  const panel = page.module.rightPanel as InstructionsPanel
  await deleteEntry(made.categoryObjectId!)
  panel.instructions = '<p>Read and draw</p>'
  // The save succeeds although a part couldn't be brought back: the loss is told in a notice and
  // doesn't make the result false.
  expect(await act(() => page.module.save())).toBe(true)
  const loss = `Within: ${texts.security.errorCodes['error.setup.gone']}`
  expect(notices()).toEqual([texts.core.restored, loss])
  // The same panel object must still be there. A reload of the module would replace it, and with
  // it the place where the teacher is writing.
  expect(page.module.rightPanel).toBe(panel)
  // Asked for by the old id, so the assignment has come back as itself and not as a copy. The
  // name, tags and rubric were never touched in this page, yet have to be there too.
  expect(await dataOf(teacher, 'POST /assignment/fullyLoaded', { id: made.id })).toMatchObject({
    ...{ name: 'Plants', tags: 'green', instructions: '<p>Read and draw</p>' },
    rubric: { objectId: rubric.id },
    resources: [{ name: 'Fractions' }],
  })
})

/** A diary whose second page is open. */
async function openNotebook() {
  const { server, teacher, deleteEntry } = await begin()
  const names = { sectionName: 'One', pageName: 'First' }
  // A notebook has two ids: `objectId` is the one that notebook requests and the page's route
  // take, `categoryObjectId` the one by which the drive deletes it.
  const { objectId: notebookId, ...made } = await dataOf<WireNotebook & { categoryObjectId: string }>(
    teacher,
    'POST /notebook/createNotebook',
    { ...names, name: 'Diary' },
  )
  /** As another window does. */
  const save = (note: object) => dataOf<{ noteId: string }>(teacher, 'POST /notebook/saveNote', { notebookId, note })
  // The notes are one flat list, in this order: One, First, Two, Second. Sections and pages differ
  // by their type only, so the order decides what the tree shows beneath what.
  await save({ type: 'NOTE_SECTION', name: 'Two' })
  const { noteId: id } = await save({ name: 'Second', ...withText('<p>Snow</p>') })
  const page = await show(new NotebookBuilderPage({ params: [notebookId] }))
  const open = (noteId: string) => act(async () => page.module.leftPanel.selectItem(noteId))
  await open(id)
  // Looks up the panel at each call, because selecting another node puts another form there. The
  // form is returned so that a test can check later whether it is still the one in use.
  const change = async (values: object) => {
    const form = page.module.rightPanel as BuilderPropertyForm
    await act(async () => form._onFormChanged(values))
    return form
  }
  return {
    ...{ server, save, id },
    deleteNotebook: () => deleteEntry(made.categoryObjectId),
    deletePage: () => dataOf(teacher, 'POST /notebook/deleteNote', { notebookId, id }),
    change,
    openFirst: () => open(page.module.leftPanel.firstItem()!.id),
    rename: (name: string) => dataOf(teacher, 'POST /notebook/updateNotebook', { id: notebookId, name }),
    // Types and saves through the page, and returns what `save` resolved to. With `{}` nothing new
    // is typed, and what is still pending gets saved.
    async write(values: object) {
      server.wait(1)
      await change(values)
      return act(() => page.module.save())
    },
    // Reads what is stored, not what the page shows: the notebook's name first, then a pair of
    // name and text for each note in its order. A section has no text, so its pair ends in
    // undefined.
    async read() {
      const { name, notes } = await dataOf<WireNotebook>(teacher, 'POST /notebook/fetchNotebookDetail', {
        id: notebookId,
      })
      return [name, ...notes.map((note) => [note.name, note.components?.[0]?.blob?.content])]
    },
  }
}

/**
 * Finds a button by its label, title or text, which must match in full.
 */
async function press(text: string) {
  // A dialog's buttons may appear only a moment later, so the search is repeated until one is
  // found. The click stays outside the wait, or a retry could press twice.
  const button = await vi.waitFor(() => {
    const buttons = [...document.querySelectorAll<HTMLElement>('button, [role=button]')]
    const named = buttons.find((one) => [one.ariaLabel, one.title, one.textContent].includes(text))
    return named ?? expect.fail(`There is no button "${text}"`)
  })
  await act(async () => button.click())
}

/**
 * `BuilderTree` puts each node's name in a `bdi`, so this gives the names in the order in which
 * they are shown.
 */
const treeNames = () => [...document.querySelectorAll('[role=tree] bdi')].map(({ textContent }) => textContent)

/**
 * The shape in which a page's text is sent to the server; `read` takes it out of the same place.
 */
const withText = (content: string) => ({ components: [{ blob: { content } }] })

test('the tool that takes back all that is not saved asks first', async () => {
  const { change } = await openNotebook()
  const form = await change({ noteContent: '<p>Typed for an hour</p>' })
  await press(texts.notebook.builder.tool.resetBtnTT)
  // After a No the text must still be unsaved in the form. The tool is then pressed again, and
  // only the Yes may reset it.
  await press(texts.core.confirmation.noBtn)
  expect(form.isDirty?.()).toBe(true)
  await press(texts.notebook.builder.tool.resetBtnTT)
  await press(texts.core.confirmation.yesBtn)
  expect(form.isDirty?.()).toBe(false)
})

test('what is typed into a page of a notebook while the school moves it stays there without a question', async () => {
  const { change, write, read } = await openNotebook()
  // Taken before the spy replaces the method, so that the mock can still do the real move.
  const { moveNote } = NotebookService
  const typed = withResolvers<void>()
  // Holds the move back until `typed` is resolved. The typing below therefore surely falls between
  // the wish to move and the server's answer.
  vi.spyOn(NotebookService, 'moveNote').mockImplementation((...wish) => typed.promise.then(() => moveNote(...wish)))
  await press(texts.notebook.builder.tool.upBtnTT)
  const form = await change({ noteContent: '<p>Snow and ice</p>' })
  typed.resolve()
  await act(() => vi.waitFor(() => expect(treeNames()).toEqual(['Diary', 'One', 'First', 'Second', 'Two'])))
  // The form is still in the document, so it wasn't rebuilt when the tree changed, and no dialog
  // has opened. The selector ends in `dialog` to cover `alertdialog` too.
  expect([form.element?.isConnected, document.querySelector('[role$=dialog]')]).toEqual([true, null])
  expect(await write({})).toBe(true)
  // The move up has put Second before Two. Behind the notebook's name at index 0 come One and
  // First, so Second is now at index 3.
  expect((await read())[3]).toEqual(['Second', '<p>Snow and ice</p>'])
})

test('another form begins at its top, however far down the last one was left', async () => {
  const { openFirst } = await openNotebook()
  // The scrolled element belongs to the module and outlasts the forms within it. Without a reset
  // it would keep 300 for the next form.
  const panel = document.querySelector('.mod-panel > .ov-builder-module__body')!
  panel.scrollTop = 300
  await openFirst()
  expect(panel.scrollTop).toBe(0)
})

test('a notebook that another window has deleted is there again with all its pages, and is written on', async () => {
  const { save, deleteNotebook, write, read } = await openNotebook()
  // Stored after the page was opened, by the other window. It has to come back as well, so
  // restoring can't rest on the page that is being edited alone.
  await save({ name: 'Third', ...withText('<p>Hail</p>') })
  await deleteNotebook()
  // The first save brings the notebook back, and the second has to work on what came back. Only
  // 'Rain' remains, in the same note.
  for (const text of ['Mist', 'Rain']) expect(await write({ noteContent: `<p>${text}</p>` })).toBe(true)
  expect(await read()).toEqual([
    'Diary',
    ['One', undefined],
    ['First', ''],
    ['Two', undefined],
    ['Second', '<p>Rain</p>'],
    ['Third', '<p>Hail</p>'],
  ])
})

test('a page of a notebook that only gets another name undoes nothing that another window does', async () => {
  const { server, save, id, deletePage, write, read } = await openNotebook()
  // Takes the place of the question whether a newer text from elsewhere may be replaced, and
  // answers No at first. Counting its calls shows which saves run into a conflict.
  const askToReplace = vi.fn(async () => false)
  Object.assign(LaterSaves, { askToReplace })
  // Two names in a row, so that the second save starts from what the first one stored. The page's
  // own earlier save must not look like somebody else's change.
  for (const name of ['Weather', 'Winter']) expect(await write({ name })).toBe(true)
  expect(await write({ noteContent: '<p>Snow &amp; ice</p>' })).toBe(true)
  server.wait(1)
  // From here on the stored text is newer than the one the page was opened with, while the page
  // still shows its own.
  await save({ id, name: 'Winter', ...withText('<p>Frost</p>') })
  // Only the name is changed, so the other window's text isn't at stake: nothing is asked, and
  // 'Frost' must survive the save.
  expect(await write({ name: 'January' })).toBe(true)
  expect(askToReplace).not.toHaveBeenCalled()
  // Now the text itself is changed on top of a version that is out of date. The question comes
  // once, its No makes the save return false, and the server keeps 'January' with 'Frost'.
  expect(await write({ noteContent: '<p>Thaw</p>' })).toBe(false)
  expect(askToReplace).toHaveBeenCalledOnce()
  expect((await read()).at(-1)).toEqual(['January', '<p>Frost</p>'])
  // The refused text is still pending in the form, so saving again without typing is enough once
  // the answer is Yes.
  askToReplace.mockResolvedValue(true)
  expect(await write({})).toBe(true)

  // Even a mere change of name has to bring a deleted page back whole: its text 'Thaw' is expected
  // along with the new name.
  await deletePage()
  expect(await write({ name: 'Spring' })).toBe(true)
  expect((await read()).at(-1)).toEqual(['Spring', '<p>Thaw</p>'])
})

test('other tags of a notebook leave the name that another window has given it', async () => {
  const { openFirst, rename, write, read } = await openNotebook()
  await openFirst()
  // The page still holds the name 'Diary' at this point. If the save sent it along with the tags,
  // it would undo the new name.
  await rename('Travel diary')
  expect(await write({ tags: 'weather' })).toBe(true)
  expect((await read())[0]).toBe('Travel diary')
})

test('a course that another window has deleted is there again as it is written', async () => {
  const { teacher, deleteEntry } = await begin()
  const { id } = await dataOf(teacher, 'POST /course/create', { name: 'Maths' })
  const page = await show(new CourseBuilderPage({ params: [id] }))
  const form = page.module.rightPanel as BuilderPropertyForm
  // The form is open already and isn't told of the deletion. It learns of it only through the
  // save.
  await deleteEntry(id)
  await act(async () => form._onFormChanged({ description: 'All of it' }))
  expect(await act(() => page.module.save())).toBe(true)
  expect(notices()).toEqual([texts.core.restored])
  // The form must end up at rest: the new text is in it and nothing counts as unsaved, although
  // the save went by way of a restored course.
  expect([form.values.description, page.module.isUnsaved]).toEqual(['All of it', false])
})

test.each([
  ['a course', CourseBuilderPage, 'POST /course/create'],
  ['an assignment', AssignmentBuilderPage, 'POST /assignment/create'],
] as const)('what two windows write into the description of %s stays, also as one goes on', async (_, Page, route) => {
  const { teacher } = await begin()
  const { id } = await dataOf<{ id: string }>(teacher, route, { name: 'Maths' })
  const page: BuilderPage = await show(new Page({ params: [id] }))
  // Written after the page was opened, so the form still starts from an empty description and
  // knows nothing of this text.
  await dataOf(teacher, 'POST /drive/updateItemDetail', { id, description: 'An evening of notes' })
  const { leftPanel: tree } = page.module
  // The top node stands for the item itself, and its panel is the property form that holds the
  // description.
  await act(async () => tree.selectItem(tree.source.items[0]!.id))
  const form = page.module.rightPanel as BuilderPropertyForm
  // In the first round both windows have written, so 'Rulers' is put on a line below the other
  // text. The form takes this merged text over as its new starting point. In the second round
  // nobody else has written since, so the edited text is stored exactly as typed and nothing is
  // appended twice.
  for (const [typed, stored] of [
    ['Rulers', 'An evening of notes\nRulers'],
    ['An evening of notes, Rulers', 'An evening of notes, Rulers'],
  ]) {
    await act(async () => form._onFormChanged({ description: typed }))
    expect(await act(() => page.module.save())).toBe(true)
    expect([form.values.description, form.isDirty()]).toEqual([stored, false])
    expect(await dataOf(teacher, 'POST /drive/getItemDetail', { id })).toMatchObject({ description: stored })
  }
})

test.each([
  ['course', CourseBuilderPage],
  ['bundle', PackBuilderPage],
  ['assignment', AssignmentBuilderPage],
  ['notebook', NotebookBuilderPage],
] as const)('a new %s keeps what is typed until the stored one has come, and saves it next', async (_, Page) => {
  const { server } = await begin()
  const page: BuilderPage = await show(new Page({}))
  const form = page.module.rightPanel as BuilderPropertyForm
  const type = (values: object) => act(async () => form._onFormChanged(values))
  // The spy lets the call through and only tells when the stored entity has arrived. The call for
  // the empty new entity came earlier and isn't counted.
  const arrival = vi.spyOn(page, '_renderEntity')
  await type({ name: 'Maths' })
  // Not awaited, so that the next change is typed while the first save is still under way.
  const saving = page.module.save()
  await type({ tags: 'while it is stored' })
  expect(await act(() => saving)).toBe(true)
  // The first save gives the page its id, upon which it fetches the entity anew. This change falls
  // into that fetch and must not be overwritten by its answer.
  await type({ tags: 'while it is fetched' })
  await act(() => vi.waitFor(() => expect(arrival).toHaveBeenCalled()))
  // The form is the same object as before: an entity that arrives for one already stored is
  // settled into the open form and not loaded afresh.
  expect([page.module.rightPanel, form.values.tags]).toEqual([form, 'while it is fetched'])
  // What was typed last has not been stored yet, so both the module and the header's button have
  // to know that there is something to save.
  expect([page.module.isUnsaved, page.header._canSave]).toEqual([true, true])
  // Fetching again after the first save doesn't set the state back to 'loading', so no spinner
  // covers the work.
  expect(page.element!.querySelector('.p-icon-spinner')).toBeNull()
  expect(await act(() => page.module.save())).toBe(true)
  expect(
    server.db.one("SELECT json_extract(properties, '$.tags') AS tags FROM drive_entry WHERE name = 'Maths'"),
  ).toEqual({
    tags: 'while it is fetched',
  })
})

// Each case gives the ids to delete, in order. It matters whether the unit goes by itself, along
// with its course, or first by itself and then its course as well.
test.each([
  ['alone', (_: string, unit: string) => [unit]],
  ['with its course', (course: string) => [course]],
  ['before its course', (course: string, unit: string) => [unit, course]],
])('a unit that another window has deleted %s is there again as it is written, in its place', async (_, doomed) => {
  const { teacher, deleteEntry } = await begin()
  const { id } = await dataOf(teacher, 'POST /course/create', { name: 'Maths' })
  const unit = async (name: string) =>
    (await dataOf(teacher, 'POST /unit/create', { name, duration: 1, parentCategoryObjectId: id })).id!
  // The units are created one after the other, so 'Sets' is the first in the course. Only its id
  // is needed; 'Sums' is there to show whether the place is kept.
  const [unitId] = [await unit('Sets'), await unit('Sums')]
  const page = await show(new CourseBuilderPage({ params: [id] }))
  await act(async () => page.module.leftPanel.selectItem(unitId))
  for (const gone of doomed(id, unitId)) await deleteEntry(gone)
  await act(async () => (page.module.rightPanel as BuilderPropertyForm)._onFormChanged({ description: 'All of it' }))
  expect(await act(() => page.module.save())).toBe(true)
  const { units } = await dataOf<{ units: object[] }>(teacher, 'POST /drive/getItemDetail', { id })
  // Arrays must agree in length here, so the check also rules out a second 'Sets' beside the
  // restored one, and a restored unit that is put at the end.
  expect(units).toMatchObject([{ name: 'Sets', description: 'All of it' }, { name: 'Sums' }])
})

test.each([
  ['rubric', RubricBuilderPage, RUBRIC, 'POST /rubric/save'],
  ['badge', BadgeBuilderPage, BADGE, 'POST /badge/save'],
] as const)('a %s that another window has deleted is there again as it is written', async (_, Page, record, route) => {
  const { server, teacher, deleteEntry } = await begin()
  const made = await dataOf<{ id: string; categoryObjectId: string }>(teacher, route, record)
  // These pages are React components and not a `BuilderPage`, so `show` doesn't fit them. The
  // tests reach their state and methods through a ref instead.
  const page = createRef<ThreeColumnModulePage>()
  // The two page classes are given one common type, so that the same JSX can render either.
  const Shown = Page as unknown as ComponentType<{ ref: typeof page; params: string[] }>
  await render(<Shown ref={page} params={[made.id]} />)
  await vi.waitFor(() => expect(page.current?.state.entity).toBeDefined())
  await deleteEntry(made.categoryObjectId)
  page.current!.setState({ entity: { ...page.current!.state.entity, name: 'Better' } })
  await vi.waitFor(() => expect(page.current!.state.entity?.name).toBe('Better'))
  await page.current!.savePendingChanges()
  // Looked up by the old object id: the entry itself is no longer marked as deleted, and it
  // carries the new name.
  const stored = server.db.one('SELECT name, deleted FROM drive_entry WHERE object_id = ?', made.id)
  expect([stored, notices()]).toEqual([{ name: 'Better', deleted: 0 }, [texts.core.restored]])
  expect(page.current!.state.isModified).toBe(false)
})

test.each([
  ['rubric', RubricBuilderPage],
  ['badge', BadgeBuilderPage],
] as const)('a new %s outlasts a page that the tablet has thrown away, until it is saved', async (_, Page) => {
  await begin()
  // A page that is thrown away hears nothing of it.
  const open = async () => {
    const page = createRef<ThreeColumnModulePage>()
    const Shown = Page as unknown as ComponentType<{ ref: typeof page; params: string[] }>
    // With 'directory' in the place of an id the page makes a new entity. Earlier pages aren't
    // unmounted first, so none of them gets a chance to hand anything over as it closes.
    await render(<Shown ref={page} params={['directory']} />)
    await vi.waitFor(() => expect(page.current?.state.entity).toBeDefined())
    return page.current!
  }
  const first = await open()
  await act(async () => first.setState({ entity: { ...first.state.entity, name: 'Essays' }, isModified: true }))
  const again = await open()
  // The second page has got the name from what the first one left in the browser, and it counts as
  // modified, since the server doesn't have it yet.
  expect(again.state).toMatchObject({ entity: { name: 'Essays' }, isModified: true })
  // The browser has nothing of the first one by now.
  await act(async () => first.setState({ isModified: false }))
  // Saved by the second page, the draft must be used up. The third page opened below therefore
  // begins with an empty name and nothing to save.
  await again.savePendingChanges()
  await vi.waitFor(() => expect(again.state.isModified).toBe(false))
  expect((await open()).state).toMatchObject({ entity: { name: '' }, isModified: false })
})

test('the properties of a new badge stay open as it is stored while they are written', async () => {
  await begin()
  const page = createRef<BadgeBuilderPage>()
  await render(<BadgeBuilderPage ref={page} params={['directory']} />)
  await vi.waitFor(() => expect(page.current?.state.entity).toBeDefined())
  const type = (changes: object) => act(async () => page.current!.handlePropertiesDidChange(changes))
  await type({ name: 'Star' })
  // Kept from before the save. If the form were built anew when the id arrives, this element would
  // no longer be in the document and the teacher would lose the cursor.
  const field = document.querySelector<HTMLInputElement>('[name=name]')!
  const saving = page.current!.savePendingChanges()
  // Typed after the save has begun, so it isn't part of what was sent. The page has to take the id
  // from the answer but keep this description, and remain modified.
  await type({ description: 'For whoever helps' })
  await act(() => saving)
  expect(page.current!.state.entity).toMatchObject({ id: expect.any(String), description: 'For whoever helps' })
  expect([field.isConnected, page.current!.state.isModified]).toEqual([true, true])
})

test('a badge that is saved again during its first save is stored once, and with the latest changes', async () => {
  const { server } = await begin()
  const page = createRef<BadgeBuilderPage>()
  await render(<BadgeBuilderPage ref={page} params={['directory']} />)
  await vi.waitFor(() => expect(page.current?.state.entity).toBeDefined())
  const saves: Promise<void>[] = []
  for (const name of ['Lantern', 'Lantern bearer']) {
    await act(async () => page.current!.handlePropertiesDidChange({ name }))
    // The promise is collected and not awaited, so the second save starts while the badge has no
    // id yet. Sent on its own, it would create a second badge.
    saves.push(page.current!.savePendingChanges())
  }
  await act(() => Promise.all(saves))
  // The pattern matches both names, so a leftover 'Lantern' beside 'Lantern bearer' would show up
  // here.
  const stored = server.db.all("SELECT name FROM drive_entry WHERE name LIKE 'Lantern%'")
  expect([stored, page.current!.state.isModified]).toEqual([[{ name: 'Lantern bearer' }], false])
})

test('a rubric by which a colleague has scored since it was opened can be unlocked without losing what was changed', async () => {
  const { server } = await begin()
  const { objectId } = entryNamed(server.db, 'Explaining a calculation')
  const page = createRef<RubricBuilderPage>()
  await render(<RubricBuilderPage ref={page} params={[objectId]} />)
  await vi.waitFor(() => expect(page.current?.state.entity).toBeDefined())
  // Makes the page believe that it opened the rubric before anyone had scored by it, while the
  // server knows better. The same state goes in as `savedEntity`, so only the missing row counts
  // as a change.
  const opened = { ...page.current!.state.entity!, usedInGradedAssignment: false }
  const entity = { ...opened, table: opened.table.slice(1) }
  await act(async () => page.current!.setState({ entity, savedEntity: opened, isModified: true }))
  // The server refuses because the rubric is in use. The page then takes over just that fact and
  // keeps the changed table, so the unlock tool can be offered.
  expect(await page.current!.handleSaveDidClick()).toBe(false)
  await vi.waitFor(() => expect(page.current!.state.entity).toEqual({ ...entity, usedInGradedAssignment: true }))
  await press(texts.rubric.builder.toolbar.toolTips.unlock)
  await press(texts.rubric.builder.toolbar.unlock.confirmation.yes)
  // Of a page that is thrown away, only the changes come back: she may have scored by it since.
  const again = createRef<RubricBuilderPage>()
  await render(<RubricBuilderPage ref={again} params={[objectId]} />)
  await vi.waitFor(() => expect(again.current?.state.isModified).toBe(true))
  // The shortened table comes back from the draft, but the lock comes from the server. The consent
  // given on the first page isn't carried over, so a reopened page has to ask for it again.
  const locked = { table: entity.table, usedInGradedAssignment: true, deleteGradedRubrics: false }
  expect(again.current!.state.entity).toMatchObject(locked)
  // The first page, where the unlocking was confirmed, can now save what was refused before.
  expect(await page.current!.handleSaveDidClick()).toBe(true)
})

test('what is changed in a new rubric while it is stored stays, and only that is new at the next save', async () => {
  const { teacher } = await begin()
  const page = createRef<RubricBuilderPage>()
  await render(<RubricBuilderPage ref={page} params={['directory']} />)
  await vi.waitFor(() => expect(page.current?.state.entity).toBeDefined())
  // Each edit works on the state as it is at that moment. An edit of an entity captured earlier
  // would drop what the save has put in meanwhile.
  const change = (edit: (rubric: GroomedRubric) => GroomedRubric) =>
    act(async () => page.current!.setState(({ entity }) => ({ entity: edit(entity!), isModified: true })))
  // Reads the stored rows as pairs of id and text. The first criterion is left out, as it is the
  // header.
  const read = async () => {
    const { criteriaList = [] } = await dataOf<Rubric>(teacher, 'POST /rubric/find', {
      id: page.current!.state.entity!.id,
    })
    return criteriaList.slice(1).map(({ id, teacherText }) => [id, teacherText])
  }
  // Column -1 stands for the row's own text, which is stored as its `teacherText`, and not for one
  // of its ratings.
  await change((rubric) => changeCell({ ...rubric, name: 'Essays' }, { row: 0, column: -1 }, { teacher: 'Spelling' }))
  const field = document.querySelector('.ov-rubric-editor [contenteditable]')!
  const saving = page.current!.handleSaveDidClick()
  // The new row goes in at 0 and pushes 'Spelling' down to 1, which is why the next change
  // addresses row 1. Both happen before the page has learned the ids of the stored rows.
  await change((rubric) => insertRow({ rubric, active: { row: 0, column: -1 } }, 0, 7)!.rubric)
  await change((rubric) => changeCell(rubric, { row: 1, column: -1 }, { teacher: 'Spelling and style' }))
  expect(await saving).toBe(true)
  expect([field.isConnected, page.current!.state.isModified]).toEqual([true, true])
  const [spelling, ...others] = await read()
  expect(await page.current!.handleSaveDidClick()).toBe(true)
  // 'Spelling' has moved and been rewritten, yet keeps the id from its first save, and the
  // inserted row gets one of its own. If the ids were handed out by position, the empty row would
  // have taken that of 'Spelling'.
  expect(await read()).toEqual([[expect.any(String), ''], [spelling![0], 'Spelling and style'], ...others])
  expect(page.current!.state.isModified).toBe(false)
})

test('a row of a rubric comes back also while the rubric is saved without it', async () => {
  const { teacher } = await begin()
  const [header, row] = RUBRIC.criteriaList
  const record = { ...RUBRIC, criteriaList: [header, row, { ...row, teacherText: 'Style' }] }
  const { id } = await dataOf<{ id: string }>(teacher, 'POST /rubric/save', record)
  const page = createRef<RubricBuilderPage>()
  await render(<RubricBuilderPage ref={page} params={[id]} />)
  await vi.waitFor(() => expect(page.current?.state.entity).toBeDefined())
  const field = [...document.querySelectorAll('.ov-rubric-editor [contenteditable]')].at(-1)!
  // The delete tool works on the row that has the focus. The event is sent by hand and has to
  // bubble to reach listeners further up.
  await act(async () => field.dispatchEvent(new FocusEvent('focusin', { bubbles: true })))
  await press(texts.rubric.builder.toolbar.toolTips.deleteRow)
  expect(page.current!.state.entity?.table).toHaveLength(1)
  // The save is started with one row, and the undo comes while it is under way.
  const saving = page.current!.handleSaveDidClick()
  await press(texts.core.undo)
  expect(await saving).toBe(true)
  await vi.waitFor(() => expect(page.current!.state.entity?.table).toHaveLength(2))
  // The row is back on the page but wasn't in what was sent, so the page must count as modified
  // although the save has succeeded. Otherwise the row would be missing at the next opening.
  expect(page.current!.state.isModified).toBe(true)
})
