/*
 * Gathers the drive's subscription functions into one object for the lesson's cards.
 */
import type { SubscriptionServices } from '#lesson/stage/views/CardSubscriptionPreview.tsx'
import { ResourceProviderService } from '../services/ResourceProviderService.ts'
import { SubscriptionInstructions } from './SubscriptionInstructions.tsx'
import { SubscriptionPreviewFactory } from './SubscriptionPreviewFactory.tsx'
import { SubscriptionUrlService } from './SubscriptionUrlService.ts'

/** What a card needs to show the content of a subscription. */
export const cardSubscriptions: SubscriptionServices = {
  fetchSubscriptionInfo: ResourceProviderService.fetchSubscriptionInfo,
  // Wrapped so that the method keeps its object: it uses "this", which a bare reference would
  // lose. The factory's retrieve doesn't, and can be passed as it is.
  getSubscriptionURL: (productId, url) => SubscriptionUrlService.getSubscriptionURL(productId, url),
  retrieve: SubscriptionPreviewFactory.retrieve,
  SubscriptionInstructions,
}
