/*
 * Shows the converted pages of a drive item and keeps the outer paging controls in step. `load`
 * announces a first state from the item's own numbers, then `PageViewer` reports each page with
 * its total, and both go through `updateControls`. The viewer is keyed by `loads`, so a new count
 * mounts a fresh one.
 */
import type { ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { Environment } from '#foundation/rest/Environment.ts'
import { downloadPath, pagesPath } from '../services/fileAddresses.ts'
import { isFromOtherSchool } from './mediaAddresses.ts'
import { PageViewer } from './PageViewer.tsx'
import type { PreviewItem } from './PreviewItem.ts'
import { ItemView } from './viewOf.tsx'

/** The page viewer for an item of the drive. Each `load` begins at the first page again. */
export class ConvertedPageViewer extends ItemView<PreviewItem & { initialCardNumber?: number }> {
  declare onPageDidChange?: (page: number) => void

  override get EVENTS() {
    return { ...super.EVENTS, UPDATE_CONTROLS: 'update:controls' }
  }

  override load(item: PreviewItem): void {
    super.load(item)
    // Runs after `super.load`, which sets `this.item`. Without a page count the total is taken as
    // 1, so no next page is offered until the viewer reports.
    this.updateControls(this.item?.initialCardNumber ?? 1, item.convertedPages ?? 1)
  }

  override _tplContent(): ReactNode {
    const { item } = this
    if (!item) return null
    // `||` also passes over an empty id, not just a missing one.
    const id = item.driveEntryId || item.objectId || item.id
    const isExternal = Boolean(item.external && !item.relativeExternal && !isFromOtherSchool(item))
    return (
      <PageViewer
        key={this.loads}
        basePageUrl={(item.serverDomain || Environment.url) + pagesPath(id)}
        total={item.convertedPages}
        fileUrl={item.formattedURL ? Environment.getMappedURL(item.formattedURL) : Environment.url + downloadPath(id)}
        contentOnly={isExternal}
        firstPage={item.initialCardNumber}
        onPageDidChange={(page, total) => this.updateControls(page, total)}
      />
    )
  }

  private updateControls(page: number, total: number): void {
    const title = stringFormat(lang.drive.details.preview.documentPageLbl, page, total)
    this.onPageDidChange?.(page)
    // Pages count from 1: page 1 of 3 gives only a next page, page 3 only a previous one, and 1 of
    // 1 neither.
    this.trigger(this.EVENTS.UPDATE_CONTROLS, { _hasPrev: page > 1, _hasNext: page < total, title })
  }
}
