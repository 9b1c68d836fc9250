/*
 * Turns a feed comment record into a `CommentRow`, with its text inside `TruncateWithEllipsis`.
 * The viewer's role decides what else the row gets: the look and mark of a comment taken back, and
 * a handler to delete it.
 */
import { lang } from '#foundation/locale/lang.ts'
import { TruncateWithEllipsis } from '#ui-kit/rich-text/editor/TruncateWithEllipsis.tsx'
import type { FeedComment } from '../model/feedRecords.ts'
import { CommentRow } from './CommentRow.tsx'

export interface CommentListItemProps {
  comment: FeedComment
  user?: { userId?: string } | null
  isTeacher?: boolean
  onDeleteComment?: (comment: { commentId: string }) => unknown
}

/** A comment on a post. Teachers also see those that were taken back, and by whom. */
export function CommentListItem({ comment, user, isTeacher = true, onDeleteComment }: CommentListItemProps) {
  const { id, author, text = '', createdOn, retracted } = comment
  const { student, parentLbl } = lang.feedComment.commentAuthorType
  const marks: Record<string, string> = { STUDENT: student, PARENT: parentLbl }
  // Anyone but a teacher gets false here, so the row shows neither the deleted look nor the mark.
  const isRetracted = isTeacher && retracted
  // Leaving out `isTeacher` counts as being a teacher; others may delete what they wrote
  // themselves.
  const mayDelete = isTeacher || author.id === user?.userId
  return (
    <CommentRow
      {...{ author, createdOn, isRetracted }}
      mark={isRetracted ? marks[author.type ?? ''] : undefined}
      onDelete={mayDelete ? () => onDeleteComment?.({ commentId: id }) : undefined}
    >
      <TruncateWithEllipsis content={text} />
    </CommentRow>
  )
}
