import { useState } from 'react'
import { Bundle } from '#foundation/routing/Bundle.tsx'
import { UserContext } from '#foundation/users/UserContext.ts'
import { type AttachmentPreview, classParts, type FeedProps } from '../classParts.ts'

/** The posts of one class or of all, and over them the attachment that is looked at. */
export function ClassFeed(props: Pick<FeedProps, 'classInfo' | 'scrollContainer'>) {
  const [preview, setPreview] = useState<AttachmentPreview>()
  const { feed, attachmentPreview } = classParts
  if (!feed) return null
  return (
    <div className="ov-activity-feed-wrapper">
      <Bundle load={feed} props={{ ...props, userService: UserContext, onAttachmentPreview: setPreview }} />
      {preview && attachmentPreview && (
        <Bundle load={attachmentPreview} props={{ ...preview, onClose: () => setPreview(undefined) }} />
      )}
    </div>
  )
}
