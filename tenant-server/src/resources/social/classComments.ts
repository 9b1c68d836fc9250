import { onOneLine } from '#question-types/rules/formulas/onOneLine.ts'
import type { SocialComment } from '../../../contract/feed.ts'
import { feedFilter } from '../feed/listPosts.ts'
import { authorOf } from '../feed/members.ts'
import { AUTHOR, selectPosts, type Written } from '../feed/records.ts'
import type { Viewer } from '../feed/rights.ts'

/** Nobody pages further back through a list of the latest comments. */
const MOST = 200

/** The newest comments in the feed of one of a teacher's classes, or of all. */
export function listClassComments(teacher: Viewer, classId?: string): SocialComment[] {
  const { db, user } = teacher
  const isInFeed = feedFilter(teacher, { classId })
  // A class's feed has no letters, whose comments would take the places of its own.
  const writer = classId ? null : user.id
  const comments = db.all<Written & { id: string; postSeq: number; content: string; createdOn: number }>(
    `SELECT id, post_seq AS postSeq, text AS content, created_at AS createdOn, ${AUTHOR}
     FROM post_comment
     WHERE NOT retracted AND post_seq IN (
       SELECT post_seq FROM post_recipient WHERE class_id IN (SELECT value FROM json_each(?))
       UNION SELECT post_seq FROM post_recipient WHERE member_id = ?
       UNION SELECT seq FROM post JOIN post_recipient ON post_seq = seq WHERE author_id = ? AND class_id IS NULL)
     ORDER BY seq DESC LIMIT ?`,
    ...[JSON.stringify(classId ? [classId] : [...teacher.classIds]), writer, writer, MOST],
  )
  const postSeqs = JSON.stringify(comments.map(({ postSeq }) => postSeq))
  const posts = selectPosts(db, 'seq IN (SELECT value FROM json_each(?))', postSeqs).filter(isInFeed)
  return comments
    .filter(({ postSeq }) => posts.some(({ seq }) => seq === postSeq))
    .map(({ id, content, createdOn, ...written }) => {
      const { firstName = '', lastName = '', namesakeLogin, avatarPath } = authorOf(teacher, written)
      return {
        id,
        content: onOneLine(content),
        createdOn,
        authorId: written.authorId,
        authorFirstName: firstName,
        authorLastName: lastName,
        authorNamesakeLogin: namesakeLogin,
        authorAvatarPath: avatarPath,
      }
    })
}
