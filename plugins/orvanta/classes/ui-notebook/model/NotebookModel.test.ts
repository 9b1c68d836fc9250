/*
 * Follows a page and a notebook from the stored shape to the one that is edited, and a page back
 * again. The text has to leave and re-enter by the first component, and the one mixed list has to
 * come out as sections with their pages.
 */
import { expect, test } from 'vitest'
import { NotebookModel } from './NotebookModel.ts'
import { NoteModel } from './NoteModel.ts'
import { NotebookSchema, NoteSchema } from './notebookSchemas.ts'

test("a page's text comes from its first component, and goes back only there", () => {
  const components = [
    { id: 'first', type: 'IMAGE', blob: { content: 'old' } },
    { id: 'second', blob: { content: 'kept' } },
  ]
  const wire = NoteSchema({ id: 'page', components })
  // toEqual passes over keys that are undefined, so fields that the wire lacks needn't be listed
  // here.
  expect(NoteModel.fromSchema(wire)).toEqual({ id: 'page', type: 'NOTE', noteContent: 'old' })
  const sent = NoteModel({ ...wire, noteContent: 'new' }).toSchema()
  expect(sent.components).toMatchObject([{ id: 'first', type: 'TEXT', blob: { content: 'new' } }, components[1]!])
  expect(sent).not.toHaveProperty('noteContent')
})

test('an empty page has an empty text, and is sent with one component', () => {
  const fresh = NoteModel.fromSchema({})
  expect(fresh).toEqual({ type: 'NOTE', noteContent: '' })
  expect(NoteModel(fresh).toSchema().components).toMatchObject([{ type: 'TEXT', blob: { content: '' } }])
})

test('pages find their sections by id, and one without a section is left out', () => {
  const page = (id: string, sectionId: string) => ({ id, segment: { id: sectionId } })
  const section = (id: string) => ({ id, type: 'NOTE_SECTION' })
  // Page 'a' stands before its section, so the order of the list can't matter. The pages name no
  // type and rely on the schema's default.
  const notes = [page('a', 'two'), section('one'), section('two'), page('b', 'two'), page('c', 'gone')]
  const notebook = NotebookModel.fromSchema(NotebookSchema({ notes }))
  expect(notebook).toMatchObject({
    objectType: 'NOTEBOOK',
    sectionNotes: [
      { id: 'one', notes: [] },
      { id: 'two', notes: [{ id: 'a' }, { id: 'b' }] },
    ],
  })
  expect(notebook).not.toHaveProperty('notes')
})
