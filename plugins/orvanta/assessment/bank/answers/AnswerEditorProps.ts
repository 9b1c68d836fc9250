import type { Fault } from '#question-types/rules/Fault.ts'
import type { FormProps } from '../detail/QuestionFormBase.tsx'

/** What the editor of a type's answers gets. */
export interface AnswerEditorProps extends FormProps {
  /** What the last check has marked. */
  invalidOptions: readonly Fault[]
}

export function isMarked(marks: readonly Fault[], place: Pick<Fault, 'row' | 'option'>): boolean {
  return marks.some(({ row, option }) => row === place.row && option === place.option)
}
