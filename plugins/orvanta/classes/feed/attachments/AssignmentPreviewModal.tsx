/*
 * Shows a student an assignment from the feed in a dialog, with its due date, its instructions and
 * a button that leads to the response. The tracker's id is first resolved to the id of the
 * student's own assignment, and the details are loaded with that. Both results are kept, since the
 * texts come from the tracker while the route needs the student's id. A failure opens the same
 * dialog with an error in place of the texts.
 */
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { Modal } from '#ui-kit/modals/Modal.tsx'
import { AssignmentText } from '../../class-page/delivered/assignments/assignmentParts.tsx'
import { ClassAssignmentService } from '../../class-page/services/ClassAssignmentService.ts'
import { Icon } from '../../class-page/shell/blocks.tsx'
import { PostDate } from '../posts/PostDate.tsx'
import { AttachmentPreviewError } from './AttachmentPreviewError.tsx'

interface AssignmentPreviewModalProps {
  /** Of the tracker. */
  assignmentId: string
  /**
   * Governs only whether the dialog is seen; `useLoaded` is called either way.
   */
  showAssignmentModal?: boolean
  handleAssignmentModalClose: () => void
}

/** What a student is to do, and the way to their response. It shows once it has its details. */
export function AssignmentPreviewModal(props: AssignmentPreviewModalProps) {
  const { assignmentId, showAssignmentModal = false, handleAssignmentModalClose } = props
  const { value, hasFailed } = useLoaded(assignmentId, async () => {
    // The requests can't run side by side, because the second needs the id that the first one
    // finds.
    const ownId = await ClassAssignmentService.getStudentAssignmentIdByAssignmentTrackerId(assignmentId)
    return { ownId, tracker: (await ClassAssignmentService.getStudentAssignmentDetail(ownId)).assignmentTracker }
  })
  const texts = lang.feedAttachment.assignmentPreview
  // Undefined while loading and after a failure. Header and footer depend on it, so the error
  // appears without the button to a response whose id isn't known.
  const tracker = value?.tracker
  return (
    <Modal
      active={showAssignmentModal && Boolean(value || hasFailed)}
      showHeader={Boolean(tracker)}
      showFooter={Boolean(tracker)}
      showCloseButton
      titleText={texts.modalTitle}
      headerText={tracker?.title}
      cancelButtonText={texts.cancelTxt}
      submitButtonText={texts.gotoAssignmentTxt}
      submitButtonAction={() => AppRouter.navigate(`/${ROUTES.ASSIGNMENT_RESPONSE}/${value?.ownId}`)}
      onClose={handleAssignmentModalClose}
    >
      {tracker ? (
        <div className="ov-modal-layout__body-inner">
          {Boolean(tracker.dueDate) && (
            <p className="ov-assignment-preview__due ov-row mod-tight">
              <Icon name="clock-o" />
              <span>
                {texts.dueDateTitleTxt}
                <PostDate time={tracker.dueDate} />
              </span>
            </p>
          )}
          <AssignmentText title={texts.instructionsTitleTxt} text={tracker.instructions} />
        </div>
      ) : (
        <AttachmentPreviewError showError />
      )}
    </Modal>
  )
}
