/*
 * A search field that unfolds by a button. Choosing somebody only fills the field; the search
 * starts with the magnifier next to it. The same button that opens the field closes it, and that
 * also ends the search.
 */
import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { IconButton } from '#ui-kit/elements/buttons/IconButton.tsx'
import { ActivityFeedPostInputSelector } from '../editor/ActivityFeedPostInputSelector.tsx'
import type { FeedMember } from '../model/feedRecords.ts'

interface ActivityFeedPostSearchProps {
  members?: FeedMember[]
  isTeacher?: boolean
  /** Whose posts are shown already. */
  searchedFor?: FeedMember
  /** With at most one member; with none the search ends. */
  onPostSearch: (members: FeedMember[]) => unknown
}

/** Looks for the posts from or to somebody. The choice stays when it is closed. */
export function ActivityFeedPostSearch({ members, isTeacher, searchedFor, onPostSearch }: ActivityFeedPostSearchProps) {
  // Both states take searchedFor only at the first render: a feed that comes back with a search
  // under way shows the field open and filled, but later changes of the prop aren't followed.
  const [isOpen, setOpen] = useState(searchedFor !== undefined)
  const [recipients, setRecipients] = useState<FeedMember[]>(searchedFor ? [searchedFor] : [])
  const { open, close } = lang.feedPost.ActivityFeedPostSearch
  const handleToggle = () => {
    // Sent at each closing, even if nothing was searched for. The empty list is what brings all
    // posts back.
    if (isOpen) onPostSearch([])
    setOpen(!isOpen)
  }
  return (
    <div className="ov-feed-search">
      {isOpen && (
        <>
          <ActivityFeedPostInputSelector
            {...{ members, recipients, isTeacher }}
            label={open}
            canSelectMultiple={false}
            onChange={setRecipients}
          />
          <IconButton
            icon="p-icon-search"
            label={lang.core.resource.searchBtnTooltip}
            onClick={() => onPostSearch(recipients)}
          />
        </>
      )}
      <IconButton
        icon={isOpen ? 'p-icon-times' : 'p-icon-search'}
        label={isOpen ? close : open}
        onClick={handleToggle}
      />
    </div>
  )
}
