/*
 * Shows the notice that a post can take no more attachments; its number comes from the same
 * MAX_UPLOAD_COUNT at which the draft turns them down, and its owner decides through active when
 * it shows.
 */
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { ATTACHMENT_FILE_DATA } from '#tenant-server/contract/feed.ts'
import { ConfirmationModal } from '#ui-kit/modals/ConfirmationModal.tsx'

export function TooManyAttachmentsModal({ active = false, onExit }: { active?: boolean; onExit?: () => unknown }) {
  const { title, description } = lang.feedPost.attachmentErrorModal
  return (
    <ConfirmationModal
      useCloseOnly
      isActive={active}
      titleText={title}
      titleId="too-many-attachements-modal-id"
      bodyText={stringFormat(description, ATTACHMENT_FILE_DATA.MAX_UPLOAD_COUNT)}
      onModalExit={onExit}
    />
  )
}
