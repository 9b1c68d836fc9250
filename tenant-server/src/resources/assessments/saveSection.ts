/*
 * Makes and changes the sections of an assessment. With an id, `saveSection` merges the sent
 * settings into the stored ones; without, `provideSection` looks for a section of the same card or
 * draft and makes one if there is none. In a lesson it also writes the section's id to the card,
 * so that both point at each other.
 */
import { findCardById } from '#lesson/model/findCardById.ts'
import { refusal } from '../../http/refusal.ts'
import { changeLesson, type Editor } from '../lessons/changeLesson.ts'
import { readLesson } from '../lessons/records.ts'
import { noteChange } from './noteChange.ts'
import { findTwinSection, insertSection, type StoredSection, updateSection } from './records.ts'
import { type OpenAssessment, requireAssessment, requireSection } from './rights.ts'
import { type SavedSection, SECTION_SETTINGS } from './shapes.ts'

/** Changes the fields that were sent. Without an id it makes the section; a card that has one already keeps it. */
export function saveSection(editor: Editor, sent: SavedSection): StoredSection {
  const { db } = editor
  const content = SECTION_SETTINGS.parse(sent)
  return db.together(() => {
    if (!sent.id) return provideSection(editor, requireAssessment(editor, sent.assessmentId, 'edit'), sent)
    const { entry, section } = requireSection(editor, sent.id, 'edit')
    noteChange(editor, entry)
    // Merged by top-level field: sent `levels` replace the whole earlier list.
    return updateSection(db, { ...section, content: { ...section.content, ...content } })
  })
}

export function provideSection(editor: Editor, open: OpenAssessment, sent: SavedSection): StoredSection {
  const { db } = editor
  const { entry, assessmentId, assessment } = open
  // In a lesson the card must be one of that lesson's. Outside a lesson a sent `cardId` is
  // ignored.
  const card = assessment.lessonId ? findCardById(readLesson(db, assessment.lessonId), sent.cardId) : undefined
  if (assessment.lessonId && !card) throw refusal(400, 'error.invalid.request').at('cardId')
  // A section that is found is returned as it is; the sent settings aren't applied to it.
  const section =
    findTwinSection(db, assessmentId, card?.id, sent.draftId) ??
    insertSection(db, {
      id: editor.newId(),
      assessmentId,
      cardId: card?.id ?? null,
      draftId: sent.draftId,
      sortSeq: sent.sortSeq,
      content: SECTION_SETTINGS.parse(sent),
    })
  noteChange(editor, entry)
  // Skipped when the card already names this section, so a repeated request doesn't change the
  // lesson again.
  if (card && card.assessmentSection?.id !== section.id) {
    const properties = { assessmentSection: { id: section.id } }
    changeLesson(editor, entry, [{ type: 'cardUpdate', data: { id: card.id, properties } }])
  }
  return section
}
