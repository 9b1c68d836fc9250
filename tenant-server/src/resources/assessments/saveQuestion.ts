/*
 * Stores a question that a page has sent, and copies properties from one question to others.
 * `saveQuestion` finds the place and the earlier version, cleans what was sent, writes it, and
 * then moves it if another section was asked for. Both exported functions ask for rights first,
 * write within `db.together`, and return the questions as read back from the store.
 */
import type { Question } from '#assessment/model/Question.ts'
import type { Actor } from '../drive/core/Entry.ts'
import { noteSave } from '../saves/lastSaves.ts'
import { keepLanguages } from './keepLanguages.ts'
import { noteChange } from './noteChange.ts'
import { findPassage, isSameHolder } from './passageRecords.ts'
import { findDraft, findQuestion, insertQuestion, updateQuestion } from './questionRecords.ts'
import { readQuestion } from './readQuestion.ts'
import { reorderQuestions } from './reorder.ts'
import { type Place, requirePlace, requireQuestion } from './rights.ts'
import type { SavedQuestion } from './shapes.ts'

/** Replaces a question, or without an id puts a new one at its `sortSeq`. The language is that of the page. */
export function saveQuestion(actor: Actor, sent: SavedQuestion, language?: string): Question {
  const { db } = actor
  return db.together(() => {
    // For a stored question this is where it is now. A different section in `sent` matters only
    // for the move further down.
    const place: Place & { question?: Question } = sent.id
      ? requireQuestion(actor, sent.id, 'edit')
      : requirePlace(actor, sent)
    const { assessmentSectionId, activityBankId } = place
    // A new question that is sent twice with the same draft id is found here and replaced, not
    // inserted again.
    const before = place.question ?? findDraft(db, place, sent.draftId)
    const passage = findPassage(db, sent.passage?.id || sent.passageId)
    // The place is spread after the sent fields, so a request can't set it directly. The passage
    // is kept as an id only, and only if it has the same holder as the question.
    const question: Question = {
      ...keepLanguages(readQuestion(sent, before?.id ?? actor.newId(), actor.newId), before, language),
      ...{ assessmentSectionId, activityBankId, sortSeq: sent.sortSeq },
      passageId: passage && isSameHolder(passage, place) ? passage.id : undefined,
      passage: undefined,
    }
    if (before) noteSave(actor, before.id, sent.lastUpdatedOn, before.lastUpdatedOn)
    // For a protected question the stored version is the base, and little of what was sent is
    // taken over.
    if (before) updateQuestion(actor, before.isProtected ? withFeedbackAndLevel(before, question) : question)
    else insertQuestion(actor, question, sent.draftId)
    // Can only be true for a stored question, since a new one is already put where it was sent to.
    // Without a `sortSeq` it goes to the end, as `merge` cuts Infinity down to the length of the
    // list.
    if (assessmentSectionId && sent.assessmentSectionId && sent.assessmentSectionId !== assessmentSectionId)
      reorderQuestions(actor, [{ ...sent, id: question.id, sortSeq: sent.sortSeq ?? Infinity }])
    const stored = findQuestion(db, question.id)!
    noteChange(actor, place.entry, stored)
    return stored
  })
}

/** Gives some questions the subject, grades, tags, standards and taxonomies of another. Protected ones keep theirs. */
export function pasteProperties(actor: Actor, originalId: string, updateIds: readonly string[]): Question[] {
  // Reading the original takes the right to answers; each question that is changed needs the edit
  // right.
  const { subject, gradeLevels, educationLevels, tags, learningStandardItems, taxonomyCategories } = requireQuestion(
    actor,
    originalId,
    'answers',
  ).question
  // Fields that the original lacks are here as undefined, and so replace those of the other
  // questions too.
  const pasted = { subject, gradeLevels, educationLevels, tags, learningStandardItems, taxonomyCategories }
  return actor.db.together(() =>
    updateIds.flatMap((id) => {
      const { entry, question } = requireQuestion(actor, id, 'edit')
      // Skipped questions are missing from the result, which can be shorter than `updateIds`.
      if (question.isProtected) return []
      noteSave(actor, id)
      updateQuestion(actor, { ...question, ...pasted })
      noteChange(actor, entry)
      return findQuestion(actor.db, id)!
    }),
  )
}

/** All that can be changed of a protected question. */
function withFeedbackAndLevel(before: Question, sent: Question | undefined): Question {
  // Options and parts are walked as stored and matched by id, so none can be added, removed or
  // reordered. A part that wasn't sent stays whole, and an option that wasn't sent keeps its
  // feedback.
  if (!sent) return before
  const { level, showFeedback, showIncorrectFeedback, correctFeedback, incorrectFeedback } = sent
  return {
    ...before,
    ...{ level, showFeedback, showIncorrectFeedback, correctFeedback, incorrectFeedback },
    activityOptions: before.activityOptions?.map((option) => ({
      ...option,
      feedback: (sent.activityOptions?.find(({ id }) => id === option.id) ?? option).feedback,
    })),
    activities: before.activities?.map((part) =>
      withFeedbackAndLevel(
        part,
        sent.activities?.find(({ id }) => id === part.id),
      ),
    ),
  }
}
