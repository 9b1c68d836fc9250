/*
 * Puts a folder icon, a title and a message into an alert, a role that lets screen readers
 * announce it when it appears.
 */
import clsx from 'clsx'
import { lang } from '#foundation/locale/lang.ts'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'

export interface AttachmentPreviewErrorProps {
  /**
   * Picks the texts, and wins when both flags are set.
   */
  isDeleted?: boolean
  /**
   * Adds a class only. The error texts appear whenever isDeleted isn't set, even without this
   * flag.
   */
  showError?: boolean
}

/** Stands in for a preview whose item is gone or didn't load. */
export function AttachmentPreviewError({ isDeleted, showError }: AttachmentPreviewErrorProps) {
  const { deletedTitle, errorTitle } = lang.feedAttachment.preview
  const { lessonViewDeletedMessage, lessonViewErrorMessage } = lang.class.lesson.responder
  return (
    <div role="alert" className={clsx('ov-feed-preview__error', isDeleted && 'mod-deleted', showError && 'mod-error')}>
      <EmptyState
        wrapperCls="p-icon-folder"
        title={isDeleted ? deletedTitle : errorTitle}
        description={isDeleted ? lessonViewDeletedMessage : lessonViewErrorMessage}
      />
    </div>
  )
}
