import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { Multiselect } from '#ui-kit/elements/choices/Multiselect.tsx'
import type { FeedMember } from '../model/feedRecords.ts'
import { formatData } from '../model/formatData.ts'
import { ActivityFeedListElement } from '../posts/ActivityFeedListElement.tsx'

interface ActivityFeedPostInputSelectorProps {
  /** Those who can be chosen; none while they are on their way. */
  members?: FeedMember[]
  recipients: FeedMember[]
  isTeacher?: boolean
  canSelectMultiple?: boolean
  /** Names the field, where it doesn't choose a post's recipients. */
  label?: string
  /** Told of what is typed and not chosen. Without it such a text goes when the field is left. */
  onTextChange?: (text: string) => unknown
  onChange: (recipients: FeedMember[]) => unknown
}

const toRow = (member: FeedMember) => ({ ...formatData(member), member })

// The choice hands back the rows that it was given.
const memberOf = (row: unknown) => (row as ReturnType<typeof toRow>).member

const Row = ({ item }: { item: unknown }) => <ActivityFeedListElement item={memberOf(item)} />

/** Finds classes, groups and people by what is typed of their names. */
export function ActivityFeedPostInputSelector(props: ActivityFeedPostInputSelectorProps) {
  const { plceholderText, message, messageStudent, filter } = lang.feedPost.multiSelect
  const { members, recipients, isTeacher, canSelectMultiple = true, label = plceholderText } = props
  const { onTextChange, onChange } = props
  const [isOpen, setOpen] = useState(false)
  const handleChange = (rows: unknown) => {
    const chosen = [rows].flat().map(memberOf)
    // Below it stands whom the post reaches.
    setOpen(false)
    onChange(canSelectMultiple ? chosen : chosen.slice(-1))
  }
  return (
    <Multiselect
      aria-label={label}
      placeholder={plceholderText}
      busy={!members}
      open={isOpen}
      onToggle={setOpen}
      data={members?.map(toRow)}
      value={recipients.map(toRow)}
      valueField="id"
      textField="displayName"
      itemComponent={Row}
      messages={{ emptyList: isTeacher ? message : messageStudent, emptyFilter: filter }}
      keepsText={Boolean(onTextChange)}
      onTextChange={onTextChange}
      onChange={handleChange}
    />
  )
}
