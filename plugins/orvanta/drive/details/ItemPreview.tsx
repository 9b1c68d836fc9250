import { type ReactNode, useEffect, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'
import { type ListedItem, prepareItem } from '../list/prepareItem.ts'
import { ResourceThumb } from '../list/ResourceThumb.tsx'
import type { PreviewItem } from '../previews/PreviewItem.ts'
import { withItsServer } from '../services/ItemService.ts'

const PAGES = ['WIDGET', 'HTM', 'HTML']

interface ItemPreviewProps {
  item: ListedItem
  isFull?: boolean
  /** A preview with pages tells which one it shows. */
  onPageDidChange?: (page: number) => void
  /** One with tabs tells which is open, counted from 0. */
  onTabDidChange?: (index: number) => void
}

/** What an item looks like: by the preview of its type, or else by its picture or icon. */
export function ItemPreview({ item, isFull = false, onPageDidChange, onTabDidChange }: ItemPreviewProps) {
  /** Null: its type has none. */
  const [preview, setPreview] = useState<ReactNode>()
  // biome-ignore lint/correctness/useExhaustiveDependencies: a preview lives as long as its item, whoever listens
  useEffect(() => {
    let isWanted = true
    // Our server lets no pages of another school through.
    const hasPreview = !(item.serverRepoId && PAGES.includes(item.objectType))
    setPreview(hasPreview ? undefined : null)
    if (!hasPreview) return
    const props = { config: { fullPreview: isFull, onPageDidChange, onTabDidChange } }
    import('../previews/DrivePreviewFactory.tsx')
      .then(({ DrivePreviewFactory }) =>
        DrivePreviewFactory.retrievePreviewInstance(withItsServer(toPreviewRecord(item)), isFull, props),
      )
      .catch((error) => ErrorLog.error('ItemPreview -> load', error))
      .then((element) => isWanted && setPreview(element ?? null))
    return () => {
      isWanted = false
    }
  }, [item, isFull])
  const kind = item.componentType.toLowerCase()
  return (
    <section
      className={`item-preview-container ${kind} ${kind === 'unknown' ? 'unsupported' : ''}`}
      aria-label={lang.drive.details.actions.preview}
    >
      {preview === null ? <ResourceThumb item={prepareItem({ ...item })} width={isFull ? 720 : 288} /> : preview}
    </section>
  )
}

/** The stored entry with what only the row knows. */
function toPreviewRecord(item: ListedItem): PreviewItem {
  const { driveEntry, relativeExternal, location, name, authorProfile, componentType, initialCardNumber } = item
  if (!driveEntry) return item
  return {
    ...driveEntry,
    objectType: driveEntry.objectType ?? item.objectType,
    serverRepoId: item.serverRepoId,
    relativeExternal,
    location,
    name,
    authorProfile,
    componentType,
    initialCardNumber,
  }
}
