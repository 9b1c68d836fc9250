/*
 * Lays out a single comment: avatar, full name, relative time, the text passed as children, and a
 * delete button if there is a handler. It holds no state and fetches nothing, so callers decide
 * what may be deleted and how the text is drawn.
 */
import './comments.css'
import clsx from 'clsx'
import type { ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { formatUserFullname } from '#foundation/users/userNames.ts'
import { schoolNow } from '#foundation/utils/schoolTime.ts'
import { IconButton } from '#ui-kit/elements/buttons/IconButton.tsx'
import { LocalizedDate } from '#ui-kit/elements/states/LocalizedDate.tsx'
import { MemberAvatar, type Person } from '../posts/MemberAvatar.tsx'

interface CommentRowProps {
  author: Person
  /**
   * Drawn no later than `schoolNow()`: with a `createdOn` of 1,050 and a school time of 1,000 the
   * date gets 1,000, so a comment doesn't seem to come from the future.
   */
  createdOn: number
  isRetracted?: boolean
  /** Says who has taken it back. */
  mark?: string
  /** Without it there is no button. */
  onDelete?: () => void
  children: ReactNode
}

/** One comment, on a post or on an item of the drive. */
export function CommentRow({ author, createdOn, isRetracted, mark, onDelete, children }: CommentRowProps) {
  return (
    <li className={clsx('ov-comment', isRetracted && 'mod-deleted')}>
      <MemberAvatar member={author} size={30} />
      <div className="ov-comment__bubble">
        <div className="ov-comment__head">
          <b>{formatUserFullname(author)}</b>
          <LocalizedDate fromNow>{Math.min(createdOn, schoolNow())}</LocalizedDate>
          {mark && <span className="ov-comment__mark">{mark}</span>}
        </div>
        <div className="ov-comment__text" dir="auto">
          {children}
        </div>
      </div>
      {onDelete && (
        <IconButton
          icon="p-icon-trash-o"
          label={lang.feedPost.activityFeedPostHeader.menuOptions.delete}
          onClick={onDelete}
        />
      )}
    </li>
  )
}
