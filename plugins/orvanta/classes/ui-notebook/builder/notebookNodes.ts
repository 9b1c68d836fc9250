import type { BuilderNode } from '#assignments/frame/BuilderTree.tsx'
import { NEW_ITEM_ID } from '#drive/details/DriveItemForm.tsx'
import { OBJECT_TYPES } from '#foundation/constants/DRIVE_CONSTANTS.ts'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import type { Notebook } from '../model/NotebookModel.ts'
import type { Note } from '../model/NoteModel.ts'

const { NOTEBOOK, NOTE_SECTION, NOTE } = OBJECT_TYPES

/** Where an item stands in the tree, as the toolbars judge it. */
export interface Place {
  objectType?: string
  index: number
  siblingCount: number
  /** Of a page: where its section stands. */
  section?: Place
}

/** The notebook as the tree's one top node. Each node's `schemaData` is what its form edits. */
export function toNodes({ objectId, name, tags, sections, sectionNotes }: Notebook): object[] {
  const node = (objectType: string, icon: string, schemaData: { id?: string; name?: string }, items?: object[]) => ({
    id: schemaData.id || NEW_ITEM_ID,
    name: schemaData.name || lang.notebook.builder.menu.newNoteBook,
    ...{ objectType, icon, schemaData, items, expanded: true },
  })
  const items = sectionNotes.map(({ notes, ...section }) =>
    node(
      NOTE_SECTION,
      'p-icon-folder',
      section,
      notes.map((page) => node(NOTE, 'p-icon-file-text', page)),
    ),
  )
  const properties = { id: objectId, name, tags, sections: sections.map(({ id }) => ({ id })) }
  return [node(NOTEBOOK, 'p-icon-resource-icon-notebook k-notebook', properties, items)]
}

/** A page's form holds its text, too. */
export function versionOf({ name, objectType, schemaData }: BuilderNode): unknown {
  return [name, objectType === NOTE && (schemaData as Note).lastUpdatedOn]
}

export function placeOf(node: BuilderNode, parentOf: (node: BuilderNode) => BuilderNode | undefined): Place {
  const parent = parentOf(node)
  const section = parent && node.objectType === NOTE ? placeOf(parent, parentOf) : undefined
  return { objectType: node.objectType, index: node.index, siblingCount: parent?.items.length ?? 1, section }
}

/** A page may leave its section for the neighbour. */
export function canMove(place: Place | undefined, step: 1 | -1): boolean {
  if (!place) return false
  const goal = place.index + step
  return (goal >= 0 && goal < place.siblingCount) || canMove(place.section, step)
}

/** A notebook keeps its last section, and is itself deleted in the drive. */
export function canDelete(place: Place | undefined): boolean {
  return place?.objectType === NOTE || (place?.objectType === NOTE_SECTION && place.siblingCount > 1)
}

/** Numbered after those that there are, and unlike any of their names. */
export function nextName(pattern: string, siblings: readonly { name?: string }[]): string {
  let number = siblings.length + 1
  while (siblings.some(({ name }) => name === stringFormat(pattern, number))) number++
  return stringFormat(pattern, number)
}
