/*
 * Shows one member as a picture, a name and a line with its type, for use inside lists.
 */
import clsx from 'clsx'
import { ClassAvatar } from '#ui-kit/elements/avatars/ClassAvatar.tsx'
import { CutName } from '#ui-kit/elements/CutName.tsx'
import type { FeedMember } from '../model/feedRecords.ts'
import { formatData } from '../model/formatData.ts'
import { MemberAvatar } from './MemberAvatar.tsx'

/** A class, a group or a person in a list of recipients. */
export function ActivityFeedListElement({ item, wrapperCls }: { item: FeedMember; wrapperCls?: string }) {
  // The picture hangs on the record's own displayName, not on this one: a section has it and gets
  // a ClassAvatar, a person with only a first and last name gets a MemberAvatar.
  const { id, displayName, displayType } = formatData(item)
  return (
    <span className={clsx('ov-feed-member ov-row', wrapperCls)}>
      {item.displayName ? <ClassAvatar subjectId={id} dimensionBase={30} /> : <MemberAvatar member={item} size={30} />}
      <span className="ov-feed-member__words">
        <CutName name={displayName} />
        <small>{displayType}</small>
      </span>
    </span>
  )
}
