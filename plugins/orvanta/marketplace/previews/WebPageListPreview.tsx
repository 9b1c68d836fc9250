import { useState } from 'react'
import { snapshotAddress } from '../storefront/resourceAddresses.ts'
import type { ListPreviewProps } from './ListPreviewProps.ts'
import { Picture } from './Picture.tsx'

const PLAIN = 'webpage-list-preview'

/** A web page by the picture that came with it, else by a snapshot that the back-end takes. */
export function WebPageListPreview({ itemData, className = '' }: ListPreviewProps & { className?: string }) {
  const given = itemData.thumbnailResourceUrl || itemData.thumbnailPath
  const [frame] = useState(given ? className : PLAIN)
  const [picture, setPicture] = useState(given || snapshotAddress(itemData.url, true))
  const [hasFailed, setHasFailed] = useState(false)
  // Some pages can only be taken without their scripts.
  const handleError = () => {
    setPicture(hasFailed ? '' : snapshotAddress(itemData.url, false))
    setHasFailed(true)
  }
  if (!picture) return <div className={`list-preview ${frame}`} />
  return <Picture className={frame} src={picture} onError={handleError} />
}
