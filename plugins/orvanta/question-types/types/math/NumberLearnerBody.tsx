/*
 * Takes a number as the answer. NumberField turns the typed text into the answer through
 * toAnsweredNumber, and both values come back through its onChange.
 */
import { lang } from '#foundation/locale/lang.ts'
import { explainNumber, toAnsweredNumber } from '#foundation/locale/readNumber.ts'
import { NumberField } from '#ui-kit/elements/inputs/NumberField.tsx'
import { AnswerArea } from '../../registry/learner/AnswerArea.tsx'
import { typingProps } from '../../registry/learner/typingProps.ts'
import type { LearnerProps } from '../../registry/parts.ts'

/**
 * The raw text is reported beside the answer only when explainNumber has something to say about it
 * or the answer is empty. AnswerArea gets that text as `typed`, or an empty string when none was
 * kept.
 */
export default function NumberLearnerBody(props: LearnerProps) {
  const { enterNumber, yourAnswerLbl } = lang.activitylib.labels
  return (
    <AnswerArea of={props} hint={enterNumber} typed={props.currentAnswer.typed ?? ''}>
      <NumberField
        className="form-control ov-num ov-typed-answer"
        {...typingProps(props)}
        aria-label={yourAnswerLbl}
        placeholder={props.allowAnswer ? lang.assessmentQuestionMath.studentResponsePlaceholder : ''}
        value={props.currentAnswer.answer ?? ''}
        read={(typed) => toAnsweredNumber(typed)}
        isAnswer
        onChange={(answer, typed) =>
          props.onAnswerChange({ answer, ...((explainNumber(typed) || !answer) && { typed }) })
        }
      />
    </AnswerArea>
  )
}
