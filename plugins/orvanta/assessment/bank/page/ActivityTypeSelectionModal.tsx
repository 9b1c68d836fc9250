/*
 * Puts the buttons for the question types into a modal window and passes the choice or the closing
 * on to the owner.
 */
import { lang } from '#foundation/locale/lang.ts'
import { ModalWindow, ModalWindowBody } from '#ui-kit/modals/ModalWindow.tsx'
import { QuestionTypeButtons, type QuestionTypeButtonsProps } from '../detail/QuestionTypeButtons.tsx'

interface ActivityTypeSelectionModalProps extends QuestionTypeButtonsProps {
  onCancel: () => unknown
}

/** Asks for the type of a new question. */
export function ActivityTypeSelectionModal({ onActivityTypeSelect, onCancel }: ActivityTypeSelectionModalProps) {
  // Doesn't close itself after a choice: the owner has to stop rendering it.
  return (
    <ModalWindow
      wrapperCls="ov-bank-types"
      title={lang.assessment.builder.activityTypeSelection.title}
      onClose={onCancel}
    >
      <ModalWindowBody>
        <QuestionTypeButtons onActivityTypeSelect={onActivityTypeSelect} />
      </ModalWindowBody>
    </ModalWindow>
  )
}
