import clsx from 'clsx'
import { lang } from '#foundation/locale/lang.ts'
import { AnswerArea } from '../../registry/learner/AnswerArea.tsx'
import type { LearnerProps } from '../../registry/parts.ts'
import { rowsOf } from '../../rules/rows.ts'
import { useSlotControls } from '../slots/useSlotControls.tsx'
import { LabelImageMarker } from './LabelImageMarker.tsx'

export default function LearnerBody(props: LearnerProps) {
  const texts = lang.assessmentQuestionLabelImage
  const { kind, control, pool } = useSlotControls(props, { namePattern: texts.marker, showsPlaceholders: true })
  const slots = rowsOf(props.questionData)
  const hints = {
    SHORT_TEXT: texts.shortTextInstructions,
    DROPDOWN: texts.dropdownInstructions,
    DRAG_AND_DROP: texts.dndOptionsReadOnlyMessage,
  }
  return (
    <AnswerArea of={props} hint={hints[kind]}>
      <LabelImageMarker
        readOnly
        backgroundImage={props.questionData.metadata?.styles?.backgroundImage}
        activities={slots}
      />
      {pool}
      <ol className={clsx('ov-slot-list', slots.length > 3 && 'mod-two-columns')}>
        {slots.map(({ id }, index) => (
          <li key={id}>
            <b>{index + 1}.</b>
            {control(index)}
          </li>
        ))}
      </ol>
    </AnswerArea>
  )
}
