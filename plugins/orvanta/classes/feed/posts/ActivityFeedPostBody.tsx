/*
 * Puts together what stands below a post's header, and decides where an attachment opens. Media
 * and assignments open in dialogs held here, while activities and other files go up to the caller
 * through onAttachmentPreview. Downloads and comments go to the store.
 */
import { useState } from 'react'
import { AssignmentPreviewModal } from '../attachments/AssignmentPreviewModal.tsx'
import { isMedia } from '../attachments/AttachmentConst.ts'
import { AttachmentList } from '../attachments/AttachmentList.tsx'
import { MediaModal } from '../attachments/MediaModal.tsx'
import { ActivityFeedPostEditor } from '../editor/ActivityFeedPostEditor.tsx'
import type { AttachmentPreview } from '../FeedProps.ts'
import type { Attachment } from '../model/feedRecords.ts'
import { PostComments, type PostProps } from './PostComments.tsx'
import { addToResources } from './postActions.ts'

export interface ActivityFeedPostBodyProps extends PostProps {
  onAttachmentPreview?: (preview: AttachmentPreview) => void
  /** The field for a comment opens by a button. */
  isFolded?: boolean
}

/** A post's text, attachments and comments. */
export function ActivityFeedPostBody({ onAttachmentPreview, ...props }: ActivityFeedPostBodyProps) {
  // onAttachmentPreview has been taken out of props, so what is left, isFolded included, can be
  // passed whole to PostComments.
  const { store, post, isTeacher } = props
  // The attachment itself is the state: undefined means that the dialog is closed, and closing
  // sets it back.
  const [media, setMedia] = useState<Attachment>()
  const [assignment, setAssignment] = useState<Attachment>()
  // The whole post goes along with the attachment's id. A missing type becomes an empty string,
  // and without onAttachmentPreview a click does nothing.
  const preview = ({ id, type = '' }: Attachment) => onAttachmentPreview?.({ id, type, postData: post })
  return (
    <>
      {post.text && <ActivityFeedPostEditor readOnly content={post.text} />}
      <AttachmentList
        attachments={post.attachments.attachmentList}
        isTeacher={isTeacher}
        verb={post.verb}
        onAttachmentDownload={({ relativeUrl }) => store.downloadFile({ url: store.urlPreFix + relativeUrl })}
        onAddToResources={(attachment) => addToResources(store, post, attachment)}
        onAssignmentModalOpen={setAssignment}
        onActivityModalOpen={preview}
        onPreviewModalOpen={(attachment) => (isMedia(attachment) ? setMedia(attachment) : preview(attachment))}
      />
      <PostComments {...props} />
      {media && <MediaModal file={media} onClose={() => setMedia(undefined)} />}
      {assignment && (
        <AssignmentPreviewModal
          showAssignmentModal
          assignmentId={assignment.id}
          handleAssignmentModalClose={() => setAssignment(undefined)}
        />
      )}
    </>
  )
}
