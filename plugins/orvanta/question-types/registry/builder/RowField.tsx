/*
 * Draws one row's editable text, the message of a missing text in that row, and a feedback input
 * when feedback is shown. Nothing is kept here: the row is read from the question by its index at
 * each render. An edit in either field goes up as a whole new question, which `changeRow` makes
 * from the question of this render.
 */
import type { ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { changeRow, rowsOf } from '../../rules/rows.ts'
import { OptionEditor } from '../editors.tsx'
import type { BuilderProps } from '../parts.ts'
import { FaultNote, FeedbackField } from './fields.tsx'

interface RowFieldProps {
  of: BuilderProps
  index: number
  name: string
  /** Stand between the text and the feedback. */
  children?: ReactNode
}

/** The text of a row of a matrix or a match list, with its feedback. */
export function RowField({
  of: { questionData, faults, showFeedback, onChange },
  index,
  name,
  children,
}: RowFieldProps) {
  const { enterOption, enterFeedback } = lang.assessmentQuestionChoiceMatrix
  // There may be no row at this index. Both fields then get undefined, and the feedback input
  // falls back to an empty text.
  const row = rowsOf(questionData)[index]
  return (
    <div className="ovab-field">
      <OptionEditor
        aria-label={name}
        placeholder={enterOption}
        readOnly={questionData.isProtected}
        content={row?.instructions}
        onChange={(instructions) => onChange(changeRow(questionData, index, { instructions }))}
      />
      <FaultNote faults={faults} codes={['noText']} row={index} />
      {children}
      {showFeedback && (
        <FeedbackField
          name={name}
          value={row?.incorrectFeedback}
          placeholder={enterFeedback}
          onChange={(incorrectFeedback) => onChange(changeRow(questionData, index, { incorrectFeedback }))}
        />
      )}
    </div>
  )
}
