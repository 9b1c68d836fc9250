import type { Actor, Entry } from '../drive/core/Entry.ts'
import type { Editor } from '../lessons/changeLesson.ts'
import { findLessonIdOfCard } from '../lessons/records.ts'
import { copyQuestions, takeQuestion } from './copyQuestions.ts'
import { listQuestions } from './questionRecords.ts'
import { findAssessment, findTwinSection } from './records.ts'
import { denied, mayUseQuestions } from './rights.ts'
import { provideLessonAssessment } from './saveAssessment.ts'
import { provideSection } from './saveSection.ts'
import type { Content } from './storeContent.ts'

type CardQuestions = Content['sections'][number]

/** A card's questions, if it has any, as the caller may take them into a lesson. It changes nothing. */
export function takeCardQuestions(actor: Actor, cardId: string, lesson: Entry): CardQuestions | undefined {
  const { db } = actor
  const source = findAssessment(db, findLessonIdOfCard(db, cardId) ?? '', 'lesson_id')
  const section = source && findTwinSection(db, source.id, cardId)
  if (!section) return undefined
  if (!mayUseQuestions(actor, lesson, 'edit')) throw denied()
  const target = { entry: lesson, assessmentId: findAssessment(db, lesson.objectId, 'lesson_id')?.id }
  const questions = listQuestions(db, { assessmentSectionId: section.id })
  return { settings: section.content, questions: questions.map((one) => takeQuestion(actor, one, target)) }
}

/** Stores copies as a card's questions. The lesson gets its assessment, and the card its section, if they have none. */
export function giveCardQuestions(editor: Editor, lesson: Entry, cardId: string, given: CardQuestions): void {
  const open = provideLessonAssessment(editor, lesson.objectId)
  const { id } = provideSection(editor, open, { ...given.settings, cardId })
  copyQuestions(editor, given.questions, { ...open, assessmentSectionId: id })
}
