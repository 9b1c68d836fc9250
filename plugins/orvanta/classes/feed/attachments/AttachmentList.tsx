/*
 * Draws a post's attachments as a list of rows, folded to the first few until a button is pressed.
 * The fold is local state, so it starts closed at each mount. Props that the list has no use for
 * itself go on to the rows as they are.
 */
import './attachments.css'
import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import type { Attachment } from '../model/feedRecords.ts'
import { AttachmentListItem, type AttachmentListItemProps } from './AttachmentListItem.tsx'

const SHOWN_AT_FIRST = 3

interface AttachmentListProps extends Omit<AttachmentListItemProps, 'attachment'> {
  attachments: readonly Attachment[]
}

/** A post shows its first attachments until the reader asks for the rest; its editor shows all. */
export function AttachmentList({ attachments, isTeacher = true, ...row }: AttachmentListProps) {
  const [isUnfolded, setUnfolded] = useState(false)
  // This return has to stay below useState, because React needs the same hooks in the same order
  // at each render.
  if (attachments.length === 0) return null
  // With five attachments three are shown and rest is 2, which the button tells; with three or
  // fewer rest is 0 and there is no button.
  const shown = isUnfolded || row.isEdit ? attachments : attachments.slice(0, SHOWN_AT_FIRST)
  const rest = attachments.length - shown.length
  const { oneMoreImagesLabel, multipleMoreImagesLabel } = lang.feedPost.activityFeedContent
  return (
    <div className="ov-attachments ov-stack mod-tight">
      <ul className="ov-stack mod-tight">
        {shown.map((attachment) => (
          <li key={attachment.id}>
            <AttachmentListItem {...row} attachment={attachment} isTeacher={isTeacher} />
          </li>
        ))}
      </ul>
      {rest > 0 && (
        <Button
          buttonType={3}
          text={stringFormat(rest === 1 ? oneMoreImagesLabel : multipleMoreImagesLabel, rest)}
          action={() => setUnfolded(true)}
        />
      )}
    </div>
  )
}
