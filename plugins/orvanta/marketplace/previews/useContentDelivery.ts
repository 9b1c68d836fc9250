import { useState } from 'react'
import type { StoreItem } from '../storefront/StoreItemSchema.ts'

/**
 * Whether an item's pictures come from the content-delivery network, and what to do when one doesn't come: from then on
 * this thumbnail takes them from the back-end.
 */
export function useContentDelivery(isPublished: StoreItem['cdnPublished']): [boolean, (() => void) | undefined] {
  const [ignoreCdn, setIgnoreCdn] = useState(false)
  const isUsed = Boolean(isPublished) && !ignoreCdn
  return [isUsed, isUsed ? () => setIgnoreCdn(true) : undefined]
}
