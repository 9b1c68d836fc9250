import type { ClassInfo } from '../class-page/shell/ClassInfo.ts'
import type { FeedPost } from './model/feedRecords.ts'

/** What a page gives the feed that it shows. */
export interface FeedProps {
  /** None for the feed of all the user's classes. */
  classInfo?: ClassInfo
  scrollContainer?: HTMLElement
  onAttachmentPreview: (preview: AttachmentPreview) => void
}

export interface AttachmentPreview {
  id: string
  type: string
  postData: FeedPost
}
