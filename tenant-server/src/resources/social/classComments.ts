import { plainText } from '#question-types/rules/plainText.ts'
import type { SocialComment } from '../../../contract/feed.ts'
import { feedFilter } from '../feed/listPosts.ts'
import { findPerson } from '../feed/members.ts'
import { selectPosts } from '../feed/records.ts'
import type { Viewer } from '../feed/rights.ts'

/** Nobody pages further back through a list of the latest comments. */
const MOST = 200

/** The newest comments in the feed of one of a teacher's classes, or of all. */
export function listClassComments(teacher: Viewer, classId?: string): SocialComment[] {
  const { db, user } = teacher
  const isInFeed = feedFilter(teacher, { classId })
  const comments = db.all<SocialComment & { postSeq: number }>(
    `SELECT post_comment.id, post_seq AS postSeq, text AS content, created_at AS createdOn, coalesce(author_id, '') AS authorId,
       coalesce(first_name, former_author) AS authorFirstName, coalesce(last_name, '') AS authorLastName
     FROM post_comment LEFT JOIN account ON account.id = author_id
     WHERE NOT retracted AND post_seq IN (
       SELECT post_seq FROM post_recipient WHERE class_id IN (SELECT value FROM json_each(?))
       UNION SELECT post_seq FROM post_recipient WHERE member_id = ?
       UNION SELECT seq FROM post JOIN post_recipient ON post_seq = seq WHERE author_id = ? AND class_id IS NULL)
     ORDER BY seq DESC LIMIT ?`,
    ...[JSON.stringify(classId ? [classId] : [...teacher.classIds]), user.id, user.id, MOST],
  )
  const postSeqs = JSON.stringify(comments.map(({ postSeq }) => postSeq))
  const posts = selectPosts(db, 'seq IN (SELECT value FROM json_each(?))', postSeqs).filter(isInFeed)
  return comments
    .filter(({ postSeq }) => posts.some(({ seq }) => seq === postSeq))
    .map(({ postSeq: _, content, ...comment }) => ({
      ...comment,
      content: plainText(content),
      authorAvatarPath: findPerson(db, comment.authorId)?.avatarPath,
    }))
}
