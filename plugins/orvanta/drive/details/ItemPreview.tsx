import { type ReactNode, useEffect, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { Environment } from '#foundation/rest/Environment.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { driveParts } from '../driveParts.ts'
import { type ListedItem, prepareItem } from '../list/prepareItem.ts'
import { ResourceThumb } from '../list/ResourceThumb.tsx'

interface ItemPreviewProps {
  item: ListedItem
  isFull?: boolean
  /** A preview with pages tells which one it shows. */
  onPageDidChange?: (page: number) => void
}

/** What an item looks like: by the preview of its type, or else by its picture or icon. */
export function ItemPreview({ item, isFull = false, onPageDidChange }: ItemPreviewProps) {
  const [preview, setPreview] = useState<ReactNode>()
  // biome-ignore lint/correctness/useExhaustiveDependencies: a preview lives as long as its item, whoever listens
  useEffect(() => {
    let isWanted = true
    setPreview(undefined)
    driveParts
      .previews?.()
      .then(
        (factory) =>
          isWanted && setPreview(factory.retrievePreviewInstance(toPreviewRecord(item), isFull, { onPageDidChange })),
      )
      .catch((error) => ErrorLog.error('ItemPreview -> load', error))
    return () => {
      isWanted = false
    }
  }, [item, isFull])
  const kind = item.componentType.toLowerCase()
  const picture = isFull && kind === 'image' && Environment.getMappedURL(item.formattedURL)
  return (
    <section
      className={`item-preview-container ${kind} ${kind === 'unknown' ? 'unsupported' : ''}`}
      aria-label={lang.drive.details.actions.preview}
    >
      {preview ||
        (picture ? (
          <img src={picture} alt={item.name} />
        ) : (
          <ResourceThumb item={prepareItem({ ...item })} width={isFull ? 720 : 288} />
        ))}
    </section>
  )
}

/** The stored entry with what only the row knows. */
function toPreviewRecord(item: ListedItem): object {
  const { driveEntry, relativeExternal, location, name, authorProfile, componentType, initialCardNumber } = item
  if (!driveEntry) return item
  return {
    ...driveEntry,
    relativeExternal,
    location,
    name,
    authorProfile,
    componentType,
    initialCardNumber,
  }
}
