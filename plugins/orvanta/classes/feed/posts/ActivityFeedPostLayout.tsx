/*
 * Draws one post as a card with header and body, and opens a dialog when its author edits it. The
 * header's actions go to the store through attempt. The dialog has a draft of its own, which is
 * kept while it has changes and is there again when the same post is next edited.
 */
import clsx from 'clsx'
import { autorun } from 'mobx'
import { memo, useEffect, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { askToDiscard } from '#ui-kit/modals/askToDiscard.ts'
import { Modal } from '#ui-kit/modals/Modal.tsx'
import { useDraft } from '#ui-kit/modals/useDraft.ts'
import { ActivityFeedPostInput } from '../editor/ActivityFeedPostInput.tsx'
import { type BegunPost, PostDraft } from '../editor/PostDraft.ts'
import type { EditedPost } from '../model/ActivityFeedController.ts'
import type { FeedPost } from '../model/feedRecords.ts'
import { ActivityFeedPostBody, type ActivityFeedPostBodyProps } from './ActivityFeedPostBody.tsx'
import { ActivityFeedPostHeader } from './ActivityFeedPostHeader.tsx'
import { attempt } from './postActions.ts'

/** A post on its card. */
export const ActivityFeedPostLayout = memo(function ActivityFeedPostLayout(props: ActivityFeedPostBodyProps) {
  const { store, post, user, isTeacher } = props
  const [isEdited, setEdited] = useState(false)
  // A post without text and with exactly one attachment, a poll, is laid out as a row with its
  // comment field folded. With a text or a second poll it is an ordinary card.
  const isPoll = isPollAlone(post)
  return (
    <article
      id={post.id}
      className={clsx('ov-card ov-post ov-stack', post.retracted && 'mod-deleted', isPoll && 'mod-row')}
    >
      <ActivityFeedPostHeader
        {...post}
        isAuthor={post.author.id === user?.userId}
        isTeacher={isTeacher}
        shareable={post.permissions.sharingEnabled}
        isClosed={!post.permissions.commentingEnabled}
        userPrivate={post.permissions.userPrivate}
        onPostEdit={() => setEdited(true)}
        onShareActivity={(id) => attempt(store.shareActivity(id))}
        onUnshareActivity={(id) => attempt(store.unshareActivity(id))}
        onDeletePost={(id) => attempt(store.deletePost(id), lang.feedPost.errorMessage.notDeleted)}
      />
      <ActivityFeedPostBody {...props} isFolded={isPoll} />
      {isEdited && <PostDialog {...{ store, post, isTeacher }} onClose={() => setEdited(false)} />}
    </article>
  )
})

/** A lesson may leave several of them, which must not hide what was written to the class. */
const isPollAlone = ({ text, attachments: { attachmentList } }: FeedPost) =>
  !text && attachmentList.length === 1 && attachmentList[0]?.type === 'POLL_CARD'

type PostDialogProps = Pick<ActivityFeedPostBodyProps, 'store' | 'post' | 'isTeacher'> & { onClose: () => void }

/** Edits a post. */
function PostDialog({ store, post, isTeacher, onClose }: PostDialogProps) {
  // The key holds the post's id, so edits begun on several posts don't mix.
  const [begun, keep] = useDraft<BegunPost>(`post ${post.id}`)
  // Made once per opening: a newer version of the post that arrives meanwhile doesn't overwrite
  // what is being typed.
  const [draft] = useState(() => new PostDraft(post, begun))
  // Holds the post in the store while the dialog is open; what keep returns is run as the cleanup
  // when it closes.
  useEffect(() => store.keep(post.id), [store, post.id])
  // Without a dependency list it is set up anew after each render, and so uses the latest keep. In
  // between, autorun follows the draft itself. A draft without changes is stored as undefined, so
  // nothing is left to come back to.
  useEffect(() => autorun(() => keep(draft.hasChanges ? draft.begun : undefined)))
  const handleEdited = async (edited: EditedPost) => {
    // If this is refused, onClose isn't reached: the dialog stays open with what was written.
    await store.updatePost(edited)
    onClose()
  }
  // Serves the cancel button and the closing of the dialog alike, and asks only if there are
  // changes to lose.
  const handleCancel = async () => {
    if (!draft.hasChanges || (await askToDiscard())) onClose()
  }
  return (
    <Modal
      active
      showHeader
      wrapperCls="ov-edit-post"
      headerText={lang.feedPost.activityFeedPostLayout.editModal.headerText}
      onClose={handleCancel}
    >
      <ActivityFeedPostInput
        draft={draft}
        isTeacher={isTeacher}
        onPostEdited={handleEdited}
        onPostCancel={handleCancel}
      />
    </Modal>
  )
}
