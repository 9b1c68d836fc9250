import { SanitizedHtml } from '#ui-kit/media/SanitizedHtml.tsx'
import type { SubscriptionInfo } from '../services/DriveResource.ts'

/** What the publisher tells the subscribers of a pack. */
export function SubscriptionInstructions({ itemData = {} }: { itemData?: { subscriptionInfo?: SubscriptionInfo } }) {
  const text = itemData.subscriptionInfo?.instructions
  return text ? <SanitizedHtml isBlock wrapperCls="subscription-instructions" text={text} /> : null
}
