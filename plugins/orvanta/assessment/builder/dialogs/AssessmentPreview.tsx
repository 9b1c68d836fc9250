/*
 * Shows a list of questions in a modal slideshow, drawn with the learner's view and open to input.
 * It hands no callback for answers to that view, so nothing typed here reaches the caller.
 */
import { lang } from '#foundation/locale/lang.ts'
import { LearnerQuestionView } from '#question-types/registry/LearnerQuestionView.tsx'
import { AssessmentSlideshow } from '#ui-kit/elements/lists/AssessmentSlideshow.tsx'
import { Modal } from '#ui-kit/modals/Modal.tsx'
import type { Question } from '../../model/Question.ts'

export interface AssessmentPreviewProps {
  questions: Question[]
  onModalExit: () => unknown
}

/** Pages through the questions of a file as students will see them. Nothing is graded. */
export default function AssessmentPreview({ questions, onModalExit }: AssessmentPreviewProps) {
  // The key is the question's id, so React builds a fresh view when another question takes the
  // same place, instead of carrying over the state of the one before.
  return (
    <Modal
      active
      showHeader
      wrapperCls="ab-preview"
      headerText={lang.assessmentBuilder.deliverySettingsPreview}
      onClose={onModalExit}
    >
      <AssessmentSlideshow
        items={questions as never[]}
        itemRenderer={(question: Question) => (
          <LearnerQuestionView key={question.id} questionData={question} passage={question.passage} inputEnabled />
        )}
      />
    </Modal>
  )
}
