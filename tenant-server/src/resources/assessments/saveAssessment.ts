/*
 * Makes and changes assessments, both those with an entry of their own in the drive and those that
 * belong to a lesson. `saveAssessment` chooses the way within one `db.together`: the lesson's
 * assessment, the one with the sent id, the one an earlier save of the same draft made, or a new
 * one. Title and properties go to the drive entry, but for a lesson's assessment into its own
 * content. Each way returns the assessment with the entry whose rights it has.
 */
import { addEntry } from '../drive/core/addEntry.ts'
import type { Destination } from '../drive/core/destination.ts'
import type { Actor } from '../drive/core/Entry.ts'
import { readProperties } from '../drive/core/properties.ts'
import { updateEntry } from '../drive/core/updateEntry.ts'
import { changeLesson, type Editor } from '../lessons/changeLesson.ts'
import { readLesson } from '../lessons/records.ts'
import { requireLesson } from '../lessons/rights.ts'
import { findAssessment, writeAssessment } from './records.ts'
import { denied, mayUseQuestions, type OpenAssessment, openAssessment, requireAssessment } from './rights.ts'
import { ASSESSMENT_SETTINGS, type SavedAssessment } from './shapes.ts'

const UNTITLED = 'Untitled Assessment'

/** Changes the fields that were sent. Without an id it makes the assessment: in a folder, or for a lesson. */
export function saveAssessment(editor: Editor, sent: SavedAssessment): OpenAssessment {
  const { db, user } = editor
  return db.together(() => {
    if (!sent.id && sent.lessonId) return provideLessonAssessment(editor, sent.lessonId, sent)
    // The user's id goes in front so that equal draft ids of two users don't meet: draft d1 of
    // user u7 is stored as "u7 d1".
    const draftId = sent.draftId && `${user.id} ${sent.draftId}`
    // A page that saves again before it knows the new id sends the same draft id, and so changes
    // the first assessment instead of making a second.
    const made = draftId && !sent.id ? findAssessment(db, draftId, 'draft_id') : undefined
    const isGone = made && !openAssessment(db, made.id)
    // Whoever goes on with it after having deleted it in another window gets another one.
    if (isGone) db.run('UPDATE assessment SET draft_id = NULL WHERE id = ?', made.id)
    // A deleted one is passed over here. Its draft id was freed above, so the new assessment can
    // take it and the next save finds that one.
    const id = sent.id || (isGone ? undefined : made?.id)
    if (id) return changeAssessment(editor, requireAssessment(editor, id, 'edit'), sent)
    return createAssessment(editor, sent, { folderId: sent.parentCategoryObjectId }, draftId || undefined)
  })
}

/** An assessment without sections, and its entry in the drive. */
export function createAssessment(
  actor: Actor,
  sent: SavedAssessment,
  destination: Destination = {},
  draftId?: string,
): OpenAssessment {
  // `parse` keeps only the settings; ids, title and properties in `sent` are dropped from the
  // content.
  const assessment = { id: actor.newId(), lessonId: null, content: ASSESSMENT_SETTINGS.parse(sent) }
  const entry = addEntry(actor, {
    ...destination,
    objectType: 'ASSESSMENT',
    objectId: assessment.id,
    name: titleOf(sent) ?? UNTITLED,
    properties: readProperties(sent),
  })
  writeAssessment(actor.db, assessment, draftId)
  return { entry, assessment, assessmentId: assessment.id }
}

/** The lesson's one assessment. It is made if there is none; one that is there stays as it is. */
export function provideLessonAssessment(editor: Editor, lessonId: string, sent: SavedAssessment = {}): OpenAssessment {
  const { db } = editor
  const entry = requireLesson(editor, lessonId, 'edit')
  // Editing the lesson isn't enough: the right to its questions is asked for too.
  if (!mayUseQuestions(editor, entry, 'edit')) throw denied()
  // `sent` counts only for a new assessment. For one that exists, the write below puts back the
  // same content.
  const assessment = findAssessment(db, entry.objectId, 'lesson_id') ?? {
    id: editor.newId(),
    lessonId: entry.objectId,
    content: { ...ASSESSMENT_SETTINGS.parse(sent), title: titleOf(sent) },
  }
  writeAssessment(db, assessment)
  // The lesson holds the id of its assessment. It is changed only if that id differs, so calling
  // this again doesn't touch the lesson.
  if (readLesson(db, entry.objectId)?.assessment?.id !== assessment.id) {
    const properties = { assessment: { id: assessment.id } }
    changeLesson(editor, entry, [{ type: 'lessonMetaUpdate', data: { properties } }])
  }
  return { entry, assessment, assessmentId: assessment.id }
}

function changeAssessment(actor: Actor, open: OpenAssessment, sent: SavedAssessment): OpenAssessment {
  const { lessonId, content: before } = open.assessment
  const [name, properties] = [titleOf(sent), readProperties(sent)]
  // An empty title keeps the earlier one, and properties are merged one by one. Without a lesson
  // this is null, which spreads to nothing.
  const own = lessonId && { title: name ?? before.title, properties: { ...before.properties, ...properties } }
  const assessment = { ...open.assessment, content: { ...before, ...ASSESSMENT_SETTINGS.parse(sent), ...own } }
  writeAssessment(actor.db, assessment)
  // For a lesson the entry is the lesson's own, so it must not get the name and properties of the
  // assessment.
  return { ...open, assessment, entry: updateEntry(actor, open.entry, lessonId ? {} : { name, properties }) }
}

/**
 * `title` goes before `name`, even when it is blank; blank text gives undefined.
 */
const titleOf = ({ title, name }: SavedAssessment) => (title ?? name)?.trim() || undefined
