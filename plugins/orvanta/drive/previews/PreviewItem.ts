import type { ComponentType } from 'react'
import type { ViewClass } from '#ui-kit/legacy/core/LegacyView.tsx'
import type { RawResource } from '../services/DriveResource.ts'

/** What a preview is given: the stored entry of an item, with the fields of its kind, or else its row. */
export interface PreviewItem extends RawResource {
  driveEntryId?: string
  relativeExternal?: boolean
  formattedURL?: string
  thumbnailURL?: string
  /** The cover that its author has chosen. */
  thumbnailResourceUrl?: string | null
  /** Its address, once a subscription has opened it. */
  subscriptionURL?: string
}

export interface PreviewProps<Item = PreviewItem> {
  itemData: Item
  /** "drive", "storefront" or "marketplace". */
  context?: string
}

/** An older view, which gets its item by `loadResource`, or a component. */
// biome-ignore lint/suspicious/noExplicitAny: each component names the fields that it reads of its item
export type PreviewClass = ViewClass | ComponentType<PreviewProps<any>>
