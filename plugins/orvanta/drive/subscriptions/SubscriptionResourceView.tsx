/*
 * Shows a subscribed item according to its status. An active pack shows its instructions, another
 * active item loads the address that its subscription opens and then a preview class for it, and
 * everything else falls to a status picture. A load that fails ends at such a picture too.
 */
import { useLoaded } from '#foundation/components/useLoaded.ts'
import type { PreviewClass, PreviewItem } from '../previews/PreviewItem.ts'
import { previewElement } from '../previews/withPreviewController.tsx'
import { isOfKind } from '../services/componentTypes.ts'
import { SubscriptionInstructions } from './SubscriptionInstructions.tsx'
import { SubscriptionPreviewFactory } from './SubscriptionPreviewFactory.tsx'
import { SubscriptionUrlService } from './SubscriptionUrlService.ts'

export interface SubscriptionResourceViewProps {
  itemData?: PreviewItem
  isFullPreview?: boolean
  context?: string
}

/** An item of a subscription: its own preview at the address that the subscription opens, or the reason why not. */
export function SubscriptionResourceView(props: SubscriptionResourceViewProps) {
  const { itemData = {}, context = 'storefront' } = props
  const { status, productId } = itemData.subscriptionInfo ?? {}
  const isPack = isOfKind(itemData.objectType, 'LEARNINGPACK', 'LEARNING_PACK')
  const isActive = status === 'ACTIVE'
  const { value, hasFailed } = useLoaded(`${status} ${productId} ${itemData.url}`, () =>
    isActive && !isPack ? handleLoad({ ...props, itemData, context }) : undefined,
  )
  if (isActive && isPack) return <SubscriptionInstructions itemData={itemData} />
  // Nothing is drawn while the load is under way, as there is no value yet.
  if (isActive && !hasFailed) return value?.preview
  // The factory has no entry for TEMP_UNAVAILABLE, so an active item whose load failed gets its
  // fallback, the unavailable picture.
  const Status = SubscriptionPreviewFactory.retrieve(isActive ? 'TEMP_UNAVAILABLE' : status)
  return <Status />
}

async function handleLoad(props: SubscriptionResourceViewProps & { itemData: PreviewItem }) {
  const { itemData, isFullPreview = false, context } = props
  const url = await SubscriptionUrlService.getSubscriptionURL(itemData.subscriptionInfo?.productId, itemData.url ?? '')
  // A copy carries the opened address under both names, leaving the caller's item as it was.
  const item = { ...itemData, url, subscriptionURL: url }
  const Preview: PreviewClass | undefined =
    context === 'drive'
      ? (await import('../previews/DrivePreviewFactory.tsx')).DrivePreviewFactory.retrieve(
          item.objectType,
          isFullPreview,
        )
      : (await import('#marketplace/previews/ListPreviewRegistry.ts')).ListPreviewRegistry.retrievePreviewClass(
          item,
          isFullPreview,
        )
  // Thrown, not returned, so that a missing preview counts as a failed load.
  if (!Preview) throw new Error(`No preview shows a ${item.objectType}.`)
  return { preview: previewElement(item, Preview, props) }
}
