/*
 * Takes a typed answer with formulas in a MathEditor. For one source system only plain text is
 * reported, so the editor's HTML is kept in local state beside it; for the others the HTML itself
 * is the answer and goes straight back into the editor.
 */
import { useState } from 'react'
import { PROTOCOL } from '#foundation/constants/PROTOCOL.ts'
import { lang } from '#foundation/locale/lang.ts'
import { MathEditor } from '../../registry/editors.tsx'
import { AnswerArea } from '../../registry/learner/AnswerArea.tsx'
import type { LearnerProps } from '../../registry/parts.ts'
import { plainText, toHtml } from '../../rules/plainText.ts'

export default function LearnerBody(props: LearnerProps) {
  const {
    currentAnswer: { answer = '' },
    allowAnswer,
    sourceSystem,
    onAnswerChange,
    onEnter,
  } = props
  const texts = lang.assessmentQuestionMath
  // The authoring product takes the bare text, from which the formulas couldn't be drawn again.
  const takesText = sourceSystem === PROTOCOL.SOURCE.scriboraq
  const [written, setWritten] = useState('')
  // The kept HTML is used only while its plain text equals the current answer. If the answer was
  // set from elsewhere, or nothing has been written since mounting, the two differ and the editor
  // gets HTML built from the answer.
  const asHtml = plainText(written) === answer ? written : toHtml(answer)
  const handleChange = (html: string) => {
    setWritten(html)
    onAnswerChange({ answer: takesText ? plainText(html) : html })
  }
  return (
    <AnswerArea of={props} hint={texts.StudentResponseTitle} typed={plainText(answer)}>
      <MathEditor
        wrapperCls="ov-typed-answer"
        aria-label={lang.activitylib.labels.yourAnswerLbl}
        placeholder={allowAnswer ? texts.studentResponsePlaceholder : ''}
        readOnly={!allowAnswer}
        content={takesText ? asHtml : answer}
        onChange={handleChange}
        onEnter={onEnter}
      />
    </AnswerArea>
  )
}
