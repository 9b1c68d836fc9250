/*
 * Chooses between a thumbnail and an icon for an attachment, and adds the shape and the check mark
 * that suit its state. A separate probe image tests the thumbnail's address: the picture is shown
 * at once, and gives way to the icon if the probe fails or takes too long.
 */
import clsx from 'clsx'
import { useEffect, useState } from 'react'
import { Environment } from '#foundation/rest/Environment.ts'
import type { Attachment } from '../model/feedRecords.ts'
import { ATTACHMENT_DATA, ATTACHMENT_STATUSES, getTypeIcon, kindOf } from './AttachmentConst.ts'

/**
 * In milliseconds, counted from when the probe starts.
 */
const PICTURE_AWAITED = 3000

const OF_CLASS_WORK = ['ASSESSMENT', 'ASSESSMENT_TRACKER', 'ASSIGNMENT', 'ASSIGNMENT_TRACKER', 'POLL_CARD']

/** The small picture of a picture or a link, else the icon of the attachment's kind. */
export function AttachmentIcon({ attachment }: { attachment: Attachment }) {
  const { type, status, description = '', thumbnailRelativeUrl, thumbnailUrl } = attachment
  // The stored type counts here, while the icon and the shape go by `kindOf`. The relative address
  // is preferred if there are both.
  const path = (type === 'IMAGE' || type === 'URL') && (thumbnailRelativeUrl || thumbnailUrl)
  const picture = useLoadablePicture(path ? Environment.getMappedURL(path) : undefined)
  const icon = status === ATTACHMENT_STATUSES.UPLOADING ? ATTACHMENT_DATA.LOADING.icon : getTypeIcon(attachment)
  return (
    <span className={clsx('ov-attachment__icon', shapeOf(attachment))}>
      {picture ? <img src={picture} alt={description} /> : <span className={icon} aria-hidden />}
      {status === ATTACHMENT_STATUSES.ADD_TO_RESOURCES_COMPLETE && (
        <span className="ov-attachment__added">
          <span className="p-icon-check" aria-hidden />
        </span>
      )}
    </span>
  )
}

/**
 * The order matters: class work and pictures keep their shape even after they were added to the
 * resources, whereas a link then changes to `loaded-green-icon`.
 */
function shapeOf(attachment: Attachment): string {
  const kind = kindOf(attachment)
  if (OF_CLASS_WORK.includes(kind)) return 'rectangle-icon'
  if (kind === 'IMAGE') return 'square-icon'
  if (attachment.status === ATTACHMENT_STATUSES.ADD_TO_RESOURCES_COMPLETE) return 'loaded-green-icon'
  return kind === 'URL' ? 'thumbnail-url-link' : 'round-icon'
}

/** The address, until its picture has failed or taken too long. */
function useLoadablePicture(address: string | undefined): string | undefined {
  // Holds the address that was given up, not a mere flag, so that a new address gets its own
  // chance without a reset.
  const [dropped, setDropped] = useState<string>()
  useEffect(() => {
    if (!address) return
    const drop = () => setDropped(address)
    const timer = setTimeout(drop, PICTURE_AWAITED)
    // Loading only stops the timer. If the picture arrives after the timer has run out, the icon
    // stays.
    const probe = Object.assign(new Image(), { onload: () => clearTimeout(timer), onerror: drop, onabort: drop })
    probe.src = address
    return () => {
      clearTimeout(timer)
      // A probe for an earlier address must not report any more. `onload` can stay, as it only
      // clears a timer that is already cleared.
      Object.assign(probe, { onerror: null, onabort: null })
    }
  }, [address])
  return dropped === address ? undefined : address
}
