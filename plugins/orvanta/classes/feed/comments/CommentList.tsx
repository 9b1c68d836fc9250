/*
 * Draws the comments that are at hand, below a button for the older ones. A press has the parent
 * fetch them, and they arrive as new props, since the list keeps none itself. When the fetch has
 * ended well the field is brought into view; a failure is shown as a notice.
 */
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import type { FeedComment } from '../model/feedRecords.ts'
import { CommentListItem, type CommentListItemProps } from './CommentListItem.tsx'

export interface CommentListProps extends Omit<CommentListItemProps, 'comment'> {
  comments?: readonly FeedComment[]
  /** Of all, also those that haven't been fetched. */
  commentCount?: number
  onGetPostComments?: () => unknown
  /**
   * Called after a fetch that ended well. CommentComponent passes a function that scrolls to the
   * field without focusing it.
   */
  focusCommentInput?: () => void
}

export function CommentList({
  comments = [],
  commentCount = 0,
  onGetPostComments,
  focusCommentInput,
  ...row
}: CommentListProps) {
  // A count of 12 with 5 at hand leaves 7, which the button tells. Zero or less, as when the count
  // is left out, means no button.
  const older = commentCount - comments.length
  const handleMore = async () => {
    try {
      // Awaited so that a rejection is caught below and skips the scrolling.
      await onGetPostComments?.()
      focusCommentInput?.()
    } catch (failure) {
      showRefusal(failure, lang.security.errorCodes.default)
    }
  }
  return (
    <>
      {older > 0 && (
        <Button
          buttonType={3}
          text={stringFormat(lang.feedComment.commentList.moreComments, older)}
          action={handleMore}
        />
      )}
      {comments.length > 0 && (
        <ul className="ov-comments__list ov-stack mod-tight">
          {comments.map((comment) => (
            <CommentListItem key={comment.id} {...row} comment={comment} />
          ))}
        </ul>
      )}
    </>
  )
}
