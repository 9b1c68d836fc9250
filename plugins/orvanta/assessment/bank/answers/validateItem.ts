import { lang } from '#foundation/locale/lang.ts'
import type { Notice } from '#foundation/notices/showNotice.ts'
import { typeNameOf } from '#question-types/rules/answerFormOf.ts'
import type { Fault } from '#question-types/rules/Fault.ts'
import { validateQuestion } from '#question-types/rules/validateQuestion.ts'
import type { QuestionTypeName } from '../../model/Constants.ts'
import type { Question } from '../../model/Question.ts'

/** Why a question can't be saved: the places to mark, a notice, or both. */
export interface Complaint {
  marks: Fault[]
  notice?: Notice
}

type Check = (faults: Fault[]) => Complaint

const texts = () => lang.assessment.activityPanel
const tell = (type: Notice['type'], text: string, marks: Fault[] = []) => ({
  marks,
  notice: { type, text, timeout: 3000 },
})

const checkOptions: Check = (faults) => ({ marks: faults.filter(({ option }) => option !== undefined) })

/** A match list marks nothing where a match is missing; a matrix marks the rows up to there. */
const checkRows =
  (keepsMarks: boolean): Check =>
  (faults) => {
    const ofRows = faults.filter(({ row }) => row !== undefined)
    const unmatched = ofRows.findIndex(({ code }) => code !== 'noText')
    if (unmatched < 0) return { marks: ofRows }
    return tell(
      'error',
      texts().choiceListsOptions.errors.mustChooseMatch,
      keepsMarks ? ofRows.slice(0, unmatched) : [],
    )
  }

/** It goes no further than the first dropdown with too few choices, or without a correct one. */
function checkSlots(faults: Fault[], tooFewText: string): Complaint {
  const ofSlots = faults.filter(({ row }) => row !== undefined)
  const last = ofSlots.findIndex(({ code }) => code !== 'noText')
  if (ofSlots[last]?.code === 'tooFewOptions') return tell('info', tooFewText)
  return { marks: last < 0 ? ofSlots : ofSlots.slice(0, last + 1) }
}

const CHECKS: Partial<Record<QuestionTypeName, Check>> = {
  MULTIPLE_CHOICE: checkOptions,
  SORT: checkOptions,
  LIKERT_SCALE: checkOptions,
  CHOICE_LISTS: checkRows(false),
  CHOICE_MATRIX: checkRows(true),
  LABEL_AN_IMAGE(faults) {
    const { mustChooseQuestionImage, minimumChoiceMsg } = texts().labelAnImage.errors
    if (faults.some(({ code }) => code === 'noImage')) return tell('error', mustChooseQuestionImage)
    return checkSlots(faults, minimumChoiceMsg)
  },
  CLOZE(faults) {
    const { minimumPromptMsg, minimumChoiceMsg } = texts().cloze.errors
    if (faults.some(({ row }) => row === undefined)) return tell('info', minimumPromptMsg)
    return checkSlots(faults, minimumChoiceMsg)
  },
}

/** Nothing where the question may be saved. A bank also keeps what isn't ready to be asked. */
export function validateItem(question: Question): Complaint | undefined {
  const complaint = CHECKS[typeNameOf(question)!]?.(validateQuestion(question))
  return complaint?.notice || complaint?.marks.length ? complaint : undefined
}
