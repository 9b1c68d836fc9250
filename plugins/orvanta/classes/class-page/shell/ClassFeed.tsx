import { useState } from 'react'
import { Bundle } from '#foundation/routing/Bundle.tsx'
import type { AttachmentPreview, FeedProps } from '../../feed/FeedProps.ts'

const loadFeed = () => import('../../feed/ConnectedActivityFeed.tsx')
const loadPreview = () => import('../../feed/attachments/FeedAttachmentPreviewModal.tsx')

/** The posts of one class or of all, and over them the attachment that is looked at. */
export function ClassFeed(props: Pick<FeedProps, 'classInfo' | 'scrollContainer'>) {
  const [preview, setPreview] = useState<AttachmentPreview>()
  const closePreview = () => setPreview(undefined)
  return (
    <div className="ov-activity-feed-wrapper">
      <Bundle load={loadFeed} props={{ ...props, onAttachmentPreview: setPreview }} />
      {preview && <Bundle load={loadPreview} props={{ ...preview, onClose: closePreview }} onFailure={closePreview} />}
    </div>
  )
}
