/*
 * Holds one record for each question type that can be shown, with its name, icon, class and
 * heading. `describe` expands a short look into such a record, filling in the usual values and
 * leaving the texts to getters. The records are then listed in QUESTION_METAS, which the lookup by
 * id searches and from which the teacher's choice is filtered. Two small checks on rich text stand
 * at the end.
 */
import { QUESTION_TYPES } from '#foundation/constants/QUESTION_CODES.ts'
import { lang } from '#foundation/locale/lang.ts'
import { parseHtml } from '#foundation/utils/parseHtml.ts'
import type { QuestionTypeName } from './Constants.ts'

export interface QuestionMeta {
  /**
   * The code from QUESTION_TYPES, except in `Unsupported`, whose id is a word of its own.
   */
  readonly id: string
  readonly name: string
  readonly icon: string
  readonly className: string
  /** The heading above a student's answer. */
  readonly learnerTitle?: string
  /**
   * True unless the look switches it off, as those of essays and creative questions do.
   */
  readonly feedbackEnabled: boolean
  readonly math?: 'math'
}

/**
 * Only what sets a type apart; `describe` supplies the rest.
 */
interface Look {
  text: keyof typeof lang.assessmentQuestionMeta
  className: string
  /** Where it isn't named like the class. */
  icon?: string
  title?: () => string
  /**
   * Can't be written as true, because that is already the default.
   */
  feedbackEnabled?: false
  math?: 'math'
}

/** Texts are read when they are asked for: the server, which has none, loads these records too. */
function describe(type: QuestionTypeName, { text, title, className, icon = className, ...more }: Look): QuestionMeta {
  // The order counts: `more` comes last so that its `feedbackEnabled` can override the true above
  // it. `icon` and `title` were taken out of it beforehand, so the bare icon name can't replace
  // the prefixed one. Spreading a finished record would call its getters once and fix the texts at
  // that moment.
  return {
    id: QUESTION_TYPES[type].id,
    // The type's own name steps in when the whole table of texts is missing. A table that is
    // present must have an entry for `text`, or reading its name would throw.
    get name() {
      return lang.assessmentQuestionMeta?.[text].name ?? QUESTION_TYPES[type].name
    },
    // Undefined for a look without a title, but an empty string for one that uses `untitled`.
    get learnerTitle() {
      return title?.()
    },
    icon: `p-icon-qt-${icon}`,
    className,
    feedbackEnabled: true,
    ...more,
  }
}

/**
 * Shared by the formula and the number question, which differ in id and icon: p-icon-qt-math for
 * the one, p-icon-qt-number for the other.
 */
const MATH: Look = {
  text: 'math',
  className: 'math',
  math: 'math',
  title: () => lang.assessmentQuestionMath.StudentResponseTitle,
}
/**
 * Sets an empty heading on purpose, which a caller can tell from no heading at all.
 */
const untitled = () => ''

export const MultipleChoice = describe('MULTIPLE_CHOICE', {
  text: 'multipleChoice',
  className: 'multiple-choice',
  title: () => lang.assessmentQuestionMultipleChoice.StudentResponseTitle,
})
export const ShortAnswer = describe('SHORT_TEXT', { text: 'shortAnswer', className: 'short-answer' })
const MathFormula = describe('MATH_FORMULA', MATH)
/**
 * The spread copies the title function, not its text, so the heading is still read late.
 */
const NumberAnswer = describe('NUMBER', { ...MATH, icon: 'number' })
export const TrueFalse = describe('TRUE_FALSE', { text: 'trueFalse', className: 'true-false', title: untitled })
export const Essay = describe('LONG_TEXT', {
  text: 'essay',
  className: 'essay',
  title: () => lang.assessmentQuestionEssay.studentResponseTitle,
  feedbackEnabled: false,
})
export const Creative = describe('CREATIVE_RESPONSE', {
  text: 'creativeResponse',
  className: 'creative',
  title: () => lang.activitylib.labels.yourAnswerLbl,
  feedbackEnabled: false,
})
export const MatchList = describe('CHOICE_LISTS', { text: 'matchList', className: 'match-list' })
export const Scale = describe('LIKERT_SCALE', { text: 'scale', className: 'scale', title: untitled })
export const LabelImage = describe('LABEL_AN_IMAGE', { text: 'labelImage', className: 'label-image' })
export const Sort = describe('SORT', { text: 'sort', className: 'sort', title: untitled })
/**
 * Here icon and class part ways: the icon is p-icon-qt-cloze, the class fill-blank.
 */
export const FillBlank = describe('CLOZE', { text: 'fillBlank', className: 'fill-blank', icon: 'cloze' })
export const ChoiceMatrix = describe('CHOICE_MATRIX', {
  text: 'choiceMatrix',
  className: 'choice-matrix',
  title: () => lang.assessmentQuestionChoiceMatrix.matchTheChoices,
})

/** Stands in for a type that nobody here knows. */
export const Unsupported: QuestionMeta = {
  id: 'unsupported',
  name: 'Unsupported',
  icon: 'p-question-unsupported',
  className: 'unsupported',
  feedbackEnabled: false,
}

/** @public */
export { MathFormula as Math, MathFormula, NumberAnswer as Number, NumberAnswer }

/**
 * OFFERED_METAS keeps this order. WORD_SEED isn't in the list, so a lookup of its id finds
 * nothing.
 */
export const QUESTION_METAS: readonly QuestionMeta[] = [
  MultipleChoice,
  ShortAnswer,
  MathFormula,
  NumberAnswer,
  TrueFalse,
  Essay,
  Creative,
  MatchList,
  Scale,
  LabelImage,
  Sort,
  FillBlank,
  ChoiceMatrix,
  Unsupported,
]

/** The types that a teacher can choose from. */
export const OFFERED_METAS = QUESTION_METAS.filter((meta) => meta !== NumberAnswer && meta !== Unsupported)

/**
 * An unknown id gives undefined, not `Unsupported`; the caller decides whether to fall back on
 * that.
 */
export function findQuestionMeta(typeId?: string): QuestionMeta | undefined {
  return QUESTION_METAS.find(({ id }) => id === typeId)
}

/** Whether the rich text shows any text. It needs a page. @public */
export function hasText(html?: string | null): boolean {
  // Only text counts: a paragraph of spaces or a lone picture gives false, and so do null and
  // undefined.
  return Boolean(parseHtml(html ?? '').textContent?.trim())
}

export function hasPTag(text?: string | null): boolean {
  // Looks for the bare lowercase tag, so a paragraph whose tag carries attributes isn't found.
  return text?.includes('<p>') ?? false
}
