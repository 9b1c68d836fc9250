import type { CommentPage } from './feedRecords.ts'

/** Of the comments that a page has, the school tells only that they are still there, and what may have changed. */
export function fillComments(told: CommentPage, shown: CommentPage | undefined): CommentPage {
  const known = new Map(shown?.comments.map((comment) => [comment.id, comment]))
  const comments = told.comments.map((comment) => {
    const { retracted } = comment
    return { ...comment, ...known.get(comment.id), retracted }
  })
  return { ...told, comments }
}
