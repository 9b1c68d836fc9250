/*
 * Maps a subscription's status to a picture component with two lines of text; a status without an
 * entry of its own, or none at all, gets the unavailable one.
 */
import '../previews/previews.css'
import type { ComponentType } from 'react'
import { lang } from '#foundation/locale/lang.ts'

function StatusPicture({ name }: { name: 'expired' | 'removed' | 'unavailable' }) {
  const { message1, message2 } = lang.drive.details.subscriptionPreview[name]
  return (
    <div className="subscription-preview">
      <img src={`media/ui-core/subscriptions/item-${name}.png`} alt="" />
      <h2>{message1}</h2>
      <h3>{message2}</h3>
    </div>
  )
}

/**
 * These components are made once, outside any render, so React sees the same type each time and
 * doesn't mount the picture anew.
 */
const UNAVAILABLE = () => <StatusPicture name="unavailable" />
const PICTURES = new Map([
  ['EXPIRED', () => <StatusPicture name="expired" />],
  ['DELETED', () => <StatusPicture name="removed" />],
])

export const SubscriptionPreviewFactory = {
  /** What stands in the place of content that a subscription doesn't open. */
  retrieve: (status?: string | null): ComponentType => PICTURES.get(status ?? '') ?? UNAVAILABLE,
}
