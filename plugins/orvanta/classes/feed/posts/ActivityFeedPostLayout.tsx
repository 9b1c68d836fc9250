import clsx from 'clsx'
import { memo, useEffect, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { askToDiscard } from '#ui-kit/modals/askToDiscard.ts'
import { Modal } from '#ui-kit/modals/Modal.tsx'
import { ActivityFeedPostInput } from '../editor/ActivityFeedPostInput.tsx'
import { PostDraft } from '../editor/PostDraft.ts'
import type { EditedPost } from '../model/ActivityFeedController.ts'
import { ActivityFeedPostBody, type ActivityFeedPostBodyProps } from './ActivityFeedPostBody.tsx'
import { ActivityFeedPostHeader } from './ActivityFeedPostHeader.tsx'
import { attempt } from './postActions.ts'

/** A post on its card, and the dialog in which it is edited. */
export const ActivityFeedPostLayout = memo(function ActivityFeedPostLayout(props: ActivityFeedPostBodyProps) {
  const { store, post, user, isTeacher } = props
  const [draft, setDraft] = useState<PostDraft>()
  const isEdited = draft !== undefined
  useEffect(() => (isEdited ? store.keep(post.id) : undefined), [isEdited, store, post.id])
  const { activityFeedPostLayout, errorMessage } = lang.feedPost
  const handleEdited = async (edited: EditedPost) => {
    await store.updatePost(edited)
    setDraft(undefined)
  }
  const handleCancel = async () => {
    if (!draft?.hasChanges || (await askToDiscard())) setDraft(undefined)
  }
  return (
    <article id={post.id} className={clsx('ov-card ov-post', post.retracted && 'mod-deleted')}>
      <ActivityFeedPostHeader
        {...post}
        isAuthor={post.author.id === user?.userId}
        isTeacher={isTeacher}
        shareable={post.permissions.sharingEnabled}
        isClosed={!post.permissions.commentingEnabled}
        userPrivate={post.permissions.userPrivate}
        onPostEdit={() => setDraft(new PostDraft(post))}
        onShareActivity={(id) => attempt(store.shareActivity(id))}
        onUnshareActivity={(id) => attempt(store.unshareActivity(id))}
        onDeletePost={(id) => attempt(store.deletePost(id), errorMessage.notDeleted)}
      />
      <ActivityFeedPostBody {...props} />
      {draft && (
        <Modal
          active
          showHeader
          wrapperCls="ov-edit-post"
          headerText={activityFeedPostLayout.editModal.headerText}
          onClose={handleCancel}
        >
          <ActivityFeedPostInput
            draft={draft}
            isTeacher={isTeacher}
            onPostEdited={handleEdited}
            onPostCancel={handleCancel}
          />
        </Modal>
      )}
    </article>
  )
})
