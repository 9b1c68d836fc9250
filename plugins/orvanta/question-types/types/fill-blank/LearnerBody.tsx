/*
 * Draws the question's text with an answer control in each blank. The slot controls come from
 * useSlotControls, which also gives the pool and the kind that picks the hint, and TextWithBlanks
 * calls renderBlank with the index of each blank it finds.
 */
import { lang } from '#foundation/locale/lang.ts'
import { AnswerArea } from '../../registry/learner/AnswerArea.tsx'
import type { LearnerProps } from '../../registry/parts.ts'
import { QuestionText } from '../../registry/QuestionText.tsx'
import { useSlotControls } from '../slots/useSlotControls.tsx'
import { TextWithBlanks } from './TextWithBlanks.tsx'

export default function LearnerBody(props: LearnerProps) {
  const { instructions, metadata } = props.questionData
  const texts = lang.assessmentQuestionFillBlank
  const { kind, control, pool, typed } = useSlotControls(props, { namePattern: texts.blank })
  const hints = {
    SHORT_TEXT: texts.shortTextInstructions,
    DROPDOWN: texts.dropdownInstructions,
    DRAG_AND_DROP: texts.dndInstructions,
  }
  const renderBlank = (index: number) => (
    <>
      <b className="cloze-idx" aria-hidden="true">
        {index + 1}
      </b>
      {control(index)}
    </>
  )
  // QuestionText gets the metadata alone, because TextWithBlanks draws the instructions; passing
  // them to both would show the text twice.
  return (
    <AnswerArea of={props} text={<QuestionText question={{ metadata }} />} hint={hints[kind]} typed={typed}>
      <TextWithBlanks html={instructions} renderBlank={renderBlank} />
      {pool}
    </AnswerArea>
  )
}
