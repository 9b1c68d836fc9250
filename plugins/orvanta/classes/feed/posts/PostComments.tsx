/*
 * Connects a post's comments with the store: loading, adding and deleting go there with the post's
 * id. The post's permissions decide between a block to write in and a bare list.
 */
import { lang } from '#foundation/locale/lang.ts'
import { CommentComponent } from '../comments/CommentComponent.tsx'
import { CommentList } from '../comments/CommentList.tsx'
import type { ActivityFeedStore } from '../model/ActivityFeedStore.ts'
import type { FeedPost } from '../model/feedRecords.ts'
import { askToDelete } from './askToDelete.ts'
import { attempt } from './postActions.ts'

/** What every part of a shown post is given. */
export interface PostProps {
  store: ActivityFeedStore
  post: FeedPost
  user?: { userId?: string } | null
  isTeacher: boolean
}

interface PostCommentsProps extends PostProps {
  isPreview?: boolean
  isFolded?: boolean
}

/** The comment block of a post of the store; where nothing more can be said, what has been said. */
export function PostComments({ store, post, isPreview, isFolded, ...block }: PostCommentsProps) {
  const { id, comments, commentCount, permissions } = post
  // The comment goes only after a yes, and a refusal is told with the text for failed deletions.
  const handleDelete = async ({ commentId }: { commentId: string }) => {
    if (await askToDelete()) attempt(store.deleteComment(id, commentId), lang.feedPost.errorMessage.notDeleted)
  }
  // Shared by both outcomes below, so reading, loading more and deleting work alike in them.
  const list = {
    ...block,
    comments: comments.comments,
    commentCount,
    onDeleteComment: handleDelete,
    // Goes on from the cursor of the comments now shown.
    onGetPostComments: () => store.getPostComments(id, comments.cursor),
  }
  // Drafts are keyed by user and post. Once commenting is off, a post without comments draws
  // nothing here.
  if (permissions.commentingEnabled)
    return (
      <CommentComponent
        {...list}
        isPreview={isPreview}
        isFolded={isFolded}
        draftKey={`${block.user?.userId} ${id}`}
        onAddComment={(text) => store.addComment(id, text)}
        onBegin={() => store.keep(id)}
      />
    )
  return (
    commentCount > 0 && (
      <div className="ov-comments ov-stack mod-tight mod-of-post">
        <CommentList {...list} />
      </div>
    )
  )
}
