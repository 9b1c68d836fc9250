// @vitest-environment happy-dom
import '#builder/testing/render.ts'
import { expect, onTestFinished, test, vi } from 'vitest'
import { openTestPage } from '#foundation/rest/testPage.ts'
import { askToDiscard } from '#ui-kit/modals/askToDiscard.ts'
import { NotebookService } from '../model/NotebookService.ts'
import { NotebookNoteEditor } from './NotebookNoteEditor.tsx'

vi.mock('#ui-kit/modals/askToDiscard.ts')

/** An editor outside a class, whose user has saved "Day 1" into "Fractions". */
async function openEditor() {
  const { server, signIn } = await openTestPage()
  await signIn()
  server.db.run('DELETE FROM note')
  const editor = new NotebookNoteEditor({ sectionId: 'not enrolled', studentEnrolled: false })
  onTestFinished(() => editor.destroy())
  const save = (form: Partial<NotebookNoteEditor>) => Object.assign(editor, form)._onSaveClick()
  await save({ notebookName: 'Fractions', pageName: 'Day 1', noteContent: 'Halves' })
  const stored = () =>
    server.db
      .all<{ page: string }>(
        `SELECT drive_entry.name || '/' || note.name || ': ' || (components ->> '$[0].blob.content') AS page
         FROM note JOIN drive_entry ON drive_entry.id = entry_id WHERE section_id IS NOT NULL ORDER BY note.rowid`,
      )
      .map(({ page }) => page)
  return { editor, save, stored }
}

const lastNotice = () => [...document.querySelectorAll('.ov-notice')].at(-1)?.textContent

test('saving again changes the page; a new page joins it; another name begins a notebook', async () => {
  const { editor, save, stored } = await openEditor()
  expect([lastNotice(), editor.isDirty()]).toEqual(['Fractions created successfully.', false])
  await save({ noteContent: 'Quarters' })
  expect(lastNotice()).toBe('Fractions updated successfully.')
  editor._clearPageName()
  await save({ pageName: '  ', noteContent: 'Eighths' })
  await save({ pageName: 'Day 2' })
  await save({ notebookName: 'Diary' })
  expect(stored()).toEqual(['Fractions/Day 1: Quarters', 'Fractions/Day 2: Eighths', 'Diary/Day 2: Eighths'])
})

test('unsaved text stays when the save fails, and when the student will not drop it', async () => {
  const { editor, save } = await openEditor()
  vi.spyOn(NotebookService, 'quickCreateNotebook').mockRejectedValueOnce('down')
  await save({ noteContent: 'Thirds' })
  expect(lastNotice()).toContain('There was an error saving')
  vi.mocked(askToDiscard).mockResolvedValue(false)
  await editor._onNotebookSelect({ id: 'other', name: 'Other' })
  await editor._onNoteSelect({ id: 'other' })
  await editor._onCancelClick()
  expect(editor).toMatchObject({ notebookName: 'Fractions', pageName: 'Day 1', noteContent: 'Thirds' })
})

test('a loaded notebook offers its pages with their texts', async () => {
  const { editor } = await openEditor()
  await editor.loadFullNotebook(editor.notebooks[0]!.id)
  await editor._onNoteSelect(editor.pages[0]!)
  expect(editor).toMatchObject({ pages: [{ name: 'Day 1' }], notebookName: 'Fractions', noteContent: 'Halves' })
})
