import type { AssessmentSection } from '#assessment/model/AssessmentSection.ts'
import type { Question } from '#assessment/model/Question.ts'
import { QUESTION_LEVELS } from '#foundation/constants/QUESTION_CODES.ts'
import { seededRandom, shuffleArray } from '#foundation/utils/shuffleArray.ts'
import { rulesOf } from '#question-types/rules/kinds/rulesOf.ts'
import { signsOf } from '#question-types/rules/typedAnswers.ts'

/** Questions that are asked in one go: a level, or a section without levels. */
export interface Stage {
  sectionId: string
  questionIds: string[]
  /** The right answers that open the next level. Only levels have one. */
  threshold?: number
}

export interface Outline {
  sections: { id: string; title: string; questionCount: number }[]
  stages: Stage[]
}

/** How a student stands with each question. */
export interface Progress {
  isSeen(questionId: string): boolean
  isRight(questionId: string): boolean
  /** It was neither answered nor skipped. */
  isLeftOut(questionId: string): boolean
  /** It takes another answer, which could count towards its level. */
  isOpen(questionId: string): boolean
}

export function toOutline(sections: readonly AssessmentSection[]): Outline {
  const filled = sections.filter(({ activities }) => activities.length > 0)
  return {
    sections: filled.map(({ id, title = '', activities }) => ({ id, title, questionCount: activities.length })),
    stages: filled.flatMap(toStages),
  }
}

function toStages({ id: sectionId, leveled, levels = [], activities }: AssessmentSection): Stage[] {
  if (!leveled) return [{ sectionId, questionIds: activities.map(({ id }) => id) }]
  const rankOf = (levelId?: string) =>
    Math.max(
      0,
      QUESTION_LEVELS.findIndex(({ id }) => id === levelId),
    )
  return QUESTION_LEVELS.map(({ id: levelId }, rank) => {
    const questions = activities.filter(({ level }) => rankOf(level?.id) === rank)
    const wanted = levels.find(({ level }) => level.id === levelId)?.correctAnswersForNextLevel ?? 0
    const threshold = Math.min(wanted, questions.filter(isJudged).length)
    return { sectionId, questionIds: questions.map(({ id }) => id), threshold }
  }).filter(({ questionIds }) => questionIds.length > 0)
}

/** Nobody is right at once in an essay or an opinion, so a level that waited for these would never open the next. */
export const isJudged = (question: Question) =>
  rulesOf(question.activityType?.id)?.judge?.(question, {}, signsOf()) !== undefined

/** A student's own order: questions change places only within their stage. */
export function shuffleStages(stages: readonly Stage[], seed: string): Stage[] {
  const random = seededRandom(seed)
  return stages.map((stage) => ({ ...stage, questionIds: shuffleArray(stage.questionIds, random) }))
}

export function orderOf(stages: readonly Stage[]): string[] {
  return stages.flatMap(({ questionIds }) => questionIds)
}

/** The question that follows the one that is left; null after the last. */
export function findNext(stages: readonly Stage[], leftId: string, progress: Progress): string | null {
  const index = stages.findIndex(({ questionIds }) => questionIds.includes(leftId))
  const stage = stages[index]!
  const later = stages.slice(index + 1)
  const after = stage.questionIds.indexOf(leftId) + 1
  const firstOf = (next?: Stage) => next?.questionIds[0] ?? null
  if (stage.threshold === undefined) return stage.questionIds[after] ?? firstOf(later[0])

  const round = [...stage.questionIds.slice(after), ...stage.questionIds.slice(0, after)]
  const unseen = round.find((id) => !progress.isSeen(id))
  if (unseen) return unseen
  if (!holdsBack(stages, stage, progress)) return firstOf(later[0])
  return round.find(progress.isOpen) ?? firstOf(later.find(({ sectionId }) => sectionId !== stage.sectionId))
}

/** A question that was jumped over, and that the student may see. */
export function findLeftOut(stages: readonly Stage[], progress: Progress): string | null {
  return orderOf(stages).find((id) => progress.isLeftOut(id) && isReached(stages, id, progress)) ?? null
}

/** Whether an open question of a level has come again, because too few of them are right yet. */
export function isReturned(stages: readonly Stage[], leftId: string, nextId: string | null, progress: Progress) {
  const stage = stages.find(({ questionIds }) => questionIds.includes(leftId))
  if (nextId === null || stage?.threshold === undefined || !stage.questionIds.includes(nextId)) return false
  return stage.questionIds.every(progress.isSeen) && holdsBack(stages, stage, progress)
}

/** Whether a skipped question is asked again: only where a further level asks for right answers. */
export function comesBack(stages: readonly Stage[], questionId: string): boolean {
  const stage = stages.find(({ questionIds }) => questionIds.includes(questionId))!
  return Boolean(stage.threshold) && hasNextLevel(stages, stage)
}

/** Jumping about opens no level that the student hasn't earned. */
export function isReached(stages: readonly Stage[], questionId: string, progress: Progress): boolean {
  const index = stages.findIndex(({ questionIds }) => questionIds.includes(questionId))
  if (index < 0) return false
  const below = stages.slice(0, index).filter(({ sectionId }) => sectionId === stages[index]!.sectionId)
  return progress.isSeen(questionId) || below.every((stage) => isPassed(stage, progress))
}

/** Whether a further level of the section waits for this one. */
function holdsBack(stages: readonly Stage[], stage: Stage, progress: Progress): boolean {
  return hasNextLevel(stages, stage) && !isPassed(stage, progress)
}

function hasNextLevel(stages: readonly Stage[], stage: Stage): boolean {
  return stages[stages.indexOf(stage) + 1]?.sectionId === stage.sectionId
}

function isPassed({ questionIds, threshold = 0 }: Stage, progress: Progress): boolean {
  return questionIds.every(progress.isSeen) && questionIds.filter(progress.isRight).length >= threshold
}
