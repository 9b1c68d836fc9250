// @vitest-environment happy-dom
import '#builder/testing/render.ts'
import { expect, onTestFinished, test, vi } from 'vitest'
import { openTestPage } from '#foundation/rest/testPage.ts'
import { NotebookService } from '../model/NotebookService.ts'
import { leftNotes, storeLeftNotes } from './leftNotes.ts'
import { NotebookNoteEditor } from './NotebookNoteEditor.tsx'
import { storeWaitingNotes } from './waitingNotes.ts'

// Vitest lifts this call above the imports, so the editor and `leftNotes` both get the mocked
// question instead of a dialog.
vi.mock('#ui-kit/modals/askToDiscard.ts')
// The form draws whenever the school answers.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', false)

/** An editor outside a class, whose user has saved "Day 1" into "Fractions". */
async function openEditor() {
  const { server, signIn } = await openTestPage()
  await signIn()
  server.db.run('DELETE FROM note')
  // The draft's key contains the user's id, so this has to follow `signIn`. A draft left under the
  // same key would be put into the form by `restoreDraft`.
  leftNotes.remove(null)
  const open = async () => {
    // Without `studentEnrolled`, `init` sets the section to null, which is the key that was
    // emptied above.
    const opened = new NotebookNoteEditor({ sectionId: 'not enrolled', studentEnrolled: false })
    onTestFinished(() => opened.destroy())
    await opened.render(document.body)
    return opened
  }
  const editor = await open()
  // Setting the fields directly passes by the focus handlers, so `isNaming` stays false and
  // `endNaming` doesn't look for the names. The promise also resolves when nothing could be
  // stored.
  const save = (form: Partial<NotebookNoteEditor>) => Object.assign(editor, form)._onSaveClick()
  await save({ notebookName: 'Fractions', pageName: 'Day 1', noteContent: 'Halves' })
  // Reads the database and not the form, in the order in which the pages were created:
  // "Fractions/Day 1: Halves" after `openEditor`.
  const stored = () =>
    server.db
      .all<{ page: string }>(
        `SELECT drive_entry.name || '/' || note.name || ': ' || (components ->> '$[0].blob.content') AS page
         FROM note JOIN drive_entry ON drive_entry.id = entry_id WHERE section_id IS NOT NULL ORDER BY note.rowid`,
      )
      .map(({ page }) => page)
  return { server, editor, open, save, stored }
}

const lastNotice = () => [...document.querySelectorAll('.ov-notice')].at(-1)?.textContent

test('saving again changes the page; a new page joins it; another name begins a notebook', async () => {
  const { editor, save, stored } = await openEditor()
  expect([lastNotice(), editor.isDirty()]).toEqual(['Saved in your new notebook “Fractions”.', false])
  await save({ noteContent: 'Quarters' })
  expect(lastNotice()).toBe('Fractions updated successfully.')
  editor._clearPageName()
  // A name of blanks counts as none: `store` returns before it sends anything, and "Eighths" stays
  // in the form for the next save.
  await save({ pageName: '  ', noteContent: 'Eighths' })
  await save({ pageName: 'Day 2' })
  await save({ notebookName: 'Diary' })
  expect(stored()).toEqual(['Fractions/Day 1: Quarters', 'Fractions/Day 2: Eighths', 'Diary/Day 2: Eighths'])
})

test('unsaved text stays when the save fails, and when the student will not drop it', async () => {
  const { editor, save } = await openEditor()
  vi.spyOn(NotebookService, 'quickCreateNotebook').mockRejectedValue('down')
  // `store` catches the failure and resolves with false. `storeOwnPage` then gives up instead of
  // trying again, so neither selection below may replace the form.
  await save({ noteContent: 'Halves and thirds' })
  expect(lastNotice()).toContain('There was an error saving')
  await editor._onNotebookSelect({ id: 'other', name: 'Other' })
  await editor._onNoteSelect({ id: 'other' })
  expect(editor).toMatchObject({ notebookName: 'Fractions', pageName: 'Day 1', noteContent: 'Halves and thirds' })
})

test.each<[string, (editor: NotebookNoteEditor) => unknown]>([
  ['another page', (editor) => editor._onNoteSelect({ id: 'other', name: 'Day 2' })],
  ['a new page', ({ actionSet }) => (actionSet as Record<string, { handler: () => unknown }>).ADD_NEW_PAGE!.handler()],
])('what is typed until %s takes the form is stored, too', async (_, leave) => {
  const { editor, stored } = await openEditor()
  editor.noteContent = 'Halves, thirds'
  const store = NotebookService.quickCreateNotebook
  // The first request already carries "Halves, thirds" when the form grows. After it the text is
  // still unsaved, so the loop in `storeOwnPage` or `mayLeaveText` saves again, this time through
  // the real method.
  vi.spyOn(NotebookService, 'quickCreateNotebook').mockImplementationOnce((...sent) => {
    editor.noteContent += ', quarters'
    return store(...sent)
  })
  await leave(editor)
  expect([stored(), editor.noteContent]).toEqual([['Fractions/Day 1: Halves, thirds, quarters'], ''])
})

test('what is written outlives its notebook, which another window has deleted', async () => {
  const { server, editor, save, stored } = await openEditor()
  const other = await server.signIn('teacher')
  const { id } = server.db.one<{ id: string }>(
    "SELECT id FROM drive_entry WHERE name = 'Fractions' AND object_type = 'NOTEBOOK'",
  )!
  // The editor isn't told: its `activeNotebook` still has the id of the deleted notebook when it
  // saves.
  await other('POST /drive/delete', [{ id }])
  await save({ noteContent: 'Halves and thirds' })
  expect([stored(), editor.isDirty()]).toEqual([['Fractions/Day 1: Halves and thirds'], false])
})

test('another text under another name leaves the page before as it was', async () => {
  const { editor, save, stored } = await openEditor()
  await save({ pageName: 'Day 2', noteContent: 'Prisms' })
  // The text may also be there before its name.
  editor.noteContent = 'Lenses'
  await expect.poll(() => editor.isSaving).toBe(false)
  // "Lenses" has replaced "Prisms" while the form still said "Day 2". With the new name it goes to
  // a page of its own.
  await save({ pageName: 'Day 3' })
  expect(stored()).toEqual(['Fractions/Day 1: Halves', 'Fractions/Day 2: Prisms', 'Fractions/Day 3: Lenses'])
})

test('of two pages with one name, as in two sections, the chosen one takes the text', async () => {
  const { editor, save, stored } = await openEditor()
  const { id } = editor.activeNotebook!
  const { noteId } = await NotebookService.saveNote(id, { type: 'NOTE_SECTION', name: 'Section 2' })
  await NotebookService.saveNote(id, { type: 'NOTE', name: 'Day 1', segment: { id: noteId! } })
  // The pages were added behind the editor's back. `loadPages` leaves the section itself out of
  // `pages`, so index 1 is the second "Day 1".
  await editor.loadFullNotebook(id)
  await editor._onNoteSelect(editor.pages[1]!)
  const [, pageField] = editor.element!.querySelectorAll('[role=combobox]')
  // React hears `focusout` as a blur, which runs `endNaming`. A search by name alone would find
  // the first "Day 1" there and leave the chosen page.
  pageField!.dispatchEvent(new FocusEvent('focusout', { bubbles: true }))
  await save({ noteContent: 'Thirds' })
  expect(stored()).toEqual(['Fractions/Day 1: Halves', 'Fractions/Day 1: Thirds'])
})

test.each(['chosen', 'typed'])('a text finds its notebook and its page after it was written, %s', async (way) => {
  const { editor, save, stored } = await openEditor()
  editor._clearForm()
  editor.noteContent = '<p>Thirds</p>'
  if (way === 'typed') await save({ notebookName: 'fractions', pageName: 'day 1' })
  else {
    // The text has no place yet, so it survives both selections: the page brings "Halves", and
    // `_onNoteSelect` appends "<p>Thirds</p>" to it.
    await editor._onNotebookSelect(editor.notebooks[0]!)
    await editor._onNoteSelect(editor.pages[0]!)
    await save({})
  }
  expect(stored()).toEqual(['Fractions/Day 1: Halves<p>Thirds</p>'])
  expect(editor.noteContent).toBe('Halves<p>Thirds</p>')
})

test('what is written is stored by itself, but for a text that takes the place of another', async () => {
  // Has to come before the editor is opened, so that the delay of its autosave runs on the faked
  // timer. The 5000 ms below exceed `SAVING_PAUSE`.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const { editor, stored } = await openEditor()
  const write = (noteContent: string) => {
    editor.noteContent = noteContent
    vi.advanceTimersByTime(5000)
  }
  write('Halves, quarters')
  await expect.poll(stored).toEqual(['Fractions/Day 1: Halves, quarters'])
  // The row can be there before the editor has its answer, and `saveByItself` does nothing while
  // `isSaving` is true.
  await expect.poll(() => editor.isSaving).toBe(false)
  write('Something new')
  expect(editor.isSaving).toBe(false)
})

test('the end of a lesson puts notes without a name into the notebook of the class, and keeps both texts of a page', async () => {
  const { editor, open, stored } = await openEditor()
  // `finishName` completes "da" to "Day 1", as it is the beginning of the page's own name. The new
  // text replaces "Halves" in the form, so it is sent without `cleanNote` and joins the stored
  // text.
  Object.assign(editor, { noteContent: '<p>And the bell rings</p>', pageName: 'da' })
  editor.destroy()
  await storeLeftNotes('Maths 5B')
  expect(stored()).toEqual(['Fractions/Day 1: Halves<p>And the bell rings</p>'])

  // `storeLeft` has removed the draft, so the form begins empty.
  const next = await open()
  expect(next).toMatchObject({ notebookName: '', noteContent: '' })
  next.noteContent = 'Unnamed'
  next.destroy()
  // With both names empty, the class name becomes the notebook's and today's long date the page's.
  await storeLeftNotes('Maths 5B')
  expect(stored()[1]).toMatch(/^Maths 5B\/\w+ \d+, \d{4}: Unnamed$/)
})

test('notes that the school could not take at the end of a lesson are stored by the next page, and once', async () => {
  const { editor, stored } = await openEditor()
  editor.noteContent = '<p>And the bell rings</p>'
  editor.destroy()
  // Each attempt fails until `mockRestore`, so the note keeps its key in `localStorage`.
  const lost = vi.spyOn(NotebookService, 'quickCreateNotebook').mockRejectedValue(new TypeError('Failed to fetch'))
  await storeLeftNotes('Maths 5B')
  expect(stored()).toEqual(['Fractions/Day 1: Halves'])
  lost.mockRestore()
  // The first call enters its keys in `underWay` before it waits for anything, so the second skips
  // them. The call after these finds the key removed.
  await Promise.all([storeWaitingNotes(), storeWaitingNotes()])
  await storeWaitingNotes()
  expect(stored()).toEqual(['Fractions/Day 1: Halves<p>And the bell rings</p>'])
})

test('a form that is opened again shows what its page has become meanwhile', async () => {
  const { server, editor, open } = await openEditor()
  editor.destroy()
  server.db.run("UPDATE note SET components = json_set(components, '$[0].blob.content', 'Homework')")
  const next = await open()
  // `render` doesn't wait for `restoreDraft`: the draft's "Halves" may show until the pages are
  // loaded. The fresh page replaces it only because the draft has no unsaved text.
  await expect.poll(() => next.noteContent).toBe('Homework')
})

test('a loaded notebook offers its pages with their texts', async () => {
  const { editor } = await openEditor()
  await editor.loadFullNotebook(editor.notebooks[0]!.id)
  // Nothing is unsaved after `loadFullNotebook` has cleared the form, so the page is shown without
  // a save. Its text comes from the first component, by `fromSchema`.
  await editor._onNoteSelect(editor.pages[0]!)
  expect(editor).toMatchObject({ pages: [{ name: 'Day 1' }], notebookName: 'Fractions', noteContent: 'Halves' })
})
