import type { ReactNode } from 'react'
import { Environment } from '#foundation/rest/Environment.ts'
import { downloadPath, pagesPath } from '../services/fileAddresses.ts'
import { isFromOtherSchool } from './mediaAddresses.ts'
import { PageViewer } from './PageViewer.tsx'
import type { PreviewItem } from './PreviewItem.ts'
import { ItemView } from './viewOf.tsx'

/** The page viewer for an item of the drive. Each `load` begins at the first page again. */
export class ConvertedPageViewer extends ItemView<PreviewItem & { initialCardNumber?: number }> {
  declare onPageDidChange?: (page: number) => void

  override load(item: PreviewItem): void {
    super.load(item)
    this.onPageDidChange?.(this.item?.initialCardNumber ?? 1)
  }

  override _tplContent(): ReactNode {
    const { item } = this
    if (!item) return null
    const id = item.driveEntryId || item.objectId || item.id
    const isExternal = Boolean(item.external && !item.relativeExternal && !isFromOtherSchool(item))
    return (
      <PageViewer
        key={this.loads}
        basePageUrl={Environment.url + pagesPath(id)}
        total={item.convertedPages}
        fileUrl={item.formattedURL ? Environment.getMappedURL(item.formattedURL) : Environment.url + downloadPath(id)}
        contentOnly={isExternal}
        firstPage={item.initialCardNumber}
        onPageDidChange={this.onPageDidChange}
      />
    )
  }
}
