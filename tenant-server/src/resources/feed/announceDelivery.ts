import type { AttachmentKind } from '../../../contract/feed.ts'
import type { Bus } from '../../bus/Bus.ts'
import type { Store } from '../../store/Store.ts'
import type { Actor } from '../drive/core/Entry.ts'
import { nameOf, toMember } from './members.ts'
import {
  insertPost,
  PLAIN_ATTACHMENT,
  type Post,
  type Recipient,
  selectPosts,
  writeAttachments,
  writeRecipients,
} from './records.ts'
import { tellReaders } from './tellReaders.ts'

export interface Delivered {
  /** What is run without a class is announced to nobody. */
  classId: string | null | undefined
  type: Extract<AttachmentKind, 'LESSON' | 'ASSESSMENT_TRACKER' | 'POLL_CARD' | 'ASSIGNMENT_TRACKER'>
  /** Of the lesson or the poll, the delivery's token, or the assignment's tracker. */
  id: string
  title: string
  /** False for a lesson that isn't the teacher's to share. */
  isShareable?: boolean
  /** Of an assignment, as are the following. Without students it goes to the whole class. */
  studentIds?: readonly string[]
  startsAt?: number
  dueAt?: number | null
}

/**
 * Tells a class's feed what its teacher has run or assigned. A delivery is for the teachers until they share it; an
 * assignment is for its assignees from its start, and announcing it again changes its post.
 */
export function announceDelivery({ db, now, user, newId, bus }: Actor & { bus?: Bus }, delivered: Delivered): void {
  const { classId, type, id, title, isShareable = true, startsAt = now, dueAt = null } = delivered
  if (!classId) return
  // A school that is being founded has no open pages yet.
  const tell = (post: Post) => bus && tellReaders({ db, bus }, post)
  const attachments = [{ ...PLAIN_ATTACHMENT, id, type, title, isOpen: isShareable, dueAt }]
  const recipients = listRecipients(db, classId, delivered)
  const verb = type === 'ASSIGNMENT_TRACKER' ? 'assign' : 'deliver'
  const [known] =
    verb === 'assign'
      ? selectPosts(db, "verb = 'assign' AND seq IN (SELECT post_seq FROM post_attachment WHERE id = ?)", id)
      : []
  // A start in the past doesn't bury the post, and one that has been seen keeps its place.
  const postedAt = startsAt > now ? startsAt : Math.min(known?.postedAt ?? now, now)
  if (!known) {
    const start = { id: newId(), authorId: user.id, postedAt, recipients, isPrivate: verb === 'deliver' }
    tell(insertPost(db, { ...start, verb }, attachments))
    return
  }
  db.together(() => {
    db.run('UPDATE post SET posted_at = ?, modified_at = ? WHERE seq = ?', postedAt, now, known.seq)
    writeRecipients(db, { ...known, postedAt, recipients })
    writeAttachments(db, known, attachments)
  })
  tell({ ...known, recipients: [...known.recipients, ...recipients] })
}

function listRecipients(db: Store, classId: string, { studentIds = [] }: Delivered): Recipient[] {
  const toRecipient = (id: string, type: Recipient['type']) => {
    const recipient = { id, type, classId, name: '' }
    return { ...recipient, name: nameOf(toMember(db, recipient)) }
  }
  return studentIds.length > 0 ? studentIds.map((id) => toRecipient(id, 'STUDENT')) : [toRecipient(classId, 'SECTION')]
}
