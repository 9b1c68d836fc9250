/*
 * Shows an attachment in a modal, with its post at its side. The type picks a preview that is
 * loaded on demand and gets the id, from which it fetches the item by itself. The post is looked
 * up in the feed store, and the header, the text and the comments are drawn from that record.
 * Because the modal is an observer, changes to the observable data it reads draw it again.
 */
import './attachments.css'
import { observer } from 'mobx-react-lite'
import { type ComponentType, Suspense } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { lazyPart } from '#foundation/routing/lazyPart.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { LoadingSpinner } from '#ui-kit/elements/states/loading.tsx'
import { ModalWindow, ModalWindowBody } from '#ui-kit/modals/ModalWindow.tsx'
import { ActivityFeedPostEditor } from '../editor/ActivityFeedPostEditor.tsx'
import type { AttachmentPreview } from '../FeedProps.ts'
import { ActivityFeedStore } from '../model/ActivityFeedStore.ts'
import { ActivityFeedPostHeader } from '../posts/ActivityFeedPostHeader.tsx'
import { PostComments } from '../posts/PostComments.tsx'
import { addToResources } from '../posts/postActions.ts'
import { ATTACHMENT_DATA, kindOf } from './AttachmentConst.ts'
import { AttachmentPreviewError } from './AttachmentPreviewError.tsx'
import { mayCopy } from './attachmentActions.ts'

/**
 * What the modal hands to a preview. The one for polls takes the id alone and offers no copy.
 */
type Preview = ComponentType<{ id: string; onAddToResources?: () => unknown }>

/**
 * The imports are dynamic so that the players don't come with the modal itself, and each wraps a
 * named export as the default one. The table stands outside the component, since a lazy component
 * made during a render would be a new type each time and lose its state. A type without an entry
 * ends in the error view.
 */
const PREVIEWS: Record<string, Preview | undefined> = {
  LESSON: lazyPart(async () => ({ default: (await import('./LessonAttachmentPreview.tsx')).LessonAttachmentPreview })),
  LEARNINGACTIVITY: lazyPart(async () => ({
    default: (await import('./LearningActivityEngineWrapper.tsx')).LearningActivityEngineWrapper,
  })),
  POLL_CARD: lazyPart(async () => ({
    default: (await import('./PollingCardAttachmentPreview.tsx')).PollingCardAttachmentPreview,
  })),
}

/** An attachment beside its post and the post's comments, which are the feed's own. */
export const FeedAttachmentPreviewModal = observer(function FeedAttachmentPreviewModal({
  id,
  type,
  postData,
  onClose,
}: AttachmentPreview & { onClose: () => void }) {
  // The record in the feed goes first; the one handed in serves when the feed doesn't hold the
  // post.
  const post = ActivityFeedStore.getPostFromFeed(postData.id) ?? postData
  // Can be undefined when the list of the post has no such id. The preview is drawn all the same,
  // without a copy button.
  const attachment = post.attachments.attachmentList.find((one) => one.id === id)
  const Preview = PREVIEWS[type]
  const isOwn = post.author.id === UserStore.user?.userId
  // Readers aren't offered a copy of what they posted themselves. Once the status says that the
  // copy is complete, mayCopy turns false and the next render drops the button.
  const copy =
    attachment && mayCopy(attachment) && !isOwn ? () => addToResources(ActivityFeedStore, post, attachment) : undefined
  // The kind is worked out from the type alone, so there is a title even if the attachment wasn't
  // found or has none.
  const title =
    attachment?.title || lang.feedAttachment.attachmentListItemDisplayText[ATTACHMENT_DATA[kindOf({ type })].name]
  return (
    <ModalWindow title={title} wrapperCls="ov-feed-preview-wrapper" onClose={onClose}>
      <ModalWindowBody wrapperCls="ov-feed-preview">
        <div className="ov-feed-preview__item">
          <Suspense fallback={<LoadingSpinner />}>
            {Preview ? <Preview id={id} onAddToResources={copy} /> : <AttachmentPreviewError showError />}
          </Suspense>
        </div>
        <div className="ov-feed-preview__post">
          <ActivityFeedPostHeader {...post} previewMode />
          {post.text && <ActivityFeedPostEditor readOnly content={post.text} />}
          <PostComments
            isPreview
            store={ActivityFeedStore}
            post={post}
            user={UserStore.user}
            isTeacher={UserStore.isStaff()}
          />
        </div>
      </ModalWindowBody>
    </ModalWindow>
  )
})

export default FeedAttachmentPreviewModal
