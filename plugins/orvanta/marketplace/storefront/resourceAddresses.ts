import { downloadPath, snapshotPath } from '#drive/services/fileAddresses.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'

/** The address of a stored file in the marketplace; without a marketplace or an id, the empty text. */
export function fileAddress(resourceId?: string | null): string {
  const base = AppConfig.getMarketplaceUrl()
  return base && resourceId ? base + downloadPath(resourceId) : ''
}

export function thumbnailAddress(resourceId?: string | null): string {
  const address = fileAddress(resourceId)
  return address && `${address}&resourceFileType=THUMBNAIL`
}

/** The picture of a web page, taken with its scripts running or without. */
export function snapshotAddress(page = '', javascriptEnabled: boolean): string {
  const base = AppConfig.getMarketplaceUrl()
  if (!base || !page) return ''
  return `${base}${snapshotPath(page)}&javascriptEnabled=${javascriptEnabled}`
}
