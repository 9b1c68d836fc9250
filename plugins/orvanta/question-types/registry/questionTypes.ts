/*
 * Maps the id of a question type to its description and to the two loaders of its code. A caller
 * looks the type up with `findQuestionType` and then calls the loader for the side it shows,
 * builder or learner. An id that is missing or not in the list leads to the unsupported type, so
 * callers always get something to draw.
 */
import type { ComponentType } from 'react'
import * as metas from '#assessment/model/QuestionTypes.ts'
import type { BuilderParts, LearnerProps } from './parts.ts'

/** A type's code comes in two pieces, so that a student's phone loads no editor that it doesn't show. */
export interface QuestionType {
  meta: metas.QuestionMeta
  /**
   * A function and not a promise, because the import must start only when this side is called for.
   */
  loadBuilder: () => Promise<BuilderParts>
  loadLearner: () => Promise<{ default: ComponentType<LearnerProps> }>
}

/**
 * Shared by the math formula and the number answer, which therefore have the same builder.
 */
const MATH = {
  loadBuilder: () => import('../types/math/builder.tsx'),
  loadLearner: () => import('../types/math/LearnerBody.tsx'),
}

/**
 * Kept out of the list below, as it is what the lookup falls back to.
 */
const UNSUPPORTED: QuestionType = {
  meta: metas.Unsupported,
  loadBuilder: () => import('../types/unsupported/builder.tsx'),
  loadLearner: () => import('../types/unsupported/LearnerBody.tsx'),
}

/**
 * A new type needs an entry here, or its questions are drawn as unsupported. In the entry of the
 * number answer, `loadLearner` must stand after the spread of `MATH`, since the later property
 * wins.
 */
const QUESTION_TYPES: readonly QuestionType[] = [
  {
    meta: metas.MultipleChoice,
    loadBuilder: () => import('../types/multiple-choice/builder.tsx'),
    loadLearner: () => import('../types/multiple-choice/LearnerBody.tsx'),
  },
  {
    meta: metas.ShortAnswer,
    loadBuilder: () => import('../types/short-answer/builder.tsx'),
    loadLearner: () => import('../types/short-answer/LearnerBody.tsx'),
  },
  { meta: metas.MathFormula, ...MATH },
  { meta: metas.NumberAnswer, ...MATH, loadLearner: () => import('../types/math/NumberLearnerBody.tsx') },
  {
    meta: metas.TrueFalse,
    loadBuilder: () => import('../types/true-false/builder.tsx'),
    loadLearner: () => import('../types/true-false/LearnerBody.tsx'),
  },
  {
    meta: metas.Essay,
    loadBuilder: () => import('../types/essay/builder.tsx'),
    loadLearner: () => import('../types/essay/LearnerBody.tsx'),
  },
  {
    meta: metas.Creative,
    loadBuilder: () => import('../types/creative/builder.tsx'),
    loadLearner: () => import('../types/creative/LearnerBody.tsx'),
  },
  {
    meta: metas.MatchList,
    loadBuilder: () => import('../types/match-list/builder.tsx'),
    loadLearner: () => import('../types/match-list/LearnerBody.tsx'),
  },
  {
    meta: metas.Scale,
    loadBuilder: () => import('../types/scale/builder.tsx'),
    loadLearner: () => import('../types/scale/LearnerBody.tsx'),
  },
  {
    meta: metas.LabelImage,
    loadBuilder: () => import('../types/label-image/builder.tsx'),
    loadLearner: () => import('../types/label-image/LearnerBody.tsx'),
  },
  {
    meta: metas.Sort,
    loadBuilder: () => import('../types/sort/builder.tsx'),
    loadLearner: () => import('../types/sort/LearnerBody.tsx'),
  },
  {
    meta: metas.FillBlank,
    loadBuilder: () => import('../types/fill-blank/builder.tsx'),
    loadLearner: () => import('../types/fill-blank/LearnerBody.tsx'),
  },
  {
    meta: metas.ChoiceMatrix,
    loadBuilder: () => import('../types/choice-matrix/builder.tsx'),
    loadLearner: () => import('../types/choice-matrix/LearnerBody.tsx'),
  },
]

/**
 * The first entry with the id is taken, so ids must be unique in the list.
 */
export function findQuestionType(typeId?: string): QuestionType {
  return QUESTION_TYPES.find(({ meta }) => meta.id === typeId) ?? UNSUPPORTED
}
