import { formatUserFullname } from '#foundation/users/userNames.ts'
import type { User } from '../../auth/users.ts'
import type { Store } from '../../store/Store.ts'

/**
 * Lets a teacher's posts and comments outlive the account, with all that others have said of them. What went to parents
 * alone has no reader left, and goes with the account.
 */
export function leaveFeed(db: Store, teacher: User): void {
  const isRead = "EXISTS (SELECT 1 FROM post_recipient WHERE post_seq = post.seq AND type <> 'PARENT')"
  const values = [formatUserFullname(teacher), teacher.id]
  db.run(`UPDATE post SET former_author = ?, author_id = NULL WHERE author_id = ? AND ${isRead}`, ...values)
  db.run('UPDATE post_comment SET former_author = ?, author_id = NULL WHERE author_id = ?', ...values)
}
