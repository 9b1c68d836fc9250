import type { StoreItem } from '../storefront/StoreItemSchema.ts'

/** What a list gives to each of its thumbnails. */
export interface ListPreviewProps {
  itemData: StoreItem
  /** The marketplace's address. */
  urlPrefix?: string
  /** The box in pixels. */
  width?: number
  height?: number
}
